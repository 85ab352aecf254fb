#pragma once

#include <vector>

struct CItemBaseClass;

// What an item is good for. A row of "itemtalbe.csv" may list it; else it follows from the recipes and from what the
// heroes' advances take, so that a new hero or recipe needs no mention there.

struct SWearer {
    int npcId = 0;
    int colorLevel = 0;  // at which the hero wears it first
};

std::vector<SWearer> WearersOf(const CItemBaseClass& item);
std::vector<int> ProductsOf(const CItemBaseClass& item);  // the ids of the items that are made from it
