/*
 * These functions prepare fighters, give them a slot and place them on the map with their AI
 * switched off. Heroes use their own stations, while enemies stand one screen width further right
 * than theirs. Waves are found by skipping the encounter's empty groups, and the group's index,
 * not the wave's number, then selects drops and entry formulas. The order within each function
 * matters, because the station is read from the slot that was set just before.
 */
#include "client/scene/battle/stations.h"

#include <algorithm>
#include <optional>

#include "client/scene/battle/battle_mode.h"
#include "common/battle/ai/ai_object.h"
#include "common/battle/fighters.h"
#include "common/data/drop_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/campaign/battle_system.h"
#include "engine/host/screen.h"

namespace {

constexpr int kGoldRate = 2;  // the position of that activity's rate
constexpr int kMaxLevel = 255;

// With groups of 3, 0 and 2 enemies, wave 2 gives index 2, as the empty group doesn't count down.
// A wave below 1 or beyond the last gives nothing.
std::optional<size_t> FindGroup(const CMap& map, int wave) {
    if (!map.encounter) return std::nullopt;
    for (size_t group = 0; group < map.encounter->waves.size(); ++group) {
        if (!map.encounter->waves[group].enemies.empty() && --wave == 0) return group;
    }
    return std::nullopt;
}

void StandBy(CGameNpc& npc) {
    // The AI is chosen first, because the switch belongs to the AI object.
    npc.SetAI("clever");
    if (npc.GetAI()) npc.GetAI()->switchedOff = true;
}

const qo_lib::QoVertex3& OwnStation(const CGameNpc& hero) {
    // A hero who reaches ReturnHero without a valid slot still gets a station, since the index
    // stays within the line-up.
    const int slot = std::clamp<int>(hero.formationSlot, 1, kLineUpSize);
    return BattleSystem_Shared()->OwnStations()[slot - 1];
}

void EnterAsEnemy(CMap& map, CGameNpc& enemy, bool boss) {
    // A copy, so that the shift doesn't move the shared station. The slot isn't clamped here, so
    // callers must have set it from 1 to kLineUpSize.
    qo_lib::QoVertex3 place = BattleSystem_Shared()->EnemyStations()[enemy.formationSlot - 1];
    place.x += engine::ScreenSize().width;
    enemy.EnterMap(&map, place.x, place.y, 0, boss);
}

int GoldOf(const SMeetEnemy::SEnemyInfo& enemy, const SBattleMode& mode) {
    const bool isRaised = mode.goldActivity >= 0 && IsDropImpType(mode.goldActivity);
    // The product is computed in 64 bits and capped before it is narrowed, so a high rate can't
    // overflow.
    const int64_t gold = int64_t{enemy.gold} * (isRaised ? GetDropRate(kGoldRate) : 1);
    return static_cast<int>(std::min<int64_t>(gold, CGameCreature::kMaxWealth));
}

}  // namespace

bool AddHero(CMap& map, CGameNpc& hero, int slot) {
    if (slot < 1 || slot > kLineUpSize) return false;
    PrepareFighter(hero, kOwnSide);
    hero.data[kAttrMoveSpeed].rate = 100;
    hero.formationSlot = static_cast<uint8_t>(slot);
    StandBy(hero);
    if (hero.GetAI()) hero.GetAI()->bigSkillFirst = true;  // whatever the fight before has left
    hero.EnterMap(&map, OwnStation(hero));
    return true;
}

void AddEnemy(CMap& map, CGameNpc& enemy, int slot) {
    if (slot < 1 || slot > kLineUpSize) return;
    PrepareFighter(enemy, kEnemySide);
    enemy.formationSlot = static_cast<uint8_t>(slot);
    StandBy(enemy);
    EnterAsEnemy(map, enemy, false);
}

void ReturnHero(CGameNpc& hero) {
    hero.Action().Interrupt();
    hero.Action().Set(ACT_Clear);
    hero.marks = {};
    hero.data[kAttrMoveSpeed].rate = 100;
    hero.direction.x = 1;
    StandBy(hero);
    hero.SetPosition(OwnStation(hero).x);
}

// Asks for wave 1, 2 and so on until there is none, so it agrees with what AddEnemyWave will find.
int CountWaves(const CMap& map) {
    int waves = 0;
    while (FindGroup(map, waves + 1)) ++waves;
    return waves;
}

void AddEnemyWave(CMap& map, int wave) {
    const std::optional<size_t> group = FindGroup(map, wave);
    if (!group) return;
    const SBattleMode& mode = BattleModeOf(map.type);
    const SMeetEnemy::SWave& row = map.encounter->waves[*group];
    // Enemies beyond the end of this list, or all of them when the mode has no such function, keep
    // the level of their row.
    const std::vector<int> levels = mode.enemyLevels ? mode.enemyLevels(map, wave) : std::vector<int>();

    // Counts groups from 1: a second wave that is the third group allots item 3.
    map.AllotItem(static_cast<int>(*group) + 1);
    for (size_t i = 0; i < std::min<size_t>(row.enemies.size(), kLineUpSize); ++i) {
        // A copy, so that the mode's level doesn't change the encounter's own row.
        SMeetEnemy::SEnemyInfo entry = row.enemies[i];
        if (i < levels.size()) entry.level = static_cast<uint8_t>(std::clamp(levels[i], 1, kMaxLevel));
        CGameNpc* enemy = CreateEnemy(entry);
        // The slot comes from the row's position, so those after a missing enemy don't move up.
        if (!enemy) continue;

        PrepareFighter(*enemy, kEnemySide, entry.factor);
        enemy->formationSlot = static_cast<uint8_t>(i + 1);
        StandBy(*enemy);
        // The formulas run after PrepareFighter and before the hit points are filled, so they work
        // on the prepared values.
        if (map.stage) GameExpr()->ExecuteExprList(map.stage->enterActions[*group], SExprContent(enemy));
        enemy->data.SetNowHpRate(1);  // includes what those have added
        // The boss's index counts from 1, so 0 marks no enemy as the boss.
        EnterAsEnemy(map, *enemy, row.bossIndex == i + 1);
        map.AddEnemyObjId(static_cast<int>(i), static_cast<int32_t>(enemy->GetObjId()), GoldOf(entry, mode));
    }
}
