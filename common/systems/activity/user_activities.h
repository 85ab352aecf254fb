#pragma once

#include <cstdint>
#include <vector>

namespace qo_lib {
class QoDict;
class QoPacket;
}  // namespace qo_lib

// The progress in these resets every day.
constexpr bool IsDailyActivity(uint8_t kind) {
    return kind == 2 || kind == 21;
}

// A player's progress in one activity, and the rewards that the player has claimed.
struct SActivityReceive {
    void AddReceive(int rewardKey);
    bool IsReceive(int rewardKey) const;
    bool Serialize(qo_lib::QoPacket& packet);

    uint64_t id = 0;
    uint32_t claimed = 0;  // a bit for each reward key, modulo 32
    uint32_t keepUntil = 0;
    uint32_t progress = 0;
    uint32_t lastClaimDay = 0;
    uint8_t kind = 0;  // the definition's; it is in no form
};

// A player's activity records, in the order of their arrival.
//
// A pointer to a record lasts until the next one is added, or the list is read or checked.
class CUserActivityData {
public:
    // With the values of the activity's definition. Of a record that exists only the kind changes.
    SActivityReceive& AddActivity(uint64_t id, uint8_t kind, uint32_t keepUntil);
    SActivityReceive* GetActivityData(uint64_t id);
    void CheckReceive();  // drops the records of activities that are over
    void CrossDay();

    bool Serialize(qo_lib::QoPacket& packet);  // a record that is read again keeps its kind
    bool Load(qo_lib::QoDict& record);
    bool Save(qo_lib::QoDict& record);

    std::vector<SActivityReceive> records;

private:
    void SerializeStored(qo_lib::QoPacket& block);
};
