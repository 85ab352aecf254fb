/*
 * Makes a touchable item out of one or two nodes, which it adopts as centred parts behind its
 * other content. When the highlight changes, it either swaps the two looks or, with a single one,
 * shades that look's colour.
 */
#include "engine/widgets/menu_item.h"

#include "engine/pictures/sprite.h"
#include "engine/widgets/button.h"

namespace engine {

MenuItem::MenuItem(const Ref<Node>& normal, const Ref<Node>& pressed)
    : m_normal(AddLook(normal ? normal : create<Node>())),
      m_pressed(pressed && pressed != normal ? AddLook(pressed) : nullptr),
      m_normalColor(m_normal->GetColor()) {
    SetSize(m_normal->Box().GetSize());
    m_normal->SetPosition(Middle());
    if (m_pressed) {
        m_pressed->SetPosition(Middle());
        m_pressed->SetVisible(false);
    }
    SetTouchable(true);
}

MenuItem::MenuItem(std::string_view normalFrame, std::string_view pressedFrame)
    : MenuItem(Sprite::FromFrame(normalFrame),
               pressedFrame != normalFrame ? Sprite::FromFrame(pressedFrame) : nullptr) {
}

void MenuItem::onStateChanged() {
    Widget::onStateChanged();
    if (m_pressed) {
        m_normal->SetVisible(!IsHighlighted());
        m_pressed->SetVisible(IsHighlighted());
    } else {
        // Always computed from the colour stored at construction, so repeated presses don't darken
        // the look further.
        m_normal->SetColor(IsHighlighted() ? m_normalColor * kPressedShade : m_normalColor);
    }
}

Node* MenuItem::AddLook(const Ref<Node>& look) {
    look->SetAnchor(kMiddle);
    return AddPart(look, -1);
}

}  // namespace engine
