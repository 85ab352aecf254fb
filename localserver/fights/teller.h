#pragma once

#include <cstdint>
#include <map>

#include "common/battle/battle_events.h"
#include "common/battle/release/release_action.h"
#include "common/model/creature/creature_events.h"
#include "localserver/realm/reply.h"
#include "qo_lib/object.h"

class CAction;
class CGameCreature;
class CGameNpc;
class CMap;
struct SFlyInstance;

namespace localserver {

class Fights;
struct Player;

// Tells the players in a fight what happens in it, as it happens. A client knows its player's own hero better than the
// others: effects and phases of that hero have their own messages, and the client isn't told about actions that it has
// started itself.
class Teller : public qo_lib::QoObject {
public:
    explicit Teller(const Fights& fights);

    void TellAll(Player& player, const CMap& map);  // who is there, and the state of the player's own hero

    // The client has given this number to an action that has a different number on the servers.
    void Rename(const CGameNpc& hero, uint8_t serverActionId, uint8_t clientActionId);

private:
    struct SOwnHero {
        int32_t restingMaxHp = 0;  // without additions; this much the client knows by itself
        int32_t hiddenMaxHp = 0;   // what the fight has given the hero besides those additions
        uint8_t serverActionId = 0;
        uint8_t clientActionId = 0;
    };

    void OnEnterMap(CGameCreature* creature, CMap* map);
    void OnMapChanged(CGameCreature* creature, int change);
    void OnActionBegin(CGameCreature* creature, CAction* action);
    void OnActionUpdate(CGameCreature* creature, CAction* action);
    void OnActionEnd(CGameCreature* creature, CAction* action);
    void OnDie(CGameCreature* dead, CGameCreature* killer, uint8_t reason);
    void OnRevive(CGameCreature* creature, CGameCreature* reviver, float rate);
    void OnJump(CGameCreature* creature, float x);
    void OnFury(CGameCreature* creature, int32_t change);
    void OnShownAttributes(CGameCreature* creature, int which);
    void OnSpecialState(CGameCreature* creature);
    void OnDamages(EReleaseType kind, CGameCreature* source, const DamageList* damages);
    void OnFlyAdded(CGameCreature* owner, SFlyInstance* missile);
    void OnFlyEnd(CGameCreature* owner, SFlyInstance* missile);
    void OnFlyDeleted(CGameCreature* owner, SFlyInstance* missile);
    void OnEffectAdded(CGameCreature* holder, CEffectInstance* effect, EDamageReason reason);
    void OnEffectRemoved(CGameCreature* holder, uint32_t effectId);
    void OnBonus(CGameCreature* owner, uint32_t skillId);
    void OnUseBegin(CGameCreature* owner, uint32_t skillId);
    void OnUseEnd(CGameCreature* owner, uint32_t skillId, EReleaseResult result);
    template <const auto& kMessage>
    void OnPhase(CReleaseAction* release, CGameCreature* caster, uint32_t id);
    void OnPushedBack(CReleaseAction* release, CGameCreature* caster, uint32_t id);
    void OnBackdrop(CMap* map, const char* sheet, const char* frame, int32_t ms);
    void OnModelRate(uint32_t creatureId, CMap* map, float rate, int32_t ms, float growSeconds, float shrinkSeconds);

    // To everybody in the fight, to the owner of this hero, or to all the others.
    void Tell(const CMap* map, const Reply& reply) const;
    void Tell(const CGameCreature& creature, const Reply& reply) const;
    void TellOwner(const CGameCreature& creature, const Reply& reply) const;
    void TellOthers(const CGameCreature& creature, const Reply& reply) const;
    void TellEffects(CGameNpc& npc) const;
    Reply ShownAttributes(const CGameCreature& creature, int which, bool toOwner) const;
    Reply Appearance(CGameNpc& npc) const;
    static Reply Action(const CGameCreature& creature);

    const Fights& m_fights;
    std::map<uint32_t, SOwnHero> m_heroes;  // on the maps, by object id
};

}  // namespace localserver
