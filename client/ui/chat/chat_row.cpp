/*
 * Fills the widgets of one row with a chat message, and can do so again with another one. SetMsg
 * stores the message first, because ShowTitle reads the name and the id from that copy. The title
 * is then laid out from left to right, and the row is sized by its text, so the row's height is
 * right only after SetMsg. As rows are used again, colours and frames are also set back to their
 * plain values.
 */
#include "client/ui/chat/chat_row.h"

#include <algorithm>

#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/user_head.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/time.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kContent = 1, kText = 2, kBubble = 18, kHead = 21, kNote = 23, kTitleBar = 24,
    kTime = 25, kId = 26, kName = 27, kChannel = 136,
};
// clang-format on

constexpr float kTextSize = 22;
constexpr float kTextWidth = 380;
constexpr float kSmallestHeight = 90;
constexpr float kHighestLine = 40;  // of text that the smallest row has room for
constexpr float kNameWidth = 190;

constexpr Color kOwnWhisper{71, 255, 0};
constexpr Color kWhisper{122, 84, 20};
constexpr Color kWords{98, 73, 38};

const char* ChannelKey(uint8_t channel) {
    switch (channel) {
        case kChatWorld:
            return "UI_CHAT_CHANNEL_WORLD";
        case kChatFamily:
            return "UI_CHAT_CHANNEL_FAMILY";
        case kChatPrivate:
            return "UI_CHAT_CHANNEL_PRIVATE";
        // Covers kChatCountry, and any value that has no case of its own.
        default:
            return "UI_CHAT_CHANNEL_COUNTRY";
    }
}

// Takes x as the left edge and counts the scale: a node 200 wide at x 50 with a scale of 0.5 ends
// at 150.
float RightEdge(const Node& node) {
    return node.Position().x + node.Width() * node.Scale().x;
}

}  // namespace

ChatMsgInfo::ChatMsgInfo(Widget& layout) : m_row(layout), m_widgets(&layout) {
    // Wrapping at a fixed width makes long texts grow in height, which ShowText then measures.
    m_widgets.Get<Text>(kText).SetStyle(TextStyle(kTextSize).Wrapped(kTextWidth));
}

void ChatMsgInfo::SetMsg(const SChatMsgInfo& message, uint8_t channel) {
    m_message = message;
    const bool isOwn = GetUser() && message.senderId == GetUser()->GetDbId();
    const bool isWhisper = channel == kChatPrivate;
    const qo_lib::QoTime time(static_cast<time_t>(message.time));
    m_widgets.SetText(kTime, FormatText("%d:%02d:%02d", time.hour, time.minute, time.second));
    m_widgets.Get<ImageView>(kHead).SetFrame(UserHeadFrame(message.head));

    Text& note = m_widgets.Get<Text>(kNote);
    // A whisper shows its direction where other messages show the sender's level.
    note.SetText(!isWhisper ? LevelText(message.senderLevel)
                            : LanStringFind(isOwn ? "UI_CHAT_SEND_TO" : "UI_CHAT_TALK_TO_ME"));
    note.SetColor(isWhisper && isOwn ? kOwnWhisper : kWhite);
    m_widgets.Get(kText).SetColor(!isWhisper ? kWords : isOwn ? kOwnWhisper : kWhisper);
    m_widgets.Get<ImageView>(kBubble).SetFrame(isWhisper && isOwn ? "chat_bubble_own.png" : "chat_bubble.png");

    ShowTitle(channel, isOwn);
    ShowText(message.text);
    m_row.SetVisible(true);
}

// Channel, name and id follow each other on a bar that is as long as all three.
void ChatMsgInfo::ShowTitle(uint8_t channel, bool isOwn) {
    constexpr float kNameGap = 4;
    constexpr float kGap = 10;
    constexpr float kBarPadding = 12;
    // The id has to end a little before the middle of the bubble: for an unscaled one at x 100
    // that is 400 wide, at 500 - 200 - 24 = 276.
    const float end = RightEdge(m_widgets.Get(kBubble)) - m_widgets.Get(kBubble).Width() / 2 - 2 * kBarPadding;
    m_widgets.SetText(kChannel, LanStringFind(ChannelKey(channel)));
    m_widgets.SetText(kName, m_message.senderName);
    FitWidth(m_widgets.Get(kName), kNameWidth);
    // Each part starts at the right edge of the one before it, so the name needs its text and its
    // final width before the id is placed.
    m_widgets.Get(kName).SetX(RightEdge(m_widgets.Get(kChannel)) + kNameGap);
    m_widgets.SetText(kId, isOwn ? "" : FormatText("ID:%llu", m_message.senderId));
    m_widgets.Get(kId).SetX(RightEdge(m_widgets.Get(kName)) + kGap);
    // A long channel and name can leave no room before the end, and the width to fit must stay
    // above 0.
    FitWidth(m_widgets.Get(kId), std::max(1.f, end - m_widgets.Get(kId).Position().x));

    ImageView& bar = m_widgets.Get<ImageView>(kTitleBar);
    // Own messages show no id, so their bar ends after the name.
    bar.SetSize({RightEdge(m_widgets.Get(isOwn ? kName : kId)) + kBarPadding - bar.Position().x, bar.Height()});
}

void ChatMsgInfo::ShowText(const std::string& text) {
    constexpr float kRowGap = 4;
    Node& words = m_widgets.Get(kText);
    m_widgets.SetText(kText, text);
    // Text up to 40 high fits the smallest row of 90. Text 100 high gives 90 + 100 - 40 = 150.
    const float height = std::max(kSmallestHeight, kSmallestHeight + words.Height() - kHighestLine);
    m_row.SetSize({m_row.Width(), height});
    m_widgets.Get(kBubble).SetSize({m_widgets.Get(kBubble).Width(), height - kRowGap});
    // Positions count from the bottom of the row, so the content has to rise with the height to
    // stay at the top.
    m_widgets.Get(kContent).SetY(height);
}
