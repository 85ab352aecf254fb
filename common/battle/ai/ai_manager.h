#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/world/game_system.h"

namespace qo_lib {
class QoLuaScript;
}

class CAIObject;
class CGameCreature;
class CGameNpc;

// The system "AIManger". It owns every AI and lets them think on one timer, the oldest first. It tells them what
// happens to their creatures, and holds the script in which the monsters' events run.
class CAIMgr : public CGameSystemImp {
    QO_CLASS(CAIMgr)

public:
    CAIMgr();
    ~CAIMgr() override;

    bool Init(const qo_lib::QoIni& config) override;
    void Exit() override;
    void OnTimer(uint32_t id) override;
    void RestartTimer();  // so that a fight doesn't depend on the moment at which it begins

    // Used by a creature's ChangeAI and ClearAI. The kinds are "npc" and "clever"; any other kind stands still.
    CAIObject* CreateAI(const std::string& kind, CGameNpc& npc);
    void DeleteAI(CAIObject* ai);
    size_t GetAICount() const;

    // milliseconds for which a new AI waits unless it is attacked
    uint32_t GetFreezeTime() const { return m_freezeTime; }
    qo_lib::QoLuaScript* GetScript() const { return m_script; }

private:
    bool InitAIScript();
    void OnDie(CGameCreature* dead, CGameCreature* killer);
    void OnBeAttacked(CGameCreature* victim, CGameCreature* attacker);
    void OnRecvDamage(CGameCreature* victim, CGameCreature* attacker, int32_t damage);

    qo_lib::QoLuaScript* m_script = nullptr;
    std::vector<std::unique_ptr<CAIObject>> m_objects;  // null where one was deleted since the last pass
    std::vector<std::unique_ptr<CAIObject>> m_deleted;
    uint32_t m_tickInterval = 0;
    uint32_t m_freezeTime = 0;
};

CAIMgr* AIMgr();  // null without a world
