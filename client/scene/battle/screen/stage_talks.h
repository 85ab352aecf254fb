#pragma once

#include <array>
#include <cstdint>

#include "engine/tree/node.h"

class CMap;

// The dialogues of a stage that the player hasn't won yet: one when a wave has begun, and one when it is cleared. The
// fight waits while they are shown. Remove this object when the fight is over, so that no other dialogue begins.
class CStageTalks : public engine::Node {
public:
    explicit CStageTalks(const CMap& map);

    void AddTalk(int wave, bool isCleared);

private:
    void Open(uint32_t talkId, float y);

    std::array<uint16_t, 6> m_talkIds{};  // start and end of each wave, 0 for none
};
