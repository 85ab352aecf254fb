#pragma once

class CGridList;
namespace engine {
class Node;
}

// Fills the panel with what the boss of the day gives: for the last blow, for each range of ranks, and for taking part.
// Null when the row's layout is missing.
CGridList* ShowWorldBossRewards(engine::Node& panel);
