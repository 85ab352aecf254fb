#pragma once

// Tells the player an LBSError; 0 is none.
void ShowLbsError(int code);
