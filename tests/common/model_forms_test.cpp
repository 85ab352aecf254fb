// One function writes and reads each form, so a round trip cannot show a wrong one: here they stand field by field.

#include <functional>
#include <random>

#include "common/battle/skill/skill_container.h"
#include "common/model/creature/action.h"
#include "common/model/map/map.h"
#include "qo_lib/dict.h"
#include "tests/common/item_fixture.h"
#include "tests/common/packet_bytes.h"

using qo_lib::QoPacket;

namespace {

// A fixed object id, so that the expected bytes can be written down.
constexpr uint32_t kKnightId = 500;

// Holds one knight and the expected bytes of its parts, from which the tests put together whole
// forms. Numbers in those helpers are wrapped where the field is narrower or wider than an int,
// since a field's width belongs to the form as much as its value.
class ModelFormsTest : public ItemRulesTest {
protected:
    // Written in the constructor, so the table exists before any SetUp runs.
    ModelFormsTest() { WriteFile("mapinfo.csv", "ID,width\n1,1000\n"); }

    // A knight in the roster whose values all differ, with a sword in the first slot.
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(ItemRulesTest::SetUp());
        knight = heroes->CreateNpc(kKnight, kKnightId);
        user->GetHeroes().AddHero(knight);
        knight->Equipment().Equip(NumberedSword(), 0, false, false);
        knight->Equipment().enchantPoints = 33;
        knight->Skills().GetColorSkill(0)->level = 4;
        knight->position.x = 1.5f;
        knight->direction = {-1, 2.5f, 0};
        knight->obtainedTime = 11;
        knight->dbId = 12;
        knight->side = -1;
        knight->charmCount = 13;
        knight->talent = {2, 14};
        knight->stayState = kStayMining;

        SCreData& data = knight->data;
        data.level = 3;
        data.exp = 4;
        data.starLevel = 5;
        data.diamonds = 6;
        data.money = 7;
        data.fury = 8;
        data.hp = 9;
    }

    // The two ids differ to show which one a form carries: the wire has the object id 22, storage
    // the database id 21.
    std::unique_ptr<CItemInstance> NumberedSword() const {
        std::unique_ptr<CItemInstance> sword = Make(kSword);
        sword->dbId = 21;
        sword->objId = 22;
        sword->equip->level = 2;
        sword->equip->exp = 23;
        return sword;
    }

    static std::string Empty(size_t places) { return std::string(places, 0); }
    static std::string SentSword() { return Bytes(U16{0x1e}, kSword, 22, 1, U8{2}, U16{23}); }
    static std::string StoredSword() { return Bytes(U8{1}, U16{0x1d}, kSword, U64{21}, 1, U8{2}, U16{23}); }
    static std::string Help() { return Bytes(0, 0, U16{1024}) + Empty(1024) + Bytes(false); }

    // The object id is a parameter so that a test can offer a roster whose hero bears an id
    // already in use. The knight's 9 hit points have no field here, and of its direction the 2.5
    // is sent, whereas the appearance sends the -1.
    static std::string SentRoster(uint32_t objId = kKnightId) {
        return Bytes(I16{1}, U16{1005}, objId, U8{1}, U8{kKnight}, U8{0}) +
               Bytes(1.5f, 2.5f, U16{3}, 4, U8{5}, U8{1}, 6, 7, 8, "Ada") +
               Bytes(11, U64{12}, int8_t{-1}, U8{13}, U8{2}, 14) + Bytes(U8{4}, false, U8{1}) + Bytes(U8{6}, true) +
               SentSword() + Empty(5) + Bytes(33) + Help();
    }

    CGameNpc* knight = nullptr;
};

TEST_F(ModelFormsTest, ARosterOnTheWire) {
    EXPECT_EQ(Written(FORM(user->GetHeroes().Serialize)), SentRoster());
}

TEST_F(ModelFormsTest, ARosterInStorage) {
    qo_lib::QoDict record;
    ASSERT_TRUE(user->GetHeroes().Save(record));
    // Storage leaves out what the wire carries for the moment: object id, position, name,
    // diamonds, money, fury, side and charm count. The skills are taken from their own function,
    // so this test vouches for their place and not for their bytes.
    EXPECT_EQ(BytesOf(*record.GetMemPacket("hero")),
              Bytes(U8{2}, I16{1}, U16{kKnight}) +
                  Bytes(U8{3}, U16{3}, 4, U8{5}, U8{1}, 11, U64{12}, U8{2}, U8{2}, 14) + Bytes(U8{2}, U8{6}, true) +
                  StoredSword() + Empty(5) + Bytes(33) + Written(FORM(knight->Skills().SkillSerializeDatabase)) +
                  Help());
}

