/*
 * Checks how a map keeps its creatures and its identity, on a battlefield fixture that supplies
 * the map, spawns creatures and lets time pass. Several tests hook a listener to a creature event
 * and change the map from inside it, while the map is still busy with that event. The last test
 * points the map to plain local structs and reads the outcome from its drop slots.
 */
#include "common/data/drop_table.h"
#include "common/data/encounter_table.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/stage_tables.h"
#include "common/systems/campaign/user_battle.h"
#include "tests/common/creature_test.h"

namespace {

using Creatures = std::vector<CGameCreature*>;
using MapTest = BattlefieldTest;

// Type 2 pulls a position back into 0 to 1000 at both ends, while types 7 and 0 keep it even
// outside.
TEST_F(MapTest, OnlyTheArenaBoundsPositions) {
    CGameNpc& npc = Spawn();
    for (const auto [type, x, placed] : {std::array{2, -5, 0}, {2, 1005, 1000}, {7, -5, -5}, {0, 1005, 1005}}) {
        map->type = type;
        npc.SetPosition(x);
        EXPECT_EQ(npc.position.x, placed);
    }
}

TEST_F(MapTest, ListsTheCreaturesAround) {
    Spawn(500);
    CGameNpc &far = Spawn(200), &near = Spawn(500.5f), &excluded = Spawn(510);
    Spawn(801);
    Creatures found;
    // The range is inclusive: 200 is exactly 300 away and counts, 801 is 301 away and doesn't. The
    // creature at 500 itself is left out, yet one half a unit off is listed.
    EXPECT_EQ(map->GetAroundCre(500, found, 10, 1, 300, &excluded), 2);
    EXPECT_EQ(found, (Creatures{&far, &near}));
    EXPECT_EQ(map->GetAroundCre(500, found, 1, 1, 300), 1);
}

TEST_F(MapTest, CreaturesMayComeAndGoDuringTheTick) {
    CGameNpc &first = Spawn(), &second = Spawn(), &third = Spawn();
    Creatures ticked;
    CreatureEvents<CAction*> begins(EVENT_CRE_ACTION_BEGIN);
    begins.react = [&](CGameCreature* creature, CAction*) {
        ticked.push_back(creature);
        if (creature == &first) {
            first.LeaveMap();
            second.LeaveMap();
            // The newcomer joins the end of the list and still gets its turn in this pass, while
            // the second creature, gone before its turn, gets none.
            Spawn();
        }
    };
    Pass(25);
    EXPECT_EQ(ticked, (Creatures{&first, &third, map->GetCreatures().back()}));
}

TEST_F(MapTest, DestroyedInItsOwnTickItSparesOnlyHeroes) {
    CGameNpc& hero = Spawn();
    hero.fightHero = true;
    const uint32_t monsterId = Spawn().GetObjId();
    CreatureEvents<CAction*> begins(EVENT_CRE_ACTION_BEGIN);
    begins.react = [&](CGameCreature*, CAction*) { MapSystem_Shared()->DestroyMap(map); };
    Pass(25);
    EXPECT_FALSE(hero.GetMap());
    EXPECT_FALSE(World()->FindObject(monsterId));
}

TEST_F(MapTest, AnInstanceIdNamesOneMap) {
    CGsMapMgr& maps = *MapSystem_Shared();
    CGameNpc& npc = Spawn();
    const uint32_t id = map->GetInstanceId();
    CMap* named = maps.CreateMap(1, id + 1);
    // Taking an id in use empties the old map, whose later destruction must not unregister its
    // successor.
    CMap* successor = maps.CreateMap(1, id);
    EXPECT_TRUE(npc.IsDestroyed());
    maps.DestroyMap(map);
    EXPECT_EQ(maps.FindMap(id), successor);
    EXPECT_EQ(maps.CreateDefaultMap()->GetInstanceId(), id + 2);
    EXPECT_EQ(maps.FindMap(id + 1), named);
    EXPECT_FALSE(maps.CreateMap(2));
}

TEST_F(MapTest, ACreatureStandsOnOneMapAtATime) {
    CGameNpc& npc = Spawn();
    CMap* other = MapSystem_Shared()->CreateDefaultMap();
    CreatureEvents<> changes(EVENT_CRE_MAP_CHANGED);
    changes.react = [&](CGameCreature*, int change) {
        // Leaving again from inside the leave event must not raise that event twice.
        if (change == kMapLeft) npc.LeaveMap();
    };
    npc.EnterMap(other, 0);
    EXPECT_EQ(changes.heard, (std::vector<int>{kMapLeft, kMapEntered}));
    EXPECT_TRUE(map->GetCreatures().empty());
    EXPECT_EQ(npc.GetMap(), other);
    changes.react = nullptr;
}

TEST_F(MapTest, AllotsTheWavesDropsByChance) {
    SDropInfo drops;
    drops.fixedDrops = {{7, 2}};
    // Running sums out of 10,000, so a slot's share is its step over the one before: 30%, 0, 30%,
    // 0, 0. A thousand drops of two pieces make 2,000, and 30% of them is 600.
    drops.groups[1].allotment = {3000, 3000, 6000, 6000, 6000, 10000};
    const SMeetEnemy encounter;
    map->dropInfo = &drops;
    map->encounter = &encounter;
    map->user = World()->CreateUser();
    map->user->GetBattle().waveDrops[1].assign(1000, {4001, 2});

    map->AllotItem(2);
    const int expected[] = {600, 0, 600, 0, 0};  // the sixth enemy has no slot
    for (int slot = 0; slot < CMap::kDropSlots; ++slot) {
        EXPECT_NEAR(map->GetDropSlots()[slot].items.size(), expected[slot], expected[slot] / 5);
    }

    map->AllotItem(4);
    map->AddEnemyObjId(5, 1, 1);
    SNodeInfo stage;
    // Without a stage, or with an index past the last slot, nothing is added.
    map->AddBossItem();
    map->stage = &stage;
    stage.bossIdx = CMap::kDropSlots;
    map->AddBossItem();
    stage.bossIdx = 2;
    map->AddBossItem();
    EXPECT_EQ(map->GetDropSlots()[2].items, (std::vector<int>{7, 7}));
}

}  // namespace
