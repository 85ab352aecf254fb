#include "client/ui/framework/message_frame.h"

#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/widgets.h"
#include "engine/pictures/nine_slice.h"
#include "engine/tree/layer.h"

using namespace engine;

Node& PutMessageFrame(Node& box, const char* frame, bool darkPanel) {
    if (darkPanel) box.Put<ColorLayer>(At(box.Middle()).Anchor(kMiddle), Color{50, 50, 50, 200}, Size{380, 232});
    return box.Put<NineSlice>(At(box.Middle()), frame, kMessageSize);
}

void SetMessageText(CGameRichLabel& label, const std::string& text, float fontSize) {
    constexpr Vec2 kTextMiddle{200, 160};
    constexpr Size kRoom{308, 130};
    constexpr float kSmallest = 14;
    label.setText(text, {252, 255, 255}, MyFont, fontSize, kRoom.width, 0);
    while (label.GetHeight() > kRoom.height && fontSize > kSmallest) label.setFontSize(fontSize -= 2);
    label.SetPosition(kTextMiddle - Vec2{label.GetWidth() / 2, label.GetHeight() / 2});
}

Button& PutMessageButton(Node& frame, float x) {
    auto& button = frame.Put<Button>(At(0, 0), "button_47.png", "button_47_s.png");
    button.Stretch({button.Width() * 1.6f, button.Height() * 1.43f});
    button.SetPosition({x, button.Height() / 2 + 20});
    return button;
}

void SetCaption(Button& button, const std::string& caption, const TextStyle& style) {
    button.SetTitle(caption, style.Outlined());
    FitWidth(button.Title(), button.Width() - 20);
}
