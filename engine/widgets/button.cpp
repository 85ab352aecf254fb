/*
 * Shows one picture and one caption, chosen by the current state, on an image view and a label
 * that are parts of the button. The setters store what belongs to a state; ShowPicture and
 * ShowTitle then choose from it and fall back on the normal entry. needsLayout runs after them,
 * because it centres what they have just put on display.
 */
#include "engine/widgets/button.h"

#include "engine/pictures/sheets.h"

namespace engine {

Button::Button(std::string_view normalFrame, std::string_view pressedFrame)
    : m_background(AddPart(create<ImageView>(), -1)), m_title(AddPart(create<Label>())) {
    SetTouchable(true);
    SetFrame(normalFrame);
    SetFrame(pressedFrame, kPressed);
}

bool Button::SetFrame(std::string_view name, State state) {
    Frame frame = FindFrame(name);
    if (!frame) return false;
    m_frames[state] = std::move(frame);
    ShowPicture();
    if (state == kNormal && m_background->IsPlain()) SetSize(m_frames[kNormal].GetSize());
    needsLayout();
    return true;
}

Button& Button::Stretch(Size size) {
    m_background->Stretch(size);
    SetSize(size);
    return *this;
}

Button& Button::Slice(Size size, std::optional<Rect> centre) {
    m_background->Slice(size, centre);
    SetSize(size);
    return *this;
}

Button& Button::SetTitle(std::string text) {
    if (text == GetTitle()) return *this;
    // The style is passed by value, so it is copied before the caption that holds it is replaced.
    return SetTitle(std::move(text), m_titles[kNormal]->style);
}

Button& Button::SetTitle(std::string text, TextStyle style, State state) {
    m_titles[state] = Caption{std::move(text), std::move(style)};
    ShowTitle();
    if (!m_frames[kNormal] && m_background->IsPlain()) SetSize(m_title->GetSize());
    needsLayout();
    return *this;
}

void Button::needsLayout() {
    if (!m_background->IsPlain()) m_background->SetSize(GetSize());
    m_background->SetPosition(Middle());
    m_title->SetPosition(Middle());
}

void Button::onResized() {
    Widget::onResized();
    needsLayout();
}

void Button::onStateChanged() {
    Widget::onStateChanged();
    ShowPicture();
    // Without a title of its own, each state shows the normal caption, so the label needs no
    // update.
    if (m_titles[kPressed] || m_titles[kDisabled]) ShowTitle();
    needsLayout();
}

Ref<Widget> Button::cloneSelf() const {
    const Ref<Button> copy = create<Button>();
    copy->m_frames = m_frames;
    copy->m_titles = m_titles;
    // This brings along the fit and whatever picture is on display, perhaps the pressed one.
    // ShowPicture below then chooses again for the copy's own state.
    copy->m_background->CopyPictureFrom(*m_background);
    copy->m_title->SetAnchor(m_title->Anchor());
    copy->m_title->SetScale(m_title->Scale());
    copy->ShowPicture();
    copy->ShowTitle();
    return copy;
}

Button::State Button::CurrentState() const {
    // Being pressed wins over being disabled or not bright.
    if (IsHighlighted()) return kPressed;
    return IsEnabled() && IsBright() ? kNormal : kDisabled;
}

void Button::ShowPicture() {
    const State state = CurrentState();
    const Frame& own = m_frames[state];
    const Frame& normal = m_frames[kNormal];
    m_background->SetFrame(own ? own : normal);

    // A state that was given the very same picture as the normal one counts as having none, so it
    // is still shaded or greyed.
    const bool looksNormal = !own || (own.texture == normal.texture && own.area == normal.area);
    const Color shade = state == kPressed && looksNormal ? kPressedShade : kWhite;
    m_background->SetColor(shade);
    m_title->Node::SetColor(shade);  // a tint over the style's colours
    // A distinct disabled picture already shows the state and keeps its colours. A pressed button
    // that isn't bright turns grey even with its own picture.
    SetGrey(!IsBright() && (state != kDisabled || looksNormal));
}

void Button::ShowTitle() {
    const std::optional<Caption>& own = m_titles[CurrentState()];
    const Caption& caption = own ? *own : *m_titles[kNormal];
    m_title->SetStyle(caption.style);
    m_title->SetText(caption.text);
}

}  // namespace engine
