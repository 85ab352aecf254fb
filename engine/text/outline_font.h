#pragma once

#include <string>

#include "engine/text/font.h"

namespace engine {

// A font file that FreeType reads when needed. Null, with a log line, when it can't be opened.
Ref<Font> OpenOutlineFont(const std::string& file);

}  // namespace engine
