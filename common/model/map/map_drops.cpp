// Distributes the items that the server has granted among the enemies of a wave.

#include <algorithm>

#include "common/data/drop_table.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/stage_tables.h"
#include "common/systems/campaign/user_battle.h"
#include "qo_lib/util.h"

namespace {

constexpr int kDropRollRange = 10000;

bool IsDropSlot(int slot) {
    return slot >= 0 && slot < CMap::kDropSlots;
}

}  // namespace

void CMap::AllotItem(int wave) {
    // Done before the checks below, so a wave without drops doesn't keep the items of the wave
    // before it.
    for (SDropSlot& slot : m_drops) {
        slot.enemyId = -1;
        slot.items.clear();
    }
    if (!dropInfo || !encounter || !user || wave < 1 || wave > static_cast<int>(dropInfo->groups.size())) return;

    const std::vector<uint16_t>& chances = dropInfo->groups[wave - 1].allotment;
    for (const auto& drop : user->GetBattle().waveDrops[wave - 1]) AllotEnemy(drop.itemId, drop.count, chances);
}

// The first position whose chance reaches the random number gets the drop. There may be none.
void CMap::AllotEnemy(uint32_t itemId, uint8_t count, const std::vector<uint16_t>& chances) {
    // There is one roll for the whole drop, so all its pieces go to the same enemy. With chances
    // {2500, 6000}, a roll of 4000 picks position 1, while 8000 exceeds both and the drop is given
    // to nobody.
    const int roll = qo_lib::qoRandom() % kDropRollRange;
    const auto winner = std::find_if(chances.begin(), chances.end(), [roll](int chance) { return chance >= roll; });
    if (winner != chances.end()) AddDrop(static_cast<int>(winner - chances.begin()), itemId, count);
}

void CMap::AddEnemyObjId(int slot, int32_t id, int32_t gold) {
    if (!IsDropSlot(slot)) return;
    m_drops[slot].enemyId = id;
    m_drops[slot].gold = gold;
}

void CMap::AddBossItem() {
    if (!dropInfo || !stage) return;
    // Adds to what the slot already holds, so it has to follow the wave's AllotItem, which would
    // clear these items.
    for (const SDropInfo::SIDandCount& drop : dropInfo->fixedDrops) AddDrop(stage->bossIdx, drop.itemId, drop.count);
}

void CMap::AddDrop(int slot, int itemId, uint8_t count) {
    // Each piece becomes an entry of its own: item 501 with a count of 3 appends 501 three times.
    // A slot outside the range is ignored.
    if (IsDropSlot(slot)) m_drops[slot].items.insert(m_drops[slot].items.end(), count, itemId);
}
