#pragma once

#include <cstdint>
#include <vector>

namespace qo_lib {
class QoPacket;
}

class CGameCreature;
struct CSkillClass;
struct SGameTarget;

// A missile on its way along the lane. The caster's skill container owns it.
struct SFlyInstance {
    enum State : uint8_t { kFlying = 1, kToDelete = 2, kArrived = 3, kEnded = 4 };
    static constexpr uint8_t kDeleteAtOnce = 1;

    bool Serialize(qo_lib::QoPacket& packet);  // "skillClass" is null when the table doesn't have the skill
    void Tick(uint32_t elapsedMs);
    void OnHit(const SGameTarget& target);

    uint8_t id = 0;
    uint8_t deleteMode = 0;
    uint8_t releaseKind = 0;
    const CSkillClass* skillClass = nullptr;
    CGameCreature* owner = nullptr;  // while a container holds the missile
    float targetX = 0;               // where it lands; for a straight missile a point that stays ahead of it
    float x = 0;
    State state = kFlying;
    uint8_t actionId = 0;    // of the action that launched it
    int16_t speedBonus = 0;  // percent
    uint32_t startTime = 0;
    uint32_t removalTime = 0;  // 0 for none
    int32_t maxHits = 1;
    std::vector<uint32_t> hitIds;
    bool endReported = false;
    bool leaving = false;  // it is already being deleted

private:
    void FlyStraight(float step);
    void FlyToPoint(float step);
    CGameCreature* FindVictim(float newX, float step) const;
};
