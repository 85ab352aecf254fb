#pragma once

// Everything that a player can collect and pay with. currencies.h has a row for each. The
// columns of "itemtalbe.csv" use the numbers, too.
enum ECostType : int {
    kCostGold,
    kCostDiamonds,
    kCostOrvik,
    kCostBabel,
    kCostLbs,
    kCostPve,
    kCostFeats,
    kCostTypeCount
};
