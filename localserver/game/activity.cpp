// The activities of limited time: what counts for them, what they give, and the rewards of their rankings.

#include "common/protocol/activity.h"

#include <algorithm>
#include <utility>

#include "common/model/user/user.h"
#include "common/systems/activity/activity_system.h"
#include "common/world/game_host.h"
#include "localserver/game/activity_tables.h"
#include "localserver/game/mail.h"
#include "localserver/game/ranking.h"
#include "localserver/realm/realm.h"
#include "localserver/realm/stored.h"

namespace localserver {
namespace {

// A round enters m_rounds when ChangeRounds first finds it running, and leaves after its
// keepUntil. ChangeRounds rebuilds each entry from the tables, and the replies to the client pick
// their rounds through IsFor, so a player sees the running ones and those ended ones that still
// hold a reward. What a player has reached is in that player's own records, under the same ids as
// the rounds.
class Activities : public Feature {
    // One round of an activity. Only what the table does not say is stored.
    struct Round {
        bool Serialize(QoPacket& packet) { return activity.SerializeDB(packet); }

        SActivityInfo activity;
    };

    bool Start() override {
        Serve(c2s_activity::kCheck, &Activities::Check);
        Serve(c2s_activity::kGetData, &Activities::GetData);
        Serve(c2s_activity::kGetTop, &Activities::GetTop);
        Serve(c2s_activity::kTakeReward, &Activities::TakeReward);
        return m_plans.Load();
    }

    void Tick(uint32_t) override { ChangeRounds(); }
    void OnEnter(Player& player) override {
        // Must come before TakePart, which copies kind and keepUntil out of m_rounds. A round that
        // was just read from storage has no definition until ChangeRounds has built it again.
        ChangeRounds();
        TakePart(player);
    }
    void OnWholeUser(Player& player) override { Tell(player); }
    void OnNewDay(Player& player) override { Tell(player); }

    void OnCount(Player& player, Deed deed, uint32_t, int amount) override {
        for (const auto& [id, plan] : m_plans.All()) {
            if (plan.deed != deed) continue;
            // The id comes from the clock and not from m_rounds, so a deed done just after a
            // change of rounds counts for the new round and not for the one that has ended.
            const uint64_t running = ActivityPlans::IdAt(plan, GetServerTime());
            SActivityReceive* record = RecordOf(player, running);
            if (!record) {  // the round has begun since the last tick
                record = &player.user->GetActivities().AddActivity(running, plan.definition.kind,
                                                                   m_plans.Define(running)->keepUntil);
            }
            // Stops at the highest value instead of wrapping to a small one: with progress at
            // 4294967290, an amount of 10 adds only 5.
            record->progress += std::min<uint32_t>(amount, UINT32_MAX - record->progress);
        }
    }

    // Begins activities that are due, rewards the rankings of those that have ended, and deletes the old ones.
    void ChangeRounds() {
        const uint32_t now = GetServerTime();
        // m_nextChange starts at 0, so the first call always does the work. Later calls return
        // here until a round is due to end or to be deleted, which keeps the call in every tick
        // cheap.
        if (now < m_nextChange) return;
        m_nextChange = UINT32_MAX;
        for (const auto& [id, plan] : m_plans.All()) {
            const uint64_t running = ActivityPlans::IdAt(plan, now);
            // For a known round this changes nothing, and its settled mark survives. Otherwise it
            // adds an entry with only an id, which the loop below fills in.
            m_rounds[running].activity.id = running;
        }
        for (auto round = m_rounds.begin(); round != m_rounds.end();) {
            std::optional<SActivityInfo> activity = m_plans.Define(round->first);
            const bool runs = activity && now < activity->endTime;
            // However long the servers were off.
            if (activity && !runs && !round->second.activity.settled) RewardTheBest(*activity);
            // Stands after the rewards, so a round whose keepUntil has also passed is still
            // rewarded before it goes. A round whose row has left the table is dropped without
            // rewards.
            if (!activity || activity->keepUntil < now) {
                round = m_rounds.erase(round);
                continue;
            }
            activity->settled = !runs || round->second.activity.settled;  // a clock may be set back
            // A round stops running at endTime itself, but is kept through the whole second
            // keepUntil. With keepUntil at 5000 it is still there at 5000 and is erased at 5001,
            // hence the + 1.
            m_nextChange = std::min(m_nextChange, runs ? activity->endTime : activity->keepUntil + 1);
            round->second.activity = *std::move(activity);
            ++round;
        }
        for (Player& player : GetRealm().players.All()) {
            if (player.phase != Player::kPlaying) continue;
            TakePart(player);
            Tell(player);
        }
    }

    void Tell(Player& player) {
        player.Send(s2c_activity::kInit, ListFor(player));
        player.Send(Check(player));
    }

    // Stand-ins read no mail.
    void RewardTheBest(const SActivityInfo& activity) {
        if (!activity.hasRanking) return;
        for (const Area& area : kAreas) {
            if (area.listedAs != area.serverId) continue;  // its players belong to another one
            uint32_t rank = 0;
            for (const Ranked& player : Rank(activity, area)) {
                const SActivityReward* reward = activity.GetRewardByTop(++rank);
                if (!reward || StandIns::HasId(player.role.id)) continue;
                GetRealm().features.Get<Mail>().Post(
                    player.role.id, {activity.name, "TOLD_MAIL_RANKING_TEXT|" + std::to_string(rank), reward->rewards});
            }
        }
    }

