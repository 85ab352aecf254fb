#pragma once

#include <cstdint>

#include "common/world/message.h"

// How the game system "sync" tells the client what the player has of a currency. Each currency has its own number, in
// common/protocol/sync.h.

inline constexpr char kSyncSystemName[] = "sync";

using AmountMessage = SystemMessage<kSyncSystemName, int32_t, int32_t>;  // total, change
