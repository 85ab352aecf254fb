#pragma once

#include <string>

#include "engine/text/font.h"

namespace engine {

// A font file that FreeType reads as it needs it. Null, and a log line, when it cannot be opened.
Ref<Font> OpenOutlineFont(const std::string& file);

}  // namespace engine
