/*
 * Reads and writes a player's recharge record with the same code, as << does either, and a version
 * number decides which fields follow. Load and Save go through SerializeStored, which puts that
 * number in front. Serialize leaves it out, so both ends need the same RECHARGE_VERSION. The month
 * card carries a version of its own.
 */
#include "common/systems/recharge/user_recharge.h"

#include <algorithm>

#include "common/model/record/record_io.h"
#include "common/model/record/stored_fields.h"

using qo_lib::QoPacket;

namespace {

// Load and Save must share this key, and a new one would leave the records already saved unread.
constexpr const char* kKey = "recharge";

void SerializeNumbers(QoPacket& packet, CGameUserRecharge::Note& note) {
    packet << note.first << note.state << note.second << note.marks;
}

}  // namespace

bool SMonthRecharge::Serialize(QoPacket& packet) {
    // Writing sends the newest version; reading replaces it with the stored one.
    uint8_t version = RECHARGE_MONTH_VERSION;
    packet << version;
    if (version < 1 || version > RECHARGE_MONTH_VERSION) packet.SetError();  // its length is unknown
    if (packet.IsError()) return false;

    packet << id << lastPayTime << serverValue;
    // Version 1 ends with daysLeft, and later ones have endTime in its place. Fields that a
    // version lacks keep their values.
    if (version == 1) packet << daysLeft;
    if (version >= 2) packet << endTime;
    if (version >= 3) packet << extraDays << kind;
    return !packet.IsError();
}

bool CGameUserRecharge::Serialize(QoPacket& packet) {
    SerializeVersion(packet, RECHARGE_VERSION);
    return !packet.IsError();
}

bool CGameUserRecharge::Load(qo_lib::QoDict& record) {
    return LoadBlock(record, kKey, "CGameUserRecharge::Load", [this](QoPacket& block) { SerializeStored(block); });
}

bool CGameUserRecharge::Save(qo_lib::QoDict& record) {
    return SaveBlock(record, kKey, "CGameUserRecharge::Save", [this](QoPacket& block) { SerializeStored(block); });
}

void CGameUserRecharge::SerializeStored(QoPacket& block) {
    uint8_t version = RECHARGE_VERSION;
    block << version;
    // An unknown version leaves the members as they were, since its layout can't be known.
    if (version >= 1 && version <= RECHARGE_VERSION) SerializeVersion(block, version);
}

void CGameUserRecharge::SerializeVersion(QoPacket& packet, uint8_t version) {
    packet << m_usedOffers;
    if (version == 1) return ReadCardList(packet);
    m_monthCard.Serialize(packet);
    if (version == 2) return;
    packet << notes.marks << notes.state;
    if (version == 3) return;

    // These are the two entries, not the members of a Note that have the same names.
    auto& [first, second] = notes.entries;
    if (version >= 7) {
        packet << first.text;
    } else {
        // Versions 4 to 6 have a one-byte number in place of the text: 12 becomes "12".
        uint8_t number = 0;
        packet << number;
        first.text = std::to_string(number);
    }
    packet << notes.value;
    // The fields of version 4 must be read to keep the place in the packet, but of these notes
    // only the state is kept.
    if (version == 4) {
        first.text.clear();
        notes.value = 0;
        notes.marks.Clear();
    }
    if (version >= 6) SerializeNumbers(packet, first);
    if (version >= 8) SerializeNumbers(packet << second.text, second);
}

// The oldest form had a card for each offer. The one with the most days left is kept.
void CGameUserRecharge::ReadCardList(QoPacket& in) {
    std::vector<SMonthRecharge> cards;
    SerializeList<int32_t>(in, cards);
    const auto best =
        std::max_element(cards.begin(), cards.end(), [](auto& a, auto& b) { return a.daysLeft < b.daysLeft; });
    // Among equals the first wins: with 3, 10 and 10 days left, the second card is kept. An empty
    // list leaves m_monthCard alone.
    if (best != cards.end()) m_monthCard = *best;
}
