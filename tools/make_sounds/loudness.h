#pragma once

#include "tools/make_sounds/buffer.h"

namespace sounds {

// In LUFS, the measure of broadcasting: what an ear finds loud counts, and pauses don't.
double Loudness(const Buffer& buffer);

// Brings the sound to that loudness, removes what is too deep to hear, and rounds off peaks that would clip.
void SetLoudness(Buffer& buffer, double loudness);

}  // namespace sounds
