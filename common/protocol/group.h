#pragma once

#include <array>
#include <cstdint>

#include "common/systems/group/group_record.h"
#include "common/world/message.h"

// The messages of the game system "group".

inline constexpr char kGroupSystemName[] = "group";

using SGroupList = Rows<uint16_t, GroupUserInfo>;
using SGroupMaterials = std::array<int32_t, 3>;  // item ids, 0 for an empty place

namespace s2c_group {
template <class... Fields>
using Message = SystemMessage<kGroupSystemName, Fields...>;

constexpr Message<SGroupList> kInfo{101};
constexpr Message<uint16_t, float> kLuck{102};                         // group, luck
constexpr Message<uint8_t, uint16_t, GroupUserInfo> kLevelledUp{103};  // 0 for success, group, its state
}  // namespace s2c_group

namespace c2s_group {
template <class... Fields>
using Request = SystemRequest<kGroupSystemName, Fields...>;

constexpr Request<uint16_t> kGetLuck{101};                                                                 // group
constexpr Request<uint16_t, SGroupMaterials> kLevelUp{102, s2c_group::kLevelledUp, ERefusal::kByMessage};  // group
}  // namespace c2s_group
