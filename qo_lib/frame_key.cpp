#include "qo_lib/frame_key.h"

#include <cstddef>

namespace qo_lib {

QoFrameKey DeriveFrameKey(uint32_t seed) {
    QoFrameKey key;
    uint64_t state = seed;
    for (size_t i = 0; i < key.size(); i += 8) {
        state += 0x9E3779B97F4A7C15u;
        uint64_t mixed = state;
        mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9u;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBu;
        mixed ^= mixed >> 31;
        for (size_t byte = 0; byte < 8; ++byte) key[i + byte] = static_cast<uint8_t>(mixed >> (8 * byte));
    }
    return key;
}

}  // namespace qo_lib
