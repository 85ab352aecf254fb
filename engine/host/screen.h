#pragma once

#include "engine/base/geometry.h"

// The screen has a size in pixels and one in design units, in which everything is placed and touched. The design
// area is stretched over all pixels, x and y apart, so all of it is visible and its origin is (0, 0).
namespace engine {

Size ScreenSize();  // in design units; the pixels until a design size is set
Vec2 ScreenMiddle();
Size ScreenPixels();
Vec2 PixelsPerUnit();
void SetDesignSize(Size size);

// The engine's own calls. A size without an area is ignored, here and as a design size.
void SetScreenPixels(Size pixels);
void ResetScreen();

}  // namespace engine
