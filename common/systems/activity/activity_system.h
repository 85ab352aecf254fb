#pragma once

#include <memory>
#include <vector>

#include "common/systems/activity/activity_info.h"
#include "common/world/game_system.h"
#include "qo_lib/event.h"

namespace qo_lib {
class QoLuaScript;
}

struct SActivityReceive;

extern qo_lib::QoEventDefine EVENT_ACTIVITY_INIT;  // CGameUser*: the player's list is now the server's

// The game system "activity": the activities of limited time that the server has defined, and the rule by which their
// rewards are claimed. Its script, "Lua/activity.lua", runs in an interpreter of its own.
//
// A pointer to a definition lasts until the next one comes: keep its id.
class CGameSystemActivity : public CGameSystemImp {
    QO_CLASS(CGameSystemActivity)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Exit() override;

    bool ReloadLua();  // when a script fails, the previous one stays

    void AddActivity(SActivityInfo activity);  // replaces its previous definition; its ranking stays
    SActivityInfo* FindActivity(uint64_t id);
    void ClearActivity() { m_activities.clear(); }
    int GetActivityNum() const;
    const std::vector<SActivityInfo>& GetActivities() const { return m_activities; }

    // Whether the player has reached the reward. The player's record knows whether it has been claimed. Daily rewards
    // are claimed one a day, in order.
    static bool CheckGetReward(const SActivityInfo& activity, int key, const SActivityReceive& record);

    qo_lib::QoLuaScript* GetActivityScript() const { return m_script; }

protected:
    std::vector<SActivityInfo> m_activities;  // in the order of their coming

private:
    qo_lib::QoLuaScript* m_script = nullptr;
};

CGameSystemActivity* ActivitySystem_Shared();  // null without a world
