// What a player gets for coming back: the calendar, the seven days' gifts and the experience of an absence.

#include "client/systems/mail_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/hud/offline_exp.h"
#include "client/ui/kit/reward_popup.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

// Drives the sign-in calendar, the seven days' gifts, the binding of a friend and the offer after
// an absence, and checks the user's data as well as the screen. The calendar and the gifts have a
// helper each that takes the reward and leaves the window open, and another that closes it and
// compares with the servers, so the second has to follow the first. The day passed to the taking
// helpers only prefixes the names of the pictures.
const Target kCalendar = Window(kFuncSignIn);
const Target kGifts = Window(kFuncSevenDays);
const Target kBinding = Window(kFuncFriendBind);
const Target kBindSure = Window(kFuncFriendBindSure);

// The count is read before the tap and must grow by exactly one: with 4 signs before, the step
// waits for 5.
void SignIn(Tour& tour, const std::string& day) {
    const int signs = tour.User().signIn.monthCount;
    tour.TapMenu(kFuncSignIn);
    tour.Picture(day + "-calendar");
    tour.Tap(kCalendar.Kind<CGridList>());
    tour.Expect("he has signed in", [&] { return tour.User().signIn.monthCount == signs + 1; });
}

void CloseCalendar(Tour& tour) {
    tour.Tap(kCalendar.Picture("button_23.png"));
    tour.ExpectNo(kCalendar);
    tour.ExpectSameOnServers();
}

// The index is compared with its value before the tap, so a first gift moves it from 0 to 1 and
// the next day's from 1 to 2. Only the reward popup is closed here.
void TakeGift(Tour& tour, const std::string& day) {
    const int gift = tour.User().Get7DayIdx();
    tour.TapMenu(kFuncSevenDays);
    tour.Picture(day + "-gifts");
    tour.Tap("qirilibao_take");
    tour.Expect(Screen().Kind<CGameCardTypeReward>());
    tour.Expect("he has the day's gift", [&] { return tour.User().Get7DayIdx() == gift + 1; });
    tour.Picture(day + "-gift-taken");
    tour.Tap("BUTTON_OK");
    tour.ExpectNo(Screen().Kind<CGameCardTypeReward>());
}

void CloseGifts(Tour& tour) {
    tour.Tap(kGifts.Picture("button_23.png"));
    tour.ExpectNo(kGifts);
    tour.ExpectSameOnServers();
}

}  // namespace

void TakeTheFirstGifts(Tour& tour) {
    SignIn(tour, "first");
    tour.Picture("first-signed");
    tour.Tap("UI_REGISTER_TEXT_GET");
    tour.Picture("first-calendar-signed");
    tour.Tap("UI_REGISTER_RULES");
    tour.Picture("calendar-rules");
    tour.Tap(kCalendar.Text("UI_REGISTER_TEXT_MONTH"));  // a tap anywhere closes them
    CloseCalendar(tour);

    TakeGift(tour, "first");
    tour.Tap(kGifts.Text("qirilibao_17"));
    tour.Picture("third-gift");
    tour.Tap("qirilibao_today");
    // The label's disappearance is the sign that the tap has led back from the other day's gift.
    tour.ExpectNo(kGifts.Text("qirilibao_today"));
    CloseGifts(tour);
}

// The search lies inside the condition, so it can be repeated until the mail has arrived; 0 stands
// for not found yet. Should several mails bear the title, the last one in the list counts.
uint64_t FriendOfTheWelcome(Tour& tour) {
    const std::string title = "TOLD_MAIL_WELCOME";  // its content ends in the number
    uint64_t friendId = 0;
    tour.Expect("a mail names a friend", [&] {
        for (const SMail& mail : SysMail_Clt()->GetMails().mails) {
            // For a content such as "Hello|42" the bar is at 5, so the number is read from 6 and
            // gives 42.
            const size_t at = mail.content.rfind('|') + 1;
            if (mail.title == title) friendId = std::strtoull(&mail.content[at], nullptr, 10);
        }
        return friendId != 0;
    });
    return friendId;
}

// The player's own id and an unknown one must each be refused with their own message before the
// friend's id is accepted. The messages are dismissed in between, and the binding window stays
// open for the next try.
void BindAFriend(Tour& tour, uint64_t friendId) {
    tour.TapMenu(kFuncFriendBind);
    tour.Type(kBinding.Kind<engine::EditBox>(), std::to_string(tour.User().GetDbId()));
    tour.Tap(kBinding.Text("binding_Label_18"));
    tour.Expect("UI_BIND_OWN_ID");
    tour.Tap("BUTTON_OK");
    tour.Type(kBinding.Kind<engine::EditBox>(), "12345");
    tour.Tap(kBinding.Text("binding_Label_18"));
    tour.Expect("UI_BIND_FAIL");
    tour.Tap("BUTTON_OK");

    tour.Type(kBinding.Kind<engine::EditBox>(), std::to_string(friendId));
    tour.Picture("friend-id");
    tour.Tap(kBinding.Text("binding_Label_18"));
    tour.Expect(kBindSure.Text(std::to_string(friendId)));
    tour.Picture("friend-found");
    // Both windows have a button with this label, so the tap names the confirming one.
    tour.Tap(kBindSure.Text("binding_Label_18"));
    tour.ExpectNo(kBindSure);
    tour.Expect(kBinding.Text(std::to_string(friendId)));
    tour.Picture("friend-bound");
    tour.Tap(kBinding.Picture("button_23.png"));
    tour.ExpectNo(kBinding);
    tour.ExpectSameOnServers();
}

void BuyTheAbsencesExperience(Tour& tour) {
    const Target question = "UI_LEAVE_TIME_TIP2";
    // Nothing is opened here: the question has to come up by itself, so an absence must precede
    // this step.
    tour.Expect(question);
    tour.Picture("absence");
    tour.Tap("BUTTON_OK");
    tour.ExpectNo(question);
    tour.ExpectNo(Screen().Kind<COfflineExpButton>());
    tour.ExpectSameOnServers();
    tour.Picture("absence-bought");
}

// SignIn returns as soon as the count has risen, and the hero's popup must be dismissed before the
// calendar can be used again.
void TakeTheNextDaysGifts(Tour& tour) {
    SignIn(tour, "next");
    tour.Expect("BUTTON_OK");  // the second day brings a hero
    tour.Wait(1s);             // it fades in
    tour.Tap("BUTTON_OK");
    tour.Picture("next-signed");
    tour.Tap("UI_REGISTER_TEXT_GET");
    CloseCalendar(tour);
    TakeGift(tour, "next");
    CloseGifts(tour);
}

}  // namespace desktop
