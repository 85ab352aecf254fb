#include "client/systems/activity_client.h"

#include <algorithm>
#include <utility>

#include "client/core/game_client.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/protocol/activity.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "qo_lib/lua.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameSystemActivityClt, CGameSystemActivity, 0)

qo_lib::QoEventDefine CEV_ACTIVITY_TOP("ActivityTop", "");
qo_lib::QoEventDefine CEV_ACTIVITY_REWARD("ActivityReward", "p");

namespace {

// Its texts, in the player's language.
SActivityInfo Told(SActivityInfo activity) {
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
    if (GetUser()) App()->SendPacket(BeginWriteCmd(Packet(), c2s_activity::kCheck), s2c_activity::kChecked);
}

void CGameSystemActivityClt::Send_GetActivityTop(uint64_t activityId) const {
    if (!GetUser()) return;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_activity::kGetTop), activityId), s2c_activity::kTop);
}

void CGameSystemActivityClt::Send_GetActivityReward(uint64_t activityId, int key) const {
    if (!GetUser()) return;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_activity::kTakeReward), SActivityClaim{activityId, key}),
                      s2c_activity::kRewardTaken);
}

std::string CGameSystemActivityClt::GetImageName(int kind, int slot) const {
    const char* name = nullptr;
    const char* error = GetActivityScript()->Call("GetActivityImageName", "ii:s", kind, slot, &name);
    if (error) qo_lib::qoLog().Error("CGameSystemActivityClt::GetActivityImageName error: %s", error);
    return !error && name ? name : std::string();
}

int CGameSystemActivityClt::GetMemberHeroID(int card) const {
    int npcId = 0;
    const char* error = GetActivityScript()->Call("GetMemberHeroID", "i:i", card, &npcId);
    if (error) qo_lib::qoLog().Error("CreateMemberCark::GetMemberHeroID error: %s", error);
    return error ? 0 : npcId;
}

int CGameSystemActivityClt::RC_Init(QoPacket& in) {
    SActivityList list;
    if (!list.Serialize(in) || !GetUser()) return kUnreadable;
    const auto isGone = [&list](const SActivityInfo& held) {
        return std::none_of(list.activities.begin(), list.activities.end(),
                            [&held](const SActivityInfo& told) { return told.id == held.id; });
    };
    m_activities.erase(std::remove_if(m_activities.begin(), m_activities.end(), isGone), m_activities.end());
    for (SActivityInfo& activity : list.activities) AddActivity(Told(std::move(activity)));
    UpdateKinds();
    Broadcast(EVENT_ACTIVITY_INIT, GetUser());
    return kHandled;
}

int CGameSystemActivityClt::RC_CheckBack(QoPacket& in) {
    SActivityVersions told;
    if (!told.Serialize(in) || !GetUser()) return kUnreadable;

    SActivityIds wanted;
    std::vector<SActivityInfo> kept;
    for (const auto& [id, version] : told.versions) {
        const SActivityInfo* held = FindActivity(id);
        if (held) kept.push_back(*held);
        if (!held || held->version != version) wanted.ids.push_back(id);
    }
    m_activities = std::move(kept);
    GetUser()->GetActivities() = std::move(told.records);
    UpdateKinds();

    if (wanted.ids.empty()) {
        Broadcast(EVENT_ACTIVITY_INIT, GetUser());
    } else {
        App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_activity::kGetData), wanted), s2c_activity::kData);
    }
    return kHandled;
}

int CGameSystemActivityClt::RC_GetDataBack(QoPacket& in) {
    SActivityList list;
    if (!list.Serialize(in) || !GetUser()) return kUnreadable;
    for (SActivityInfo& activity : list.activities) AddActivity(Told(std::move(activity)));
    UpdateKinds();
    Broadcast(EVENT_ACTIVITY_INIT, GetUser());
    return kHandled;
}

int CGameSystemActivityClt::RC_GetTopBack(QoPacket& in) {
    SActivityInfo told;
    in << told.id;
    if (!told.SerializeTop(in, GetUser()) || !GetUser()) return kUnreadable;
    if (SActivityInfo* activity = FindActivity(told.id)) {
        activity->top = std::move(told.top);
        activity->ownRank = told.ownRank;
        activity->ownValue = told.ownValue;
    }
    Broadcast(CEV_ACTIVITY_TOP);
    return kHandled;
}

int CGameSystemActivityClt::RC_GetRewardBack(QoPacket& in) {
    SActivityClaim claim;
    SActivityReceive told;
    if ((in << claim << told).IsError() || !GetUser()) return kUnreadable;
    if (SActivityReceive* record = GetUser()->GetActivities().GetActivityData(told.id)) {
        told.kind = record->kind;
        *record = told;
    }
    const SActivityInfo* activity = FindActivity(claim.activityId);
    const SActivityReward* reward = activity ? activity->FindReward(claim.key) : nullptr;
    const SActivityReward taken = reward ? *reward : SActivityReward();
    Broadcast(CEV_ACTIVITY_REWARD, reward ? &taken : nullptr);
    return kHandled;
}

// The kind of a record does not travel with it, and the day's change asks for it.
void CGameSystemActivityClt::UpdateKinds() {
    for (SActivityReceive& record : GetUser()->GetActivities().records) {
        if (const SActivityInfo* activity = FindActivity(record.id)) record.kind = activity->kind;
    }
}
