#pragma once

#include "engine/text/label.h"
#include "engine/tree/layer.h"

// The chat button at the bottom right, with the number of unread messages on it, and the newest message. That one
// extends to the left from its lower right corner, which the owner puts where it covers no name. While the chat is
// open, the HUD hides its own.
class CChatCorner : public engine::Layer {
public:
    CChatCorner(float buttonY, engine::Vec2 messageCorner, float longestMessage);

private:
    void reciveChatTime(float);
    void SetChatNotRead(int count, const std::string& newest);
    void OpenChat();

    engine::Label* m_unread = nullptr;
    engine::Node* m_strip = nullptr;
    engine::Label* m_newest = nullptr;
    const float m_longestMessage;
    int m_count = 0;
};
