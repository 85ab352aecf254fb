/*
 * Turns what a client wants its arena hero to do into actions under the shared rules, and brings
 * the client back in step when the rules decide otherwise. The handlers look for a hero that the
 * player can steer and start, update or end its action under the id that the client has chosen.
 * When the hero is stopped or a walk is refused, Halt puts the client's hero idle at the position
 * known here and counts the halt as unconfirmed. Further walks are dropped until the client
 * confirms through Stand or kLongestHalt has passed.
 */
#include "localserver/fights/steering.h"

#include <algorithm>

#include "common/battle/ai/ai_object.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/action.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/protocol/skill.h"
#include "common/protocol/steering.h"
#include "common/protocol/sync.h"
#include "common/world/game_host.h"
#include "localserver/fights/fights.h"
#include "localserver/fights/teller.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

// A report takes a while to arrive, and the target has moved on in the meantime.
constexpr int kReachTolerance = 150;
constexpr int kTimeSlack = 500;

constexpr uint32_t kLongestHalt = 3000;  // for a client that does not confirm it

// Also while an AI controls the hero.
bool IsArenaHeroOf(const Player& player, const CGameCreature& creature) {
    return player.user->GetServerFightHero() == &creature && creature.GetMap() &&
           creature.GetMap()->type == kMapOrvikArena;
}

const FeatureEntry g_steering("steering", Make<Steering>);

}  // namespace

bool Steering::Start() {
    Serve(c2s_sync::kMoveBegin, &Steering::Walk);
    Serve(c2s_sync::kMoveUpdate, &Steering::WalkTo);
    Serve(c2s_sync::kPoseBegin, &Steering::Pose);
    Serve(c2s_sync::kIdleBegin, &Steering::Stand);
    Serve(c2s_skill::kUse, &Steering::UseSkill);
    Relay(EVENT_CRE_ACTION_BEGIN, &Steering::OnActionBegin);
    Relay(EVENT_NPC_CHARM_CHANGED, &Steering::OnCharmed);
    return true;
}

// True only for the server fight hero of its own master, on an arena map, with an AI that is
// missing or switched off. The Teller asks this too, to decide whether the owner needs reports
// about the use of skills.
bool Steering::IsSteered(const CGameCreature& creature) {
    const CGameUser* master = creature.GetMaster();
    const CMap* map = creature.GetMap();
    const CAIObject* ai = creature.GetAI();
    return master && map && map->type == kMapOrvikArena && master->GetServerFightHero() == &creature &&
           (!ai || ai->switchedOff);
}

// Stricter than IsSteered: a dead or charmed hero still belongs to the player but takes no orders,
// so the handlers get null.
CGameNpc* Steering::FindSteered(const Player& player) {
    CGameNpc* hero = player.user->GetServerFightHero();
    return hero && IsSteered(*hero) && !hero->IsDead() && hero->charmCount == 0 ? hero : nullptr;
}

Reply Steering::Walk(Player& player, int8_t direction, uint8_t actionId) {
    // Ids from kHaltId up are refused, because Stand takes kHaltId as the confirmation of a halt.
    // A walk that arrives during a halt may have been sent before the client knew of it.
    if (IsHalted(player) || actionId >= kHaltId) return Reply::None();
    CGameNpc* hero = FindSteered(player);
    // A negative direction becomes -1, and zero or more becomes 1.
    if (hero && hero->Action().SetMoveBy(direction < 0 ? -1 : 1, actionId)) return Reply::None();
    // The walk was refused, but the client may show it already, so it is halted. The hero is
    // fetched again without FindSteered, which gives null for a charmed hero or one under an AI,
    // and these need the halt too.
    const CGameNpc* own = player.user->GetServerFightHero();
    if (own && IsArenaHeroOf(player, *own) && !own->IsDead()) Halt(player, *own);
    return Reply::None();
}

Reply Steering::WalkTo(Player& player, int16_t x) {
    if (CGameNpc* hero = FindSteered(player)) hero->Action().UpdateMoveTo(x);
    return Reply::None();
}

Reply Steering::Pose(Player& player, const std::string& pose, bool loop, uint8_t actionId) {
    constexpr char kOnlyPose[] = "win";
    CGameNpc* hero = FindSteered(player);
    // No other pose is accepted, and none while a skill is in use, because the pose would take the
    // place of the skill's action.
    const bool isAllowed = hero && pose == kOnlyPose && actionId < kHaltId;
    if (isAllowed && hero->Skills().GetUsingSkillId() == 0) hero->Action().SetPlayPose(pose, loop, actionId);
    return Reply::None();
}

