#pragma once

#include "tools/make_sounds/buffer.h"

namespace sounds {

// Adds the echo of a hall, as loud as "amount" says.
void AddRoom(Buffer& buffer, double amount);

}  // namespace sounds
