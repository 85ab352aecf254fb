#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "common/battle/battle_events.h"

class CEffectInstance;
class CGameCreature;
class CMapScene;
struct SActionResult;
struct SFlyInstance;
struct SReleaseParam;

// A damage or heal and the creature that caused it, on its way to the screen.
struct SDamageDataEvent {
    uint32_t attackerId = 0;
    SDamageData damage;
    uint32_t time = 0;
};

// The rules decide hits, deaths, buffs and missiles at once, while the attacker is still swinging. This class holds
// them back until the attacker's figure strikes, or the missile arrives. It waits half a second at most, whatever
// happens to the attack.
//
// Showing an event can end anything. So each event is taken out first, and creatures are known by their ids.
class CHeldEvents {
public:
    explicit CHeldEvents(CMapScene& scene) : m_scene(scene) {}

    // Called for the model's events.
    void AddDamages(CGameCreature& attacker, const DamageList& damages);
    void AddDeath(CGameCreature& dead, CGameCreature* killer, bool atOnce);
    void DropDeath(uint32_t creatureId) { m_deaths.erase(creatureId); }  // it lives again
    void AddBuff(uint32_t creatureId, const CEffectInstance& effect, bool waits);
    void DropBuff(uint32_t creatureId, uint32_t effectId);
    void AddFly(CGameCreature& owner, const SFlyInstance& fly);
    void ReleaseFly(uint32_t ownerId, const SFlyInstance& fly);  // it ends before it was shown

    // Called for the figures' actions: an attacker's pose hits one target, or launches its missiles; something hits a
    // target.
    void OnAction(uint32_t attackerId, const SReleaseParam& param, const SActionResult& result);
    void OnFly(uint32_t attackerId, uint8_t actionId);
    void _TestSkillFlyDie(uint32_t targetId, uint32_t attackerId, const SReleaseParam& param);

    void _CacheTick();  // shows events that have waited too long
    void ClearPendingFlies() { m_flies.clear(); }

private:
    struct SDieEvent {
        uint32_t killerId = 0;
        uint32_t time = 0;
    };
    struct SEffectEvent {
        uint32_t effectId = 0;
        uint32_t time = 0;
    };
    struct SFlyEvent {
        uint8_t id = 0;
        uint32_t time = 0;
        std::vector<SDamageDataEvent> damages;
    };

    static bool IsLate(uint32_t time);
    void ShowDeath(uint32_t creatureId);
    void ShowBuffs(uint32_t creatureId);
    void ShowBuff(uint32_t creatureId, uint32_t effectId) const;
    template <class Test>
    void ShowFlies(uint32_t ownerId, Test isDue);

    CMapScene& m_scene;
    std::map<uint32_t, std::vector<SDamageDataEvent>> m_damages;  // by the target
    std::map<uint32_t, SDieEvent> m_deaths;
    std::map<uint32_t, std::vector<SEffectEvent>> m_buffs;
    std::map<uint32_t, std::vector<SFlyEvent>> m_flies;  // by the attacker
};
