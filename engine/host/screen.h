#pragma once

#include "engine/base/geometry.h"

// The screen has a size in pixels and a size in design units. Everything is placed and touched in design units. The
// design area is stretched over all pixels, separately in x and y, so all of it is visible and its origin is (0, 0).
namespace engine {

Size ScreenSize();  // in design units; equal to the pixels until a design size is set
Vec2 ScreenMiddle();
Size ScreenPixels();
Vec2 PixelsPerUnit();
void SetDesignSize(Size size);

// Called by the engine only. A size with no area is ignored.
void SetScreenPixels(Size pixels);
void ResetScreen();

}  // namespace engine
