#pragma once

#include <array>

#include "common/model/creature/owned_npc.h"
#include "common/model/user/line_up.h"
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

// The heroes of a line-up as a message's field, for a fight that the client runs. The sender names them by their
// places, null where nobody stands, and the receiver gets copies.
struct SSentFighters {
    using Heroes = std::array<CGameNpc*, kLineUpSize>;

    SSentFighters() = default;
    explicit SSentFighters(const Heroes& heroes) : m_sent(heroes) {}

    bool Serialize(qo_lib::QoPacket& packet) {
        for (int place = 0; place < kLineUpSize && !packet.IsError(); ++place) {
            packet.IsReading() ? copies[place].SerializeOptional(packet) : WriteOptionalNpc(m_sent[place], packet);
        }
        return !packet.IsError();
    }

    std::array<COwnedNpc, kLineUpSize> copies;

private:
    Heroes m_sent{};
};
