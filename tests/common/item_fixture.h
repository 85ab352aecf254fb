/*
 * Builds a tiny game for rule tests: one player, ten items, four heroes and tables whose numbers
 * are small enough to check by hand. The constructor writes the tables and registers the probe
 * functions that their formulas call; SetUp then runs the base fixture's SetUp and fetches the
 * shared systems and a new player. When a formula runs, a probe reads the level or multiplier from
 * the current expression context. Tests prepare the player's bag and heroes through the helpers
 * and expect results that follow from the table rows.
 */
#pragma once

#include <string>
#include <vector>

#include "common/battle/skill/skill.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "tests/common/rules_test.h"

// A player, and small item and hero tables whose formulas need none of the game's functions.
class ItemRulesTest : public RulesTest {
protected:
    // The values are the ID column of itemtalbe.csv, so the order of the names must follow the
    // order of its rows.
    enum : uint32_t { kSword = 1, kHelm, kCrown, kPotion, kOre, kChip, kSoul, kHen, kEgg, kRelic };
    enum : uint32_t { kKnight = 101, kArcher, kLord, kGoblin = 201 };

    ItemRulesTest() {
        WriteFile("itemtalbe.csv",
                  "ID,m_Type,m_UseType,m_DefaultColor,m_bCountable,m_InitCount,m_MaxCount,m_MinLv,m_bCanSmithing,"
                  "m_ItemLevel,m_ItemMaxLevel,m_FeedExp,m_ReleaseMaxItem,m_ReleaseCondition,ReleaseValue\n"
                  "1,1,1,2,0,0,9,1,1,1,4,0,,,\n"
                  "2,2,1,1,1,1,9,1,0,0,0,0,,,\n"
                  "3,2,1,1,1,1,9,5,0,0,0,0,,,\n"
                  "4,11,2,1,1,1,10,2,0,0,0,0,3,1;ProbeMultiplier>1,1|10;1|20;3\n"
                  "5,301,0,1,1,1,99,1,0,0,0,7,,,\n"
                  "6,401,0,1,1,1,20,1,0,0,0,0,,,\n"
                  "7,250,0,1,1,1,99,1,0,0,0,0,,,\n"
                  "8,301,0,1,1,1,99,1,0,0,0,0,,,\n"
                  "9,301,0,1,1,1,99,1,0,0,0,0,,,\n"
                  "10,900,0,1,0,0,9,1,0,0,0,0,,,\n");
        WriteFile("equiptable.csv",
                  "ID,m_NeedExp,m_NeedGold,m_NeedDiamond,m_VPhyDps,m_EPhyDps,m_VDodge,m_Vorvikdef\n"
                  "1,ProbeSmithing*100,2,3,10,ProbeSmithing*5,-4,0\n2,,,,0,,0,6\n3,,,,0,,0,0\n");
        // A sword takes two helms and one ore for 100 gold, a helm three ores for 10, a crown five
        // chips for 50. Hen and egg need each other, which makes a loop.
        WriteFile("synthesis.csv",
                  "ID,type,needGold,itemIDs,itemCount\n"
                  "1,0,100,2;5,2;1\n2,0,10,5,3\n3,1,50,6,5\n8,0,1,9,1\n9,0,1,8,1\n");
        WriteFile("npc.csv",
                  "ID,CampType,DefaultAdvancedId,DefaultStartLevel,DefaultColorLevel,colorSkillId\n"
                  "101,0,1,1,1,11;12;13;14\n102,2,1,1,1,11;12;13;14\n103,0,1,3,1,11;12;13;14\n"
                  "201,1,0,1,1,11;12;13;14\n");
        WriteFile("advanced.csv", "ID,equipIds,needGold,nextID\n1,1;2;2;2;3;2,500,2\n2,3;3;3;3;3;3,0,0\n");
        // The lord, 103, has no row here, while the other three share soul 7.
        WriteFile("call.csv", "ID,soulId,soulCount,goldCount\n101,7,10,0\n102,7,10,0\n201,7,10,0\n");
        WriteFile("evolution.csv", "ID,soulId,vecGold,vecSoul\n101,7,100;200;300;400;500,5;6;7;8;9\n");
        WriteFile("skill.csv", "ID,MaxLevel\n11,9\n15,9\n");
        WriteFile("skillLevel.csv", "ID,needGoldExp,vecReqExp\n11,ProbeSkill*100,ProbeSkill<6\n");

        // Static, because AddFunc gets their addresses while a new fixture is built for each test.
        // The lambdas that read a level spell out int, since they must convert to the function
        // pointer that a Probe holds.
        static Probe probes[] = {
            {"ProbeSmithing", [](const SExprContent& context) -> int { return context.item->equip->level; }},
            {"ProbeSkill", [](const SExprContent& context) -> int { return context.skill->level; }},
            {"ProbeMultiplier", [](const SExprContent& context) { return context.multiplier; }},
        };
        for (Probe& probe : probes) GameExpr()->AddFunc(&probe);
    }

    void SetUp() override {
        // A fatal failure in the base ends only the base's SetUp, so it must be caught here before
        // the systems are used.
        ASSERT_NO_FATAL_FAILURE(RulesTest::SetUp());
        items = ItemSystem_Shared();
        heroes = HeroSystem_Shared();
        user = World()->CreateUser();
        user->name = "Ada";
    }

    CBagMgr& Bag() const { return user->GetBags(); }

    std::unique_ptr<CItemInstance> Make(uint32_t itemId, int count = 1) const {
        std::unique_ptr<CItemInstance> item = items->CreateItem(itemId);
        item->count = count;
        return item;
    }
    // A failed assertion ends only this helper; the test that called it goes on.
    void Give(uint32_t itemId, int count = 1) const { ASSERT_TRUE(Bag().AddItem(Make(itemId, count), kItemLogNone)); }

    CGameNpc& Recruit(uint32_t npcId) const {
        CGameNpc* hero = heroes->CreateNpc(npcId);
        EXPECT_TRUE(user->GetHeroes().AddHero(hero));
        return *hero;
    }

    // What "write" puts into a packet, ready to be read.
    template <class Write>
    static qo_lib::QoPacket PacketOf(const Write& write) {
        // Writing has to be closed by BeginRead, or the caller could not read from the start. The
        // error check uses EXPECT because ASSERT cannot stand in a function that returns a value.
        qo_lib::QoPacket packet(qo_lib::QoPacket::kMaxCapacity);
        packet.BeginWrite();
        write(packet);
        EXPECT_FALSE(packet.IsError());
        packet.BeginRead();
        return packet;
    }

    CGsItem* items = nullptr;
    CGameSystemHero* heroes = nullptr;
    CGameUser* user = nullptr;

private:
    struct Probe : qo_lib::QoExprFunc {
        Probe(const char* name, int (*reader)(const SExprContent&)) : QoExprFunc(name), read(reader) {}

        bool OnCall(const qo_lib::QoExpr&, int, const qo_lib::ExprValue*, qo_lib::ExprValue& result) override {
            result.SetInteger(read(*GameExpr()->GetContent()));
            return true;
        }

        int (*read)(const SExprContent&);
    };
};
