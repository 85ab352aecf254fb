/*
 * Holds one player's mine with the heroes that guard it, and serializes it in separate forms for
 * its owner, for plunderers and for storage. SetHeroes packs the guards into heroData, and
 * MakeGuards unpacks them again.
 */
#include "common/systems/mining/mine.h"

#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/tower/hero_state.h"

using qo_lib::QoPacket;

bool CGsMiningInfoOne::SetHeroes(const CGameUser& user, const LineUp& slots) {
    QoPacket block(QoPacket::kMaxBinaryLength);
    block.BeginWrite();
    for (int position = 0; position < kLineUpSize; ++position) {
        CGameNpc* hero = user.GetHeroes().GetHero(slots[position]);
        heroSlots[position] = hero ? slots[position] : kNoHero;
        maxHp[position] = hero ? hero->data.Value(kAttrMaxHp) : 0;
        // An empty place is written as well, because MakeGuards reads one entry for each guard in
        // turn.
        WriteOptionalNpc(hero, block);
    }
    heroData.assign(block.GetData(), block.GetData() + block.GetDataSize());
    return !block.IsError();
}

bool CGsMiningInfoOne::SerializeSelf(QoPacket& packet) {
    packet << id << kind << levelIndex << state << endTime << lastRewardTime << reward << strength << diamonds;
    return SerializeRosterSlots(packet, heroSlots);
}

bool CGsMiningInfoOne::SerializePlunder(QoPacket& packet) {
    SerializeOwner(packet << id << kind << levelIndex << state << endTime);
    SerializeBytes(packet << reward, heroData);
    // The guards are built as soon as the packet is read, and hero data that can't be unpacked
    // makes the whole packet fail.
    if (packet.IsReading() && !MakeGuards()) packet.SetError();
    return !packet.IsError();
}

void CGsMiningInfoOne::SerializeOwner(QoPacket& packet) {
    packet << ownerId << ownerName << ownerLevel << ownerPicture;
}

bool CGsMiningInfoOne::SerializeStored(QoPacket& packet) {
    constexpr uint8_t kVersion = 2;
    // Writing uses the current version, while reading replaces it with the stored one, which
    // decides what follows.
    uint8_t version = kVersion;
    packet << version;
    if (version < 1 || version > kVersion) packet.SetError();
    if (packet.IsError()) return false;

    SerializeOwner(packet);
    SerializeBytes(packet, heroData);
    SerializeSelf(packet);
    // Records of version 1 end before this field, so maxHp then keeps the values it had.
    if (version >= 2) packet << maxHp;
    return !packet.IsError();
}

bool CGsMiningInfoOne::MakeGuards() {
    guards = {};
    // A mine without hero data is valid and simply has no guards.
    if (heroData.empty()) return true;
    QoPacket block;
    block.BeginRead(heroData.data(), static_cast<int>(heroData.size()));
    for (COwnedNpc& guard : guards) guard.SerializeOptional(block);
    return !block.IsError();
}
