#pragma once

#include <string>

#include "engine/tree/node.h"

// Whether a text that is shown has room. "text" is a label, a text widget, a rich label or a button with a title.
namespace desktop {

engine::Rect BoxOfLetters(const engine::Node& text);  // in the world

// How it leaves its own area, its frame or the screen, or that its letters are too small; else empty.
//
// Its frame is the nearest button, panel or plate on which it stands, of its ancestors and of what they have behind it;
// an icon is none. What a list or the city has scrolled away is in order, and so is what lies wholly out of sight.
std::string FindFitFault(const engine::Node& text);

}  // namespace desktop
