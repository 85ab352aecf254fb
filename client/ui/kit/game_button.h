#pragma once

#include <optional>
#include <string>

#include "engine/widgets/button.h"

// A button whose picture is cut in nine, and whose picture and title can have their own positions. Without one, each
// stands at the button's anchor, as far as it stays inside.
class CGameButton : public engine::Button {
public:
    using Button::Button;

    void setTitleTTFForState(std::string title, std::string font, float fontSize, State state);
    void setSize(engine::Size size);  // permanently, whatever picture or title it gets
    void setBackImagePosition(engine::Vec2 position);
    void setTitlePosition(engine::Vec2 position);

    void onEnter() override;

protected:
    void needsLayout() override;

private:
    engine::Vec2 DefaultPosition(const Node& part) const;

    std::optional<engine::Vec2> m_backgroundPosition;
    std::optional<engine::Vec2> m_titlePosition;
};
