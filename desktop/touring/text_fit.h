#pragma once

#include <string>

#include "engine/tree/node.h"

// Whether a text that is shown has room. "text" is a label, a text widget, a rich label or a button with a title.
namespace desktop {

engine::Rect BoxOfLetters(const engine::Node& text);  // in the world

// How it leaves its own area, its frame or the screen, or that its letters are too small; else empty.
//
// Its frame is the nearest button, panel or plate on which it stands, among its ancestors and what they have behind it.
// Icons don't count. Texts that a list or the city has scrolled away are fine, and so are those completely out of
// sight.
std::string FindFitFault(const engine::Node& text);

}  // namespace desktop
