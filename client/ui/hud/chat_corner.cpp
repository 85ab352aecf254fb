/*
 * Polls the chat once a second and shows its unread count on the button and its newest message in
 * a strip beside it. Both the poll and the opening of the chat go through SetChatNotRead, which
 * touches the labels only when their content changes. Opening the window clears the count in the
 * chat client and on the button.
 */
#include "client/ui/hud/chat_corner.h"

#include <algorithm>

#include "client/core/chat/chat_client.h"
#include "client/core/game_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/button.h"

using namespace engine;

namespace {

constexpr float kStripHeight = 30;
constexpr float kStripPadding = 5;
constexpr float kSmallestScale = 0.6f;

CGameChatClt* Chat() {
    return App() ? App()->Chat() : nullptr;
}

}  // namespace

CChatCorner::CChatCorner(float buttonY, Vec2 messageCorner, float longestMessage) : m_longestMessage(longestMessage) {
    auto& button = Put<Button>(At(Width() - 10, buttonY).Anchor(kBottomRight), "button_63.png", "button_63_s.png");
    button.OnTap([this] { OpenChat(); });
    button.Put<Sprite>(At(button.Middle().x, 0).Anchor(kBottom), "font_224.png");
    m_unread =
        &button.Put<Label>(At(button.Middle() + Vec2{0, 8}), "", GlyphStrip{"res/font/add_number.png", {20, 26}, '/'});

    m_strip = &Put<ColorLayer>(At(messageCorner).Anchor(kBottomRight), Color{0, 0, 0, 120}, Size());
    // Cuts off the part of a message that is too long even at the smallest scale.
    m_strip->SetClips(true);
    m_strip->SetVisible(false);
    m_newest = &m_strip->Put<Label>(At(kStripPadding, kStripHeight / 2).Anchor(kLeft), "", TextStyle(28));

    Every(1, &CChatCorner::reciveChatTime);
}

void CChatCorner::reciveChatTime(float) {
    if (Chat()) SetChatNotRead(Chat()->GetUnreadCount(), Chat()->GetPreview());
}

void CChatCorner::SetChatNotRead(int count, const std::string& newest) {
    if (count != m_count) m_unread->SetText(count > 0 ? std::to_string(count) : "");
    m_count = count;

    m_strip->SetVisible(count > 0 && !newest.empty());
    if (newest == m_newest->GetText()) return;
    m_newest->SetText(newest);
    // A long message is made smaller, and what still doesn't fit is cut off.
    const float room = m_longestMessage - 2 * kStripPadding;
    // With 300 for the longest message there is room for 290. A text 400 wide is scaled to 0.725,
    // while one 600 wide stops at 0.6 and is cut. The lower bound of 1 prevents a division by zero
    // for an empty text.
    m_newest->SetScale(std::clamp(room / std::max(m_newest->Width(), 1.f), kSmallestScale, 1.f));
    // Measured after scaling, so the strip closes around the text as it is shown.
    m_strip->SetSize({std::min(m_newest->Box().width + 2 * kStripPadding, m_longestMessage), kStripHeight});
}

// Without a window nothing has been read.
void CChatCorner::OpenChat() {
    if (!OpenWindow(kFuncChat)) return;
    // Without this, the next poll would bring the old number back.
    if (Chat()) Chat()->ClearUnreadCount();
    SetChatNotRead(0, "");
    if (Hud()) Hud()->SetChatBackPos(true);
}
