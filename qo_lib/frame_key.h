#pragma once

#include <array>
#include <cstdint>

namespace qo_lib {

using QoFrameKey = std::array<uint8_t, 16>;

// The scrambling key that both ends of a connection derive from the seed its server sends. Every
// server and client must share this routine: to speak with others, replace frame_key.cpp.
QoFrameKey DeriveFrameKey(uint32_t seed);

}  // namespace qo_lib
