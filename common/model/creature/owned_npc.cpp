/*
 * Keeps hold of a creature by id and address, so that one destroyed elsewhere reads as empty
 * instead of leaving a dangling pointer. All changes of the held creature end in Reset, which
 * destroys the previous one unless it has a master.
 */
#include "common/model/creature/owned_npc.h"

#include <utility>

#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/systems/hero/hero_system.h"

using qo_lib::QoPacket;

COwnedNpc::COwnedNpc(COwnedNpc&& other) noexcept : m_id(std::exchange(other.m_id, 0)), m_address(other.m_address) {
}

COwnedNpc& COwnedNpc::operator=(COwnedNpc&& other) noexcept {
    // Fetched before the other's id is cleared, as Get needs that id.
    CGameNpc* npc = other.Get();
    other.m_id = 0;
    Reset(npc);
    return *this;
}

CGameNpc* COwnedNpc::Get() const {
    CGameNpc* npc = FindNpc(m_id);
    return npc == m_address ? npc : nullptr;
}

void COwnedNpc::Reset(CGameNpc* npc) {
    // Must come before the members change, or the old creature couldn't be found and destroyed.
    CGameNpc* old = Get();
    m_id = npc ? npc->GetObjId() : 0;
    m_address = npc;
    if (npc && !npc->master) npc->fightHero = true;
    if (old && old != npc && !old->master) CGameSystemHero::DestroyNpc(old);
}

bool COwnedNpc::SerializeDatabase(QoPacket& packet) {
    if (packet.IsError()) return false;
    const CGameSystemHero* heroes = HeroSystem_Shared();
    // A failed read leaves the holder empty, and the check below turns that into a packet error.
    if (packet.IsReading()) Reset(heroes ? heroes->CreateNpcFromMemPacketDatabase(packet) : nullptr);
    CGameNpc* npc = Get();
    if (!npc || (packet.IsWritting() && !CGameSystemHero::WriteNpcDatabase(*npc, packet))) packet.SetError();
    return !packet.IsError();
}

bool COwnedNpc::SerializeOptional(QoPacket& packet) {
    if (packet.IsWritting()) return WriteOptionalNpc(Get(), packet);
    if (SerializePresence(packet, false)) return SerializeDatabase(packet);
    Reset();
    return !packet.IsError();
}

bool WriteOptionalNpc(CGameNpc* npc, QoPacket& out) {
    if (SerializePresence(out, npc != nullptr) && !CGameSystemHero::WriteNpcDatabase(*npc, out)) out.SetError();
    return !out.IsError();
}
