#pragma once

#include "tools/make_sounds/instrument.h"

namespace sounds {

// Adds one layer of a note.
void PlayLayer(const Layer& layer, const Note& note, Buffer& buffer);

}  // namespace sounds
