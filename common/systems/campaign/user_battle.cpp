/*
 * Keeps a player's progress in the campaign: stars, plays, purchases and drop counters by stage,
 * and the chests taken by chapter. Daily numbers are not cleared at midnight but when BeginDay
 * next meets a record with another day, so the day must be begun before they are read. The same
 * Serialize code reads and writes, with the packet deciding the direction, and Load and Save run
 * it on one block of the player's record.
 */
#include "common/systems/campaign/user_battle.h"

#include <algorithm>

#include "common/data/drop_table.h"
#include "common/data/resources.h"
#include "common/model/map/map.h"
#include "common/model/record/record_io.h"
#include "common/model/record/stored_fields.h"
#include "common/world/game_host.h"
#include "qo_lib/time.h"

using qo_lib::QoPacket;

namespace {

constexpr const char* kKey = "battle";
// Each chest has a decimal digit in one number: 101 means that the first and the third are taken,
// and 111 that all three are.
constexpr uint8_t kChestDigits[] = {1, 10, 100};
constexpr uint8_t kAllChests = 111;

void SerializeDropCounters(QoPacket& packet, SUserSubBattleInfo& stage) {
    const size_t count = SerializeCount<uint8_t>(packet, stage.dropCounters.size());
    SUserSubBattleInfo::DropCounter surplus;
    for (size_t i = 0; i < count; ++i) {
        // Counters beyond those this record has room for are read into a spare one, so that the
        // packet stands at the right place for the next stage.
        auto& counter = i < stage.dropCounters.size() ? stage.dropCounters[i] : surplus;
        packet << counter.count << counter.threshold;
    }
}

void SerializeStage(QoPacket& packet, SUserSubBattleInfo& stage, uint8_t version) {
    // One byte holds both: stars in the lower two bits, plays in the upper six. 5 plays and 3
    // stars give 5 * 4 + 3 = 23, and 23 >> 2 is 5 again. More than 63 plays would not fit.
    auto state = static_cast<uint8_t>(stage.plays << 2 | stage.stars);
    packet << stage.id << stage.purchases << state << stage.day;
    stage.stars = state & SUserSubBattleInfo::kMaxStars;
    stage.plays = state >> 2;

    if (version > 0) return SerializeDropCounters(packet, stage);
    // Version 0 has a 16-bit number in place of the counters. It is read to get past it and then
    // dropped.
    uint16_t unused = 0;
    packet << unused;
}

}  // namespace

void SUserSubBattleInfo::BeginDay(uint32_t today) {
    // Any other day resets, even an earlier one. Stars and drop counters are kept.
    if (day == today) return;
    plays = 0;
    purchases = 0;
    day = today;
}

uint32_t UserBattle::GetNowDay() {
    const qo_lib::QoTime now(static_cast<time_t>(GetServerTime()));
    // Every year gets 366 numbers, so no two days share one. Ordinary years leave a gap, so the
    // numbers serve to tell days apart, not to count the days between them.
    return now.year * 366 + now.dayOfYear;
}

UserBattle::ELineUp UserBattle::LineUpFor(int mapType) {
    return mapType == kMapElite ? kElite : mapType == kMapExplore ? kExplore : kGeneral;
}

SUserSubBattleInfo* UserBattle::FindUserSubBattleInfo(uint32_t stageId) {
    const auto found = m_stages.find(stageId);
    return found == m_stages.end() ? nullptr : &found->second;
}

SUserSubBattleInfo* UserBattle::MakeStage(uint32_t stageId) {
    // The record stores the id in 16 bits, where 65536 would turn into 0.
    if (stageId > UINT16_MAX) return nullptr;
    SUserSubBattleInfo& stage = m_stages[stageId];
    stage.id = static_cast<uint16_t>(stageId);
    return &stage;
}

int UserBattle::GetBattleStar(uint32_t stageId) const {
    const auto found = m_stages.find(stageId);
    return found == m_stages.end() ? 0 : found->second.stars;
}

void UserBattle::SetBattleStar(uint32_t stageId, int stars) {
    // The stars share a byte with the plays when stored, so a larger value would spill into the
    // plays.
    if (SUserSubBattleInfo* stage = MakeStage(stageId))
        stage->stars = std::clamp<int>(stars, 0, SUserSubBattleInfo::kMaxStars);
}

void UserBattle::AddBattleStar(uint32_t stageId, int stars) {
    // A worse result never lowers the stars: 2 after 3 leaves 3.
    if (stars > GetBattleStar(stageId)) SetBattleStar(stageId, stars);
}

// Returns the stored number without looking at the day, so it may be that of an earlier day until
// BeginDay has run for the stage.
int UserBattle::GetPlayBattlCount(uint32_t stageId) const {
    const auto found = m_stages.find(stageId);
    return found == m_stages.end() ? 0 : found->second.plays;
}

void UserBattle::BeginDay() {
    for (auto& [id, stage] : m_stages) stage.BeginDay(GetNowDay());
}

bool UserBattle::CheckSubBattlePlayCount(uint32_t stageId, int playsPerDay) {
    SUserSubBattleInfo* stage = FindUserSubBattleInfo(stageId);
    // Without a limit or a record it returns before the day is begun, so the daily numbers of an
    // unlimited stage stay as they are.
    if (playsPerDay == 0 || !stage) return true;
    stage->BeginDay(GetNowDay());
    return stage->plays < playsPerDay;
}