Reply Steering::Stand(Player& player, uint8_t actionId) {
    if (actionId == kHaltId) {
        int& unconfirmed = player.State<SHalts>().unconfirmed;
        // One confirmation settles one halt: with 2 open, 1 remains and walks are still dropped.
        // The lower bound matters when a confirmation comes after IsHalted has already reset the
        // count to 0.
        unconfirmed = std::max(unconfirmed - 1, 0);
        return Reply::None();
    }
    CGameNpc* hero = FindSteered(player);
    // Only a walk ends this way, so a report of standing idle can't cut short a skill or a hit
    // reaction.
    const bool walks = hero && hero->Action().GetCurActionType() == ACT_MoveTo;
    if (walks && actionId < kHaltId) hero->Action().Set(ACT_Clear, actionId);
    return Reply::None();
}

// The client reports each phase that it begins by itself. The first one begins the use of the skill here, and its
// number stays that of the action. The others have already begun here.
Reply Steering::UseSkill(Player& player, uint16_t skillId, uint8_t actionId, SGameTarget target) {
    Fights& fights = GetRealm().features.Get<Fights>();
    if (!fights.HasJoined(player)) return Reply::None();
    // Ends the cast on a client that has already begun to show it. A player outside a fight gets
    // no answer at all.
    const Reply refusal(s2c_skill::kUseEnd, skillId, static_cast<uint8_t>(kResultCancelled));
    CGameNpc* hero = FindSteered(player);
    if (!hero || actionId >= kHaltId) return refusal;
    // The same skill is already running, so this is a later phase. Nothing is started again. The
    // Teller just learns which client id belongs to the current action.
    if (hero->Skills().GetUsingSkillId() == skillId && hero->Skills().GetRunningRelease()) {
        fights.GetTeller().Rename(*hero, hero->Action().GetCurActionId(), actionId);
        return Reply::None();
    }
    CSkillOperator_Clt* skills = SkillSystem_Shared()->GetOperator();
    CSkillInstance* skill = hero->Skills().FindSkill(skillId);
    if (!skill || !skills->CheckUseSkill(hero, skill, target, kReachTolerance, kTimeSlack)) {
        // For the player, the cast has ended the hero's walk.
        if (hero->Action().GetCurActionType() == ACT_MoveTo) hero->Action().Set(ACT_Clear, actionId);
        return refusal;
    }
    // Lends the client's id to the action that StartRelease begins. Setting it back to 0
    // afterwards keeps a later action from taking it when the release doesn't begin.
    hero->Action().UseIdOnce(actionId);
    const bool begun = skills->StartRelease(*hero, *skill, target);
    hero->Action().UseIdOnce(0);
    return begun ? Reply::None() : refusal;
}

// Halts.

void Steering::OnActionBegin(Player& player, CGameCreature& creature, CAction* action) {
    const bool endsWalk = action->previousType == ACT_MoveTo && action->type != ACT_MoveTo;
    const bool isOwn = action->id < CAction::kFirstServerId;
    // An action with a client id needs no halt, as the client began it itself. Of the others, only
    // those that break off a walk or are hit reactions matter.
    if (!action->running || isOwn || !(endsWalk || action->IsHitReaction())) return;
    if (IsArenaHeroOf(player, creature) && IsSteered(creature) && !creature.IsDead()) Halt(player, creature);
}

void Steering::OnCharmed(Player& player, CGameCreature& creature) {
    const CGameNpc* hero = ObjectCast<CGameNpc>(&creature);
    // Each change that leaves the count above zero halts the hero, and the change back to zero
    // doesn't. Until then FindSteered gives null, so requests have no effect.
    if (hero && hero->charmCount > 0 && IsArenaHeroOf(player, creature)) Halt(player, creature);
}

void Steering::Halt(Player& player, const CGameCreature& hero) {
    const SActionBlock standsIdle{{ACT_Clear, kHaltId}};
    // Narrowed once and used in both messages, so that the idle action and the position name the
    // same place.
    const auto x = static_cast<int16_t>(hero.GetPosX());
    player.Show(Reply(s2c_sync::kActionBegin, hero.GetObjId(), x, standsIdle));
    player.Show(Reply(s2c_sync::kPosition, hero.GetObjId(), int32_t{x}));
    SHalts& halts = player.State<SHalts>();
    // A count and not a flag, because a second halt can be under way before the first is
    // confirmed, and the first confirmation must not let walks through.
    ++halts.unconfirmed;
    halts.lastTime = GetLocalMSecond();
}

bool Steering::IsHalted(Player& player) {
    SHalts& halts = player.State<SHalts>();
    // Each new halt restarts the wait. With the last one at 10000, a walk at 13000 is still
    // dropped, and at 13001 the count is cleared and the walk goes on.
    if (GetLocalMSecond() - halts.lastTime > kLongestHalt) halts.unconfirmed = 0;
    return halts.unconfirmed > 0;
}

}  // namespace localserver