TEST_F(ModelFormsTest, WhatOthersSeeOfAHero) {
    SAttrValue& maxHp = knight->data[kAttrMaxHp];
    maxHp.base = 41;
    maxHp.additions = 42;
    maxHp.rate = 43;
    maxHp.computed = 44;
    const std::string place = Bytes(1.5f, -1.0f, 9, 8, 41, 41, 42, I16{43}, 44);
    // These fields end the form under either flag; asking for everything inserts level,
    // experience, star and name before them.
    const std::string always = Bytes(int8_t{-1}, U8{13}, U8{2}, 14);
    EXPECT_EQ(Written(FORM(knight->SerializeAppearance, kSerializePlace)), place + always);
    EXPECT_EQ(Written(FORM(knight->SerializeAppearance, kSerializeAll)),
              place + Bytes(U16{3}, 4, U8{5}, U8{1}, "Ada") + always);
}

TEST_F(ModelFormsTest, ABagOnTheWireAndInStorage) {
    Bag().PushItem(NumberedSword(), 1, kItemLogNone);
    // The sword went to place 1, so one empty place precedes it and 2,046 follow: 2,048 in all.
    // Storage differs in its first field, one byte instead of four, and in the form of the sword.
    EXPECT_EQ(Written(FORM(Bag().Serialize)), Bytes(1, U8{0}, U8{1}) + SentSword() + Empty(2046));

    qo_lib::QoDict record;
    ASSERT_TRUE(Bag().SaveBag(record));
    EXPECT_EQ(BytesOf(*record.GetMemPacket("bag")), Bytes(U8{1}, U8{0}, U8{1}) + StoredSword() + Empty(2046));
}

TEST_F(ModelFormsTest, AMap) {
    CMap& map = *MapSystem_Shared()->CreateDefaultMap();
    // The third value, 7, is the type by which the map knows its kind, and the clock takes a
    // negative time as it comes.
    ASSERT_TRUE(Reads(Bytes(1, 2, U8{7}, -3), FORM(map.Serialize)));
    EXPECT_TRUE(map.IsLBSWar());
    EXPECT_EQ(map.clockMs, -3);
}

TEST_F(ModelFormsTest, EveryKindOfAction) {
    CObjectAction& holder = knight->Action();
    // Reads an action of the given kind with id 200 and returns it. The pointer lasts until the
    // next call, which destroys the action first.
    const auto read = [&](EAction type, auto... fields) {
        holder.Destroy();
        EXPECT_TRUE(Reads(Bytes(type, U8{200}, fields...), FORM(holder.Serialize))) << int{type};
        // What was read is only waiting; this makes it the current action, which the lines below
        // ask for.
        holder.SetDoing();
        EXPECT_EQ(holder.GetCurActionId(), 200);
        return holder.GetCurAction();
    };
    // Without an action the form is a single zero, the kind that stands for none.
    EXPECT_EQ(Written(FORM(holder.Serialize)), Bytes(U8{0}));

    const auto* move = read(EAction{1}, int8_t{-1}, U8{1}, I16{300})->As<CActionMoveTo>();
    EXPECT_TRUE(move->direction == -1 && move->hasTarget && move->targetX == 300);
    EXPECT_EQ(read(EAction{2}, 1.5f)->As<CActionSetPos>()->x, 1.5f);
    // This kind has no fields of its own, so the cast to its class is the whole check.
    EXPECT_TRUE(read(EAction{3})->As<CActionClear>());
    const auto* pose = read(EAction{4}, "win", true)->As<CActionPlayPose>();
    EXPECT_TRUE(pose->pose == "win" && pose->loop);
    const auto* ready = read(EAction{5}, U8{1}, U16{11}, 9, 2.5f)->As<CActionPrePose>();
    EXPECT_TRUE(ready->kind == 1 && ready->skillId == 11 && ready->targetId == 9 && ready->faceToX == 2.5f);
    const auto* lead = read(EAction{6}, U8{1}, U16{11}, 2.5f, U8{1}, 9, true)->As<CActionLead>();
    EXPECT_TRUE(lead->skillId == 11 && lead->faceToX == 2.5f && lead->results.at(0).targetId == 9);
    // The count of results is zero here, so the form ends there; the kind before has one result,
    // and its target and flag follow.
    EXPECT_TRUE(read(EAction{7}, U8{1}, U16{11}, 2.5f, U8{0})->As<CActionLaunch>());
    const auto* slide = read(EAction{8}, 9, 2.5f, U8{1})->As<CActionBeatenDown>();
    EXPECT_TRUE(slide->hitId == 9 && slide->slideToX == 2.5f && slide->heavy);
    EXPECT_EQ(read(EAction{9}, 9)->As<CActionHitPos>()->hitId, 9u);
}

