#pragma once

#include <array>
#include <cstdint>

namespace qo_lib {

using QoFrameKey = std::array<uint8_t, 16>;

// The scrambling key that both ends of a connection derive from the seed that the server sends. All servers and clients
// must share this function. To talk to other servers, replace frame_key.cpp.
QoFrameKey DeriveFrameKey(uint32_t seed);

}  // namespace qo_lib
