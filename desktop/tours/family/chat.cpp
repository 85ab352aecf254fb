// The chat: what is said to all, to the family and to one alone, and what one does not want to hear.

#include "desktop/touring/tour.h"
#include "desktop/tours/family/steps.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

// Speaks in the world's channel, whispers to one player, blocks and unblocks him, then turns to
// the family and to a channel that is refused. The helpers between opening and closing share one
// open window, and Whisper has to run before BlockAndUnblock, which taps the line that it waits
// for.
const Target kChat = Window(kFuncChat);
const Target kBlocked = Window(kFuncChatBlockList);

// The text counts as said once the window shows it. A text already in view would satisfy this at
// once, so each call uses a different one.
void Say(Tour& tour, const char* text) {
    tour.Type(kChat.Kind<engine::EditBox>(), text);
    tour.Tap("chat_label_1");
    tour.Expect(kChat.Text(text));
}

void OpenChat(Tour& tour) {
    tour.Tap(Screen().Picture("font_224.png"));
    tour.Expect(kChat);
}

void CloseChat(Tour& tour) {
    tour.Tap(kChat.Picture("button_23.png"));
    tour.ExpectNo(kChat);
}

void Whisper(Tour& tour) {
    tour.Tap(kChat.Text("Frostbeard"));
    tour.Picture("chat-card");
    tour.Tap("chat_label_25");
    tour.Expect(kChat.Text("Frostbeard"));
    Say(tour, "Is the tower worth the climb?");
    tour.Expect("UI_CHAT_TALK_TO_ME");
    tour.Picture("chat-whisper");
}

void BlockAndUnblock(Tour& tour) {
    tour.Tap(kChat.Text("UI_CHAT_TALK_TO_ME"));
    tour.Tap("chat_label_26");
    tour.ExpectNo(kChat.Text("UI_CHAT_TALK_TO_ME"));
    tour.Picture("chat-blocked");
    tour.Tap("UI_CHATBLACK");
    tour.Picture("block-list");
    tour.Tap(kBlocked.Text("chat_label_16"));
    tour.Expect(kBlocked.Text("UI_CHAT_BLACK_NONE"));
    tour.Tap(kBlocked.Picture("button_23.png"));
    tour.ExpectNo(kBlocked);
    // Blocking has only hidden the line: it is back once the block list is empty.
    tour.Expect(kChat.Text("UI_CHAT_TALK_TO_ME"));
}

}  // namespace

void TalkToOthers(Tour& tour) {
    OpenChat(tour);
    tour.Picture("chat-world");
    Say(tour, "Well met! Who wants cake? There is plenty of it.");
    tour.Picture("chat-said");
    Whisper(tour);
    BlockAndUnblock(tour);

    tour.Tap("char_label_67_1");
    tour.Expect(kChat.Text("UI_CHAT_CHANNEL_FAMILY"));
    tour.Wait(5s);
    Say(tour, "Good evening, family");
    tour.Picture("chat-family");
    tour.Tap("CHAT_COUNTRY_TITLE");
    tour.Expect("CHAT_NOT_JION_COUNTRY");
    tour.Picture("chat-no-camp");
    tour.Tap("BUTTON_OK");
    // The refused channel has not taken the place of the family's, whose line is still in view.
    tour.Expect(kChat.Text("Good evening, family"));

    CloseChat(tour);
    OpenChat(tour);
    // The window was closed on the family's channel, yet it shows the world's line again when
    // reopened.
    tour.Expect(kChat.Text("Well met! Who wants cake? There is plenty of it."));
    CloseChat(tour);
}

}  // namespace desktop
