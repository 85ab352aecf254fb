#pragma once

#include <cstdint>
#include <vector>

#include "common/model/user/user_values.h"
#include "common/protocol/misc.h"

// The messages for a player's list of blocked players, in the game system "misc".

using SBlockList = Rows<int32_t, SUserValues::BlockedPlayer>;

namespace s2c_block_list {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<SBlockList> kBlocked{111};
}  // namespace s2c_block_list

namespace c2s_block_list {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<SUserValues::BlockedPlayer> kBlock{114};
constexpr Request<uint64_t> kUnblock{115};  // role
}  // namespace c2s_block_list
