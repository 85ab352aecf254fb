#pragma once

#include "engine/tree/node.h"

constexpr engine::Color kTipColor{255, 212, 166};  // of the writing on a card

// Gives a node this size, the ground of a card behind its children and the frame over them.
void MakeCard(engine::Node& node, engine::Size size);
