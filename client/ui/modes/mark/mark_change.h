#pragma once

// Opens the window in which the mark of this place is engraved or cleared. Nothing while it is open already.
void ShowMarkChange(int place);
