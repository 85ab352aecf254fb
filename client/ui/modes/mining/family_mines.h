#pragma once

class CGameBaseLayer;

// What the mining hall's Family button opens: the families' war for their mines.
void ShowFamilyMines(CGameBaseLayer& hall);
