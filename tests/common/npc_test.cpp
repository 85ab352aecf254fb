/*
 * Checks how a creature grows, carries effects, is written and read, and ends. The fixture writes
 * small tables whose numbers the tests count with, and registers a script function that an effect
 * calls when it starts and, reversed, when it ends. Most tests set a creature's data directly,
 * call one method and compare the values afterwards. The last test uses the sample settings
 * instead and asks just for growth, not for exact numbers.
 */
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "common/world/wire.h"
#include "tests/common/creature_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

// Fifty more hit points at most, for as long as an effect lasts.
class Toughen : public qo_lib::QoExprFunc {
public:
    Toughen() : QoExprFunc("Toughen") {}
    bool OnCall(const qo_lib::QoExpr&, int, const qo_lib::ExprValue*, qo_lib::ExprValue&) override {
        const SExprContent& content = *GameExpr()->GetContent();
        EXPECT_TRUE(content.effect);
        // Start and end go through this same call, so the reverse must take away exactly what was
        // added, or the maximum would drift with each effect.
        content.self->data[kAttrMaxHp].AddATemp(GameExpr()->IsReverse() ? -50 : 50);
        return true;
    }
} g_toughen;

class NpcTest : public BattlefieldTest {
protected:
    // The experience needed is 10, 50, 100 and 200 for levels 1 to 4, and there is no row for
    // level 5.
    NpcTest() {
        WriteFile("heroexp.csv", "ID,needExp\n1,10\n2,50\n3,100\n4,200\n");
        WriteFile("skill.csv", "ID\n9001\n9002\n9003\n9004\n9009\n");
        WriteFile("effect.csv", "ID,Special,LoadingTime,BeforeLoadingTmpSelf\n1,99,60000,Toughen(1)\n");
        GameExpr()->AddFunc(&g_toughen);
    }

    // The master sets the limit of the hero's level, so the two levels are chosen together.
    static CGameNpc& MakeHero(uint16_t level, int32_t exp, uint16_t masterLevel) {
        CGameNpc& hero = MakeNpc();
        hero.data.level = level;
        hero.data.exp = exp;
        hero.master = World()->CreateUser();
        hero.master->data.level = masterLevel;
        return hero;
    }

    qo_lib::QoPacket packet{1024};
};

TEST_F(NpcTest, NeedsItsRow) {
    LogCapture log;
    // Without a row in the table there is no creature: the call gives nothing and logs the id.
    EXPECT_FALSE(World()->CreateObject(CGameNpc::ClassRecord().id, 0, 901, 0));
    EXPECT_NE(log.Text().find("Cannot Find Npc 901"), std::string::npos);
}

TEST_F(NpcTest, LevelsUpToItsMaster) {
    const struct {
        uint16_t level, masterLevel;
        int32_t exp, room, added;
        uint16_t newLevel;
        int32_t newExp;
    } cases[] = {
        {3, 3, 90, 10, 30, 3, 100}, {3, 4, 40, 260, 70, 4, 10}, {1, 3, 5, 155, INT32_MAX, 3, 100},
        {4, 3, 0, 0, 50, 4, 0},     {4, 9, 0, 200, 230, 5, 30}, {1, 3, 5, 155, -1, 1, 5},
    };
    for (const auto& one : cases) {
        CGameNpc& hero = MakeHero(one.level, one.exp, one.masterLevel);
        EXPECT_EQ(hero.GetCanAddExp(hero.master), one.room);
        EXPECT_EQ(hero.AddExp(one.added, true, false), one.newLevel > one.level);
        EXPECT_EQ(hero.data.level, one.newLevel);
        EXPECT_EQ(hero.data.exp, one.newExp);
    }
}

TEST_F(NpcTest, ItsColourEarnsSkillsAndAtLastATalent) {
    RunScript(
        "function GetNpcColor(level) return level, 0 end function GetTalent() return 9009 end "
        "function GetHeroCombat(values, skillLevels) return values.MaxHp + skillLevels end");
    CGameNpc& hero = MakeNpc();
    EXPECT_FALSE(hero.CheckSkills());
    // The script adds skill levels to the maximum of 100 hit points, so 102 means two levels of
    // skill.
    EXPECT_EQ(hero.GetHeroCombat(), 102);

    hero.data.colorLevel = 4;
    EXPECT_TRUE(hero.CheckSkills());
    EXPECT_NE(hero.talent.type, 0);
    EXPECT_EQ(hero.GetHeroCombat(), 105);
    // A skill id given here is left out of the sum, which costs its one level.
    EXPECT_EQ(hero.GetHeroCombat(9002), 104);
    // Nothing new is due at the same colour, so a repeated check reports no change.
    EXPECT_FALSE(hero.CheckSkills());
}

TEST_F(NpcTest, NothingIsLeftOfAnEffectThatItLoses) {
    // Each entry is a different way to lose the effect. Its own time is 60,000, so it cannot have
    // run out by itself.
    const std::function<void(CGameNpc&)> losses[] = {
        [](CGameNpc& npc) { npc.LeaveMap(); },
        [](CGameNpc& npc) { npc.ResumeInitState(true); },
        [this](CGameNpc& npc) {
            int32_t damage = 11;
            npc.AddDmgPreReceive(10);
            npc.ReceiveDamage(damage, nullptr, 0);
            Pass(25);
        },
    };
    for (const auto& lose : losses) {
        CGameNpc& npc = Spawn();
        ASSERT_TRUE(npc.Effects().AddEffect(1, &npc, 0, 0, 0, kDamageByNothing, false));
        ASSERT_EQ(npc.data.Value(kAttrMaxHp), 150);
        lose(npc);
        EXPECT_TRUE(npc.Effects().GetEffects().empty());
        EXPECT_EQ(npc.data.Value(kAttrMaxHp), 100);
        // Hit points gained under the raised maximum must not outlast it.
        EXPECT_LE(npc.data.hp, 100);
    }
}

