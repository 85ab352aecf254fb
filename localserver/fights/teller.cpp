/*
 * Listens to the events that the shared rules raise and turns them into messages for the players
 * who watch the map. A handler passes over creatures outside a server war, builds a Reply and
 * sends it to all watchers, or separately to the hero's owner and to the others. The two can
 * differ, because the owner's client starts actions under its own ids and gets another figure for
 * maximum life. m_heroes keeps what the owner's version needs, by the creature's object id. A
 * player who joins first gets the present state from TellAll, and after that only changes.
 */
#include "localserver/fights/teller.h"

#include <algorithm>

#include "common/battle/skill/effect.h"
#include "common/battle/skill/missile.h"
#include "common/battle/skill/skill_container.h"
#include "common/expr/formula_events.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/protocol/map.h"
#include "common/protocol/skill.h"
#include "common/protocol/sync.h"
#include "common/world/world.h"
#include "localserver/fights/fights.h"
#include "localserver/fights/steering.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

constexpr int kAllShown = kShownKeepAlive | kShownMaxHp | kShownMoveSpeed;
constexpr size_t kMostDamages = INT8_MAX;  // in one message

// Null is allowed, so an event without a creature is simply not told.
bool IsToldOf(const CGameCreature* creature) {
    return creature && creature->IsInServerWar();
}

int16_t PlaceOf(const CGameCreature& creature) {
    return static_cast<int16_t>(creature.GetPosX());
}

// An action that the client has started, with its own number.
bool IsClients(const CAction& action) {
    return action.id < CAction::kFirstServerId;
}

}  // namespace

Teller::Teller(const Fights& fights) : m_fights(fights) {
    Listen(EVENT_CRE_ENTERMAP, this, &Teller::OnEnterMap);
    Listen(EVENT_CRE_MAP_CHANGED, this, &Teller::OnMapChanged);
    Listen(EVENT_CRE_ACTION_BEGIN, this, &Teller::OnActionBegin);
    Listen(EVENT_CRE_ACTION_UPDATE, this, &Teller::OnActionUpdate);
    Listen(EVENT_CRE_ACTION_END, this, &Teller::OnActionEnd);
    Listen(EVENT_CRE_DIE, this, &Teller::OnDie);
    Listen(EVENT_CRE_REVIVE, this, &Teller::OnRevive);
    Listen(EVENT_SYSC_POSITION, this, &Teller::OnJump);
    Listen(EV_CreFuryChanged, this, &Teller::OnFury);
    Listen(EV_CreShowAttribChanged, this, &Teller::OnShownAttributes);
    Listen(EV_CreSpecialStateChanged, this, &Teller::OnSpecialState);
    Listen(EVENT_RELEASE_DAMAGELIST, this, &Teller::OnDamages);
    Listen(EVENT_FLY_ADDED, this, &Teller::OnFlyAdded);
    Listen(EVENT_FLY_END, this, &Teller::OnFlyEnd);
    Listen(EVENT_FLY_DEL, this, &Teller::OnFlyDeleted);
    Listen(EVENT_SKILL_EFFECT_ADDED, this, &Teller::OnEffectAdded);
    Listen(EVENT_SKILL_EFFECT_REMOVED, this, &Teller::OnEffectRemoved);
    Listen(EVENT_SKILL_ULTRA_UPDATE, this, &Teller::OnBonus);
    Listen(EVENT_SKILL_USE_BEGIN, this, &Teller::OnUseBegin);
    Listen(EVENT_SKILL_USE_END, this, &Teller::OnUseEnd);
    // The six phase events share one template, and the message to send is fixed for each at its
    // registration.
    Listen(EVENT_RELEASE_PREACT_BEGIN, this, &Teller::OnPhase<s2c_skill::kPreActBegin>);
    Listen(EVENT_RELEASE_PREACT_END, this, &Teller::OnPhase<s2c_skill::kPreActEnd>);
    Listen(EVENT_RELEASE_LOADING_BEGIN, this, &Teller::OnPhase<s2c_skill::kLoadingBegin>);
    Listen(EVENT_RELEASE_LOADING_END, this, &Teller::OnPhase<s2c_skill::kLoadingEnd>);
    Listen(EVENT_RELEASE_LAUNCH_BEGIN, this, &Teller::OnPhase<s2c_skill::kLaunchBegin>);
    Listen(EVENT_RELEASE_LAUNCH_END, this, &Teller::OnPhase<s2c_skill::kLaunchEnd>);
    Listen(EVENT_RELEASE_PREPLAYBACK, this, &Teller::OnPushedBack);
    Listen(EVENT_SYSC_CHANGE_BACK_MAP, this, &Teller::OnBackdrop);
    Listen(EVENT_SYSC_CHANGE_MODEL_RATE, this, &Teller::OnModelRate);
}

