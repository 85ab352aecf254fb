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

extern qo_lib::QoEventDefine EVENT_ACTIVITY_INIT;  // CGameUser*: he has the list as the server has it

// The game system "activity": the activities of limited time that the server has defined, and the rule by which their
// rewards are claimed. Its script, "Lua/activity.lua", runs in an interpreter of its own.
//
// A pointer to a definition lasts until the next one comes: keep its id.
class CGameSystemActivity : public CGameSystemImp {
    QO_CLASS(CGameSystemActivity)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Exit() override;

    bool ReloadLua();  // a script that fails leaves the former one in its place

    void AddActivity(SActivityInfo activity);  // in place of its former definition; its ranking stays
    SActivityInfo* FindActivity(uint64_t id);
    void ClearActivity() { m_activities.clear(); }
    int GetActivityNum() const;
    const std::vector<SActivityInfo>& GetActivities() const { return m_activities; }

    // He has reached it. That he has not had it yet is the record's to say. Daily ones are claimed one a day, in order.
    static bool CheckGetReward(const SActivityInfo& activity, int key, const SActivityReceive& record);

    qo_lib::QoLuaScript* GetActivityScript() const { return m_script; }

protected:
    std::vector<SActivityInfo> m_activities;  // in the order of their coming

private:
    qo_lib::QoLuaScript* m_script = nullptr;
};

CGameSystemActivity* ActivitySystem_Shared();  // null without a world
