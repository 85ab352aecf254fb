#pragma once

#include <string>

#include "tools/make_sounds/buffer.h"

namespace sounds {

// An Ogg Vorbis file, which SDL and Android play, and which loops to the sample. One channel is the left side.
std::string Encode(const Buffer& buffer, int channels);

}  // namespace sounds
