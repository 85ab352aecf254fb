#pragma once

#include "engine/base/geometry.h"

// Chooses one of the three design sizes by the shape of the screen, and with it the two values below.
void ViewAutoScale();

extern float g_scale;           // the design height over 768: the scale of art that is drawn for the tallest screen
extern engine::Vec2 g_buchang;  // from a point of a centred 960 x 640 layout to the same point on the screen
