/*
 * Keeps the definitions of activities, one for each id, and owns the interpreter of their script.
 * Init loads the script through ReloadLua, and Exit gives up both. AddActivity merges a definition
 * that comes again with the ranking already known, and CheckGetReward measures a player's record
 * against a definition.
 */
#include "common/systems/activity/activity_system.h"

#include <algorithm>
#include <utility>

#include "common/data/resources.h"
#include "common/model/user/game_day.h"
#include "common/protocol/activity.h"
#include "common/script/game_script.h"
#include "common/script/global_functions.h"
#include "common/systems/activity/user_activities.h"
#include "common/world/world.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

using qo_lib::qoLog;

QO_DEFINE_CLASS(CGameSystemActivity, CGameSystemImp, 0)

qo_lib::QoEventDefine EVENT_ACTIVITY_INIT("EVENT_ACTIVITY_INIT", "p");

namespace {

constexpr char kScriptFile[] = "Lua/activity.lua";

}  // namespace

CGameSystemActivity* ActivitySystem_Shared() {
    return FindSystem<CGameSystemActivity>(kActivitySystemName);
}

bool CGameSystemActivity::Init(const qo_lib::QoIni&) {
    return ReloadLua();
}

void CGameSystemActivity::Exit() {
    ClearActivity();
    // The member is null before the interpreter is destroyed, so a second Exit does nothing here.
    if (m_script) qo_lib::Script().DestroyLuaScript(std::exchange(m_script, nullptr));
}

bool CGameSystemActivity::ReloadLua() {
    qo_lib::QoLuaScript* script = qo_lib::Script().CreateLuaScript();
    if (!script) {
        qoLog().Error("CGameSystemActivity::ReloadLua createlua error");
        return false;
    }
    if (!RunScriptFile(*script, kScriptFile)) {
        qo_lib::Script().DestroyLuaScript(script);
        return false;
    }
    if (m_script) qo_lib::Script().DestroyLuaScript(m_script);
    m_script = script;
    // This comes after the file has run, so the top level of the script can't count on what is
    // registered here.
    RegGlobalAPI(*m_script);
    return true;
}

void CGameSystemActivity::AddActivity(SActivityInfo activity) {
    activity.received = true;
    activity.keepUntil = activity.KeepUntil();
    SActivityInfo* former = FindActivity(activity.id);
    if (!former) {
        m_activities.push_back(std::move(activity));
        return;
    }
    // A definition doesn't bring these along. Without the transfer, one that comes again would
    // wipe the ranking and the player's place in it.
    activity.top = std::move(former->top);
    activity.ownRank = former->ownRank;
    activity.ownValue = former->ownValue;
    activity.topLockedUntil = former->topLockedUntil;
    *former = std::move(activity);
}

SActivityInfo* CGameSystemActivity::FindActivity(uint64_t id) {
    const auto found = std::find_if(m_activities.begin(), m_activities.end(),
                                    [id](const auto& activity) { return activity.id == id; });
    return found == m_activities.end() ? nullptr : &*found;
}

int CGameSystemActivity::GetActivityNum() const {
    return static_cast<int>(std::count_if(m_activities.begin(), m_activities.end(),
                                          [](const SActivityInfo& activity) { return activity.received; }));
}

bool CGameSystemActivity::CheckGetReward(const SActivityInfo& activity, int key, const SActivityReceive& record) {
    constexpr int kFirstOfAll = 1;
    const SActivityReward* reward = activity.FindReward(key);
    // The test for a missing reward stands before the one that reads its target, so an unknown key
    // is refused without touching null.
    if (!activity.received || !activity.isClaimable || !reward || record.progress < reward->target) return false;
    if (!IsDailyActivity(activity.kind)) return true;
    // Key 1 has no predecessor. Key 3 needs the claim of key 2, and no claim on the present day,
    // whose number AddReceive has stored.
    return record.lastClaimDay != GetNowDay(CROSS_DAY_HOUR) && (key <= kFirstOfAll || record.IsReceive(key - 1));
}
