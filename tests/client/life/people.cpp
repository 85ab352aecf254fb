// The other players: in the chat, nearby, in the rankings and in competitions.

#include <algorithm>

#include "client/scene/battle/map_client.h"
#include "client/systems/activity_client.h"
#include "client/systems/lbs_client.h"
#include "client/systems/ranking_client.h"
#include "common/model/user/user.h"
#include "common/protocol/ranking.h"
#include "common/systems/activity/user_activities.h"
#include "tests/client/life/life.h"

namespace {

bool SaySomething(Life& life) {
    // The dice are thrown first, so on most days the player doesn't even join the chat.
    if (!life.dice.OneIn(5) || !life.JoinChat()) return false;
    const SChatMsgMgr& world = *App()->Chat()->GetChannel(kChatWorld);
    // A copy, while world refers to the living channel. The wait below ends when a new message has
    // changed the number there.
    const uint32_t before = world.lastMessageId;
    return App()->Chat()->SendChatMsg(kChatWorld, "Good day!") &&
           life.Await([&] { return world.lastMessageId != before; });
}

// Some never answer, so the player doesn't wait for long.
bool AwaitADuel(Life& life) {
    constexpr int kPatience = 15;
    // Fifteen steps of a second each, fewer if the duel begins earlier.
    for (int second = 0; second < kPatience && !MapSystem()->GetCurMap(); ++second) life.Pass(1000);
    // The duel counts as done whether it is won or lost. FollowFight has already counted the
    // result.
    if (MapSystem()->GetCurMap()) return life.FollowFight(), true;
    // Takes the question back when nobody came, and waits for the connection before the windows
    // are closed.
    LBSSystem()->Send_FightCancel();
    EXPECT_TRUE(life.AwaitReconnect());
    life.CloseWindows();
    return false;
}

bool ChallengeSomebodyNearby(Life& life) {
    if (!life.dice.OneIn(4)) return false;
    // The chat must be joined first, because the players nearby are listed there.
    if (CGsLBSMgr::CheckEnterFight(Life::User()) != kLbsOk || !life.JoinChat()) return false;
    const std::vector<BaiDuUserInfo>& nearby = App()->Chat()->nearbyPlayers;
    App()->GetAroundBaiDu(static_cast<uint16_t>(CGsLBSMgr::GetFindLevel()));
    // Nobody nearby ends the chore here, so the dice below never choose from an empty list.
    if (!life.Await([&] { return !nearby.empty(); })) return false;
    const BaiDuUserInfo& rival = nearby[life.dice.Below(static_cast<int>(nearby.size()))];
    // Send_FightAsk takes only the team, so the rival has to be set before it.
    LBSSystem()->SetClickUser({rival.userId, rival.name, rival.serverId});
    LBSSystem()->Send_FightAsk(Life::BestTeam());
    return AwaitADuel(life);
}

// Works only when somebody has challenged the player. From the answer on, the duel is awaited like
// one of the player's own.
bool GrantARematch(Life& life) {
    if (!LBSSystem()->GetChallenger()) return false;
    LBSSystem()->Send_FightAnswer(Life::BestTeam());
    return AwaitADuel(life);
}

// Asks for every ranking in the range with one wait for all, then checks the one by level: values
// must not rise from one place to the next. Equal values and an empty list pass.
bool LookAtTheRankings(Life& life) {
    for (int ranking = kLevelRanking; ranking <= kBestCombatRanking; ++ranking) {
        Rankings()->Send_GetTop(static_cast<ERanking>(ranking));
    }
    if (!life.Answered()) return false;
    const auto& best = Rankings()->GetPlayers(kLevelRanking);
    return std::is_sorted(best.begin(), best.end(), [](auto& a, auto& b) { return a.value > b.value; });
}

// The player's progress in the events of limited time.
bool TakeFromAnEvent(Life& life) {
    for (const SActivityInfo& activity : CGsActivityCltSystem()->GetActivities()) {
        const SActivityReceive* record = Life::User().GetActivities().GetActivityData(activity.id);
        for (const auto& [key, reward] : activity.rewards) {
            // The missing record is tested first, since the other two checks read it. What remains
            // is a reward that is earned and not yet taken.
            if (!record || record->IsReceive(key) || !CGameSystemActivity::CheckGetReward(activity, key, *record)) {
                continue;
            }
            CGsActivityCltSystem()->Send_GetActivityReward(activity.id, key);
            // Leaves both loops at once, since the reply may change the lists they walk through.
            // The next reward is found by the next call.
            return life.Answered();
        }
    }
    return false;
}

const RegisterChores chores({
    {"people: a word to all", kFuncChat, SChore::kOnce, SaySomething},
    {"people: a duel", kFuncDuels, SChore::kOnce, ChallengeSomebodyNearby},
    {"people: a return match", kFuncDuels, SChore::kAgain, GrantARematch},
    {"people: the rankings", kFuncRankings, SChore::kOnce, LookAtTheRankings},
    {"people: rewards of events", kFuncActivities, SChore::kAgain, TakeFromAnEvent},
});

}  // namespace
