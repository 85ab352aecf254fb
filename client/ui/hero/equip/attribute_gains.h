#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "common/model/creature/attributes.h"
#include "engine/tree/node.h"

class CGameNpc;

// What a hero's attributes were and are, and what the player is told of the difference.

using AttributeValues = std::array<int32_t, kAttrCount>;

AttributeValues TotalsOf(const SCreData& data);

// How he stands with other stars, or the bases that another colour level gives him. He himself stays as he is.
AttributeValues TotalsWithStars(CGameNpc& hero, int stars);
AttributeValues BasesWithColor(CGameNpc& hero, int colorLevel);

void AddPiece(AttributeValues& values, uint32_t itemId);  // what that piece of equipment adds when it is new

std::vector<std::string> GainTexts(const AttributeValues& before, const AttributeValues& after);  // "Strength+12"

// Lets texts rise one after another through a frame, in whose middle it stands.
class CRisingTexts : public engine::Node {
public:
    explicit CRisingTexts(engine::Size frame) : m_frame(frame) {}

    void Show(const std::vector<std::string>& texts);  // in place of those that still wait

private:
    void Launch(float seconds);

    std::deque<std::string> m_waiting;
    const engine::Size m_frame;
};