TEST_F(ModelFormsTest, AHeroWithItsMastersIdIsRefused) {
    const uint32_t userId = user->GetObjId();
    EXPECT_FALSE(Reads(SentRoster(userId), FORM(user->GetHeroes().Serialize)));
    // The refusal must come before the new hero takes over the id, or the player could no longer
    // be found by it.
    EXPECT_EQ(World()->FindCreature(userId), user);
}

// Small numbers are ids, versions, counts and kinds that exist, and lead further than any byte would.
TEST_F(ModelFormsTest, GarbledFormsLeaveAWorldThatRunsOn) {
    CMap* arena = MapSystem_Shared()->CreateDefaultMap();
    arena->type = kMapOrvikArena;
    CGameNpc& goblin = *heroes->CreateNpc(kGoblin);
    goblin.EnterMap(arena, 300);
    // Gives the action form something to carry, as the ore and the help hero do for the bag and
    // the roster.
    goblin.Action().SetMoveTo(100);
    Give(kOre, 3);
    user->GetHeroes().SetHelpHero(heroes->CreateNpc(kLord));

    // Kept as a number, because reading a garbled roster may put another creature under this id.
    const uint32_t goblinId = goblin.GetObjId();
    const std::function<void(QoPacket&)> forms[] = {
        FORM(goblin.Action().Serialize),
        FORM(goblin.SerializeAppearance, kSerializeAll),
        FORM(goblin.Serialize, kSerializeAll),
        FORM(goblin.SerializeDatabase),
        FORM(Bag().Serialize),
        FORM(Bag().SerializeDatabase),
        FORM(user->GetHeroes().SerializeVersion, 2),
        FORM(user->GetHeroes().Serialize),  // last, since a hero may take the goblin's id
    };
    std::vector<std::string> sound;
    // All forms are written before the first one is damaged, since reading damaged bytes changes
    // the very objects they are written from.
    for (const auto& form : forms) sound.push_back(Written(form));

    // The fixed seed repeats the same damage in each run, so a failure can be reproduced.
    std::mt19937 random(1);
    for (size_t i = 0; i < sound.size(); ++i) {
        for (int round = 0; round < 300; ++round) {
            // Spare zeros let a raised count read on for a while instead of failing at once at the
            // end.
            std::string bytes = sound[i] + Empty(16);
            for (int blows = 1 + random() % 4; blows > 0; --blows) {
                // The damage falls within the first 120 bytes, where they reach that far, and not
                // in long runs of empty places. Odd rounds write any byte, even rounds 0 to 11.
                bytes[random() % std::min<size_t>(bytes.size(), 120)] =
                    static_cast<char>(random() % (round % 2 ? 256 : 12));
            }
            // One round in five also cuts the form at a random length.
            if (round % 5 == 0) bytes.resize(random() % bytes.size());
            // The answer is ignored: a damaged form may be accepted or refused, as long as the
            // world can still compose the hero and tick.
            Reads(bytes, forms[i]);
            user->ComposeHeroGS();
            Pass(25);
        }
    }
    user->GetHeroes().ClearHero();
    CGameSystemHero::DestroyNpc(FindNpc(goblinId));
    Pass(25);
    // The player alone remains, so no reading left a creature that nobody owns.
    EXPECT_EQ(World()->GetObjectCount(), 1u);
}

}  // namespace