void UserBattle::AddSubBattlePlayCount(uint32_t stageId, const SDropInfo* drops) {
    SUserSubBattleInfo* stage = MakeStage(stageId);
    if (!stage) return;
    stage->BeginDay(GetNowDay());  // a fight over midnight counts for the new one
    if (stage->plays < SUserSubBattleInfo::kMaxPlays) ++stage->plays;
    if (!drops) return;

    for (size_t i = 0; i < stage->dropCounters.size(); ++i) {
        auto& [count, threshold] = stage->dropCounters[i];
        // A threshold of 0 means that this counter is switched off.
        if (threshold == 0) continue;
        // Counts round to 0 on the play that reaches the threshold: with 3 it goes 1, 2, 0.
        count = count + 1 < threshold ? count + 1 : 0;
        // A new threshold is drawn only when the counter has come round. If the drop row has no
        // entry for it, the old threshold stays.
        if (count > 0 || i >= drops->countedDrops.size()) continue;
        const SDropInfo::SCountedDrop& drop = drops->countedDrops[i];
        threshold = static_cast<uint8_t>(drop.minPlays < drop.maxPlays ? RandomNumber(drop.minPlays, drop.maxPlays)
                                                                       : drop.minPlays);
    }
}

void UserBattle::RecoverCountItem(uint32_t stageId, uint8_t threshold) {
    if (SUserSubBattleInfo* stage = FindUserSubBattleInfo(stageId)) stage->dropCounters.fill({0, threshold});
}

// Swaps rather than copies, so a second call with the same map puts the former counters back. A
// stage that the map lacks gets default counters, and its own go into the map.
void UserBattle::ExchangeDropCounters(std::map<uint32_t, SUserSubBattleInfo::DropCounters>& counters) {
    for (auto& [id, stage] : m_stages) std::swap(stage.dropCounters, counters[id]);
}

uint8_t UserBattle::FindUserStarGetInfo(uint32_t chapterId) const {
    const auto found = chapterId <= UINT16_MAX ? m_starChests.find(chapterId) : m_starChests.end();
    return found == m_starChests.end() ? 0 : found->second;
}

EStarChestResult UserBattle::CheckStarGet(uint32_t chapterId, unsigned chest) const {
    // A chest number equal to the size is let through on purpose: it asks about all chests
    // together, and is answered only if none or all are taken.
    if (chest > std::size(kChestDigits)) return kStarChestUnknown;
    const uint8_t taken = FindUserStarGetInfo(chapterId);
    if (taken == 0) return kStarChestClosed;
    if (taken == kAllChests) return kStarChestTaken;
    if (chest == std::size(kChestDigits)) return kStarChestUnknown;
    // Picks out the chest's digit: for 101 and chest 1, 101 / 10 % 10 is 0, so it is not taken
    // yet.
    return taken / kChestDigits[chest] % 10 == 1 ? kStarChestTaken : kStarChestClosed;
}

void UserBattle::AddStarGetCount(uint32_t chapterId, unsigned chest) {
    if (chapterId > UINT16_MAX || chest >= std::size(kChestDigits)) return;
    // Adding twice would turn the digit into 2 and break the number, so only a chest not yet taken
    // is added.
    if (CheckStarGet(chapterId, chest) == kStarChestClosed) m_starChests[chapterId] += kChestDigits[chest];
}

void UserBattle::SerializeStages(QoPacket& packet) {
    uint8_t version = 1;
    packet << version;
    const size_t count = SerializeCount<uint16_t>(packet, m_stages.size());
    if (packet.IsWritting()) {
        for (auto& [id, stage] : m_stages) SerializeStage(packet, stage, version);
        return;
    }
    m_stages.clear();
    for (size_t i = 0; i < count; ++i) {
        SUserSubBattleInfo stage;
        SerializeStage(packet, stage, version);
        // Stops at a broken packet; the stages read until then remain.
        if (packet.IsError()) return;
        // Records without a star are not taken over, so their plays and counters are lost on
        // reading.
        if (stage.id != 0 && stage.stars > 0) m_stages[stage.id] = stage;
    }
}

bool UserBattle::Serialize(QoPacket& packet) {
    uint8_t version = 2;
    packet << version << nextGeneral << nextElite << lineUps;
    SerializeStages(packet);
    // Reading version 1 leaves the chests as they were. A further field needs a higher version and
    // a check like this one, or stored records would be read out of step.
    if (version > 1) SerializeMap<uint16_t>(packet, m_starChests);
    return !packet.IsError();
}

bool UserBattle::Load(qo_lib::QoDict& record) {
    return LoadBlock(record, kKey, "UserBattle::Load", [this](QoPacket& block) { Serialize(block); });
}

bool UserBattle::Save(qo_lib::QoDict& record) {
    return SaveBlock(record, kKey, "UserBattle::Save", [this](QoPacket& block) { Serialize(block); });
}

// Clears the two maps only; the furthest stages and the line-ups keep their values.
void UserBattle::Destroy() {
    m_stages.clear();
    m_starChests.clear();
}