// FindWatchers gives nobody for a null map or one without an open fight, so reports from there end
// here. Players who aren't connected are left out as well.
void Teller::Tell(const CMap* map, const Reply& reply) const {
    for (Player* player : m_fights.FindWatchers(map)) player->Show(reply);
}

void Teller::Tell(const CGameCreature& creature, const Reply& reply) const {
    Tell(creature.GetMap(), reply);
}

// The owner is the watcher whose server fight hero is this very object. For a creature that is
// nobody's hero, this sends nothing and TellOthers reaches all the watchers.
void Teller::TellOwner(const CGameCreature& creature, const Reply& reply) const {
    for (Player* player : m_fights.FindWatchers(creature.GetMap())) {
        if (player->user->GetServerFightHero() == &creature) player->Show(reply);
    }
}

void Teller::TellOthers(const CGameCreature& creature, const Reply& reply) const {
    for (Player* player : m_fights.FindWatchers(creature.GetMap())) {
        if (player->user->GetServerFightHero() != &creature) player->Show(reply);
    }
}

// Coming and going.

Reply Teller::Appearance(CGameNpc& npc) const {
    return Reply(s2c_map::kOthersEnter, SNpcReference{&npc}, npc);
}

Reply Teller::ShownAttributes(const CGameCreature& creature, int which, bool toOwner) const {
    const auto own = m_heroes.find(creature.GetObjId());
    // Only the owner's figure includes the hidden share, and a creature without a record has none.
    // The other attributes are the same for everybody.
    const int32_t hidden = toOwner && own != m_heroes.end() ? own->second.hiddenMaxHp : 0;
    return Reply(s2c_sync::kShownAttributes,
                 SShownAttributes{static_cast<int16_t>(which), creature.GetObjId(), creature.traits.keepAlive,
                                  WrapAdd(creature.data[kAttrMaxHp].additions, hidden),
                                  creature.data[kAttrMoveSpeed].additions});
}

void Teller::TellAll(Player& player, const CMap& map) {
    CGameNpc* hero = player.user->GetServerFightHero();
    map.ForEachCreature([&](CGameCreature& creature) {
        CGameNpc* npc = ObjectCast<CGameNpc>(&creature);
        // The player's own hero is left out, because the client mustn't get it as one of the
        // others. Its place has already come with the kEnter message from Fights::Join.
        if (npc && npc != hero) player.Send(Appearance(*npc));
    });
    if (!hero || hero->GetMap() != &map) return;

    const SAttrValue& maxHp = hero->data[kAttrMaxHp];
    SOwnHero& own = m_heroes[hero->GetObjId()];
    // The part of the maximum that neither the additions nor the resting value explain. With a
    // value of 1500, additions of 200 and a resting value of 1000, it is 300. The owner is then
    // sent additions of 500, which make up the 1500 together with the resting 1000.
    own.hiddenMaxHp = WrapSub(WrapSub(maxHp.GetValue(), maxHp.additions), own.restingMaxHp);
    player.Send(ShownAttributes(*hero, kAllShown, true));
    SDamageData heal;
    heal.creatureId = hero->GetObjId();
    heal.Set(SDamageData::kMuted);
    // Healing is negative damage: for a maximum of 1500 the value is -1500. It is muted and
    // belongs to no release. It follows the attributes because it is measured by the maximum that
    // they have just brought.
    heal.value = -maxHp.GetValue();
    player.Send(s2c_skill::kDamageList, hero->GetObjId(), uint8_t{kReleaseNone}, SSentDamages{{heal}});
}

