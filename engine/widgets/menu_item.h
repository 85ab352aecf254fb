#pragma once

#include <string_view>

#include "engine/widgets/widget.h"

namespace engine {

// A button whose looks can be any nodes. It can be touched from the start. A menu is simply the node that holds some.
//
// It takes the size of its normal look, which is drawn darker while pressed when there is no other look. The looks
// become parts of the item, so it can't be cloned.
class MenuItem : public Widget {
public:
    explicit MenuItem(const Ref<Node>& normal, const Ref<Node>& pressed = nullptr);
    explicit MenuItem(std::string_view normalFrame, std::string_view pressedFrame = {});

protected:
    void onStateChanged() override;
    Ref<Widget> cloneSelf() const override { return nullptr; }

private:
    Node* AddLook(const Ref<Node>& look);

    const Ref<Node> m_normal;
    const Ref<Node> m_pressed;  // may be null
    const Color m_normalColor;
};

}  // namespace engine
