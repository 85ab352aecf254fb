#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "common/model/creature/attributes.h"
#include "engine/tree/node.h"

class CGameNpc;

// A hero's attributes before and after a change, and the texts about the difference.

using AttributeValues = std::array<int32_t, kAttrCount>;

AttributeValues TotalsOf(const SCreData& data);

// The hero's attributes with other stars, or with the base values of another colour level. The hero doesn't change.
AttributeValues TotalsWithStars(CGameNpc& hero, int stars);
AttributeValues BasesWithColor(CGameNpc& hero, int colorLevel);

void AddPiece(AttributeValues& values, uint32_t itemId);  // what that piece of equipment adds when it is new

std::vector<std::string> GainTexts(const AttributeValues& before, const AttributeValues& after);  // "Strength+12"

// Lets texts rise one after another through a frame. Its place is the middle of that frame.
class CRisingTexts : public engine::Node {
public:
    explicit CRisingTexts(engine::Size frame) : m_frame(frame) {}

    void Show(const std::vector<std::string>& texts);  // in place of those that still wait

private:
    void Launch(float seconds);

    std::deque<std::string> m_waiting;
    const engine::Size m_frame;
};