void Teller::OnEnterMap(CGameCreature* creature, CMap* map) {
    if (!map->IsServerWar()) return;
    const SAttrValue& maxHp = creature->data[kAttrMaxHp];
    // Notes the maximum without its additions at the moment of entering. Assigning a whole record
    // also clears what an earlier entry has left, such as a pair of action ids.
    m_heroes[creature->GetObjId()] = {WrapSub(maxHp.GetValue(), maxHp.additions)};
}

void Teller::OnMapChanged(CGameCreature* creature, int change) {
    CGameNpc* npc = ObjectCast<CGameNpc>(creature);
    if (!npc || !IsToldOf(creature)) return;
    // The owner isn't told of its own hero here, since Join and Leave send that player the map
    // messages.
    if (change == kMapEntered) return TellOthers(*npc, Appearance(*npc));
    // Every change other than entering counts as leaving. The watchers are found through the
    // creature's map, so GetMap() must still give the map that is being left.
    TellOthers(*npc, Reply(s2c_map::kOthersLeave, Rows<uint8_t, uint32_t>{{npc->GetObjId()}}));
    m_heroes.erase(npc->GetObjId());
}

// Actions.

Reply Teller::Action(const CGameCreature& creature) {
    // Sends the action that the creature has now, in the same form of message that Steering::Halt
    // uses for its idle action. The bytes are copied into the block.
    const Draft action;
    creature.Action().Serialize(*action);
    const SActionBlock block{{action->GetData(), action->GetData() + action->GetDataSize()}};
    return Reply(s2c_sync::kActionBegin, creature.GetObjId(), PlaceOf(creature), block);
}

void Teller::OnActionBegin(CGameCreature* creature, CAction* action) {
    // ACT_SetPos is left to OnActionEnd, which tells the position once the jump is done.
    if (!IsToldOf(creature) || !action->running || action->type == ACT_SetPos) return;
    if (creature->IsDead() && action->type != ACT_BeatenDown) return;  // the fighter had begun it before falling
    const Reply told = Action(*creature);
    // The others are told whoever has started the action. An action with a client id isn't sent to
    // the owner, whose client already shows it and would begin it again.
    TellOthers(*creature, told);
    // The hero begins to channel without the client, so the client must be told.
    if (!IsClients(*action) && !(action->type == ACT_Lead && Steering::IsSteered(*creature)))
        TellOwner(*creature, told);
}

void Teller::OnActionUpdate(CGameCreature* creature, CAction* action) {
    // As gives null for everything but a walk, so only a new walking target is told. For a walk of
    // its own, the owner's client has sent that target itself.
    const auto* move = IsToldOf(creature) ? action->As<CActionMoveTo>() : nullptr;
    if (!move) return;
    const Reply told(s2c_sync::kActionUpdate, creature->GetObjId(), move->targetX);
    TellOthers(*creature, told);
    if (!IsClients(*action)) TellOwner(*creature, told);
}

// A jump is over as soon as it begins.
void Teller::OnActionEnd(CGameCreature* creature, CAction* action) {
    if (!IsToldOf(creature) || action->type != ACT_SetPos) return;
    // Read after the jump, so this is the place where the creature has landed. The owner is told
    // too.
    Tell(*creature, Reply(s2c_sync::kPosition, creature->GetObjId(), int32_t{creature->GetPosX()}));
}

// A skill has moved the hero.
void Teller::OnJump(CGameCreature* creature, float) {
    if (!IsToldOf(creature)) return;
    Tell(*creature, Reply(s2c_sync::kPosition, creature->GetObjId(), int32_t{PlaceOf(*creature)}));
}

// Steering calls this when a client reports a later phase of a running skill. Only the latest pair
// is kept, and OnDamages uses it for the owner. With server id 210 and client id 12, damage marked
// 210 reaches the owner marked 12, and the others still get 210.
void Teller::Rename(const CGameNpc& hero, uint8_t serverActionId, uint8_t clientActionId) {
    SOwnHero& own = m_heroes[hero.GetObjId()];
    own.serverActionId = serverActionId;
    own.clientActionId = clientActionId;
}

// Life and fury.

