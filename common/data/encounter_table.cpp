/*
 * Builds the enemies of a battle from parallel lists in one CSV row. In each wave the list of ids
 * decides how many enemies there are, and every further list sets one field by position. LoadLine
 * repeats this for the three waves.
 */
#include "common/data/encounter_table.h"

#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;
using qo_lib::QoCsvValue;

namespace {

// Sets a field of the enemies from a list, as far as the list reaches.
template <class Field>
void ReadEach(const QoCsvValue& cell, Field SMeetEnemy::SEnemyInfo::*field,
              std::vector<SMeetEnemy::SEnemyInfo>& enemies) {
    // Lists are split as int or float because SplitList exists for those number types only;
    // narrower fields are shortened afterwards.
    const auto items = SplitList<std::conditional_t<std::is_integral_v<Field>, int, float>>(cell.Str());
    // With three enemies and levels "5;6" the third keeps level 0, and surplus items are ignored.
    // Empty items are skipped, so "5;;6" gives the second enemy level 6.
    for (size_t i = 0; i < items.size() && i < enemies.size(); ++i) {
        if constexpr (std::is_integral_v<Field>) {
            enemies[i].*field = Shorten<Field>(items[i]);
        } else {
            enemies[i].*field = items[i];
        }
    }
}

void ReadWave(const QoCsvLine& line, const std::string& name, SMeetEnemy::SWave& wave) {
    using Enemy = SMeetEnemy::SEnemyInfo;
    // Collected apart from the wave, so that position 0 of each list means the first enemy of this
    // row.
    std::vector<Enemy> enemies;
    for (const int id : SplitList<int>(line[name + "NpcIds"].Str())) enemies.push_back({Shorten<uint16_t>(id)});
    ReadEach(line[name + "Lvs"], &Enemy::level, enemies);
    ReadEach(line[name + "Stars"], &Enemy::starLevel, enemies);
    ReadEach(line[name + "Colors"], &Enemy::colorLevel, enemies);
    ReadEach(line[name + "Golds"], &Enemy::gold, enemies);
    ReadEach(line[name + "Factor"], &Enemy::factor, enemies);
    wave.enemies.insert(wave.enemies.end(), enemies.begin(), enemies.end());
    ReadCell(line[name + "BossIdx"], wave.bossIndex);
}

class CResTableMeetEnemy : public CGameResTable<SMeetEnemy> {
    ERowResult LoadLine(const QoCsvLine& line, SMeetEnemy& encounter, bool) override {
        encounter.id = line["ID"].Int();
        ReadWave(line, "One", encounter.waves[0]);
        ReadWave(line, "Two", encounter.waves[1]);
        ReadWave(line, "Three", encounter.waves[2]);
        return kRowAccepted;
    }
};

std::unique_ptr<CResTableMeetEnemy> g_encounters;

}  // namespace

const STableSlot kEncounterTable = SlotOf<g_encounters>();

const SMeetEnemy* ResFindMeetEnemy(uint32_t id) {
    return FindRow(g_encounters, id);
}
