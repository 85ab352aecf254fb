#pragma once

#include <string>

#include "client/ui/framework/widgets.h"
#include "common/protocol/chat_server.h"

// A row of the chat window, which shows one message after another. Its height follows the text.
class ChatMsgInfo {
public:
    explicit ChatMsgInfo(engine::Widget& layout);  // of "res/chat_talk.ExportJson", which outlives it

    void SetMsg(const SChatMsgInfo& message, uint8_t channel);
    void Hide() { m_row.SetVisible(false); }

    engine::Widget& Row() const { return m_row; }
    const SChatMsgInfo& Message() const { return m_message; }  // the latest that it has shown

private:
    void ShowTitle(uint8_t channel, bool isOwn);
    void ShowText(const std::string& text);

    engine::Widget& m_row;
    CWidgets m_widgets;
    SChatMsgInfo m_message;
};
