// A player's tasks. The client accepts and completes them, and the progress is counted here.

#include "common/protocol/task.h"

#include <algorithm>

#include "common/data/task_table.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/task/task_system.h"
#include "common/world/game_host.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

constexpr char kNotPossible[] = "MSG_NOT_POSSIBLE";  // the client uses the same rules, so its data is out of date

// The things that a task counts by id, with the number needed of each. The id 0 means any.
constexpr struct {
    Deed deed;
    // Runs parallel to needed: done[i] counts towards needed[i] for the thing ids[i]. CountFor
    // goes by the size of needed, so done must have at least as many entries.
    std::vector<uint8_t> SUserTaskInfo::*done;
    std::vector<int> STaskInfo::*ids;
    std::vector<int> STaskInfo::*needed;
} kListed[] = {
    {Deed::kStageWin, &SUserTaskInfo::subBattleWins, &STaskInfo::subBattleWinIds, &STaskInfo::subBattleWinCounts},
    {Deed::kEquipUp, &SUserTaskInfo::equipUps, &STaskInfo::equipUpIds, &STaskInfo::equipUpCounts},
    {Deed::kPetUp, &SUserTaskInfo::petUps, &STaskInfo::petUpIds, &STaskInfo::petUpCounts},
    {Deed::kSkillUp, &SUserTaskInfo::skillUps, &STaskInfo::skillUpIds, &STaskInfo::skillUpCounts},
};

// These deeds have one counter per task, and the id that comes with the deed is ignored. A new
// deed of this kind needs just a row here, because the pointers to members let one loop serve them
// all.
constexpr struct {
    Deed deed;
    uint32_t SUserTaskInfo::*done;
    uint32_t STaskInfo::*needed;
} kPlain[] = {
    {Deed::kDiamondsRecharged, &SUserTaskInfo::diamondsRecharged, &STaskInfo::rechargeDiamond},
    {Deed::kDiamondsSpent, &SUserTaskInfo::diamondsSpent, &STaskInfo::costDiamond},
    {Deed::kLottery, &SUserTaskInfo::lotteries, &STaskInfo::openLottery},
    {Deed::kPvpFight, &SUserTaskInfo::pvpFights, &STaskInfo::completePvp},
    {Deed::kLbsFight, &SUserTaskInfo::lbsFights, &STaskInfo::completeLbs},
    {Deed::kTowerFloor, &SUserTaskInfo::towerFloors, &STaskInfo::completeBabel},
    {Deed::kGoldHand, &SUserTaskInfo::goldHandUses, &STaskInfo::useGoldHand},
    {Deed::kExploration, &SUserTaskInfo::explorations, &STaskInfo::completeExplore},
    {Deed::kGarrison, &SUserTaskInfo::garrisons, &STaskInfo::sendGarrison},
};

// Adds no more than the task wants. True when that is anything.
template <class Counter>
bool Advance(Counter& done, int64_t needed, int amount) {
    // The target is also capped by what the counter can hold. With a uint8_t and a need of 300 it
    // stops at 255, so the cast below can't wrap round.
    const int64_t most = std::min<int64_t>(needed, std::numeric_limits<Counter>::max());
    if (done >= most) return false;
    // The sum is made in 64 bits, so it can't overflow. With 3 done, 5 needed and an amount of 4,
    // the result is 5.
    done = static_cast<Counter>(std::min(int64_t{done} + amount, most));
    return true;
}

// The slot must be in use, because its row is dereferenced. One deed may advance several entries
// of the same task, and the result is true if at least one of them changed.
bool CountFor(SUserTaskInfo& held, Deed deed, uint32_t id, int amount) {
    bool counted = false;
    for (const auto& row : kListed) {
        if (row.deed != deed) continue;
        const std::vector<int>& ids = held.row->*row.ids;
        const std::vector<int>& needed = held.row->*row.needed;
        for (size_t i = 0; i < needed.size(); ++i) {
            // An entry beyond the end of ids counts anything, like an id of 0. With ids {0, 7} and
            // a deed for id 9, the first entry advances and the second doesn't.
            const bool isWanted = i >= ids.size() || ids[i] == 0 || static_cast<uint32_t>(ids[i]) == id;
            if (isWanted) counted |= Advance((held.*row.done)[i], needed[i], amount);
        }
    }
    for (const auto& row : kPlain) {
        if (row.deed == deed) counted |= Advance(held.*row.done, held.row->*row.needed, amount);
    }
    return counted;
}

CGameSystemTask& Rules() {
    return *TaskSystem_Shared();
}

