// What each day brings to a returning player: signing in, gifts, mails and tasks.

#include "client/systems/mail_client.h"
#include "client/systems/register_client.h"
#include "client/systems/seven_days_client.h"
#include "client/systems/share_client.h"
#include "client/systems/task_client.h"
#include "common/model/user/user.h"
#include "tests/client/life/life.h"

namespace {

// Does what a returning player finds to do each day, with one request a call. Some senders report
// whether there was something to claim, and that decides the result. Where a sender reports
// nothing, the chore compares the user's data before and after the answer instead.
bool SignIn(Life& life) {
    const bool isSigned = RegisterSystem()->Send_GetReward();
    // Answered stands first so that it runs even when nothing was claimed; the other way round,
    // the short circuit would skip it.
    return life.Answered() && isSigned;
}

bool TakeTheVipReward(Life& life) {
    const bool isTaken = RegisterSystem()->Send_GetVipReward();
    return life.Answered() && isTaken;
}

bool TakeTheGiftOfTheFirstDays(Life& life) {
    const int before = Life::User().Get7DayIdx();
    // Nothing is sent once the last gift has been taken or when the day is still the same.
    if (before >= SUserValues::SevenDays::kCount || Life::User().IsSameDay()) return false;
    SevenDaysSystem()->Send7DayGet();
    return life.Answered() && Life::User().Get7DayIdx() != before;
}

bool HandInTasks(Life& life) {
    return TaskSystem()->OnOneKeyFinish() && life.Answered();
}

// Reads one, takes what it holds, and at last throws all of them away.
bool TakeFromAMail(Life& life) {
    for (const SMail& mail : SysMail_Clt()->GetMails().mails) {
        // Copied because the answer may change the list that mail refers to; for the same reason
        // the loop ends with its first request.
        const uint64_t id = mail.id;
        if (!mail.isRead) return SysMail_Clt()->ReadMail(id) && life.Answered();
        if (mail.CheckA()) return SysMail_Clt()->GetMailAccessory(id) && life.Answered();
    }
    // Reached only when every mail is read and holds nothing more, so no gift is thrown away.
    return SysMail_Clt()->OneKeyDelMail() && life.Answered();
}

bool TellFriends(Life& life) {
    const uint8_t before = Life::User().profile.shareState;
    ShareSystem()->SendShareMessage();
    return life.Answered() && Life::User().profile.shareState != before;
}

const RegisterChores chores({
    {"days: signing in", kFuncSignIn, SChore::kOnce, SignIn},
    {"days: the VIP calendar", kFuncSignIn, SChore::kOnce, TakeTheVipReward},
    {"days: gifts of the first week", kFuncNone, SChore::kOnce, TakeTheGiftOfTheFirstDays},
    {"days: tasks", kFuncTasks, SChore::kAgain, HandInTasks},
    {"days: mails", kFuncMail, SChore::kAgain, TakeFromAMail},
    {"days: sharing", kFuncNone, SChore::kOnce, TellFriends},
});

}  // namespace
