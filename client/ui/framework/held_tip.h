#pragma once

#include <functional>

#include "engine/tree/node.h"

enum class ETipPlace {
    kByTheNode,  // above it, or beside or below it where the screen has no room there
    kAsMade,     // where its maker has placed it, in the screen's space
};

// Shows a tip for as long as a finger rests on a node.
//
//     ShowTipOnHold(icon, [title, text] { return CSummary::CreateSummary(title, text, 0); });
//
// The maker is called at each press, and may give null for no tip. The tip lies over all windows and inside the screen.
// It goes when the finger is lifted or leaves the node, when a list is dragged, and when the node is hidden or removed.
//
// The touch goes on to the button, cell or list that is under the finger; only a long rest is no tap for them. A second
// call replaces the first. It lives in a child of the node, so removing the node's children ends it.
void ShowTipOnHold(engine::Node& node, std::function<engine::Ref<engine::Node>()> makeTip,
                   ETipPlace place = ETipPlace::kByTheNode);