// The progress lives in the user's task record, and the feature itself remembers only the last
// second it handled. Deeds arrive through OnCount and advance the slots; Finish, FinishAll and
// FinishForDiamonds then ask the shared rules whether the targets are met. Refused requests are
// answered with the whole list, which puts the client right again.
class Task : public Feature {
    bool Start() override {
        Serve(c2s_task::kAccept, &Task::Accept);
        Serve(c2s_task::kReportTimed, &Task::LookAtTimed);
        Serve(c2s_task::kFinish, &Task::Finish);
        Serve(c2s_task::kFast, &Task::FinishForDiamonds);
        Serve(c2s_task::kOneKeyFinish, &Task::FinishAll);
        return true;
    }

    void Keep(CGameUser& user, CStoredFields& fields) override {
        CUserTask& tasks = Rules().RecordOf(user);
        fields.Form("tasks", [&tasks](QoPacket& block) { tasks.Serialize(block); });
    }

    // The result is dropped here, since the list itself is sent by OnWholeUser.
    void OnEnter(Player& player) override { FindUserTask(*player.user)->RestartDailyTasks(); }
    void OnWholeUser(Player& player) override { player.Send(AllTasks(player)); }

    void Tick(uint32_t) override {
        const uint32_t now = GetServerTime();
        // Stores the new second and compares the old one, so the work below is done once for each
        // second however often Tick runs.
        if (std::exchange(m_lastSecond, now) == now) return;
        for (Player& player : GetRealm().players.All()) {
            if (player.phase != Player::kPlaying) continue;
            // A restart can change several tasks at once, so the whole list is sent instead of
            // single entries.
            if (FindUserTask(*player.user)->RestartDailyTasks()) player.Send(AllTasks(player));
            CheckTimed(player);
        }
    }

    // Every changed slot is sent on its own. CheckTimed has to wait until the loop is over,
    // because it may end tasks in the same slots.
    void OnCount(Player& player, Deed deed, uint32_t id, int amount) override {
        bool counted = false;
        for (SUserTaskInfo& held : FindUserTask(*player.user)->slots) {
            if (!held.IsInUse() || !CountFor(held, deed, id, amount)) continue;
            player.Send(OneTask(held));
            counted = true;
        }
        if (counted) CheckTimed(player);  // the next tick may be too late
    }

    static Reply AllTasks(const Player& player) { return Reply(s2c_task::kUpdate, *FindUserTask(*player.user)); }
    static Reply OneTask(const SUserTaskInfo& held) {
        return Reply(s2c_task::kUpdateOne, static_cast<uint16_t>(held.id), held);
    }

    // Records when the targets of a task with a time limit are met, and removes tasks that are too late.
    static void CheckTimed(Player& player) {
        const uint32_t now = GetServerTime();
        std::vector<uint16_t> expired;
        for (SUserTaskInfo& held : FindUserTask(*player.user)->slots) {
            // A metTime equal to acceptTime means that the targets haven't been met yet. Tasks
            // without a limit and those already met are passed over.
            if (!held.IsInUse() || held.row->timeLimit <= 0 || held.metTime != held.acceptTime) continue;
            // In the second of acceptance, metTime would be set to acceptTime and still read as
            // not met, so the check waits for the next second. It comes before the time limit, so
            // targets found met here count even if the limit has just run out.
            if (now != held.acceptTime && Rules().CanFinishTask(*held.row, *player.user)) {
                held.metTime = now;
                player.Send(OneTask(held));
            } else if (int64_t{now} - held.acceptTime > held.row->timeLimit) {
                // With a limit of 60 and acceptance at 1000, the task is kept at 1060 and expires
                // at 1061. The ids are collected first, so that no task is ended while the slots
                // are being walked.
                expired.push_back(static_cast<uint16_t>(held.id));
            }
        }
        for (const uint16_t id : expired) {
            FindUserTask(*player.user)->EndTask(*ResFindTask(id));
            CGameSystemTask::OnCancelTask(*player.user, id);
        }
        if (!expired.empty()) player.Send(s2c_task::kCancelled, expired);
    }

    Reply Accept(Player& player, uint16_t taskId) {
        const STaskInfo* task = ResFindTask(taskId);
        // An unknown task and one that the rules refuse are treated alike: nothing changes, and
        // the client gets its true list.
        if (!task || !Rules().CanAcceptTask(*task, *player.user)) return AllTasks(player);
        FindUserTask(*player.user)->AddTask(*task);
        player.Send(s2c_task::kAccepted, taskId);
        CGameSystemTask::OnAcceptTask(*player.user, taskId);
        // The rewards come last, when the task is already in the record and the client knows that
        // it was accepted.
        GrantAndTell(player, RewardsOf(player, task->acceptActions));
        return Reply::None();
    }

