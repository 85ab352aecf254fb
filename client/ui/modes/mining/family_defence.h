#pragma once

class CGameBaseLayer;

// The defenders of a family mine, over the panel that shows the mines. Without `open` only a list that is there for
// this place is filled anew.
void ShowFamilyDefence(CGameBaseLayer& panel, int place, bool open);
