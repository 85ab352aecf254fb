/*
 * Checks how the client turns the servers' skill messages into the state of its hero and the foe.
 * One test sends single commands from a table, each with the condition it must bring about, and
 * then repeats them with no hero in the fight. The other plays a fight in order of time: casts
 * whose phases wait for both the clock and the servers, an arrow, an effect and a death. The
 * fixture builds the payloads field by field, so the type of each literal is part of the message's
 * layout.
 */
#include "common/battle/operator/skill_operator.h"
#include "common/protocol/skill.h"
#include "common/protocol/sync.h"
#include "tests/client/server_fight_test.h"

using namespace s2c_skill;

namespace {

class SkillClientTest : public ServerFightTest {
protected:
    static bool Cast(uint16_t id) {
        return SkillSystem()->GetOperator()->UseSkill(&Hero(), Hero().Skills().FindSkill(id), {}, false);
    }
    static CReleaseAction* Release() { return Hero().Skills().GetRunningRelease(); }
    // With no release running, the phase counts as ended, so callers needn't tell a finished skill
    // from a removed one.
    static int Phase() { return Release() ? Release()->GetState() : CReleaseAction::kEnded; }

    static std::string OfPhase(uint8_t mode = kReleaseSkill) { return Bytes(mode, kSpell); }
    static std::string Say(int16_t id, const std::string& payload) { return Message(SkillSystem(), id, payload); }
    static std::string Hit(uint32_t source, uint32_t flags, int32_t value) {
        return Bytes(source, uint8_t{1}, int8_t{2}, kNobody, 1u, 9, kFoe, flags, value);
    }
    static std::string Missile(uint8_t id, uint16_t skillId = kArrow) {
        return Bytes(kFoe, id, 600.0f, uint8_t{200}, 100.0f, 1, uint8_t{1}, skillId, uint16_t{0});
    }
    static std::string Effect(uint16_t id) { return Bytes(uint8_t{4}, id, 3000u, kDamageBySkill, 0u); }
};

TEST_F(SkillClientTest, Commands) {
    ASSERT_TRUE(Cast(kSpell));
    // The counters must exist before the first message, or its events would be missed.
    const EventCount lists(EVENT_RELEASE_DAMAGELIST), ends(EVENT_FLY_END), bonuses(EVENT_SKILL_ULTRA_UPDATE);
    SReleaseUltra bonus;
    bonus.damagePhy = 44;
    const uint32_t hero = Hero().GetObjId();
    // The order matters, because each case starts from what the ones before it left: the cast
    // above is what kUseBegin confirms, and arrow 1 must be added before it can end. The id 404
    // stands for skills and effects that don't exist, which must do no harm. INT32_MIN has no
    // positive counterpart in 32 bits, and the foe must still end up with 1000 points.
    const std::vector<Case> cases = {
        {kUseBegin, Bytes(kSpell), [] { return SkillSystem()->IsUsePending(); }},
        {kPreActBegin, OfPhase()},
        {kPreActPlayBack, Bytes(kSpell, 123u), [] { return Release()->GetStateRunTime() == 123; }},
        {kPreActEnd, OfPhase()},
        {kLoadingBegin, OfPhase(kReleaseEffect)},
        {kLoadingBegin, OfPhase(), [] { return Hero().Skills().GetCoolDown(kSpell) > GetLocalMSecond(); }},
        {kLoadingEnd, OfPhase()},
        {kLaunchBegin, Bytes(uint8_t{1}, uint16_t{404})},
        {kLaunchEnd, OfPhase()},
        {kUseEnd, Bytes(kSpell, uint8_t{2}), [] { return !Release() && !SkillSystem()->IsUsePending(); }},
        {kEffectAdded, Effect(1), [] { return Hero().Effects().FindEffect(1); }},
        {kEffectAdded, Effect(404)},
        {kEffectRemoved, Bytes(uint16_t{1}), [] { return !Hero().Effects().FindEffect(1); }},
        {kDamageList, Hit(hero, 3, 100), [&] { return Foe().data.hp == 500 && lists.count == 1; }},
        {kDamageList, Hit(hero, 0, 100)},
        {kDamageList, Hit(hero, 1 | SDamageData::kResisted, 100)},
        {kDamageList, Hit(hero, 1 | SDamageData::kImmune, 100)},
        {kDamageList, Hit(kNobody, 1, 100)},
        {kDamageList, Hit(hero, 1, INT32_MIN), [] { return Foe().data.hp == 1000; }},
        {kFlyAdded, Missile(1, 404)},
        {kFlyAdded, Missile(1), [] { return Foe().Skills().FindFly(1); }},
        {kFlyEnd, Bytes(kFoe, uint8_t{2})},
        {kFlyEnd, Bytes(kFoe, uint8_t{1}), [&] { return ends.count == 1; }},
        {kFlyDelete, Bytes(kNobody, uint8_t{1}, uint8_t{1})},
        {kFlyDelete, Bytes(kFoe, uint8_t{1}, uint8_t{1}), [] { return !Foe().Skills().FindFly(1); }},
        {kBonus, Bytes(kSpell) + Written([&](qo_lib::QoPacket& out) { bonus.Serialize(out); }),
         [&] { return bonuses.count == 1 && Hero().Skills().FindSkillUltra(kSpell)->damagePhy == 44; }},
    };
    Check(SkillSystem(), cases);

    GetUser()->SetServerFightHero(nullptr);
    // The conditions are left out here, since they look at a hero in the fight; the messages must
    // merely be accepted.
    for (const Case& command : cases) EXPECT_TRUE(Takes(SkillSystem(), command.id, command.payload)) << command.id;
}

TEST_F(SkillClientTest, AFightIsPlayedBack) {
    const uint32_t hero = Hero().GetObjId();
    ASSERT_TRUE(Cast(kSpell));
    // Built after the cast, because the request names the action that the cast has started.
    const std::string report = Bytes(kSpell, Hero().Action().GetCurActionId(), uint8_t{kTargetNone});
    EXPECT_EQ(TakeRequests(), std::vector{Say(c2s_skill::kUse, report)});

    // A phase ends when its time is up and the server has spoken, in either order.
    Pass(1000);
    // The time is up but the servers are silent, so the phase holds.
    EXPECT_EQ(Phase(), CReleaseAction::kPreAct);
    ASSERT_TRUE(ServerSays(Say(kUseBegin, Bytes(kSpell)) + Say(kPreActEnd, OfPhase())));
    EXPECT_GT(Phase(), CReleaseAction::kPreAct);
    ASSERT_TRUE(ServerSays(Say(kLaunchBegin, OfPhase()) + Say(kUseEnd, Bytes(kSpell, uint8_t{1}))));
    EXPECT_EQ(Hero().Skills().GetUsingSkillId(), 0u);
    EXPECT_GT(Hero().Skills().GetCoolDown(kSpell), GetLocalMSecond());

    // Now the other order: the servers already speak of the launch, which also ends the first
    // phase, but the client waits until its own time is up.
    ASSERT_TRUE(Cast(kSpell) && Takes(SkillSystem(), kLaunchBegin, OfPhase()));
    EXPECT_EQ(Phase(), CReleaseAction::kPreAct);
    Pass(1000);
    EXPECT_GT(Phase(), CReleaseAction::kPreAct);

    const std::string ofChannel = Bytes(uint8_t{kReleaseSkill}, kChannel);
    ASSERT_TRUE(Cast(kChannel) && ServerSays(Say(kPreActEnd, ofChannel)));
    // A second passes and the channel stays in its loading phase, which the servers' word has to
    // end.
    Pass(1000);
    EXPECT_EQ(Phase(), CReleaseAction::kLoading);
    ASSERT_TRUE(ServerSays(Say(kLoadingEnd, ofChannel)));
    EXPECT_EQ(Phase(), CReleaseAction::kEnded);

    // The foe shoots back; the arrow lingers, and its effect counts down.
    ASSERT_TRUE(Takes(SkillSystem(), kFlyAdded, Missile(1)) && Takes(SkillSystem(), kEffectAdded, Effect(2)));
    // The last field is 0 here, and the arrow stays for a while; with 1, as in the table above, it
    // vanishes at once. It is still there after 1900 ms and gone after 2100.
    ASSERT_TRUE(Takes(SkillSystem(), kFlyDelete, Bytes(kFoe, uint8_t{1}, uint8_t{0})));
    Pass(1900);
    EXPECT_TRUE(Foe().Skills().FindFly(1));
    EXPECT_LT(Hero().Effects().FindEffect(2)->remainingTime, 3000u);
    Pass(200);
    EXPECT_FALSE(Foe().Skills().FindFly(1));

    // With keepAlive, a hit of 5000 stops at one point. The death comes from the servers' own
    // message and not from the damage.
    Foe().traits.keepAlive = 1;
    ASSERT_TRUE(ServerSays(Say(kDamageList, Hit(hero, 1, 5000))));
    EXPECT_EQ(Foe().data.hp, 1);
    ASSERT_TRUE(ServerSays(Message(SystemSync(), s2c_sync::kCreatureDie, Bytes(kFoe, hero, uint8_t{1}))));
    EXPECT_TRUE(Foe().IsDead());
    EXPECT_TRUE(Player().connected);
}

}  // namespace
