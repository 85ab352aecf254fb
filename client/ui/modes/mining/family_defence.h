#pragma once

class CGameBaseLayer;

// The defenders of a family mine, over the panel that shows the mines. Without "open" only an existing list for this
// place is filled again.
void ShowFamilyDefence(CGameBaseLayer& panel, int place, bool open);
