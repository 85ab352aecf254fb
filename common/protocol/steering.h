#pragma once

#include <cstdint>

// How the hero that a player steers in the arena stays in step on both ends.
//
// The player's client moves the hero at once and reports it, and the servers do the same a moment later. Both use the
// same speed, so the hero gets equally far, as long as each walk begins at the same place and ends in the same way:
//
// - The client reports a walk when it begins. The goal follows when the player releases the stick: it is the hero's
//   position at that time. A goal never comes before its walk, because the servers would take it for that of an older
//   one.
// - When something other than the player ends the walk there, the client also reports that place as the goal.
// - The servers decide. When a blow or a charm takes control of the hero, or the hero can't walk, they stop the hero:
//   they tell the client that the hero stands idle, with the number kHaltId, and where. The client reports the idling,
//   as it does with each number below 128, which confirms the stop. Until then the servers ignore all walks, because
//   those began before the client knew.
// - A part of a cast that arrives while the hero already walks again is out of date. The servers end that cast when
//   they hear of the walk.
//
// client/systems/sync/steered_hero.cpp is the client's side of this, and localserver/fights/steering.cpp the servers'.
constexpr uint8_t kHaltId = 127;  // the actions that a client begins by itself have lower numbers
