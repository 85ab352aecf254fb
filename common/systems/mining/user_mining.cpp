/*
 * Keeps a player's mines and raids and carries them between the heroes, the packets and the stored
 * record. An id of 0 marks a free mine, and a time of 0 an empty raid entry. After a fight the
 * order matters: SaveHeroInfo notes the heroes' states, CreateFightInfo reports them by the
 * line-up, and RemoveDeadHeroInfo then thins out that line-up for the next fight.
 */
#include "common/systems/mining/user_mining.h"

#include <algorithm>

#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

using qo_lib::QoPacket;

namespace {

// Returns the first match or null. The id 0 matches an empty entry, which OpenMining wants and
// other callers must rule out.
template <class Records>
auto* FindById(Records& records, uint32_t id) {
    const auto found = std::find_if(records.begin(), records.end(), [id](auto& record) { return record.id == id; });
    return found == records.end() ? nullptr : &*found;
}

}  // namespace

// Leaves the heroes' stayState alone; MarkMiners derives it from the mines.
bool CUserMiningInfo::OpenMining(CGsMiningInfoOne mine) {
    CGsMiningInfoOne* freeSlot = FindById(mines, 0);
    if (freeSlot) *freeSlot = std::move(mine);
    return freeSlot != nullptr;
}

void CUserMiningInfo::CloseMining(uint32_t mineId) {
    CGsMiningInfoOne* mine = GetMining(mineId);
    if (!mine) return;
    // The heroes have to be freed before the mine is cleared, because the clearing loses their
    // slots.
    for (const int32_t slot : mine->heroSlots) {
        if (CGameNpc* hero = m_user.GetHeroes().GetHero(slot)) hero->stayState = kStayFree;
    }
    *mine = {};
}

void CUserMiningInfo::MarkMiners() const {
    // Every miner is freed first, so that a hero whose mine is gone does not stay busy; the mines
    // then mark theirs again.
    for (CGameNpc* hero : m_user.GetHeroes().Heroes()) {
        if (hero->stayState == kStayMining) hero->stayState = kStayFree;
    }
    for (const CGsMiningInfoOne& mine : mines) {
        for (const int32_t slot : mine.heroSlots) {
            if (CGameNpc* hero = m_user.GetHeroes().GetHero(slot)) hero->stayState = kStayMining;
        }
    }
}

CGsMiningInfoOne* CUserMiningInfo::GetMining(uint32_t mineId) {
    // Without the test for 0 a free slot would be returned as a mine.
    return mineId ? FindById(mines, mineId) : nullptr;
}

void CUserMiningInfo::SetPlunderInfo(std::vector<CPlunderInfo> entries) {
    // Sorting must come before the resize, which cuts off the end: of 12 entries the 2 oldest go,
    // while 4 entries are filled up with 6 empty ones. Entries with time 0 sink to the end.
    std::stable_sort(entries.begin(), entries.end(), [](auto& a, auto& b) { return a.time > b.time; });
    entries.resize(kMaxPlunders);
    std::move(entries.begin(), entries.end(), plunders.begin());
}

bool CUserMiningInfo::CheckHavePlunderFight(uint32_t plunderId) const {
    // An id of 0 may find an empty entry, but that one has no fights, so the answer is still
    // false.
    const CPlunderInfo* entry = FindById(plunders, plunderId);
    return entry && !entry->fights.empty();
}

CGameNpc* CUserMiningInfo::GetEnemy(int position) const {
    return position >= 0 && position < kLineUpSize ? plunder.mine.guards[position].Get() : nullptr;
}

int CUserMiningInfo::GetEnemyHp() const {
    int hp = 0;
    for (int position = 0; position < kLineUpSize; ++position) {
        // State and maximum belong together by position, so guards, maxHp and enemyStates must
        // keep the same order.
        hp = WrapAdd(hp, enemyStates[position].GetHp(plunder.mine.maxHp[position]));
    }
    return hp;
}

// The line-up and the reports of the plunder stay.
void CUserMiningInfo::ResetPlunderData() {
    heroStates = {};
    enemyStates = {};
}

