/*
 * Keeps the client's activity definitions and the user's records in step with the server. A check
 * brings the current ids and versions along with the records; definitions that are missing or
 * outdated are then asked for, and their arrival completes the update. Each of these paths fills
 * in the kinds of the records before it raises EVENT_ACTIVITY_INIT, so listeners find both parts
 * matching. Rankings and rewards have their own answers and events.
 */
#include "client/systems/activity_client.h"

#include <algorithm>
#include <utility>

#include "client/core/requests.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "qo_lib/lua.h"

QO_DEFINE_CLASS(CGameSystemActivityClt, CGameSystemActivity, 0)

qo_lib::QoEventDefine CEV_ACTIVITY_TOP("ActivityTop", "");
qo_lib::QoEventDefine CEV_ACTIVITY_REWARD("ActivityReward", "p");

namespace {

// Its texts, in the player's language.
SActivityInfo Told(SActivityInfo activity) {
    // The texts are replaced in place in the copy that was passed in, so a definition has to go
    // through here once, before it is stored.
    for (std::string* text :
         {&activity.name, &activity.title, &activity.content, &activity.extraText, &activity.progressLabel}) {
        *text = TellText(*text);
    }
    for (auto& [key, reward] : activity.rewards) reward.name = TellText(reward.name);
    return activity;
}

}  // namespace

CGameSystemActivityClt* CGsActivityCltSystem() {
    return FindSystem<CGameSystemActivityClt>(kActivitySystemName);
}

bool CGameSystemActivityClt::Init(const qo_lib::QoIni& config) {
    if (!CGameSystemActivity::Init(config)) return false;
    using Self = CGameSystemActivityClt;
    using namespace s2c_activity;
    static const Command<Self> kCommands[] = {
        {kInit, &Self::RC_Init, "s2c_activity_init"},
        {kChecked, &Self::RC_CheckBack, "s2c_activity_check_back"},
        {kData, &Self::RC_GetDataBack, "s2c_activity_get_data_back"},
        {kTop, &Self::RC_GetTopBack, "s2c_activity_get_top_back"},
        {kRewardTaken, &Self::RC_GetRewardBack, "s2c_activity_get_reward_back"},
    };
    RegisterCmd(this, kCommands);
    return true;
}

void CGameSystemActivityClt::Send_CheckActivity() const {
    Ask(c2s_activity::kCheck);
}

void CGameSystemActivityClt::Send_GetActivityTop(uint64_t activityId) const {
    Ask(c2s_activity::kGetTop, activityId);
}

void CGameSystemActivityClt::Send_GetActivityReward(uint64_t activityId, int key) const {
    Ask(c2s_activity::kTakeReward, SActivityClaim{activityId, key});
}

std::string CGameSystemActivityClt::GetImageName(int kind, int slot) const {
    const char* name = nullptr;
    const char* error = GetActivityScript()->Call("GetActivityImageName", "ii:s", kind, slot, &name);
    if (error) qo_lib::qoLog().Error("CGameSystemActivityClt::GetActivityImageName error: %s", error);
    // The script can succeed and still leave the name null; that gives an empty string too.
    return !error && name ? name : std::string();
}

int CGameSystemActivityClt::GetMemberHeroID(int card) const {
    int npcId = 0;
    const char* error = GetActivityScript()->Call("GetMemberHeroID", "i:i", card, &npcId);
    if (error) qo_lib::qoLog().Error("CreateMemberCark::GetMemberHeroID error: %s", error);
    return error ? 0 : npcId;
}

void CGameSystemActivityClt::RC_Init(CGameUser& user, SActivityList activities) {
    const auto isGone = [&activities](const SActivityInfo& held) {
        return std::none_of(activities.begin(), activities.end(),
                            [&held](const SActivityInfo& told) { return told.id == held.id; });
    };
    // Definitions that the server no longer lists are removed here. This must be done before the
    // list is moved on below, because isGone looks into it by reference.
    m_activities.erase(std::remove_if(m_activities.begin(), m_activities.end(), isGone), m_activities.end());
    RC_GetDataBack(user, std::move(activities));
}

void CGameSystemActivityClt::RC_CheckBack(CGameUser& user, SActivityVersions told) {
    std::vector<uint64_t> wanted;
    std::vector<SActivityInfo> kept;
    // Builds the new list from what the server names. If it tells 1 in version 3 and 2 in version
    // 5, while 1 in version 3, 2 in version 4 and 9 are held, then 9 is dropped, 1 and 2 are kept,
    // and 2 is asked for. The outdated copy of 2 stays usable until its data comes.
    for (const auto& [id, version] : told.versions) {
        const SActivityInfo* held = FindActivity(id);
        if (held) kept.push_back(*held);
        if (!held || held->version != version) wanted.push_back(id);
    }
    m_activities = std::move(kept);
    user.GetActivities() = std::move(told.records);
    UpdateKinds(user);

    // With nothing to fetch the event is raised at once. Otherwise RC_GetDataBack raises it, so
    // listeners aren't called before the definitions are complete.
    if (wanted.empty()) {
        Broadcast(EVENT_ACTIVITY_INIT, &user);
    } else {
        Ask(c2s_activity::kGetData, wanted);
    }
}

void CGameSystemActivityClt::RC_GetDataBack(CGameUser& user, SActivityList activities) {
    for (SActivityInfo& activity : activities) AddActivity(Told(std::move(activity)));
    UpdateKinds(user);
    Broadcast(EVENT_ACTIVITY_INIT, &user);
}

void CGameSystemActivityClt::RC_GetTopBack(CGameUser&, uint64_t activityId, SActivityRanking told) {
    // A ranking for an activity that is no longer held is dropped, but the event is still raised.
    if (SActivityInfo* activity = FindActivity(activityId)) {
        activity->top = std::move(told.ranked.top);
        activity->ownRank = told.ranked.ownRank;
        activity->ownValue = told.ranked.ownValue;
    }
    Broadcast(CEV_ACTIVITY_TOP);
}

void CGameSystemActivityClt::RC_GetRewardBack(CGameUser& user, const SActivityClaim& claim, SActivityReceive told) {
    if (SActivityReceive* record = user.GetActivities().GetActivityData(told.id)) {
        // The answer carries no kind, so the one already known is put back before the record is
        // overwritten.
        told.kind = record->kind;
        *record = told;
    }
    const SActivityInfo* activity = FindActivity(claim.activityId);
    const SActivityReward* reward = activity ? activity->FindReward(claim.key) : nullptr;
    // A copy on the stack, independent of the stored definition. Its address is valid only during
    // the broadcast, so a listener that needs the reward later must copy it.
    const SActivityReward taken = reward ? *reward : SActivityReward();
    Broadcast(CEV_ACTIVITY_REWARD, reward ? &taken : nullptr);
}

// The kind of a record does not travel with it, and the day's change asks for it.
void CGameSystemActivityClt::UpdateKinds(CGameUser& user) {
    for (SActivityReceive& record : user.GetActivities().records) {
        // A record without a definition keeps the kind it had; RC_GetDataBack calls this again
        // when the definitions have come.
        if (const SActivityInfo* activity = FindActivity(record.id)) record.kind = activity->kind;
    }
}