void Teller::OnDie(CGameCreature* dead, CGameCreature* killer, uint8_t reason) {
    if (!IsToldOf(dead)) return;
    // Without a killer the id is 0, and OnRevive does the same without a reviver.
    Tell(*dead, Reply(s2c_sync::kCreatureDie, dead->GetObjId(), killer ? killer->GetObjId() : 0u, reason));
}

void Teller::OnRevive(CGameCreature* creature, CGameCreature* reviver, float rate) {
    if (!IsToldOf(creature)) return;
    Tell(*creature, Reply(s2c_sync::kCreatureRevive, creature->GetObjId(), reviver ? reviver->GetObjId() : 0u, rate,
                          PlaceOf(*creature)));
}

void Teller::OnFury(CGameCreature* creature, int32_t change) {
    if (IsToldOf(creature)) Tell(*creature, Reply(s2c_sync::kFury, creature->GetObjId(), change));
}

void Teller::OnShownAttributes(CGameCreature* creature, int which) {
    if (!IsToldOf(creature)) return;
    // Two messages, because the owner's maximum life includes the hidden share.
    TellOthers(*creature, ShownAttributes(*creature, which, false));
    TellOwner(*creature, ShownAttributes(*creature, which, true));
}

void Teller::OnSpecialState(CGameCreature* creature) {
    if (IsToldOf(creature)) TellOwner(*creature, Reply(s2c_sync::kSpecialState, creature->State_ToShort()));
}

// Hits and missiles.

void Teller::OnDamages(EReleaseType kind, CGameCreature* source, const DamageList* damages) {
    if (!IsToldOf(source)) return;
    const auto own = m_heroes.find(source->GetObjId());
    // Builds one message from a part of the list. It works on a copy, because the rules' own list
    // must keep its ids, and so must the version for the others.
    const auto tell = [&](size_t first, size_t count, bool toOwner) {
        SSentDamages told;
        told.assign(damages->begin() + first, damages->begin() + first + count);
        for (SDamageData& damage : told) {
            const bool isRenamed =
                toOwner && own != m_heroes.end() && damage.GetActionId() == own->second.serverActionId;
            if (isRenamed) damage.SetActionId(own->second.clientActionId);
        }
        return Reply(s2c_skill::kDamageList, source->GetObjId(), static_cast<uint8_t>(kind), told);
    };
    // Long lists are split, as one message holds at most 127 damages. For 300 there are three
    // messages, with 127, 127 and 46, starting at 0, 127 and 254. An empty list sends nothing.
    for (size_t first = 0; first < damages->size(); first += kMostDamages) {
        const size_t count = std::min(damages->size() - first, kMostDamages);
        TellOthers(*source, tell(first, count, false));
        TellOwner(*source, tell(first, count, true));
    }
}

void Teller::OnFlyAdded(CGameCreature* owner, SFlyInstance* missile) {
    if (!IsToldOf(owner)) return;
    Tell(*owner, Reply(s2c_skill::kFlyAdded, owner->GetObjId(), *missile));
}

// The whole missile was sent when it was added, so from then on its id is enough.
void Teller::OnFlyEnd(CGameCreature* owner, SFlyInstance* missile) {
    if (IsToldOf(owner)) Tell(*owner, Reply(s2c_skill::kFlyEnd, owner->GetObjId(), missile->id));
}

void Teller::OnFlyDeleted(CGameCreature* owner, SFlyInstance* missile) {
    if (IsToldOf(owner))
        Tell(*owner, Reply(s2c_skill::kFlyDelete, owner->GetObjId(), missile->id, missile->deleteMode));
}

// Effects. A client runs what an effect does when it begins or ends, so the changes from the effect are sent
// afterwards.

void Teller::TellEffects(CGameNpc& npc) const {
    // The others get the complete list of effects after each change, while the owner gets only the
    // one effect that has come or gone. The caller must send the owner that message first, so that
    // the values below have the last word.
    TellOthers(npc, Reply(s2c_sync::kEffects, npc.GetObjId(), &npc.Effects()));
    TellOthers(npc, ShownAttributes(npc, kAllShown, false));
    TellOwner(npc, ShownAttributes(npc, kAllShown, true));
    TellOwner(npc, Reply(s2c_sync::kSpecialState, npc.State_ToShort()));
}

