#pragma once

class CGameBaseLayer;

// Asks what a new mine shall yield and for how long, and then for its heroes.
void ChooseMine(CGameBaseLayer& hall);
