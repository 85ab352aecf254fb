#include "common/systems/camp_war/camp_war_camp.h"

#include <algorithm>

#include "common/model/record/record_io.h"

using qo_lib::QoPacket;

bool SCampWarIncome::Serialize(QoPacket& packet) {
    return !(packet << feats << diamonds << gold).IsError();
}

bool CampWarCampData::Serialize(QoPacket& packet) {
    today.Serialize(packet);
    packet << contributionToday << contributionYesterday;
    yesterday.Serialize(packet);
    packet << resources << banquetDay << banquetTime << spare << skillEndTime;
    uint8_t count = kSkills;
    packet << count;
    for (int skill = 0; skill < count; ++skill) {
        uint32_t surplus = 0;
        packet << (skill < kSkills ? coolDownEnds[skill] : surplus);
    }
    return !packet.IsError();
}

uint32_t GetCampShare(uint32_t pool, uint32_t own, uint32_t all) {
    if (pool == 0 || own == 0 || all == 0) return 0;
    return static_cast<uint32_t>(std::max<uint64_t>(uint64_t{pool} * std::min(own, all) / all, 1));
}

SCampWarIncome GetCampShare(const SCampWarIncome& pools, uint32_t own, uint32_t all) {
    return {GetCampShare(pools.feats, own, all), GetCampShare(pools.diamonds, own, all),
            GetCampShare(pools.gold, own, all)};
}

bool CampWarBigThing::Serialize(QoPacket& packet) {
    return !(packet << number << time << text).IsError();
}

bool CampWarTop10::Serialize(QoPacket& packet) {
    return !(packet << id << feats << post << name).IsError();
}
