#pragma once

#include <cstdint>

namespace qo_lib {
class QoPacket;
}

class CGameNpc;

// A creature that belongs to a record: an enemy in the tower, a hired hero, the guard of a mine.
//
// It counts as a hero, so that maps and battle screens leave it alone, and is destroyed with this holder. Should
// somebody else destroy it first, the holder is empty. A hero in a player's roster is only referred to.
class COwnedNpc {
public:
    COwnedNpc() = default;
    COwnedNpc(COwnedNpc&& other) noexcept;
    COwnedNpc& operator=(COwnedNpc&& other) noexcept;
    ~COwnedNpc() { Reset(); }

    CGameNpc* Get() const;
    void Reset(CGameNpc* npc = nullptr);

    // The 16-bit npc id and the storage form; the second has a bool before them that says whether there is one.
    // Reading replaces the creature.
    bool SerializeDatabase(qo_lib::QoPacket& packet);
    bool SerializeOptional(qo_lib::QoPacket& packet);

private:
    uint32_t m_id = 0;
    const void* m_address = nullptr;  // tells it from a server's creature that has taken over the id
};

// Writes a hero, or none, as SerializeOptional reads it.
bool WriteOptionalNpc(CGameNpc* npc, qo_lib::QoPacket& out);
