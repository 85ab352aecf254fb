#pragma once

#include "tools/make_sounds/buffer.h"

namespace sounds {

// In LUFS, the measure of broadcasting: what an ear finds loud counts, and pauses don't.
double Loudness(const Buffer& buffer);

// Brings it to that loudness, without what is too deep to hear, and rounds off the peaks that would clip.
void SetLoudness(Buffer& buffer, double loudness);

}  // namespace sounds
