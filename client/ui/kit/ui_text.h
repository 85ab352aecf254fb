#pragma once

#include <string>

#include "client/ui/framework/ui_constants.h"
#include "engine/widgets/text.h"

namespace engine {
class EditBox;
}
class CGameRichLabel;

// The text that a window makes in code; anchored in its middle, and as large as its text or its dimensions.
// Its outline is part of its style, and fades with it.
//
//     row.Put<CGameUiText>(At(20, 30).Anchor(kLeft), hero.name, TextStyle(24, kTipColor).Outlined());
class CGameUiText : public engine::Text {
public:
    explicit CGameUiText(std::string text = {}, engine::TextStyle style = {});

    // Dimensions without a width are none; without a height they are as high as the lines.
    static engine::Ref<CGameUiText> create(std::string text, std::string font = MyFont, float fontSize = 22,
                                           engine::Size dimensions = {}, engine::Align across = engine::Align::kLeft,
                                           engine::VerticalAlign down = engine::VerticalAlign::kTop);

    void setDimensions(float width, float height);
    void enableOutline(engine::Color color = engine::kBlack, float width = 1);
    void setHorizontalAlignment(engine::Align across);
    void setVerticalAlignment(engine::VerticalAlign down);

protected:
    engine::Ref<engine::Widget> cloneSelf() const override;
};

// Gives a text the size, colour and place of one of a layout.
void TextCopy(CGameUiText& text, const engine::Text& sample);
void TextCopy(CGameRichLabel& label, const engine::Text& sample);

// Asks the player to write, while nothing stands in the field.
void InviteTyping(engine::EditBox& field, engine::Color color = {247, 248, 28});

// Wraps a text at the room's width, and sets it smaller until its lines fit the height.
void FitText(engine::Text& text, engine::Size room);
