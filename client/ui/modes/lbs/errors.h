#pragma once

// Shows the text for an LBSError. 0 shows nothing.
void ShowLbsError(int code);
