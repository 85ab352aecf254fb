#pragma once

#include <string>

#include "engine/text/font.h"

namespace engine {

// A font file that FreeType reads as it needs it; of a collection, the proportional face for Simplified Chinese.
// Null, and a log line, when it cannot be opened.
Ref<Font> OpenOutlineFont(const std::string& file);

}  // namespace engine
