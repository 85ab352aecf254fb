#pragma once

constexpr const char* kCommonSheet = "res/plist/picture_4.plist";  // the buttons and frames that every scene may use

// Touch priorities: messages come before all windows, and the loading mask before messages.
constexpr int kAheadOfWindows = -129;
constexpr int kAheadOfMessages = -130;