    // What the client says of them is only a hint.
    Reply LookAtTimed(Player& player, const STimedTasks&) {
        CheckTimed(player);
        return Reply::None();
    }

    // Ends the task and gives its rewards. They are computed first, because the player's level may matter.
    static std::vector<SReward> End(Player& player, const STaskInfo& task) {
        std::vector<SReward> rewards = RewardsOf(player, task.finishActions);
        const std::vector<SReward> fixed = RewardsOf(player, task.fixedReward);
        rewards.insert(rewards.end(), fixed.begin(), fixed.end());
        FindUserTask(*player.user)->EndTask(task);
        return rewards;
    }

    Reply Finish(Player& player, uint16_t taskId) {
        CGameUser& user = *player.user;
        const STaskInfo* task = ResFindTask(taskId);
        if (!task || !Rules().CanFinishTask(*task, user) || !Rules().CanFinishTaskEx(*task, user)) {
            // The id 0 tells the client that no task was finished. The refusal with the full list
            // follows it.
            player.Send(s2c_task::kFinished, uint16_t{0});
            return Refuse(player, kNotPossible, AllTasks(player));
        }
        // The task has ended before anything is granted, so a repeated request finds it gone from
        // the record.
        const std::vector<SReward> rewards = End(player, *task);
        // before the rewards, because its popup checks whether the player has the hero
        player.Send(s2c_task::kFinished, taskId);
        CGameSystemTask::OnFinishTask(user, taskId);
        GrantAndTell(player, rewards);
        return Reply::None();
    }

    // Only where that is all the task lacks.
    Reply FinishForDiamonds(Player& player, uint16_t taskId) {
        CGameUser& user = *player.user;
        const STaskInfo* task = ResFindTask(taskId);
        if (!task || !Rules().CanFastTask(*task, user)) return Refuse(player, kNotPossible, AllTasks(player));
        // The slot is dereferenced unchecked, which relies on CanFastTask having accepted the
        // task.
        SUserTaskInfo& held = *FindUserTask(user)->FindTask(taskId);
        // The targets are met on trial, and then the ordinary rules are asked again. If something
        // else is still missing, the copy is put back and no diamonds are taken.
        const SUserTaskInfo before = held;
        held.MeetTargets();
        if (!Rules().CanFinishTask(*task, user)) {
            held = before;
            return Refuse(player, kNotPossible, AllTasks(player));
        }
        user.RemoveDiamond(task->fastFinishPrice);
        player.Send(s2c_task::kFastFinished, taskId);
        CGameSystemTask::OnFastTask(user, taskId);
        // The task isn't ended here. It now has its targets met, and the rewards come when the
        // client asks to finish it.
        return OneTask(held);
    }

    // Works in two stages: first the tasks are ended and their rewards collected, then the client
    // is told and everything is granted together. Since nothing is granted within the loop,
    // rewards gained in this batch can't change those computed for its later tasks.
    Reply FinishAll(Player& player) {
        CGameUser& user = *player.user;
        SFinishedTasks finished;
        std::vector<SReward> rewards;
        for (const uint32_t id : Rules().GetCanFinishTask(user)) {
            const STaskInfo& task = *ResFindTask(static_cast<int>(id));
            // An earlier one may have taken what it needs.
            if (!Rules().CanFinishTask(task, user) || !Rules().CanFinishTaskEx(task, user)) continue;
            for (const SReward& reward : End(player, task)) {
                rewards.push_back(reward);
                const auto npcId = static_cast<uint32_t>(reward.HeroId());
                const std::vector<int32_t>& known = finished.newHeroes;
                // A HeroId of 0 means that the reward isn't a hero. Heroes the player has are left
                // out, which works only because the rewards haven't been granted yet.
                if (npcId == 0 || user.GetHeroes().FindHeroByIndex(npcId)) continue;
                // If two tasks give the same hero, its code is listed once, though both rewards
                // are kept.
                if (!std::count(known.begin(), known.end(), reward.code)) finished.newHeroes.push_back(reward.code);
            }
            finished.taskIds.push_back(static_cast<int32_t>(id));
        }
        // Sent before the grant, as in Finish, so that the client hears of new heroes before it
        // gets them.
        if (!finished.taskIds.empty()) player.Send(s2c_task::kOneKeyFinished, finished);
        for (const int32_t id : finished.taskIds) CGameSystemTask::OnFinishTask(user, static_cast<uint32_t>(id));
        GrantAndTell(player, rewards);
        return AllTasks(player);
    }

    // Starts at 0, so the first tick is let through.
    uint32_t m_lastSecond = 0;
};

const FeatureEntry g_task("task", Make<Task>);

}  // namespace
}  // namespace localserver
