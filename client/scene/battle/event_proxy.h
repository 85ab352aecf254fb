/*
 * Declares the listener that connects the battle model's events with a CMapScene. The handlers are
 * private because they are reached through the subscriptions that the constructor makes, not by
 * direct calls. They keep nothing between events; what has to wait is stored by the scene.
 */
#pragma once

#include "common/battle/release/release_action.h"

class CAction;
class CEffectInstance;
class CGameCreature;
class CMap;
class CMapScene;
class CSkillInstance;
struct SFlyInstance;

// Tells a battle scene what happens on its map, while this object exists.
class CMapSceneEventProxy : public qo_lib::QoObject {
public:
    // The scene is only stored here, not used. But events can arrive as soon as the handlers are
    // subscribed, so it must be ready for them by then.
    explicit CMapSceneEventProxy(CMapScene& scene);

private:
    void OnEnterMap(CGameCreature* creature, CMap* map, bool boss);
    void OnLeaveMap(CGameCreature* creature, CMap* map);
    void OnActionBegin(CGameCreature* creature, CAction* action);
    void OnActionEnd(CGameCreature* creature, CAction* action);
    void OnDamageList(EReleaseType kind, CGameCreature* attacker, const DamageList* damages);
    void OnDie(CGameCreature* creature, CGameCreature* killer, uint8_t reason);
    void OnRevive(CGameCreature* creature);
    void OnEffectAdded(CGameCreature* creature, CEffectInstance* effect, int reason, bool replacedItself);
    void OnEffectRemoved(CGameCreature* creature, uint32_t effectId);
    void OnFlyAdded(CGameCreature* creature, SFlyInstance* fly);
    void OnFlyDeleted(CGameCreature* creature, SFlyInstance* fly);
    void OnFlyEnd(CGameCreature* creature, SFlyInstance* fly);
    void OnBigSkill(CGameCreature* creature, CSkillInstance* skill);
    void OnBackdrop(CMap* map, const char* sheet, const char* frame, int32_t ms);
    void OnModelRate(uint32_t creatureId, CMap* map, float rate, int32_t ms, float growSeconds, float shrinkSeconds);
    void OnShader(CGameCreature* creature, bool added, int32_t type, int32_t value, float first, float second);
    void OnReplayedDamage(CGameCreature* creature, const SDamageData* damage);

    // Not owned: the scene must outlive this object, since each handler works through this
    // reference.
    CMapScene& m_scene;
};
