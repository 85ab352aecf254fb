/*
 * Holds what a skill aims at, finds it again and sends it. Positions are kept as 16-bit whole
 * numbers and creatures as ids that are looked up in the world on each request, so a target may
 * outlive its creature.
 */
#include "common/battle/release/game_target.h"

#include <algorithm>

#include "common/model/creature/creature.h"
#include "common/world/world.h"
#include "qo_lib/packet.h"

namespace {

// A creator is found through the caster, so its id isn't sent.
bool NamesItsCreature(ETargetType kind) {
    return kind == kTargetCreature || kind == kTargetCorpse || kind == kTargetChild;
}

}  // namespace

int16_t ToLanePosition(float x) {
    // Values outside 16 bits stop at the limit instead of wrapping: 40000 becomes 32767.
    return static_cast<int16_t>(std::clamp<int32_t>(Truncate(x), INT16_MIN, INT16_MAX));
}

SGameTarget SGameTarget::At(float x) {
    SGameTarget target;
    target.kind = kTargetPosition;
    target.AddPosition(x);
    return target;
}

SGameTarget SGameTarget::Of(const CGameCreature* creature, ETargetType kind) {
    SGameTarget target;
    target.kind = kind;
    target.creatureId = creature ? creature->GetObjId() : 0;
    return target;
}

void SGameTarget::AddPosition(float x) {
    const int count = GetPositionCount();
    // A sixth position is dropped without notice.
    if (count == kMaxPositions) return;
    positions[count] = ToLanePosition(x);
    positionCount = static_cast<int16_t>(count + 1);
}

int SGameTarget::GetPositionCount() const {
    return std::clamp<int>(positionCount, 0, kMaxPositions);
}

CGameCreature* SGameTarget::GetCreature() const {
    return IsCreature() && World() ? World()->FindCreature(creatureId) : nullptr;
}

bool SGameTarget::IsValid() const {
    // Only the kinds that name a creature can become invalid, when that creature is gone. A
    // creator counts as valid without a look-up.
    return !NamesItsCreature(kind) || GetCreature();
}

bool SGameTarget::Serialize(qo_lib::QoPacket& packet) {
    // Reading begins from an empty target, so fields that the received kind doesn't carry keep no
    // old values.
    if (packet.IsReading()) *this = {};
    auto kindByte = static_cast<uint8_t>(kind);
    packet << kindByte;
    kind = static_cast<ETargetType>(kindByte);

    if (kind == kTargetPosition) {
        // The count is limited before it is written, so the reader expects exactly as many
        // positions as follow.
        positionCount = static_cast<int16_t>(GetPositionCount());
        packet << positionCount;
        positionCount = static_cast<int16_t>(GetPositionCount());  // also resets a value that was read
        for (int i = 0; i < positionCount; ++i) packet << positions[i];
    } else if (NamesItsCreature(kind)) {
        // A creature that is gone is sent as 0. An id that was just read isn't looked up here;
        // IsValid does that.
        if (!GetCreature()) creatureId = 0;
        packet << creatureId;
    }
    return !packet.IsError();
}
