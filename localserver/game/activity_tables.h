#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "common/protocol/ranking.h"
#include "common/systems/activity/activity_info.h"
#include "localserver/realm/deed.h"

namespace localserver {

// A row of data/activities.csv. An activity comes again and again: each of its rounds is one to the players.
struct ActivityPlan {
    uint32_t id = 0;
    int days = 0;               // of a round; 0 for an activity that lasts
    std::optional<Deed> deed;   // what its progress counts
    int ranking = 0;            // the ERanking that it rewards, or 0
    std::vector<int> pictures;  // by the slots of SActivityInfo::SPictures
    SActivityInfo definition;   // without its period
};

// The activities of data/activities.csv, with their rewards of data/activity_rewards.csv.
class ActivityPlans {
public:
    bool Load();  // the log says what is wrong

    static uint64_t IdAt(const ActivityPlan& plan, uint32_t time);  // of the round that runs at that second
    const ActivityPlan* PlanOf(uint64_t activityId) const;          // null when the table has lost it
    std::optional<SActivityInfo> Define(uint64_t activityId) const;
    const std::map<uint32_t, ActivityPlan>& All() const { return m_plans; }

private:
    std::map<uint32_t, ActivityPlan> m_plans;
};

}  // namespace localserver
