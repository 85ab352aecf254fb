#pragma once

#include <memory>
#include <vector>

#include "common/battle/round/round_fight.h"
#include "common/world/game_system.h"

// The system "roundfight": it owns the live rooms of lane fights and ticks them, the oldest first.
//
// A finished room stays until it is destroyed. A destroyed room stays in memory until the end of this system's tick.
class CGsRoundFightMgr : public CGameSystemImp {
    QO_CLASS(CGsRoundFightMgr)

public:
    bool Init(const qo_lib::QoIni& /*config*/) override { return true; }
    void Tick(uint32_t elapsedMs) override;
    void Exit() override;

    RoundFightInfo* GreateFightRoom(const std::vector<CGameNpc*>& side0 = {}, const std::vector<CGameNpc*>& side1 = {});
    void DestroyFightRoom(RoundFightInfo* room);
    size_t GetRoomCount() const { return m_rooms.size() - m_destroyed.size(); }

private:
    std::vector<std::unique_ptr<RoundFightInfo>> m_rooms;  // null where one was destroyed since the last tick
    std::vector<std::unique_ptr<RoundFightInfo>> m_destroyed;
};

CGsRoundFightMgr* RoundFightSystem_Shared();  // null without a world
