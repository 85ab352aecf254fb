#pragma once

#include <string>

#include "common/protocol/activity.h"
#include "common/systems/activity/activity_system.h"

extern qo_lib::QoEventDefine CEV_ACTIVITY_TOP;     // a ranking has arrived
extern qo_lib::QoEventDefine CEV_ACTIVITY_REWARD;  // const SActivityReward*: the player receives it; null for a refusal

// The game system "activity" on the client. It only fetches the definitions that have changed.
class CGameSystemActivityClt : public CGameSystemActivity {
    QO_CLASS(CGameSystemActivityClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    void Send_CheckActivity() const;  // EVENT_ACTIVITY_INIT follows when all is here
    void Send_GetActivityTop(uint64_t activityId) const;
    void Send_GetActivityReward(uint64_t activityId, int key) const;

    // What the script names; empty or 0 when it fails.
    std::string GetImageName(int kind, int slot) const;  // of SActivityInfo::SPictures, whose slots count from 1
    int GetMemberHeroID(int card) const;                 // the npc on a member card of the city

private:
    void RC_Init(CGameUser& user, SActivityList activities);
    void RC_CheckBack(CGameUser& user, SActivityVersions told);
    void RC_GetDataBack(CGameUser& user, SActivityList activities);
    void RC_GetTopBack(CGameUser&, uint64_t activityId, SActivityRanking told);
    void RC_GetRewardBack(CGameUser& user, const SActivityClaim& claim, SActivityReceive told);

    void UpdateKinds(CGameUser& user);
};

CGameSystemActivityClt* CGsActivityCltSystem();  // null without a world
