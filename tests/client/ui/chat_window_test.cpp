/*
 * Drives the chat window with lines that arrive from the chat server and with text that the player
 * types. Hear delivers a line to a channel and waits until the client has it, Write puts text into
 * the visible box and presses the button. The tests then compare what the window shows with the
 * unread count that the chat itself keeps, which goes on counting while the window is closed.
 * SetUp joins the chat first, as without it no line would arrive.
 */
#include "client/systems/family_client.h"
#include "common/world/game_host.h"
#include "engine/widgets/edit_box.h"
#include "tests/client/ui/hub_test.h"

using engine::EditBox;
using engine::Node;

namespace {

class ChatWindowTest : public HubTest {
protected:
    static constexpr uint64_t kMira = 7;

    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(HubTest::SetUp());
        ASSERT_TRUE(JoinChat());
    }

    // As the chat server sends it.
    bool Hear(uint8_t channel, const std::string& text, uint32_t time = GetServerTime()) {
        SChatMsgInfo line{"Mira", kMira, 9, time, text, 0, 0, 101, "Owls"};
        // Message ids go up by one within a channel: after 4 comes 5. Waiting for this id proves
        // that this very line has arrived and not an earlier one.
        const uint32_t id = App()->Chat()->GetChannel(channel)->lastMessageId + 1;
        servers.SendChat(kRole, Bytes(chat2c::kMessages, SChatBatch{channel, id, {line}}));
        return Await([&] { return App()->Chat()->GetChannel(channel)->lastMessageId == id; }) && Settle();
    }
    bool Open() { return OpenWindow(kFuncChat) && Settle(); }
    static EditBox& Box() {
        // The window has two areas with an input box each, under the same tag. The box of the area
        // that is visible now is the one that counts.
        const Node* area = FindWindow(kFuncChat)->Find(9);
        return *FindWindow(kFuncChat)->Find(area->IsVisible() ? 9 : 8)->Find<EditBox>(30);
    }
    void Write(const std::string& text) {
        Box().SetText(text);
        TapText("chat_label_1");
        Settle();
    }
};

TEST_F(ChatWindowTest, ItShowsWhatWasSaidBeforeItOpenedAndKeepsNothingUnread) {
    GetUser()->chat.startTime = GetServerTime();
    // 86401 seconds are one more than a day. The other text looks like markup and a format, and
    // has to appear letter for letter.
    ASSERT_TRUE(Hear(kChatWorld, "yesterday's news", GetServerTime() - 86401) && Hear(kChatWorld, "#red|plain|%s"));
    // A whisper of the same age as the old world line is kept, as the private tab shows below.
    ASSERT_TRUE(Hear(kChatPrivate, "psst", GetServerTime() - 86401) && Open());
    EXPECT_TRUE(Shows("#red|plain|%s"));
    EXPECT_FALSE(Shows("yesterday's news") || Picture("font_224.png"));

    App()->Chat()->ClearUnreadCount();
    ASSERT_TRUE(Hear(kChatWorld, "news"));
    EXPECT_TRUE(Shows("news"));
    // A line in the channel on display counts as read at once, one in another channel does not.
    EXPECT_EQ(App()->Chat()->GetUnreadCount(), 0);
    ASSERT_TRUE(Hear(kChatFamily, "elsewhere"));
    EXPECT_EQ(App()->Chat()->GetUnreadCount(), 1);

    ASSERT_TRUE(TapText("char_label_68_1"));
    EXPECT_TRUE(Shows("psst"));
    EXPECT_FALSE(Shows("news"));
    Open();  // drops the former one
    EXPECT_TRUE(Shows("news"));
    OpenWindow(kFuncMail);
    // The window gives way to the mail within a frame. The family's line is still unread, so the
    // mark is back.
    Frame();
    EXPECT_FALSE(FindWindow(kFuncChat));
    EXPECT_TRUE(Picture("font_224.png"));
    ASSERT_TRUE(Hear(kChatWorld, "later"));
    // One from the family and one from the world, which nobody is looking at any more.
    EXPECT_EQ(App()->Chat()->GetUnreadCount(), 2);
}

