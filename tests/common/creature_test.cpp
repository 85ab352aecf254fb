/*
 * Checks the arithmetic of creature attributes and what happens to creatures in fights: damage,
 * fury, death, states, hate and temporary bonuses. Tests make or spawn NPCs through the fixture,
 * call their methods directly and read the fields. CreatureEvents objects note what is announced,
 * so they have to be created before the call under test. Where numbers come from scripts,
 * RunScript replaces the Lua functions with simple ones whose results can be followed by hand.
 */
#include "tests/common/creature_test.h"

#include "common/systems/hero/hero_system.h"
#include "tests/qo_lib/log_capture.h"

namespace {

using Ints = std::vector<int>;
using AttributesTest = BattlefieldTest;
using CreatureTest = BattlefieldTest;

// The value is the base times rate / 100, cut towards zero, plus the additions. With rate 150 and
// base 7 this is 10 + 30 = 40, and the rate's own share is 3.5, cut to 3. The base 16777217 does
// not fit a float and becomes 16777216, and a product beyond the int range stops at INT32_MIN.
TEST(AttrValue, ScalesItsBaseInSinglePrecision) {
    const struct {
        int16_t rate;
        int32_t base, value, rateValue;
    } cases[] = {
        {100, 1000, 1030, 0},
        {150, 7, 40, 3},
        {33, -10, 27, 6},
        {100, 16777217, 16777246, 0},
        {32767, INT32_MIN, INT32_MIN + 30, INT32_MIN},
    };
    for (const auto& one : cases) {
        SAttrValue attr;
        attr.rate = one.rate;
        attr.computed = 50;
        attr.SetBase(one.base);
        attr.SubATemp(20);
        EXPECT_EQ(attr.GetValue(), one.value);
        EXPECT_EQ(attr.GetRateValue(), one.rateValue);
    }
}

TEST_F(AttributesTest, TheScriptGivesBasesAndComputedShares) {
    RunScript(
        "function GetProValue(id, level, star, color, job, factor) "
        "  return { Str = id, Lif = level, Dex = star, Wit = color, Lucky = job, PhyA = factor, PhyD = -factor } end "
        "function Calc2ndValue(str, lif) return str, lif, 3, 4, 5, 6, 7, 8, 9, 10, 11 end");
    SCreData& data = MakeNpc().data;
    // The fixed level takes the place of the creature's own, so Lif gets 40.
    data.fixedLevel = 40;
    data[kAttrStr].AddATemp(6);
    // The factor 12.9 counts as 12, so PhyD is -12 + 5 = -7. Calc2ndValue is given what was added
    // to strength, 6, and not the whole 906.
    data.Recompute(12.9);

    Ints values;
    for (int attr = kAttrStr; attr <= kAttrMoveSpeed; ++attr) values.push_back(data.attrs[attr].GetValue());
    EXPECT_EQ(values, (Ints{906, 40, 2, 1, 3, 0, 6, 12, 3, 4, -7, 6, 7, 8, 9, 10, 11, 200}));
}

TEST_F(AttributesTest, AFailingScriptLeavesTheBasesAndZeroesTheRest) {
    SCreData& data = MakeNpc().data;
    // A computed share is set beforehand, so that the failing script has something to clear. The
    // base of 100 must survive.
    data[kAttrMaxHp].computed = 50;
    RunScript("GetProValue = nil Calc2ndValue = nil");
    LogCapture log;
    data.Recompute();
    EXPECT_EQ(data.Value(kAttrMaxHp), 100);
    const std::string logged = log.Text();
    for (const char* error : {"RecomputeAttrBase error", "Calc2ndValue error"})
        EXPECT_NE(logged.find(error), std::string::npos);
}

TEST_F(AttributesTest, ScriptsReadCreaturesAndChangeBases) {
    CGameNpc& npc = Spawn(12.7f);
    // The script classes have to be registered before Probe can call methods on the pointers it
    // receives.
    CGameCreature::StaticInitScript(*GameScript());
    RunScript(
        "function Probe(creature, data) data:GetMaxHp():SetBase(data:GetMaxHp():GetValue() * 4) "
        "  return creature:GetHpPercent(), creature:GetPosX() end");
    int percent = 0;
    int x = 0;
    EXPECT_STREQ(GameScript()->Call("Probe", "pp:ii", &npc, &npc.data, &percent, &x), nullptr);
    // The script raises the maximum from 100 to 400 while the hit points stay at 100.
    EXPECT_EQ(percent, 25);
    EXPECT_EQ(x, 12);
}

TEST_F(CreatureTest, WealthAndFuryStayWithinTheirBounds) {
    CGameNpc& npc = MakeNpc();
    CreatureEvents<> money(EV_CreMoneyChanged), spent(EV_CreUseDiamond), fury(EV_CreFuryChanged);
    npc.AddMoney(5);
    // Money stops at two billion without overflowing. The event tells the amount asked for, and
    // adding to a full purse raises none.
    npc.AddMoney(INT32_MAX);
    npc.AddMoney(1);
    EXPECT_EQ(npc.data.money, 2'000'000'000);
    EXPECT_EQ(money.heard, (Ints{5, INT32_MAX}));

    npc.AddDiamond(30);
    EXPECT_EQ(npc.RemoveDiamond(50), 30);
    EXPECT_EQ(spent.heard, Ints{30});

    npc.traits.furyRate = 0.5f;
    // Halved by the rate, 1 gives nothing and no event, 1996 gives 998 and 10 gives 5. That
    // reaches the limit of 1000, so the last 10 is not announced.
    for (int value : {1, 1996, 10, 10}) npc.AddFury(value);
    EXPECT_EQ(npc.RemoveFury(5000), 1000);
    EXPECT_EQ(fury.heard, (Ints{998, 5, -1000}));
}

TEST_F(CreatureTest, DamagePassesTheShieldFirst) {
    const struct {
        int shield, keepAlive;
        bool vulnerable;
        int dealt, taken, hp, shieldLeft;
    } cases[] = {
        {30, 0, true, 100, 70, 30, 0}, {30, 0, true, 20, 0, 100, 10},   {0, 0, true, 150, 150, 0, 0},
        {0, 1, true, 150, 150, 1, 0},  {30, 0, false, 50, -1, 100, 30}, {0, 0, true, -5, -5, 100, 0},
        {0, 2, true, 150, 150, 1, 0},
    };
    for (const auto& one : cases) {
        CGameNpc& npc = Spawn();
        // A shield of 30 takes its part of 100 and lets 70 through. An invulnerable creature
        // reports -1 and keeps its shield, and any keepAlive other than 0 leaves one hit point.
        npc.AddDmgPreReceive(one.shield);
        npc.traits.keepAlive = one.keepAlive;
        npc.State_Set(kStateTakeDamage, one.vulnerable, false);
        // ReceiveDamage writes the amount that got through back into its argument, so it needs a
        // variable of its own.
        int32_t damage = one.dealt;
        npc.ReceiveDamage(damage, nullptr, 0);
        EXPECT_EQ((Ints{damage, npc.data.hp, npc.traits.damageShield}), (Ints{one.taken, one.hp, one.shieldLeft}));
        EXPECT_EQ(npc.IsDead(), one.hp == 0);
    }
}

TEST_F(CreatureTest, FractionsOfFuryAddUp) {
    CGameNpc& npc = Spawn();
    // The rate is in ten-thousandths, so 3 damage gives 0.75 fury. Two hits make 1.5: one whole
    // point, with 0.5 kept for the next hit.
    npc.traits.furyPerDamage = 2500;
    for (int32_t damage : {3, 3}) npc.ReceiveDamage(damage, nullptr, 0);
    EXPECT_EQ(npc.data.fury, 1);
    EXPECT_FLOAT_EQ(npc.traits.furyRemainder, 0.5f);
}

TEST_F(CreatureTest, DiesOnceAndRevivesWithAShare) {
    CGameNpc& npc = Spawn();
    CGameNpc& killer = Spawn();
    CreatureEvents<CGameCreature*> kills(EVENT_CRE_KILL);
    npc.Die(&killer, 0);
    npc.Die(&killer, 0);
    EXPECT_EQ(kills.heard, std::vector<CGameCreature*>{&npc});

    RunScript("function OnRevive(id) revived = id end");
    npc.Revive(nullptr, 0.255f);
    // The creature is alive again, so this call does nothing; otherwise its hit points would be
    // 100 instead of 25.
    npc.Revive(nullptr, 1);
    EXPECT_EQ(npc.data.hp, 25);
    EXPECT_EQ(GameScript()->Get("revived").ToInt(), static_cast<int>(npc.GetObjId()));
    // The healing must be limited before it is added, or the sum would overflow.
    npc.ReceiveHp(INT32_MAX, nullptr);
    EXPECT_EQ(npc.data.hp, 100);
}

TEST_F(CreatureTest, ItsOwnHandlerMayTakeItOutOfTheWorldAtOnce) {
    for (qo_lib::QoEventDefine* event : {&EVENT_CRE_DIE, &EVENT_CRE_ACTION_END}) {
        CGameNpc& npc = Spawn();
        const uint32_t id = npc.GetObjId();
        // A running move gives the death an action to end, so that the second of the two events is
        // raised as well.
        npc.Action().SetMoveBy(1);
        CreatureEvents<void*> handler(*event);
        handler.react = [&](CGameCreature*, void*) {
            // The handler can be called again while the creature is being taken down, so it checks
            // before destroying it a second time.
            if (!npc.IsDestroyed()) CGameSystemHero::DestroyNpc(&npc, true);
        };
        int32_t damage = 100;
        npc.ReceiveDamage(damage, nullptr, 0);
        EXPECT_FALSE(World()->FindObject(id) || map->FindCreById(id)) << event->name;

        EXPECT_TRUE(HeroSystem_Shared()->CreateNpc(900, id)) << "its id is free";
        Pass(25);
        EXPECT_TRUE(FindNpc(id)) << "and its end does not take the next holder along";
    }
}

TEST_F(CreatureTest, TwoStunsNeedTwoEnds) {
    CGameNpc& npc = Spawn();
    CreatureEvents<> changes(EV_CreSpecialStateChanged);
    npc.Action().SetMoveBy(1);
    npc.State_Set(kStateMove, true, true);  // an end without a stun is no credit
    npc.State_Set(kStateMove, false, true);
    EXPECT_FALSE(npc.HasState(kStateMove));
    npc.State_Set(kStateMove, false, true);
    EXPECT_EQ(npc.Action().GetCurActionType(), ACT_Clear);
    // One end against two stuns leaves the creature stunned, so bit 0 of 0xfe stays clear. Only
    // the first stun changed anything, hence a single event.
    npc.State_Set(kStateMove, true, true);
    EXPECT_EQ(npc.State_ToShort(), 0xfe);
    EXPECT_EQ(changes.heard.size(), 1u);

    // While locked, changes are collected and announced once on unlocking. State 8 lies outside
    // the eight bits and is ignored. Afterwards moving is free again and only the skill bit is
    // clear, which gives 0xdf.
    npc.State_LockEvent();
    npc.State_Set(kStateMove, true, true);
    npc.State_Set(kStateSkill, false, true);
    npc.State_Set(static_cast<ECreState>(8), false, true);
    EXPECT_EQ(changes.heard.size(), 1u);
    npc.State_UnlockEvent();
    EXPECT_EQ(changes.heard.size(), 2u);
    EXPECT_EQ(npc.State_ToShort(), 0xdf);
}

TEST_F(CreatureTest, TargetsTheMostHatedThatLives) {
    CGameNpc &npc = Spawn(), &first = Spawn(), &second = Spawn(), &third = Spawn();
    npc.AddToHateList(&first, 5, 0);
    npc.AddToHateList(&second, 5, 0);
    npc.AddToHateList(&third, 99, 3);
    // Of two equal entries the earlier one wins.
    EXPECT_EQ(npc.GetCurrTar(), &first);
    npc.AddToHateList(&third, 6, 2);
    EXPECT_EQ(npc.GetCurrTar(), &third);

    // A dead creature is passed over without being removed by hand, and one that leaves the map is
    // passed over too.
    first.Die(nullptr, 0);
    npc.RemoveFromHateList(&third);
    EXPECT_EQ(npc.GetCurrTar(), &second);
    second.LeaveMap();
    EXPECT_FALSE(npc.GetCurrTar());
    EXPECT_FALSE(npc.GetMaxHateTar());
}

TEST_F(CreatureTest, LeavingTakesBackOnlyTheBonusesThatWereApplied) {
    CGameNpc& npc = Spawn();
    npc.AddFightTemp(11, 30);
    npc.AddFightTemp(11, 20);
    npc.AddFightTemp(16, 7);
    // Without arguments the call applies what was gathered before. Type 11 adds 30 + 20 to the
    // maximum and to the current hit points, and type 16 raises both attacks by 7.
    npc.AddFightTemp();
    EXPECT_EQ((Ints{npc.data.hp, npc.data.Value(kAttrPhyA), npc.data.Value(kAttrMagicA)}), (Ints{150, 7, 7}));

    // This one is gathered but never applied. If leaving took it back all the same, an attribute
    // would end up 1000 too low.
    npc.AddFightTemp(1, 1000);
    npc.LeaveMap();
    EXPECT_EQ((Ints{npc.data.Value(kAttrMaxHp), npc.data.Value(kAttrPhyA)}), (Ints{100, 0}));
}

TEST_F(CreatureTest, IdsWrapAroundZero) {
    CGameNpc& npc = MakeNpc();
    // After 126 action ids and 254 fly ids the next of each kind is 1, so the counters step over
    // zero when they wrap.
    for (int i = 0; i < 126; ++i) npc.GenerateActionId();
    for (int i = 0; i < 254; ++i) npc.GenerateFlyId();
    EXPECT_EQ(npc.GenerateActionId(), 1);
    EXPECT_EQ(npc.GenerateFlyId(), 1);
}

}  // namespace
