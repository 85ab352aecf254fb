/*
 * Turns raids and the reports of their fights into packets and back. The same code runs for
 * reading and writing, so the order of the fields is the format and both ends must share it.
 */
#include "common/systems/mining/plunder.h"

#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"

using qo_lib::QoPacket;

SPlunderHeroInfo SPlunderHeroInfo::Of(const CGameNpc& fighter, const SBabelHeroState& state) {
    // A fighter without table data gets an empty picture.
    return {fighter.GetNpcInfo() ? fighter.GetNpcInfo()->head : std::string(), static_cast<int16_t>(fighter.GetLevel()),
            state, static_cast<int8_t>(fighter.data.starLevel), static_cast<int8_t>(fighter.data.colorLevel)};
}

bool SPlunderHeroInfo::Serialize(QoPacket& packet) {
    return !(packet << picture << level << state << star << color).IsError();
}

bool CPlunderFightInfo::Serialize(QoPacket& packet) {
    SerializeList<uint8_t>(packet, attackers);
    SerializeList<uint8_t>(packet, defenders);
    return !packet.IsError();
}

bool CPlunderInfo::Serialize(QoPacket& packet) {
    packet << id << plundererId << time << repelled << name << headId << lostDiamonds << lostReward;
    return !(packet << level << family << mineKind).IsError();
}

bool CPlunderInfo::SerializeStored(QoPacket& packet) {
    uint8_t version = 1;
    packet << version;
    // On reading, an entry of another version stays as it was, since its fields are not touched.
    if (version == 1 && Serialize(packet)) SerializeList<uint8_t>(packet, fights);
    return !packet.IsError();
}

bool CSelfPlunderInfo::SerializeInfo(QoPacket& packet) {
    if (SerializePresence(packet << targetId << endTime, !mine.IsEmpty())) return mine.SerializePlunder(packet);
    // Clears the mine of an earlier raid, which would otherwise stay beside the new targetId.
    if (packet.IsReading()) mine = {};
    return !packet.IsError();
}

bool CSelfPlunderInfo::SerializeFight(QoPacket& packet) {
    if (!SerializePresence(packet, !fights.empty())) return !packet.IsError();
    if (packet.IsWritting()) return fights.back().Serialize(packet);
    // Read into a local first, so that a broken packet adds no half-filled report.
    CPlunderFightInfo fight;
    if (fight.Serialize(packet)) fights.push_back(std::move(fight));
    return !packet.IsError();
}