TEST_F(ChatWindowTest, ASendersCardLeadsToAWhisperOrSilencesHim) {
    ASSERT_TRUE(Open() && Hear(kChatWorld, "hello") && TapText("hello") && TapText("chat_label_25"));
    Pass(200);
    EXPECT_EQ(App()->Chat()->GetPrivateId(), kMira);
    EXPECT_TRUE(Shows("Mira"));
    EXPECT_FALSE(Shows("hello"));
    Write("psst");
    ASSERT_TRUE(Shows("psst") && TapText("psst"));
    EXPECT_FALSE(Shows("chat_label_26"));  // the player's own line

    // Back in the world channel the same card is used to silence the sender.
    ASSERT_TRUE(TapText("char_label_66_1") && TapText("hello") && TapText("chat_label_26"));
    Pass(200);
    EXPECT_FALSE(Shows("hello"));
    App()->Chat()->ClearUnreadCount();
    ASSERT_TRUE(Hear(kChatFamily, "can you hear me"));
    // A silenced sender adds nothing to the unread count, whatever the channel.
    EXPECT_EQ(App()->Chat()->GetUnreadCount(), 0);

    ASSERT_TRUE(TapText("UI_CHATBLACK") && Shows("ID:7") && TapText("chat_label_16"));
    FindWindow(kFuncChatBlockList)->CloseUI();
    Pass(100);
    // Silencing only hid the old line: it returns once the sender is taken off the list.
    EXPECT_TRUE(Shows("hello"));
}

TEST_F(ChatWindowTest, ARefusedChannelOrWordLeavesAllAsItWas) {
    ASSERT_TRUE(Open() && Hear(kChatWorld, "hello"));
    GetUser()->data.level = 60;
    for (const auto& [tab, refusal] :
         {std::pair("char_label_67_1", "CHAT_NOT_FAMILY"), {"CHAT_COUNTRY_TITLE", "CHAT_NOT_JION_COUNTRY"}}) {
        ASSERT_TRUE(TapText(tab) && Settle());
        EXPECT_EQ(BoxText(), LanStringFind(refusal));
        // The refused tab was never entered, so the former channel is still there behind the box.
        EXPECT_TRUE(TapBox() && Shows("hello"));
    }

    // A player who is removed from the family while reading its channel is also led back.
    GetUser()->family.id = 1001;
    ASSERT_TRUE(Hear(kChatFamily, "among us") && TapText("char_label_67_1"));
    // News of the family alone changes nothing while the player still belongs to one. The same
    // event with the id at 0 leads him out.
    Broadcast(CEV_FAMILY_OWN);
    ASSERT_TRUE(Shows("among us") && !Shows("hello"));
    GetUser()->family.id = 0;
    Broadcast(CEV_FAMILY_OWN);
    EXPECT_EQ(BoxText(), LanStringFind("CHAT_NOT_FAMILY"));
    EXPECT_TRUE(TapBox() && Settle() && Shows("hello"));

    // Another family has its own secrets.
    GetUser()->family.id = 1002;
    ASSERT_TRUE(TapText("char_label_67_1"));
    Broadcast(CEV_FAMILY_OWN);
    // Neither the world's line nor that of the former family may appear in the new one's channel.
    EXPECT_FALSE(Shows("hello") || Shows("among us"));
}

TEST_F(ChatWindowTest, WhatCannotBeSentStaysInItsBox) {
    ASSERT_TRUE(Open());
    // A refusal has three parts: the text stays for another try, a box gives the reason, and that
    // box can be closed.
    const auto expectRefusal = [this](const std::string& text, const std::string& why) {
        Write(text);
        EXPECT_EQ(Box().GetText(), text);
        EXPECT_EQ(BoxText(), why);
        EXPECT_TRUE(TapBox());
    };
    // The spaces do not hide the forbidden word.
    expectRefusal("a d m i n", LanStringFind("CHAT_NOT_ALOEND"));
    Write("well met");
    // An accepted text leaves the box empty. It also starts the pause that the next line runs
    // into.
    EXPECT_EQ(Box().GetText(), "");
    expectRefusal("too soon", LanStringFind("CHAT_NOT_COOL"));
    ASSERT_TRUE(TapText("char_label_68_1"));
    expectRefusal("to nobody", LanStringFind("CHAT_NO_TARGET"));
    App()->Chat()->SetPrivateInfo(kMira, "Mira");
    // Comes last, because nothing can be sent once the link is gone.
    App()->Chat()->Shutdown();
    expectRefusal("into the void", LanStringFind("CHAT_NO_LINK"));
}

}  // namespace
