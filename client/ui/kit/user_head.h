#pragma once

#include <cstdint>
#include <string>

// The picture for a player's head id: a hero's, otherwise a special head's, otherwise the default one.
std::string UserHeadFrame(uint32_t headId);
