#pragma once

#include <vector>

class CGameNpc;

// The order of all lists of heroes: by level, then stars, then colour level, the best first; of equals the smaller id.

bool ChangePermutation(const CGameNpc& a, const CGameNpc& b);  // a ranks below b
bool lstHeroSort(int a, int b);                                // the same by roster indices; false without such heroes

std::vector<int> SortedRoster();  // the indices of the player's heroes in that order

// Whether a comes before b where the player chooses a single hero: the colour level counts before the stars.
bool change_hero_sort(const CGameNpc& a, const CGameNpc& b);
