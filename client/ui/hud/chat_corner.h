#pragma once

#include "engine/text/label.h"
#include "engine/tree/layer.h"

// The chat button at the bottom right, with the number of unread messages on it and the newest one beside it. The
// heights are those of the button and of the message above the screen's foot. While the chat is open, the HUD hides
// its own.
class CChatCorner : public engine::Layer {
public:
    explicit CChatCorner(float buttonY = 45, float messageY = 12);

private:
    void reciveChatTime(float);
    void SetChatNotRead(int count, const std::string& newest);
    void OpenChat();

    engine::Label* m_unread = nullptr;
    engine::Node* m_strip = nullptr;
    engine::Label* m_newest = nullptr;
    int m_count = 0;
};
