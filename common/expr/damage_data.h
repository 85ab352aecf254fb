#pragma once

#include <cstdint>

namespace qo_lib {
class QoPacket;
}

enum EDamageReason : uint8_t { kDamageByNothing = 0, kDamageBySkill = 1, kDamageByEffect = 2 };

// One hit, heal or resisted effect, in the form that is displayed and sent.
struct SDamageData {
    enum Flag : uint32_t {
        kHit = 1 << 0,  // false for a miss
        kCritical = 1 << 1,
        kResisted = 1 << 2,
        kImmune = 1 << 3,
        kMuted = 1 << 4,  // for a heal: shows no number; for damage: a shield has taken a part
    };

    void Reset() { *this = {}; }
    void Copy(const SDamageData& other) { *this = other; }
    bool Serialize(qo_lib::QoPacket& packet);

    bool Has(Flag flag) const { return flags & flag; }
    void Set(Flag flag, bool on = true) { flags = on ? flags | flag : flags & ~flag; }

    EDamageReason GetReason() const { return static_cast<EDamageReason>(flags >> kReasonShift & 3); }
    uint8_t GetActionId() const { return static_cast<uint8_t>(flags >> kActionShift); }  // of the attacker
    uint8_t GetFlyId() const { return static_cast<uint8_t>(flags >> kFlyShift); }        // of the missile that hit
    void SetReason(EDamageReason reason) { SetField(kReasonShift, 3, reason); }
    void SetActionId(uint8_t id) { SetField(kActionShift, 0xff, id); }
    void SetFlyId(uint8_t id) { SetField(kFlyShift, 0xff, id); }

    uint32_t creatureId = 0;
    uint32_t flags = kHit;
    int32_t value = 0;  // the hit points lost; negative for a heal

private:
    static constexpr int kReasonShift = 5;
    static constexpr int kActionShift = 7;
    static constexpr int kFlyShift = 15;

    void SetField(int shift, uint32_t mask, uint32_t field) {
        flags = (flags & ~(mask << shift)) | (field & mask) << shift;
    }
};
