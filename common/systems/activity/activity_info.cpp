/*
 * Reads and writes activity definitions and looks up their rewards and ranks. The same chain of <<
 * serves both directions, so the order of the fields is the format and must be equal at both ends.
 * The definition, the ranking and the server's own notes have a form each. A rank is a position in
 * the list, so SortTopInfo has to run before SerializeTop writes.
 */
#include "common/systems/activity/activity_info.h"

#include <algorithm>
#include <tuple>

#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/world/wire.h"

using qo_lib::QoPacket;

bool SActivityReward::Serialize(QoPacket& packet) {
    packet << bestRank << target << name;
    SerializeList<uint8_t>(packet, rewards, [&packet](SReward& reward) { packet << reward.code << reward.count; });
    return !packet.IsError();
}

bool SActivityTopInfo::Serialize(QoPacket& packet) {
    return !(packet << playerId << name << value).IsError();
}

bool ACTIVITY_TOP_SORT(const SActivityTopInfo& a, const SActivityTopInfo& b) {
    // The value is taken crosswise and the id straight, so values fall and ids rise: 90 with id 7
    // comes before 80 with id 3, but after 90 with id 3.
    return std::tie(b.value, a.playerId) < std::tie(a.value, b.playerId);
}

bool SActivityInfo::Serialize(QoPacket& packet) {
    packet << id << pictures.list << pictures.banner << pictures.below << pictures.ranking;
    packet << hasRanking << version << startTime << endTime << kind << isClaimable;
    packet << spareNumbers[0] << spareNumbers[1] << showsProgress;
    packet << name << title << extraText << content << progressLabel;
    packet << spareNumbers[2] << spareNumbers[3] << spareTexts << spareNumbers[4] << spareNumbers[5];
    SerializeMap<uint8_t>(packet, rewards);
    return !packet.IsError();
}

bool SActivityInfo::SerializeTop(QoPacket& packet, const CGameUser* player) {
    constexpr size_t kShown = 3;
    if (packet.IsReading()) {
        SerializeList<uint8_t>(packet, top);
        return !(packet << ownRank << ownValue).IsError();
    }
    const SActivityTopInfo* own = player ? FindTopInfo(player->GetDbId()) : nullptr;
    // FindTopInfo points into top, so the distance from its start is an index from 0; the entry at
    // index 4 has rank 5.
    ownRank = own ? static_cast<uint32_t>(own - top.data() + 1) : 0;
    ownValue = own ? own->value : 0;
    std::vector<SActivityTopInfo> shown(top.begin(), top.begin() + std::min(top.size(), kShown));
    // Only the copy gets the player's present name; top keeps the one it has.
    if (ownRank >= 1 && ownRank <= shown.size()) shown[ownRank - 1].name = player->name;
    SerializeList<uint8_t>(packet, shown);
    return !(packet << ownRank << ownValue).IsError();
}

bool SActivityInfo::SerializeDB(QoPacket& packet) {
    return !(packet << id << settled << keepUntil).IsError();
}

// A lasting activity ends at the last second there is.
uint32_t SActivityInfo::KeepUntil() const {
    constexpr uint32_t kTimeToClaim = 15 * 24 * 3600;
    // The limit keeps the sum from wrapping round to an early time: 100 seconds before the
    // maximum, only 100 are added.
    return endTime + std::min(kTimeToClaim, UINT32_MAX - endTime);
}

const SActivityReward* SActivityInfo::FindReward(int key) const {
    const auto found = rewards.find(key);
    return found == rewards.end() ? nullptr : &found->second;
}

const SActivityReward* SActivityInfo::GetRewardByTop(uint32_t rank) const {
    // Both ends of a range belong to it. If ranges overlap, the lowest key wins.
    for (const auto& [key, reward] : rewards) {
        if (rank >= reward.bestRank && rank <= reward.target) return &reward;
    }
    return nullptr;
}

const SActivityTopInfo* SActivityInfo::FindTopInfo(uint64_t playerId) const {
    const auto found =
        std::find_if(top.begin(), top.end(), [playerId](const auto& entry) { return entry.playerId == playerId; });
    return found == top.end() ? nullptr : &*found;
}

void SActivityInfo::SortTopInfo() {
    std::sort(top.begin(), top.end(), ACTIVITY_TOP_SORT);
}
