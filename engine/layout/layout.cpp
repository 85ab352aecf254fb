/*
 * Turns layout files into widget trees. LoadLayout looks up the parsed JSON by file name and
 * parses it again when the stamp differs. Build then walks the objects recursively: it makes a
 * widget, applies the common fields, places it in its parent and passes its style down to the
 * children. Only when the whole tree is built is the JSON asked whether it is good, and a bad one
 * leaves the cache together with its tree.
 */
#include "engine/layout/layout.h"

#include <map>
#include <memory>

#include "engine/base/lasting.h"
#include "engine/layout/kinds.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/services/files.h"

namespace engine {
namespace {

constexpr std::pair<std::string_view, Vec2> kAnchors[] = {
    {"bottomLeft", kBottomLeft}, {"bottom", kBottom}, {"bottomRight", kBottomRight}, {"left", kLeft},
    {"middle", kMiddle},         {"right", kRight},   {"topLeft", kTopLeft},         {"top", kTop},
    {"topRight", kTopRight},
};

// A value that is no text is read as a point, so an anchor can also lie between the nine named
// ones.
Vec2 AnchorOf(const Json& value) {
    return value.IsText() ? Choose(value, kAnchors) : value.Point();
}

// The alpha becomes the opacity, so a color replaces the opacity that the widget had before.
void SetTint(Widget& widget, Color tint) {
    widget.SetColor(tint);
    widget.SetOpacity(tint.a);
}

const Field<Widget> kWidgetFields[] = {
    {"tag", [](Widget& w, const Json& v) { w.SetTag(v.Integer()); }},
    {"name", [](Widget& w, const Json& v) { w.SetName(v.Text()); }},
    {"anchor", [](Widget& w, const Json& v) { w.SetAnchor(AnchorOf(v)); }},
    {"z", [](Widget& w, const Json& v) { w.SetZ(v.Integer()); }},
    {"scale", [](Widget& w, const Json& v) { w.SetScale(v.Point()); }},
    {"rotation", [](Widget& w, const Json& v) { w.SetRotation(v.Number()); }},
    {"visible", [](Widget& w, const Json& v) { w.SetVisible(v.Flag()); }},
    {"enabled", [](Widget& w, const Json& v) { w.SetEnabled(v.Flag()); }},
    {"touchable", [](Widget& w, const Json& v) { w.SetTouchable(v.Flag()); }},
    {"bright", [](Widget& w, const Json& v) { w.SetBright(v.Flag()); }},
    {"clips", [](Widget& w, const Json& v) { w.SetClips(v.Flag()); }},
    {"color", [](Widget& w, const Json& v) { SetTint(w, v.Rgba()); }},
    {"opacity", [](Widget& w, const Json& v) { w.SetOpacity(static_cast<uint8_t>(v.IntegerIn(0, 255))); }},
};

// A widget without a position stands at the point of its parent that its anchor names.
Vec2 PositionOf(Fields& fields, Vec2 anchor, Size room) {
    // In a parent of 200 by 100, "from" topRight with "at" (-10, -5) gives 200 - 10 and 100 - 5,
    // so (190, 95).
    const Json at = fields["at"];
    const Json from = fields["from"];
    if (!at && !from) return room.At(anchor);
    return room.At(AnchorOf(from)) + at.Point();
}

// Children of a scroll view are placed in its content, whose size can differ from that of the
// view.
Size RoomIn(const Widget& parent) {
    const auto* view = dynamic_cast<const ScrollView*>(&parent);
    return view ? view->ContentSize() : parent.GetSize();
}

Ref<Widget> Build(const Json& object, const Widget* parent, const TextStyle& inherited) {
    Fields fields(object);
    const TextStyle style = Restyled(inherited, fields["style"]);
    const Ref<Widget> widget = MakeWidget(fields, style);
    // This has to come before the fields are applied, so that an anchor in the file still wins.
    if (!parent) widget->SetAnchor(kBottomLeft);
    fields.Apply(kWidgetFields, *widget);
    // The position comes after the fields because it may depend on the anchor that they set.
    widget->SetPosition(PositionOf(fields, widget->Anchor(), parent ? RoomIn(*parent) : Size()));
    // The children are fetched before the check for unasked keys, which has to follow all reads of
    // this object. They are built last, because their places depend on this widget's size.
    const Json children = fields["children"];
    fields.FailUnasked(fields["kind"].Text("widget"));
    for (const Json& child : children.Items()) widget->Add(Build(child, widget.Get(), style));
    return widget;
}

// Only the JSON is cached, not the widgets. So the cache holds no frames, and each tree uses the frames that are loaded
// when it is made.
struct ParsedLayout {
    FileStamp stamp;
    std::unique_ptr<JsonFile> json;
};
using ParsedLayouts = std::map<std::string, ParsedLayout>;

}  // namespace

Ref<Widget> LoadLayout(const std::string& file) {
    // A new file gets an empty entry here, which the missing JSON below marks as not yet parsed.
    ParsedLayout& layout = Lasting<ParsedLayouts>()[file];
    // The stamp is taken before the parse. If the file changes in between, the next call sees a
    // different stamp and parses again.
    if (FileStamp stamp = StampOf(file); !layout.json || layout.stamp != stamp) {
        layout = {std::move(stamp), std::make_unique<JsonFile>(file)};
    }
    Ref<Widget> root = Build(layout.json->Root(), nullptr, {});
    if (layout.json->IsGood()) return root;
    // Without this, an unchanged damaged file would stay in the cache. Now the next call parses it
    // afresh. The reference to the entry is invalid from here on.
    Lasting<ParsedLayouts>().erase(file);
    return nullptr;
}

void ForgetLayouts() {
    Lasting<ParsedLayouts>().clear();
}

}  // namespace engine
