#pragma once

#include <cstdint>

// How the hero whom a player steers in the arena stays in step on both ends.
//
// The player's client moves him at once and reports it, and the servers do the same with him a moment later. Both walk
// him equally fast, so he gets equally far, as long as each of his walks begins at the same place and ends alike:
//
// - The client reports a walk when it begins. The goal follows when the player lets go of the stick: the place where
//   the hero stands by then. A goal never comes before its walk, or the servers would take it for an older one's.
// - When something other than the player ends the walk there, the client reports that place as the goal too.
// - The servers decide. When a blow or a charm takes the hero out of the player's hands, or he cannot walk, they halt
//   him: they tell the client that he stands idle, under the number kHaltId, and where. The client reports that he
//   idles, as it does with each number below 128, and this confirms the halt. Until then the servers heed no walk: it
//   had begun before the client knew.
// - A part of a cast that arrives while the hero already walks again is out of date. The servers end that cast when
//   they hear of the walk.
//
// client/core/sync/steered_hero.cpp is the client's side of this, and localserver/fights/steering.cpp the servers'.
constexpr uint8_t kHaltId = 127;  // the actions that a client begins by itself have lower numbers