void Teller::OnEffectAdded(CGameCreature* holder, CEffectInstance* effect, EDamageReason reason) {
    CGameNpc* npc = IsToldOf(holder) ? ObjectCast<CGameNpc>(holder) : nullptr;
    if (!npc) return;
    TellOwner(*npc, Reply(s2c_skill::kEffectAdded, SSentEffect(*effect), reason, uint32_t{0}));
    TellEffects(*npc);
}

void Teller::OnEffectRemoved(CGameCreature* holder, uint32_t effectId) {
    CGameNpc* npc = IsToldOf(holder) ? ObjectCast<CGameNpc>(holder) : nullptr;
    if (!npc) return;
    TellOwner(*npc, Reply(s2c_skill::kEffectRemoved, static_cast<uint16_t>(effectId)));
    TellEffects(*npc);
}

// The skills of a hero that a player steers.

void Teller::OnBonus(CGameCreature* owner, uint32_t skillId) {
    const CGameNpc* npc = IsToldOf(owner) ? ObjectCast<CGameNpc>(owner) : nullptr;
    // Null for a creature that isn't told of as well as for a skill without a bonus, and then
    // there is nothing to send.
    SReleaseUltra* bonus = npc ? npc->Skills().FindSkillUltra(skillId) : nullptr;
    if (!bonus) return;
    TellOwner(*npc, Reply(s2c_skill::kBonus, static_cast<uint16_t>(skillId), *bonus));
}

// Only the owner needs this, and only while steering. The others see the skill through the hero's
// actions, and a hero under an AI gets no such reports.
void Teller::OnUseBegin(CGameCreature* owner, uint32_t skillId) {
    if (IsToldOf(owner) && Steering::IsSteered(*owner))
        TellOwner(*owner, Reply(s2c_skill::kUseBegin, static_cast<uint16_t>(skillId)));
}

void Teller::OnUseEnd(CGameCreature* owner, uint32_t skillId, EReleaseResult result) {
    if (!IsToldOf(owner) || !Steering::IsSteered(*owner)) return;
    // The same message with which Steering::UseSkill refuses a skill, here with the real result.
    TellOwner(*owner, Reply(s2c_skill::kUseEnd, static_cast<uint16_t>(skillId), static_cast<uint8_t>(result)));
}

template <const auto& kMessage>
void Teller::OnPhase(CReleaseAction* release, CGameCreature* caster, uint32_t id) {
    // Releases of another kind pass through the same events and are dropped here.
    if (release->GetKind() != kReleaseSkill || !IsToldOf(caster) || !Steering::IsSteered(*caster)) return;
    TellOwner(*caster, Reply(kMessage, uint8_t{kReleaseSkill}, static_cast<uint16_t>(id)));
}

void Teller::OnPushedBack(CReleaseAction* release, CGameCreature* caster, uint32_t id) {
    if (release->GetKind() != kReleaseSkill || !IsToldOf(caster) || !Steering::IsSteered(*caster)) return;
    // Unlike the plain phases, this also carries how long the present state has run, because the
    // client can't know how far it was pushed back.
    TellOwner(*caster, Reply(s2c_skill::kPreActPlayBack, static_cast<uint16_t>(id), release->GetStateRunTime()));
}

// What a skill does to the looks of the fight.

void Teller::OnBackdrop(CMap* map, const char* sheet, const char* frame, int32_t ms) {
    // The event names a map and no creature, so the lookup of the watchers is the only filter. The
    // texts are copied into strings and must not be null.
    Tell(map, Reply(s2c_sync::kMapBackground, std::string(sheet), std::string(frame), static_cast<uint32_t>(ms)));
}

void Teller::OnModelRate(uint32_t creatureId, CMap* map, float rate, int32_t ms, float growSeconds,
                         float shrinkSeconds) {
    // The duration moves to the end of the message: a rate of 1.5 for 3000 ms, growing in 0.2 and
    // shrinking in 0.4 seconds, is sent as 1.5, 0.2, 0.4, 3000.
    Tell(map, Reply(s2c_sync::kModelRate, creatureId, rate, growSeconds, shrinkSeconds, static_cast<uint32_t>(ms)));
}

}  // namespace localserver