    std::vector<Ranked> Rank(const SActivityInfo& activity, const Area& area) {
        const ActivityPlan* plan = m_plans.PlanOf(activity.id);
        return GetRealm().features.Get<Rankings>().Rank(area, static_cast<ERanking>(plan->ranking));
    }

    // This includes records of activities that have ended: a stored one doesn't contain its kind, which the next day
    // needs.
    void TakePart(Player& player) const {
        CUserActivityData& records = player.user->GetActivities();
        records.CheckReceive();
        for (const auto& [id, round] : m_rounds) {
            const SActivityInfo& activity = round.activity;
            // An ended round is only refreshed for players who already have a record of it. Nobody
            // joins a round after its end.
            if (GetServerTime() < activity.endTime || RecordOf(player, id)) {
                records.AddActivity(id, activity.kind, activity.keepUntil);
            }
        }
    }

    static SActivityReceive* RecordOf(const Player& player, uint64_t activityId) {
        return player.user->GetActivities().GetActivityData(activityId);
    }

    static bool MayTake(const SActivityInfo& activity, int key, const SActivityReceive& record) {
        return !record.IsReceive(key) && CGameSystemActivity::CheckGetReward(activity, key, record);
    }

    // Running activities, and those that have ended but still hold something for the player.
    bool IsFor(const Player& player, const SActivityInfo& activity) const {
        if (GetServerTime() < activity.endTime) return true;
        const SActivityReceive* record = RecordOf(player, activity.id);
        return record && std::any_of(activity.rewards.begin(), activity.rewards.end(),
                                     [&](const auto& reward) { return MayTake(activity, reward.first, *record); });
    }

    const SActivityInfo* Find(const Player& player, uint64_t activityId) const {
        const auto round = m_rounds.find(activityId);
        // The pointer leads into m_rounds and is valid until ChangeRounds replaces or erases the
        // entry, so use it within the request and don't keep it. Null means either an unknown id
        // or a round that this player has no more business with.
        return round != m_rounds.end() && IsFor(player, round->second.activity) ? &round->second.activity : nullptr;
    }

    SActivityList ListFor(const Player& player) const {
        SActivityList list;
        for (const auto& [id, round] : m_rounds) {
            if (IsFor(player, round.activity)) list.push_back(round.activity);
        }
        return list;
    }

    Reply Check(Player& player) {
        SActivityVersions present;
        // Sends only ids and versions, together with the player's records. The definitions
        // themselves go out in kInit and in the answer to GetData.
        for (const SActivityInfo& activity : ListFor(player)) {
            present.versions.push_back({activity.id, activity.version});
        }
        present.records = player.user->GetActivities();
        return Reply(s2c_activity::kChecked, present);
    }

    Reply GetData(Player& player, const Rows<uint8_t, uint64_t>& wanted) {
        SActivityList list;
        for (const uint64_t id : wanted) {
            // Ids that are unknown or no longer meant for this player are left out without an
            // error, so the answer may be shorter than the request.
            if (const SActivityInfo* activity = Find(player, id)) list.push_back(*activity);
        }
        return Reply(s2c_activity::kData, list);
    }

    Reply GetTop(Player& player, uint64_t activityId) {
        SActivityRanking ranking;
        ranking.player = player.user;
        const SActivityInfo* activity = Find(player, activityId);
        // An activity without a ranking, or one the player may not see, gets an empty list under
        // the same id instead of a refusal.
        if (activity && activity->hasRanking) {
            for (const Ranked& other : Rank(*activity, player.area)) {
                ranking.ranked.top.push_back({other.role.id, other.role.name, static_cast<uint32_t>(other.value)});
            }
        }
        return Reply(s2c_activity::kTop, activityId, ranking);
    }

    Reply TakeReward(Player& player, const SActivityClaim& claim) {
        const SActivityInfo* activity = Find(player, claim.activityId);
        SActivityReceive* record = RecordOf(player, claim.activityId);
        if (!activity || !record || !MayTake(*activity, claim.key, *record)) {
            return Refuse(player, "ACTIVITY_REFUSED",
                          Reply(s2c_activity::kRewardTaken, SActivityClaim{claim.activityId, SActivityClaim::kRefused},
                                record ? *record : SActivityReceive()));
        }
        // Marked before the rewards are granted, so the same claim sent again fails in MayTake.
        record->AddReceive(claim.key);
        // Before the player has them, because the client asks which heroes are new.
        player.Send(s2c_activity::kRewardTaken, claim, *record);
        (void)Grant(player, activity->FindReward(claim.key)->rewards);  // the table names nothing unknown
        return Reply::None();
    }

    ActivityPlans m_plans;
    // Stored, so that after a restart ChangeRounds still finds the rounds that ended in the
    // meantime and can reward their rankings.
    Stored<Round> m_rounds{*this, "rounds"};
    uint32_t m_nextChange = 0;
};

const FeatureEntry g_activities("activity", Make<Activities>);

}  // namespace
}  // namespace localserver
