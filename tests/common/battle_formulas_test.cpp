/*
 * Runs the formulas that act on a fight: counters, death and revival, lost abilities, summons,
 * charm, jumps, poses and requests to the screen. Do applies a formula to the content's target or
 * self, Undo runs it in reverse, and the outcome is read from the creatures, the map or the events
 * sent. Listeners are set up before the formula runs, since they record only what is sent while
 * they exist.
 */
#include <tuple>

#include "common/battle/ai/ai_manager.h"
#include "common/battle/ai/ai_object.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/round/round_fight_system.h"
#include "common/battle/round/round_fighter.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/formula_events.h"
#include "tests/common/formula_test.h"

namespace {

// Notes the arguments of each send of an event.
template <class... Arguments>
class Sends : public qo_lib::QoObject {
public:
    explicit Sends(qo_lib::QoEventDefine& event) { Listen(event, this, &Sends::Hear); }

    std::vector<std::tuple<Arguments...>> heard;

private:
    void Hear(Arguments... arguments) { heard.emplace_back(arguments...); }
};

class BattleFormulasTest : public FormulaTest {
protected:
    // Takes the last creature on the map for the new one. This holds only if the formula did
    // summon; otherwise an older creature would be returned.
    CGameNpc& Summon(const char* formula) {
        Do(formula);
        return *ObjectCast<CGameNpc>(map->GetCreatures().back());
    }
};

TEST_F(BattleFormulasTest, CountersAddUpAndAreTakenBack) {
    // The value is passed by reference and follows the live field, while the copy keeps the start.
    // Running a formula twice tells adding from setting: AddPhyImmuneRate(5) gives 10, but
    // SetFuryRate(1.5) stays at 1.5.
    const auto check = [&](const char* formula, const auto& value, auto afterTwo) {
        const auto before = value;
        Do(formula);
        Do(formula);
        EXPECT_EQ(value, afterTwo) << formula;
        Undo(formula);
        Undo(formula);
        EXPECT_EQ(value, before) << formula;
    };
    CreatureEvents shown(EV_CreShowAttribChanged);
    Sends<CGameCreature*> charms(EVENT_NPC_CHARM_CHANGED);
    check("AddPhyImmuneRate(5)", target->traits.phyImmuneRate, 10);
    check("AddMagicImmuneRate(5)", target->traits.magicImmuneRate, 10);
    check("DamageToFury(5)", target->traits.furyPerDamage, 10);
    check("SetFuryRate(1.5)", target->traits.furyRate, 1.5f);
    check("SetHpKeep", target->traits.keepAlive, 2);
    check("AddDmgPreReceive(5)", target->traits.damageShield, 10);
    check("SetCharm", target->charmCount, 2);
    EXPECT_EQ(shown.heard, std::vector(4, 1));
    // The helper runs a formula four times, twice forward and twice back, and SetCharm tells of
    // each run.
    EXPECT_EQ(charms.heard.size(), 4u);
}

TEST_F(BattleFormulasTest, TheDeadGainNothingUntilTheyAreRevived) {
    Do("AddFury(30)");
    Do("AddFury(-10)");
    EXPECT_EQ(target->data.fury, 20);
    // Takes more than the 20 that are left. Fury must read 0 below, so neither a debt of 30 nor
    // the 30 given after death may remain.
    Do("AddFury(-50)");
    Do("AddDmgPreReceive(5)");
    Do("Die");
    Do("AddFury(30)");
    Do("AddDmgPreReceive(7)");
    // The shield must end at 0: the 7 given to the dead do not count, and taking the 5 back may
    // not push it below zero.
    Undo("AddDmgPreReceive(5)");
    ExpectAnswers(content, {{"IsDead", true}, {"GetHp", 0}, {"GetFury", 0}});
    EXPECT_EQ(target->traits.damageShield, 0);

    // Which value of keepCorpse blocks a revival depends on the map: false on type 0, true on
    // kMapOrvikArena. Each pass tries the blocking value first and then the other, which brings
    // back half of the 100 hp.
    for (const bool serverFight : {false, true}) {
        map->type = serverFight ? kMapOrvikArena : 0;
        Do("Die");
        target->keepCorpse = serverFight;
        Do("Revive(0.5)");
        EXPECT_TRUE(target->IsDead());
        target->keepCorpse = !serverFight;
        Do("Revive(0.5)");
        ExpectAnswers(content, {{"IsDead", false}, {"GetHp", 50}});
    }
}

TEST_F(BattleFormulasTest, ALostAbilityInterruptsTheSkillThatNeedsIt) {
    // States outside the known range give no answer at all.
    ExpectAnswers(content, {{"SetUnState(8)", {}}, {"SetUnState(-1)", {}}});
    target->Skills().SetColorSkill(kColorGreen, kBigChannel);
    // The states nest: without kStateRelease all three skills break off, without kStateSkill the
    // plain attack goes on, and without kStateBigSkill just the big one stops. Losing
    // kStateBeHelped interrupts none of them.
    const std::map<int, std::set<uint32_t>> interrupted = {{kStateRelease, {kAttack, kChannel, kBigChannel}},
                                                           {kStateSkill, {kChannel, kBigChannel}},
                                                           {kStateBigSkill, {kBigChannel}},
                                                           {kStateBeHelped, {}}};

    for (const auto& [state, skills] : interrupted) {
        for (const uint32_t skill : {kAttack, kChannel, kBigChannel}) {
            const std::string formula = "SetUnState(" + std::to_string(state) + ")";
            SCOPED_TRACE(formula + " during " + std::to_string(skill));
            SkillSystem_Shared()->GetOperator()->StartRelease(*target, *target->Skills().FindSkill(skill), {});
            // Lets the release get under way, so that the state is lost in the middle of it.
            Pass(200);
            const CReleaseAction* release = target->Skills().GetRunningRelease();
            ASSERT_TRUE(release);
            Do(formula);
            EXPECT_FALSE(target->HasState(static_cast<ECreState>(state)));
            EXPECT_EQ(release->GetResult(), skills.count(skill) ? kResultInterrupted : kResultNone);
            Undo(formula);
            // Long enough for a skill that was not interrupted to finish before the next one
            // starts. 0xff means that all eight states are back.
            Pass(6000, 500);
            EXPECT_EQ(target->State_ToShort(), 0xff);
        }
    }
}

TEST_F(BattleFormulasTest, ASummonedMonsterStandsAheadOfTheTargetAndBelongsToTheCaster) {
    const auto looks = [](const CGameNpc& npc) {
        return std::tuple<int, float, float, int, int, int>(npc.side, npc.position.x, npc.direction.x, npc.data.level,
                                                            npc.data.colorLevel, npc.data.starLevel);
    };
    const CGameNpc& plain = Summon("AddBattleNpc(901)");
    EXPECT_EQ(looks(plain), std::tuple(1, 600, -1, 1, 1, 1));
    EXPECT_EQ(plain.data.hp, 100);
    EXPECT_TRUE(plain.GetAI() && plain.GetAI()->GetKind() == "clever");
    EXPECT_EQ(plain.creatorId, self->GetObjId());
    // The arguments after the row are level, side, distance, life in seconds, color level and star
    // level. The distance gives 600 - 20.5 = 579.5.
    EXPECT_EQ(looks(Summon("AddBattleNpc(901,5,1,20.5,2,3,4)")), std::tuple(0, 579.5f, 1, 5, 3, 4));
    EXPECT_EQ(Summon("AddBattleNpc(901,1,7)").side, 2);
    EXPECT_EQ(self->children.size(), 3u);
    // The life of 2 seconds given to the second summon has run out, and the caster's list of
    // children must drop it too.
    Pass(2100);
    EXPECT_EQ(self->children.size(), 2u);

    EXPECT_FALSE(Evaluate("AddBattleNpc(999)", content));
    // Off the map there is nowhere to put a monster. The object count shows that a failed summon
    // leaves no half-made creature behind.
    target->LeaveMap();
    const size_t objects = World()->GetObjectCount();
    EXPECT_FALSE(Evaluate("AddBattleNpc(901)", content));
    EXPECT_EQ(World()->GetObjectCount(), objects);
}

TEST_F(BattleFormulasTest, ASummonedMonsterJoinsItsCreatorsLaneFightAndTellsItsScript) {
    ASSERT_TRUE(AIMgr()->GetScript()->RunString("function OnCreate(...) heard = table.concat({...}, ' ') end"));
    const RoundFightInfo* room = RoundFightSystem_Shared()->GreateFightRoom({self}, {target});
    // A value found nowhere else in the scene, so that it can be recognised among the arguments
    // the script receives.
    self->data.fixedLevel = 30;
    content.target = self;
    const CGameNpc& monster = Summon("AddBattleNpc(902)");
    EXPECT_TRUE(room->GetFight(monster));
    // The monster takes part in its creator's fight without a mind of its own, yet the script is
    // still told of its creation.
    EXPECT_FALSE(monster.GetAI());
    const std::string ids = std::to_string(self->GetObjId()) + " " + std::to_string(monster.GetObjId());
    // The assert runs inside the script, so a different text makes RunString return false.
    EXPECT_TRUE(AIMgr()->GetScript()->RunString(("assert(heard == '902 " + ids + " 30')").c_str()));
}

TEST_F(BattleFormulasTest, InAServersFightAnAILeadsTheCharmedHero) {
    target->heroMark = true;
    Do("SetCharm");
    Undo("SetCharm");
    EXPECT_FALSE(target->GetAI());

    for (const EMapType type : {kMapOrvikArena, kMapDuel}) {
        map->type = type;
        // Two charms and one taken back leave the count at 1, so the mind must go on leading.
        Do("SetCharm");
        Do("SetCharm");
        Undo("SetCharm");
        ASSERT_TRUE(target->GetAI());
        EXPECT_FALSE(target->GetAI()->switchedOff);
        Undo("SetCharm");
        // With the last charm gone the mind still exists; it is switched off on kMapOrvikArena and
        // stays on in kMapDuel.
        EXPECT_EQ(target->GetAI()->switchedOff, type == kMapOrvikArena);
    }
}

TEST_F(BattleFormulasTest, AJumpGoesToTheFarthestLivingFoeAheadOrElseBehind) {
    // The foes at -50 and 1100 are never chosen, nor are the friend at 800 and the corpse at 900.
    // That leaves 100, 200 and 700.
    for (const float x : {-50, 100, 200, 700, 1100}) Spawn(x).side = 1;
    Spawn(800);
    CGameNpc& corpse = Spawn(900);
    corpse.side = 1;
    corpse.Die(nullptr, 0);
    CreatureEvents<float> jumps(EVENT_SYSC_POSITION);

    // From 400 the farthest foe ahead is at 700 or at 100, depending on the direction. At 950
    // facing right and at 50 facing left nobody is ahead, so the farthest one behind is taken: 100
    // and 700.
    for (const auto& [x, direction] : {std::pair(400, 1), {400, -1}, {950, 1}, {50, -1}}) {
        self->position.x = static_cast<float>(x);
        self->direction.x = static_cast<float>(direction);
        Do("MoveToTargetPosition");
        EXPECT_EQ(self->position.x, jumps.heard.back());
    }
    // On a map without foes the jump stays at 5, but the position is still announced.
    self->EnterMap(MapSystem_Shared()->CreateDefaultMap(), 5);
    Do("MoveToTargetPosition");
    EXPECT_EQ(jumps.heard, (std::vector<float>{700, 100, 100, 700, 5}));
}

TEST_F(BattleFormulasTest, InReverseOnlyThatPoseEnds) {
    Do("PlayPose(\"sleep\",1)");
    // Reversing another pose must leave this one running; only the matching name ends it.
    Undo("PlayPose(\"dance\",1)");
    ASSERT_EQ(target->Action().GetCurActionType(), ACT_PlayPose);
    EXPECT_TRUE(target->Action().GetCurAction()->As<CActionPlayPose>()->loop);
    Undo("PlayPose(\"sleep\",1)");
    EXPECT_EQ(target->Action().GetCurActionType(), ACT_Clear);
}

TEST_F(BattleFormulasTest, LooksAreAskedOfTheScreen) {
    Sends<uint32_t, CMap*, float, int, float, float> sizes(EVENT_SYSC_CHANGE_MODEL_RATE);
    Sends<CMap*, const char*, const char*, int> backgrounds(EVENT_SYSC_CHANGE_BACK_MAP);
    Sends<CGameCreature*, bool, int, int, float, float> shaders(EVENT_NPC_SHADER);

    Do("ChangeModelRate(1.5,3000,500,250)");
    // The last two arguments arrive as thousandths, 500 as 0.5 and 250 as 0.25, while the 3000 is
    // passed on as it is.
    EXPECT_EQ(sizes.heard.at(0), std::tuple(self->GetObjId(), map, 1.5f, 3000, 0.5f, 0.25f));
    Do("ChangeMapBack(\"night\",\"moon\",900)");
    // The expected names are given as std::string so that the texts are compared and not their
    // addresses.
    EXPECT_EQ(backgrounds.heard.at(0), std::tuple(map, std::string("night"), std::string("moon"), 900));
    Do("SetNpcShaderValue(1,2,0.5,4)");
    // The reverse sends the same values again with the flag false, so a listener can tell which
    // effect to end.
    Undo("SetNpcShaderValue(1,2,0.5,4)");
    EXPECT_EQ(shaders.heard, (decltype(shaders.heard){{target, true, 1, 2, 0.5f, 4}, {target, false, 1, 2, 0.5f, 4}}));
}

}  // namespace
