#pragma once

#include <array>
#include <cstdint>

#include "common/battle/release/release_param.h"

int16_t ToLanePosition(float x);  // as targets and walks carry it

// The target of a skill: nothing, places on the lane, or a creature. It can be stored, because it holds the creature's
// id.
struct SGameTarget {
    static constexpr int16_t kMaxPositions = 5;

    static SGameTarget At(float x);
    static SGameTarget Of(const CGameCreature* creature, ETargetType kind = kTargetCreature);

    void AddPosition(float x);  // while there is room
    int GetPositionCount() const;
    bool IsCreature() const { return kind > kTargetPosition; }
    CGameCreature* GetCreature() const;  // null for other kinds, and for a creature that no longer exists
    bool IsValid() const;
    bool Serialize(qo_lib::QoPacket& packet);

    ETargetType kind = kTargetNone;
    int16_t positionCount = 0;
    std::array<int16_t, kMaxPositions> positions{};
    uint32_t creatureId = 0;
};
