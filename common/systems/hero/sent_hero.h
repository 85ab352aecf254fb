#pragma once

#include "common/model/creature/owned_npc.h"
#include "common/systems/hero/hero_system.h"

// A hero as a message's field. The sender names the hero, and the receiver gets a copy.
struct SSentHero {
    SSentHero() = default;
    explicit SSentHero(CGameNpc& hero) : m_sent(&hero) {}

    bool Serialize(qo_lib::QoPacket& packet) {
        if (packet.IsWritting()) return CGameSystemHero::WriteNpc(*m_sent, packet);
        copy.Reset(HeroSystem_Shared()->CreateNpcFromMemPacket(packet));
        if (!copy.Get()) packet.SetError();  // its form has no length, so what follows can't be read
        return copy.Get() != nullptr;
    }

    COwnedNpc copy;

private:
    CGameNpc* m_sent = nullptr;
};
