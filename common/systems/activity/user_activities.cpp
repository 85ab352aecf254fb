/*
 * Keeps a player's record for each activity: the progress, the claimed rewards as bits, and the
 * day of the last claim. Packets and the stored block share one list form, before which storage
 * puts a version. The kind is in neither, so after loading AddActivity has to supply it before
 * CrossDay can recognise the daily records.
 */
#include "common/systems/activity/user_activities.h"

#include <algorithm>

#include "common/data/resources.h"
#include "common/model/record/record_io.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/game_day.h"
#include "common/world/game_host.h"

using qo_lib::QoPacket;

namespace {

constexpr const char* kKey = "activity";

uint32_t RewardBit(int key) {
    // Keys 1 and 33 share a bit. The conversion to unsigned keeps the shift from 0 to 31 even for
    // a negative key: -1 gives 31.
    return 1u << (static_cast<uint32_t>(key) % 32);
}

}  // namespace

void SActivityReceive::AddReceive(int rewardKey) {
    claimed |= RewardBit(rewardKey);
    lastClaimDay = GetNowDay(CROSS_DAY_HOUR);
}

bool SActivityReceive::IsReceive(int rewardKey) const {
    return claimed & RewardBit(rewardKey);
}

bool SActivityReceive::Serialize(QoPacket& packet) {
    return !(packet << id << claimed << keepUntil << progress << lastClaimDay).IsError();
}

SActivityReceive& CUserActivityData::AddActivity(uint64_t id, uint8_t kind, uint32_t keepUntil) {
    SActivityReceive* record = GetActivityData(id);
    if (!record) {
        record = &records.emplace_back();
        record->id = id;
        record->keepUntil = keepUntil;
    }
    // A record from storage has kind 0 until this line.
    record->kind = kind;
    return *record;
}

SActivityReceive* CUserActivityData::GetActivityData(uint64_t id) {
    const auto found = std::find_if(records.begin(), records.end(), [id](auto& record) { return record.id == id; });
    return found == records.end() ? nullptr : &*found;
}

void CUserActivityData::CheckReceive() {
    // A record still stays in the very second of its keepUntil.
    const auto expired = [now = GetServerTime()](const SActivityReceive& record) { return record.keepUntil < now; };
    records.erase(std::remove_if(records.begin(), records.end(), expired), records.end());
}

void CUserActivityData::CrossDay() {
    for (SActivityReceive& record : records) {
        // The claims stay, because CheckGetReward looks for the key before.
        if (IsDailyActivity(record.kind)) record.progress = 0;
    }
}

bool CUserActivityData::Serialize(QoPacket& packet) {
    // The kinds are looked up by id in this copy, as the form that is read lacks them. A record
    // that is new here keeps kind 0.
    CUserActivityData before = *this;
    SerializeList<uint8_t>(packet, records);
    for (SActivityReceive& record : records) {
        if (const SActivityReceive* known = before.GetActivityData(record.id)) record.kind = known->kind;
    }
    return !packet.IsError();
}

void CUserActivityData::SerializeStored(QoPacket& block) {
    uint8_t version = 1;
    Serialize(block << version);
}

bool CUserActivityData::Load(qo_lib::QoDict& record) {
    return LoadBlock(record, kKey, "CUserActivityData::Load", [this](QoPacket& block) { SerializeStored(block); });
}

bool CUserActivityData::Save(qo_lib::QoDict& record) {
    return SaveBlock(record, kKey, "CUserActivityData::Save", [this](QoPacket& block) { SerializeStored(block); });
}