TEST_F(NpcTest, ReadingAHeroAgainCountsItsTalentOnce) {
    CGameNpc& hero = MakeNpc();
    hero.name = "Aldric";
    // Too large for 32 bits, so a narrower field on the way would show.
    hero.dbId = 1ull << 40;
    hero.talent = {1, 25};
    packet.BeginWrite();
    hero.Serialize(packet, kSerializeAll);

    CGameNpc& copy = MakeNpc();
    // The second reading meets a creature that already has the talent. Its old bonus must go
    // before the new one is added, or the attack would be 50.
    for (int i = 0; i < 2; ++i) {
        packet.BeginRead();
        copy.Serialize(packet, kSerializeAll);
        ASSERT_FALSE(packet.IsError());
        EXPECT_EQ(packet.GetUnreadSize(), 0);
    }
    EXPECT_EQ(copy.name, "Aldric");
    EXPECT_EQ(copy.GetDbId(), hero.dbId);
    EXPECT_EQ(copy.data.Value(kAttrPhyA), 25);
}

TEST_F(NpcTest, ReadsOlderStoredFormsAndRefusesCutOnes) {
    CGameNpc& hero = MakeNpc();
    hero.talent = {2, 9};
    packet.BeginWrite();
    // A stored form of version 2, which ends before the talent. The hero therefore keeps the
    // talent of 9 that it had.
    WriteFields(packet, uint8_t{2}, uint16_t{17}, int32_t{5}, uint8_t{3}, uint8_t{1}, uint32_t{99}, uint64_t{8},
                uint8_t{1});
    WriteFields(packet, uint8_t{1}, uint8_t{0}, uint8_t{1}, uint8_t{0}, uint8_t{1});  // no equipment, one skill
    packet.BeginRead();
    ASSERT_TRUE(hero.SerializeDatabase(packet));
    EXPECT_EQ(packet.GetUnreadSize(), 0);
    EXPECT_EQ(hero.GetLevel(), 17);
    EXPECT_EQ(hero.stayState, kStayFree);
    EXPECT_EQ(hero.talent.value, 9);

    packet.BeginWrite();
    ASSERT_TRUE(hero.SerializeDatabase(packet));
    std::string stored(packet.GetData(), packet.GetDataSize());
    // Every length short of the whole must be refused, and the whole one accepted. Each try gets a
    // new creature, so that a partial reading can't help the next.
    for (size_t size = 0; size <= stored.size(); ++size) {
        qo_lib::QoPacket in;
        in.BeginRead(stored.data(), static_cast<int>(size));
        EXPECT_EQ(MakeNpc().SerializeDatabase(in), size == stored.size()) << size;
    }
}

TEST_F(NpcTest, SummonsEndWithTheirTimeOrTheirCreator) {
    CGameNpc &creator = Spawn(), &child = Spawn(), &fleeting = Spawn();
    for (CGameNpc* summon : {&child, &fleeting}) {
        // The link is kept on both sides: the summon knows its creator, and the creator lists its
        // children.
        summon->creatorId = creator.GetObjId();
        creator.children.insert(summon->GetObjId());
    }
    fleeting.lifetime = 500;
    child.keepCorpse = false;
    Pass(525);
    EXPECT_EQ(creator.children, std::set<uint32_t>{child.GetObjId()});

    creator.Die(nullptr, 0);
    // A child outlives its creator by a second; it still stands after 1,000 and falls with the
    // next tick.
    Pass(1000);
    EXPECT_FALSE(child.IsDead());
    Pass(25);
    EXPECT_TRUE(child.IsDead());
    Pass(3025);
    // The creator's corpse stays on the map, whereas both summons have vanished from it.
    EXPECT_EQ(map->GetCreatures(), std::vector<CGameCreature*>{&creator});
}

using SampleHeroTest = RulesTest;

TEST_F(SampleHeroTest, GrowsStrongerWithLevelStarAndColour) {
    auto* hero = ObjectCast<CGameNpc>(World()->CreateObject(CGameNpc::ClassRecord().id, 0, 101, 0));
    ASSERT_TRUE(hero);
    int32_t combat = 0;
    const auto expectStronger = [&] {
        // The data is changed directly, so the derived values have to be computed anew before they
        // are compared.
        hero->ResumeInitState(true);
        EXPECT_GT(hero->data.hp, 0);
        // Compares with the strength of the step before and stores the new one in the same line;
        // the first step has to beat zero.
        EXPECT_GT(hero->GetHeroCombat(), std::exchange(combat, hero->GetHeroCombat()));
    };
    expectStronger();
    hero->data.level = 20;
    expectStronger();
    ++hero->data.starLevel;
    expectStronger();
    hero->data.colorLevel = 9;
    expectStronger();

    int step = 0;
    // Colour level 9 is split into colour 3 and step 2 within that colour.
    EXPECT_EQ(hero->GetColor(&step), 3);
    EXPECT_EQ(step, 2);
}

}  // namespace
