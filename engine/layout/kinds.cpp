/*
 * Builds widgets from the objects of a layout. MakeWidget picks a maker by the "kind" key or,
 * without one, by which other keys exist. The maker creates the widget and reads its keys through
 * Fields, which marks them as asked, so a key that no maker reads can be reported later. Text
 * styles come in as inherited values, and a widget's own keys replace them one by one.
 */
#include "engine/layout/kinds.h"

#include "engine/pictures/sheets.h"
#include "engine/pictures/textures.h"
#include "engine/scrolling/list_view.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/button.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/loading_bar.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/text.h"

namespace engine {
namespace {

// The order in the tables for Choose matters, because an unknown name falls back to the first
// entry: left here, then top, vertical and, for kinds, panel.
constexpr std::pair<std::string_view, Align> kAligns[] = {
    {"left", Align::kLeft}, {"centre", Align::kCentre}, {"right", Align::kRight}};
constexpr std::pair<std::string_view, VerticalAlign> kVerticalAligns[] = {
    {"top", VerticalAlign::kTop}, {"centre", VerticalAlign::kCentre}, {"bottom", VerticalAlign::kBottom}};
constexpr std::pair<std::string_view, ScrollDirection> kDirections[] = {
    {"vertical", ScrollDirection::kVertical},
    {"horizontal", ScrollDirection::kHorizontal},
    {"both", ScrollDirection::kBoth},
    {"none", ScrollDirection::kNone},
};

// A key that is absent leaves its part of the style untouched, which is how inheritance works
// here.
const Field<TextStyle> kStyleFields[] = {
    {"font", [](TextStyle& s, const Json& v) { s.font = v.Text(); }},
    {"fontSize", [](TextStyle& s, const Json& v) { s.size = v.Number(s.size); }},
    {"textColor", [](TextStyle& s, const Json& v) { s.color = v.Rgba(); }},
    {"outline", [](TextStyle& s, const Json& v) { s.outline = v.Number(); }},
    {"outlineColor", [](TextStyle& s, const Json& v) { s.outlineColor = v.Rgba(); }},
    {"align", [](TextStyle& s, const Json& v) { s.align = Choose(v, kAligns); }},
    {"verticalAlign", [](TextStyle& s, const Json& v) { s.verticalAlign = Choose(v, kVerticalAligns); }},
};

// The style is a copy, so the changes of one widget don't reach the style that the caller passes
// to others.
TextStyle OwnStyle(Fields& fields, TextStyle style) {
    fields.Apply(kStyleFields, style);
    return style;
}

// Which frames exist depends on the sheets that are currently loaded, so an unknown frame doesn't fail the file.
std::string FrameName(const Json& value) {
    std::string name = value.Text();
    // An empty name gives no warning, so frames such as "pressed" or "disabled" can be left out.
    if (!name.empty() && !PeekFrame(name)) value.Warn("no loaded sheet has \"" + name + '"');
    return name;
}

// A picture fills the given size: cut in nine when a centre is known, otherwise stretched as a whole.
template <class T>
void Fit(T& widget, const Frame& frame, Fields& fields) {
    const Json size = fields["size"];
    // Without a size the widget keeps the one it has. "centre" and "sliced" are then not read
    // here, so on an image they count as unknown keys.
    if (!size) return;
    const std::optional<Rect> centre = fields["centre"].Area();
    // A centre from the layout or from the frame makes slicing the default, and "sliced" overrules
    // it: false stretches the picture in spite of a centre.
    if (fields["sliced"].Flag(centre || frame.centre)) {
        // The centre is empty here when only the frame has one or when "sliced" alone asked for
        // the cut.
        widget.Slice(size.Extent(), centre);
    } else {
        widget.Stretch(size.Extent());
    }
}

template <class T>
Ref<T> PanelOfKind(Fields& fields) {
    const Ref<T> panel = create<T>(fields["size"].Extent());
    panel->SetFill(fields["fill"].Rgba(kTransparent));
    panel->SetBackground(FrameName(fields["frame"]), fields["centre"].Area());
    return panel;
}

// All makers share one signature so that they fit into kKinds. Those without a text style leave
// the parameter unnamed and don't read the style keys.
Ref<Widget> MakePanel(Fields& fields, const TextStyle&) {
    return PanelOfKind<Panel>(fields);
}

Ref<Widget> MakeImage(Fields& fields, const TextStyle&) {
    const Ref<ImageView> image = create<ImageView>(FrameName(fields["frame"]));
    // A "file" replaces the "frame" when both are given. This must come before Fit, which looks
    // for a centre in the frame that is finally shown.
    if (const Json file = fields["file"]) image->SetFrame(LoadPicture(file.Text()));
    image->SetFlipped(fields["flipped"].Flag());
    Fit(*image, image->GetFrame(), fields);
    return image;
}

Ref<Widget> MakeButton(Fields& fields, const TextStyle& inherited) {
    const Ref<Button> button = create<Button>(FrameName(fields["frame"]), FrameName(fields["pressed"]));
    button->SetFrame(FrameName(fields["disabled"]), Button::kDisabled);
    // The frame in the background at this moment decides whether the button is sliced, so its
    // frames are set before.
    Fit(*button, button->Background().GetFrame(), fields);
    button->SetTitle(fields["title"].Text(), OwnStyle(fields, inherited));
    return button;
}

Ref<Widget> MakeText(Fields& fields, const TextStyle& inherited) {
    TextStyle style = OwnStyle(fields, inherited);
    // Overwritten even when there is no "size", so an area in the inherited style never carries
    // over.
    style.area = fields["size"].Extent();
    return create<Text>(fields["text"].Text(), std::move(style));
}

Ref<Widget> MakeStripText(Fields& fields, const TextStyle&) {
    const Json cell = fields["cell"];
    if (!cell) cell.Fail("is missing");
    const Json first = fields["first"];
    const std::string letter = first.Text("0");
    // This counts bytes, so a letter outside ASCII fails too: in UTF-8 an é has two.
    if (letter.size() != 1) first.Fail("must be one character");
    return create<Text>(fields["text"].Text(), GlyphStrip{fields["file"].Text(), cell.Extent(), letter[0]});
}

Ref<Widget> MakeBar(Fields& fields, const TextStyle&) {
    // A bar without "percent" is full, unlike the slider, which names no default of its own.
    const Ref<LoadingBar> bar = create<LoadingBar>(FrameName(fields["frame"]), fields["percent"].Number(100));
    Fit(*bar, bar->GetFrame(), fields);
    return bar;
}

Ref<Widget> MakeSlider(Fields& fields, const TextStyle&) {
    const Ref<Slider> slider =
        create<Slider>(FrameName(fields["frame"]), FrameName(fields["bar"]), FrameName(fields["knob"]));
    // The slider is created first because the size it then has serves as the default.
    slider->SetSize(fields["size"].Extent(slider->GetSize()));
    slider->SetPercent(fields["percent"].Number());
    return slider;
}

// Fields are applied in the order of this table and not of the file, so the limit, the password
// mode and the numeric mode are in place before the text is set.
const Field<EditBox> kEditFields[] = {
    {"limit", [](EditBox& w, const Json& v) { w.SetLimit(static_cast<size_t>(v.IntegerIn(1, 1000))); }},
    {"password", [](EditBox& w, const Json& v) { w.SetPassword(v.Flag()); }},
    {"numeric", [](EditBox& w, const Json& v) { w.SetNumeric(v.Flag()); }},
    {"text", [](EditBox& w, const Json& v) { w.SetText(v.Text()); }},
};

Ref<Widget> MakeEditBox(Fields& fields, const TextStyle& inherited) {
    TextStyle style = OwnStyle(fields, inherited);
    const Ref<EditBox> box =
        create<EditBox>(fields["size"].Extent(), style, FrameName(fields["frame"]), fields["centre"].Area());
    // From here on the style is the placeholder's. It keeps the font and size of the box, and its
    // default colour is the text colour at half the opacity.
    style.color = fields["placeholderColor"].Rgba(style.color.WithOpacity(style.color.a / 2));
    box->SetPlaceholder(fields["placeholder"].Text(), std::move(style));
    fields.Apply(kEditFields, *box);
    return box;
}

const Field<ScrollView> kScrollFields[] = {
    {"direction", [](ScrollView& w, const Json& v) { w.SetDirection(Choose(v, kDirections)); }},
    {"bounce", [](ScrollView& w, const Json& v) { w.SetBounces(v.Flag()); }},
};

Ref<Widget> MakeScrollView(Fields& fields, const TextStyle&) {
    const Ref<ScrollView> view = PanelOfKind<ScrollView>(fields);
    fields.Apply(kScrollFields, *view);
    view->SetContentSize(fields["contentSize"].Extent());
    return view;
}

Ref<Widget> MakeListView(Fields& fields, const TextStyle&) {
    const Ref<ListView> list = PanelOfKind<ListView>(fields);
    // ScrollView must be named: the table and the list would otherwise suggest two different types
    // for T, and the call wouldn't compile.
    fields.Apply<ScrollView>(kScrollFields, *list);
    // "contentSize" is not read for a list, so there it counts as an unknown key.
    list->SetMargin(fields["margin"].Number());
    return list;
}

using Maker = Ref<Widget> (*)(Fields&, const TextStyle&);
constexpr std::pair<std::string_view, Maker> kKinds[] = {
    {"panel", MakePanel},       {"image", MakeImage},   {"button", MakeButton}, {"text", MakeText},
    {"strip", MakeStripText},   {"bar", MakeBar},       {"slider", MakeSlider}, {"edit", MakeEditBox},
    {"scroll", MakeScrollView}, {"list", MakeListView},
};

}  // namespace

Ref<Widget> MakeWidget(Fields& fields, const TextStyle& style) {
    if (const Json kind = fields["kind"]) return Choose(kind, kKinds)(fields, style);
    // The order decides: an object with both "text" and "frame" becomes a text, and its "frame"
    // stays unasked. One that has only a "file" becomes a panel, so a picture from a file needs
    // its "kind".
    if (fields["text"]) return MakeText(fields, style);
    if (fields["frame"]) return MakeImage(fields, style);
    return MakePanel(fields, style);
}

// The object holds nothing but style keys, so leftovers can fail at once. OwnStyle can't do that,
// because its fields also contain the widget's other keys.
TextStyle Restyled(TextStyle style, const Json& changes) {
    Fields fields(changes);
    fields.Apply(kStyleFields, style);
    fields.FailUnasked("style");
    return style;
}

}  // namespace engine
