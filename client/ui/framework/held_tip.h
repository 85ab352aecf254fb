#pragma once

#include <functional>

#include "engine/tree/node.h"

enum class ETipPlace {
    kByTheNode,  // above it, or beside or below it where the screen has no room there
    kAsMade,     // where its maker has placed it, in the screen's space
};

// Shows a tip while a finger rests on a node.
//
//     ShowTipOnHold(icon, [title, text] { return CSummary::CreateSummary(title, text, 0); });
//
// The function that creates the tip is called at each press, and may return null for no tip. The tip lies over all
// windows and inside the screen. It disappears when the finger is lifted or leaves the node, when a list is dragged,
// and when the node is hidden or removed.
//
// The button, cell or list under the finger still gets the touch, but doesn't count a long one as a tap. A second
// call replaces the first. The tip belongs to a child of the node, so removing the node's children ends it.
void ShowTipOnHold(engine::Node& node, std::function<engine::Ref<engine::Node>()> makeTip,
                   ETipPlace place = ETipPlace::kByTheNode);
