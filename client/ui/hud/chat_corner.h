#pragma once

#include "engine/text/label.h"
#include "engine/tree/layer.h"

// The chat button at the bottom right, with the number of unread messages on it and the newest one beside it.
// It hides when it has opened the chat, and the chat window shows it again.
class CChatCorner : public engine::Layer {
public:
    CChatCorner();

private:
    void reciveChatTime(float);
    void SetChatNotRead(int count, const std::string& newest);
    void OpenChat();

    engine::Label* m_unread = nullptr;
    engine::Node* m_strip = nullptr;
    engine::Label* m_newest = nullptr;
    int m_count = 0;
};
