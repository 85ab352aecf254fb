#pragma once

#include <cstdint>
#include <string>

// The frame of a player's head id: a hero's picture, else a special head's, else the one that is always there.
std::string UserHeadFrame(uint32_t headId);