void CUserMiningInfo::RemoveDeadHeroInfo() {
    heroStates.RemoveDead(lineUp);
    CloseGaps(lineUp);
}

CPlunderFightInfo& CUserMiningInfo::CreateFightInfo() {
    // The returned reference holds until the next report is added, as the vector may then move its
    // elements.
    CPlunderFightInfo& fight = plunder.fights.emplace_back();
    for (int position = 0; position < kLineUpSize; ++position) {
        const CGameNpc* hero = m_user.GetHeroes().GetHero(lineUp[position]);
        const SBabelHeroState* state = heroStates.Find(lineUp[position]);
        // A hero without a noted state is left out of the report.
        if (hero && state) fight.attackers.push_back(SPlunderHeroInfo::Of(*hero, *state));

        const CGameNpc* enemy = GetEnemy(position);
        // An empty position gets a fixed state, so that nothing from an earlier raid lingers there
        // for CheckPlunderOver to judge.
        enemyStates[position] = enemy ? SBabelHeroState::Of(*enemy) : SBabelHeroState{0, 0, true};
        if (enemy) fight.defenders.push_back(SPlunderHeroInfo::Of(*enemy, enemyStates[position]));
    }
    return fight;
}

bool CUserMiningInfo::CheckFamilyFightOver() const {
    // An empty place counts as beaten, so without enemies the fight is over.
    return std::all_of(familyEnemies.begin(), familyEnemies.end(),
                       [](const COwnedNpc& enemy) { return !enemy.Get() || enemy.Get()->IsDead(); });
}

bool CUserMiningInfo::SerializeMining(QoPacket& packet) {
    for (CGsMiningInfoOne& mine : mines) {
        if (SerializePresence(packet, !mine.IsEmpty())) {
            mine.SerializeSelf(packet);
        } else if (packet.IsReading() && !packet.IsError()) {
            mine = {};
        }
    }
    return !packet.IsError();
}

bool CUserMiningInfo::SerializePlunder(QoPacket& packet) {
    for (CPlunderInfo& entry : plunders) {
        if (packet.IsReading()) entry = {};  // the entries move down the list, and their fights must not stay behind
        if (SerializePresence(packet, entry.time != 0)) entry.Serialize(packet);
    }
    return !packet.IsError();
}

bool CUserMiningInfo::SerializePlunderFight(QoPacket& packet, uint32_t plunderId) {
    CPlunderInfo* entry = plunderId ? FindById(plunders, plunderId) : nullptr;
    // Takes the reports of a raid that the reader doesn't know, so that what follows in the packet
    // is still read from the right place.
    std::vector<CPlunderFightInfo> unknown;
    if (SerializePresence(packet, entry != nullptr)) SerializeList<int16_t>(packet, entry ? entry->fights : unknown);
    return !packet.IsError();
}

// Serves both the raid's packet and the stored record, so a new field here changes both formats.
bool SPlunderStates::SerializePlunderHero(QoPacket& packet) {
    heroStates.Serialize(packet);
    SerializeRosterSlots(packet, lineUp);
    return !(packet << enemyStates).IsError();
}

bool CUserMiningInfo::SerializeSelfPlunder(QoPacket& packet) {
    return plunder.SerializeInfo(packet) && SerializePlunderHero(packet);
}

// The order of these steps is the stored format. The familyEnemies are not part of it, though the
// family line-up is.
bool CUserMiningInfo::Serialize(QoPacket& packet) {
    const auto storeMine = [&packet](CGsMiningInfoOne& mine) {
        return packet.IsReading() ? mine.Load(packet) : mine.Save(packet);
    };
    for (CGsMiningInfoOne& mine : mines) storeMine(mine);
    for (CPlunderInfo& entry : plunders) packet.IsReading() ? entry.Load(packet) : entry.Save(packet);
    packet << plundersLeft << plundersBought << plunder.targetId << plunder.endTime << plunder.reward;
    storeMine(plunder.mine);
    SerializeList<uint8_t>(packet, plunder.fights);
    SerializePlunderHero(packet);
    packet << familyFightCoolDownEnd << familyRewardDay;
    return SerializeFamilyHero(packet);
}
