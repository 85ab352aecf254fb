/*
 * Creates, ticks and destroys the rooms of lane fights. Destroying only moves a room out of its
 * slot and leaves null there; the end of Tick removes such slots and frees the rooms.
 */
#include "common/battle/round/round_fight_system.h"

#include <algorithm>

#include "common/world/world.h"

QO_DEFINE_CLASS(CGsRoundFightMgr, CGameSystemImp, 0)

CGsRoundFightMgr* RoundFightSystem_Shared() {
    return FindSystem<CGsRoundFightMgr>("roundfight");
}

// By index, because a handler may create and destroy rooms.
void CGsRoundFightMgr::Tick(uint32_t elapsedMs) {
    for (size_t i = 0; i < m_rooms.size(); ++i) {
        if (m_rooms[i]) m_rooms[i]->update(elapsedMs);
    }
    // Both lists are emptied together, because GetRoomCount subtracts one from the other.
    m_rooms.erase(std::remove(m_rooms.begin(), m_rooms.end(), nullptr), m_rooms.end());
    m_destroyed.clear();
}

void CGsRoundFightMgr::Exit() {
    m_rooms.clear();
    m_destroyed.clear();
}

RoundFightInfo* CGsRoundFightMgr::GreateFightRoom(const std::vector<CGameNpc*>& side0,
                                                  const std::vector<CGameNpc*>& side1) {
    RoundFightInfo* room = m_rooms.emplace_back(std::make_unique<RoundFightInfo>()).get();
    for (const uint8_t side : {0, 1}) {
        for (CGameNpc* npc : side == 0 ? side0 : side1) {
            if (npc) room->AddNpc(*npc, side);
        }
    }
    return room;
}

void CGsRoundFightMgr::DestroyFightRoom(RoundFightInfo* room) {
    for (auto& own : m_rooms) {
        if (!own || own.get() != room) continue;
        // The npcs are free at once, while the room lives on, since its own update may be what led
        // here.
        own->ReleaseNpcs();
        m_destroyed.push_back(std::move(own));
        return;
    }
}
