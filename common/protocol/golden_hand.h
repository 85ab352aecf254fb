#pragma once

#include <cstdint>

#include "common/model/user/user.h"
#include "common/protocol/misc.h"
#include "common/world/message.h"

// The golden hand's messages in the game system "misc".

// By how much each use has multiplied its gold; the last use comes first. There are none for a refusal.
using SHandUses = Rows<uint8_t, uint8_t>;

namespace s2c_golden_hand {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<EGoldHandResult> kUsed{106};
constexpr Message<SHandUses> kUsedSeveral{112};
}  // namespace s2c_golden_hand

namespace c2s_golden_hand {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<> kUse{106, s2c_golden_hand::kUsed};
constexpr Request<> kUseSeveral{113, s2c_golden_hand::kUsedSeveral};  // as often as CheckMoreHand allows
}  // namespace c2s_golden_hand
