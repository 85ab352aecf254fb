// What controls a hero or monster: its AI, and the script that is told about a monster's events.

#include "common/battle/ai/ai_manager.h"
#include "common/battle/ai/ai_object.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

namespace {

constexpr int kMindlessType = 99;

// An event may cause an event of another creature. Afterwards "this" must be the first creature again.
template <class... Arguments>
void RunEvent(qo_lib::QoLuaScript& script, CGameCreature& creature, const SNpcEvent& event, const char* signature,
              Arguments... arguments) {
    const qo_lib::QoLuaVar outer = script.Get("this");
    script.Set("this", &creature);
    if (const char* error = script.Call(event.name.c_str(), signature, creature.GetNpcId(), arguments...)) {
        qo_lib::qoLog().Error("%s error: %s", event.name.c_str(), error);
    }
    script.Set("this", outer);
}

}  // namespace

void CGameNpc::ChangeAI(const std::string& kind) {
    const std::string fitting = m_info && m_info->type == kMindlessType ? "null" : kind;
    if (m_ai && m_ai->GetKind() == fitting) return;
    ClearAI();
    if (CAIMgr* manager = AIMgr()) m_ai = manager->CreateAI(fitting, *this);
}

void CGameNpc::SetAI(const std::string& kind) {
    ChangeAI(kind);
    if (m_ai) m_ai->OnCreate();
}

bool CGameNpc::OnMessage(const char* eventName, int32_t a, int32_t b, int32_t c) {
    const CAIMgr* manager = AIMgr();
    if ((keepCorpse && IsInServerWar()) || !manager || !manager->GetScript()) return true;
    if (!eventName || !m_info) return false;
    if (IsHero()) return true;
    const SNpcEvent* event = FindEventFunc(eventName);
    if (!event) return false;

    qo_lib::QoLuaScript& script = *manager->GetScript();
    if (event->name == "OnDead") {
        RunEvent(script, *this, *event, "iii", a, b);
    } else if (event->name == "OnCreate") {
        RunEvent(script, *this, *event, "iiii", a, b, c);
    } else if (event->name == "OnFirstBeAttacked") {
        m_firstAttacked = true;
        RunEvent(script, *this, *event, "ii", a);
    } else if (event->name == "OnHpLower" && MarkHpThreshold(*event)) {
        RunEvent(script, *this, *event, "ii", GetHpPercent());
    }
    return true;
}

// The first level of hit points that it has reached and that isn't marked yet. False when there is none.
bool CGameNpc::MarkHpThreshold(const SNpcEvent& event) {
    for (int i = 0; i < event.paramCount; ++i) {
        if (event.params[i] < GetHpPercent() || m_hpLowerMarks[i]) continue;
        m_hpLowerMarks[i] = true;
        return true;
    }
    return false;
}

void CGameNpc::OnDead(CGameCreature* killer, uint8_t reason) {
    OnMessage("OnDead", killer ? static_cast<int32_t>(killer->GetObjId()) : 0, data.GetEffectiveLevel());
    CGameCreature::OnDead(killer, reason);
}
