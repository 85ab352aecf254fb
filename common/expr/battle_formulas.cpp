// Formulas that change the course of a fight: life and death, fury, abilities, summons, jumps and looks.

#include "common/battle/ai/ai_object.h"
#include "common/battle/round/round_fighter.h"
#include "common/battle/skill/skill_container.h"
#include "common/expr/formula.h"
#include "common/expr/formula_events.h"
#include "common/model/creature/action.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/hero/hero_system.h"

namespace {

// How the creature takes hits.

template <int32_t SCombatTraits::*kField>
bool AddTrait(CGameCreature& target, const CFormulaCall& call) {
    // Effects add up in the same field. Because the addition wraps, taking the same amount away
    // again restores the earlier value even if the sum passed the limit of int32_t in between.
    target.traits.*kField = WrapAdd(target.traits.*kField, call.Change(0));
    return true;
}

bool SetFuryRate(CGameCreature& target, const CFormulaCall& call) {
    // This sets the rate where the other traits add to it, so the reverse run goes back to the
    // neutral 1 and not to the value before.
    target.traits.furyRate = call.reverse ? 1 : call.Float(0);
    return true;
}

bool KeepAlive(CGameCreature& target, const CFormulaCall& call) {
    // A count, not a flag: with two such effects it stands at 2, and the end of the first leaves
    // 1, so the creature stays protected until the second ends too.
    target.traits.keepAlive += call.reverse ? -1 : 1;
    target.OnShowAttribChanged(kShownKeepAlive);
    return true;
}

// The dead get no new shield, but lose theirs: a shield from an effect must not outlast the effect.
bool AddShield(CGameCreature& target, const CFormulaCall& call) {
    if (call.reverse || !target.IsDead()) target.AddDmgPreReceive(call.Change(0));
    return true;
}

// Life and fury.

bool Die(CGameCreature& target, const CFormulaCall&) {
    // The hp is cleared first, so that whatever runs inside Die already sees 0. No killer is
    // passed on.
    target.data.hp = 0;
    target.Die(nullptr, 0);
    return true;
}

bool Revive(CGameCreature& target, const CFormulaCall& call) {
    // The comparison is true when exactly one side is: outside a server's fight the creature must
    // have kept its corpse, inside one it must not have. Otherwise nothing happens, and the
    // formula still succeeds.
    if (target.keepCorpse != target.IsInServerWar()) target.Revive(call.content.self, call.Float(0));
    return true;
}

bool AddFury(CGameCreature& target, const CFormulaCall& call) {
    if (target.IsDead()) return true;
    const int32_t amount = call.Int(0);
    if (amount > 0) {
        target.AddFury(amount);
    } else {
        // A negative amount is passed on as a positive one, so -30 removes 30. Negate is used in
        // place of a minus sign because the lowest int32_t has no positive counterpart.
        target.RemoveFury(Negate(amount));
    }
    return true;
}

// Abilities.

bool Needs(const CReleaseAction& release, ECreState state, const CSkillContainer& skills) {
    const CSkillInstance* skill = release.GetSkill();
    if (state == kStateSkill) return skill && skill != skills.GetDefaultSkill();
    if (state == kStateBigSkill) return skill && skill->GetSkillClass()->isBig;
    return state == kStateRelease;
}

bool TakeAbility(CGameNpc& target, const CFormulaCall& call) {
    const auto state = static_cast<ECreState>(call.Int(0));
    // The number comes from the formula's text, so it is checked before use. This has to stay
    // ahead of State_LockEvent, or the early return would leave the events locked.
    if (state < 0 || state >= kStateCount) return false;

    target.State_LockEvent();
    CReleaseAction* release = target.Skills().GetRunningRelease();
    // A running release is stopped before the state changes, and just when the ability is taken;
    // giving it back interrupts nothing.
    if (!call.reverse && release && Needs(*release, state, target.Skills())) release->Stop(kResultInterrupted);
    // The second argument is the new value of the state: false while the effect lasts, true when
    // it runs in reverse.
    target.State_Set(state, call.reverse, true);
    target.State_UnlockEvent();
    return true;
}

// In a server's fight the player controls the hero, except while it is charmed. In a duel the AI keeps it afterwards.
void HandOver(CGameNpc& hero) {
    const bool charmed = hero.charmCount != 0;
    if (charmed && !hero.GetAI()) hero.SetAI("npc");
    // The AI is switched off, not removed, so a later charm finds it again. A hero that never had
    // one gets it above, at its first charm.
    if (hero.GetAI() && (charmed || !hero.IsInLBSWar())) hero.GetAI()->switchedOff = !charmed;
}

bool Charm(CGameNpc& target, const CFormulaCall& call) {
    // Charms are counted, so a hero under two of them is handed back when the second ends.
    // HandOver reads the count and must therefore come after this line.
    target.charmCount += call.reverse ? -1 : 1;
    if (target.IsInServerWar() && target.IsHero()) HandOver(target);
    target.OnCharmChanged();
    return true;
}

// Places.

bool FacesRight(const CGameCreature& creature) {
    return creature.direction.x > 0;
}

// Mode 0 gives the own side and mode 1 the opposite one, so 0 becomes 1 and 1 becomes 0; an own
// side of 2 has no opposite and stays 2. Any other mode gives side 2.
int8_t ChooseSide(int32_t mode, int8_t ownSide) {
    enum { kOwnSide, kOtherSide };
    constexpr int8_t kThirdSide = 2;
    if (mode == kOwnSide) return ownSide;
    if (mode != kOtherSide) return kThirdSide;
    return ownSide == 0 || ownSide == 1 ? 1 - ownSide : ownSide;
}

bool Summon(CGameNpc& target, const CFormulaCall& call) {
    CGameNpc* creator = ObjectCast<CGameNpc>(call.content.self);
    CMap* map = target.GetMap();
    const CGameSystemHero* heroes = HeroSystem_Shared();
    // A map that is being destroyed ends all effects. If they summoned creatures, it would never be empty.
    const bool isOpen = map && MapSystem_Shared()->FindMap(map->GetInstanceId()) == map;
    // CreateNpc is reached just when the summoner is an NPC, the map is still registered and the
    // hero system exists, so no creature is made that could not be placed.
    CGameNpc* monster = creator && isOpen && heroes ? heroes->CreateNpc(call.Int(0)) : nullptr;
    if (!monster) return false;

    const float ahead = FacesRight(target) ? 1 : -1;
    monster->side = ChooseSide(call.Int(2), target.side);
    // A monster on the target's side looks the same way as the target, one on another side looks
    // back at it. With the target at x 500 facing right and a distance of 100, the monster enters
    // at 600 below, and an opposing one faces left.
    monster->direction.x = monster->side == target.side ? ahead : -ahead;
    monster->creatorId = creator->GetObjId();
    creator->children.insert(monster->GetObjId());
    // In a round fight the summoner's fighter takes charge of the monster; elsewhere it needs an
    // AI of its own.
    if (RoundFightNpc* fighter = creator->GetRoundAI()) {
        fighter->AddNpc(*monster);
    } else {
        monster->SetAI("clever");
    }

    monster->data.fixedLevel = 0;
    monster->data.level = static_cast<uint16_t>(call.Int(1, 1));
    // Seconds become milliseconds, so 5 gives 5000. The product is formed in 64 bits and then
    // limited, so that a large number of seconds cannot overflow.
    monster->lifetime = static_cast<uint32_t>(Saturate(int64_t{call.Int(4)} * 1000));
    monster->data.colorLevel = static_cast<uint8_t>(call.Int(5, 1));
    monster->data.starLevel = static_cast<uint8_t>(call.Int(6, 1));
    // Level, colour and stars are set before these calls, so the skills and the initial state are
    // worked out from the final values, and the monster enters the map complete.
    monster->CheckSkills();
    monster->ResumeInitState(true);
    monster->EnterMap(map, target.position.x + call.Float(3) * ahead);
    // Comes last, so that a handler of OnCreate finds the monster on the map. It receives both ids
    // and the summoner's level.
    monster->OnMessage("OnCreate", static_cast<int32_t>(creator->GetObjId()), static_cast<int32_t>(monster->GetObjId()),
                       creator->data.GetEffectiveLevel());
    return true;
}

// Jumps to the farthest foe ahead, or otherwise to the farthest one behind.
bool JumpToFoe(CGameNpc& self, const CFormulaCall&) {
    const CMap* map = self.GetMap();
    if (!map) return false;

    const CGameNpc* left = nullptr;
    const CGameNpc* right = nullptr;
    for (CGameCreature* creature : map->GetCreatures()) {
        const CGameNpc* foe = ObjectCast<CGameNpc>(creature);
        if (!foe || foe->IsDead() || foe->side == self.side) continue;
        const float x = foe->position.x;
        // Foes outside the width of the map are no goal, or the jump could end beyond its edge.
        if (x < 0 || x > static_cast<float>(map->GetWidth())) continue;
        if (x < self.position.x) {
            // left ends up as the foe with the smallest x and right as the one with the largest; a
            // foe at the same x counts as right.
            if (!left || x < left->position.x) left = foe;
        } else if (!right || x > right->position.x) {
            right = foe;
        }
    }
    // From x 300 with foes at 100, 500 and 700, facing right leads to 700 and facing left to 100.
    // Without the foe at 100, facing left also leads to 700.
    const CGameNpc* goal = right && (FacesRight(self) || !left) ? right : left;
    if (goal) self.SetPosition(goal->position.x);
    // Sent even when no foe was found; it then carries the unchanged position.
    Broadcast(EVENT_SYSC_POSITION, static_cast<CGameCreature*>(&self), self.position.x);
    return true;
}

// Looks.

bool PlayPose(CGameCreature& target, const CFormulaCall& call) {
    CObjectAction& actions = target.Action();
    if (!call.reverse) {
        actions.SetPlayPose(call.Text(0), call.Bool(1));
    } else if (CAction* action = actions.GetCurAction()) {
        const CActionPlayPose* playing = action->As<CActionPlayPose>();
        // The end of the effect clears the action just when the same pose is still playing, so
        // that it does not cut off something the creature has started since.
        if (playing && playing->pose == call.Text(0)) actions.Set(ACT_Clear);
    }
    return true;
}

bool ChangeSize(CGameCreature& self, const CFormulaCall& call) {
    constexpr float kSecondsPerMs = 0.001f;
    if (!self.GetMap()) return false;
    // Both transition times are given in milliseconds and sent in seconds, so 500 becomes 0.5. The
    // duration is passed on as it is.
    Broadcast(EVENT_SYSC_CHANGE_MODEL_RATE, self.GetObjId(), self.GetMap(), call.Float(0), call.Int(1),
              call.Float(2) * kSecondsPerMs, call.Float(3) * kSecondsPerMs);
    return true;
}

bool ChangeBackground(CGameCreature& self, const CFormulaCall& call) {
    if (!self.GetMap()) return false;
    Broadcast(EVENT_SYSC_CHANGE_BACK_MAP, self.GetMap(), call.Text(0), call.Text(1), call.Int(2));
    return true;
}

bool AddShader(CGameCreature& target, const CFormulaCall& call) {
    if (ObjectCast<CGameNpc>(&target)) {
        // The negated flag tells listeners whether to apply the shader values or take them back.
        // For a target that is not an NPC nothing is sent, yet the formula succeeds.
        Broadcast(EVENT_NPC_SHADER, &target, !call.reverse, call.Int(0), call.Int(1), call.Float(2), call.Float(3));
    }
    return true;
}

// Most of these act on the target; the jump, the change of size and the change of background act
// on the creature that runs the formula. The order of the argument names must match the indexes
// that the handlers read.
CFormula g_formulas[] = {
    {"AddPhyImmuneRate", "chance", OnTarget<AddTrait<&SCombatTraits::phyImmuneRate>>},
    {"AddMagicImmuneRate", "chance", OnTarget<AddTrait<&SCombatTraits::magicImmuneRate>>},
    {"DamageToFury", "rate", OnTarget<AddTrait<&SCombatTraits::furyPerDamage>>},
    {"SetFuryRate", "rate", OnTarget<SetFuryRate>},
    {"SetHpKeep", "", OnTarget<KeepAlive>},
    {"AddDmgPreReceive", "amount", OnTarget<AddShield>},
    {"Die", "", OnTarget<Die>},
    {"Revive", "hpShare", OnTarget<Revive>},
    {"AddFury", "amount", OnTarget<AddFury>},
    {"SetUnState", "state", OnTarget<TakeAbility>},
    {"SetCharm", "", OnTarget<Charm>},
    {"AddBattleNpc", "npc [level sideMode distance seconds colorLevel starLevel]", OnTarget<Summon>},
    {"MoveToTargetPosition", "", OnSelf<JumpToFoe>},
    {"PlayPose", "pose loop", OnTarget<PlayPose>},
    {"ChangeModelRate", "scale duration growTime shrinkTime", OnSelf<ChangeSize>},
    {"ChangeMapBack", "sheet frame duration", OnSelf<ChangeBackground>},
    {"SetNpcShaderValue", "shader param value1 value2", OnTarget<AddShader>},
};

}  // namespace
