/*
 * Wraps one label in a widget and keeps the two in step. A change goes to the label first; then
 * the widget takes the label's size and places the label again by its style's anchor.
 */
#include "engine/widgets/text.h"

namespace engine {

Text::Text(std::string text, TextStyle style) : Text(create<Label>(std::move(text), std::move(style))) {
}

Text::Text(std::string text, const GlyphStrip& strip) : Text(create<Label>(std::move(text), strip)) {
}

Text::Text(const Ref<Label>& label) : m_label(AddPart(label)), m_firstText(label->GetText()) {
    // No override of a derived class can run while this base is being constructed.
    Text::adaptRenderers();
}

void Text::SetText(std::string text) {
    // An equal text leaves a size that was set by hand untouched.
    if (text == GetText()) return;
    m_label->SetText(std::move(text));
    adaptRenderers();
}

void Text::SetStyle(TextStyle style) {
    m_label->SetStyle(std::move(style));
    adaptRenderers();
}

void Text::initRenderer() {
    Widget::initRenderer();
    adaptRenderers();
}

void Text::adaptRenderers() {
    SetSize(m_label->GetSize());
    PlaceLabel();
}

void Text::onResized() {
    Widget::onResized();
    PlaceLabel();
}

void Text::PlaceLabel() {
    const Vec2 anchor = Style().Anchor();
    m_label->Place(At(GetSize().At(anchor)).Anchor(anchor));
}

Ref<Widget> Text::cloneSelf() const {
    const Ref<Text> copy = create<Text>(m_label->CopyOfText());
    copy->m_firstText = m_firstText;
    return copy;
}

}  // namespace engine
