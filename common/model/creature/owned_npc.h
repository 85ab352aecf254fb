#pragma once

#include <cstdint>

namespace qo_lib {
class QoPacket;
}

class CGameNpc;

// A creature that belongs to a record: an enemy in the tower, a hired hero, the guard of a mine.
//
// It counts as a hero, so that maps and battle screens don't destroy it, and is destroyed together with this holder. If
// somebody else destroys it first, the holder becomes empty. A hero in a player's roster is only referred to.
class COwnedNpc {
public:
    COwnedNpc() = default;
    COwnedNpc(COwnedNpc&& other) noexcept;
    COwnedNpc& operator=(COwnedNpc&& other) noexcept;
    ~COwnedNpc() { Reset(); }

    CGameNpc* Get() const;
    void Reset(CGameNpc* npc = nullptr);

    // The 16-bit npc id and the storage form. The second function writes a bool before them that tells whether there is
    // a creature. Reading replaces the creature.
    bool SerializeDatabase(qo_lib::QoPacket& packet);
    bool SerializeOptional(qo_lib::QoPacket& packet);

private:
    uint32_t m_id = 0;
    const void* m_address = nullptr;  // distinguishes it from a server's creature that has taken over the id
};

// Writes a hero, or none, in the form that SerializeOptional reads.
bool WriteOptionalNpc(CGameNpc* npc, qo_lib::QoPacket& out);
