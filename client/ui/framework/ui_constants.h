#pragma once

#include "engine/text/text_style.h"

constexpr const char* kCommonSheet = "res/plist/picture_4.plist";  // the buttons and frames that every scene may use

constexpr const char* MyFont = engine::kDefaultFont;
constexpr const char* MyFontBD = engine::kDefaultFont;

constexpr float ADDWIDTH = 30;       // around a touch area that is too small for a finger
constexpr float MOVEDISTANCE = 100;  // a touch that moves further is a drag

// Touch priorities: messages come before all windows, and the loading mask before messages.
constexpr int kAheadOfWindows = -129;
constexpr int kAheadOfMessages = -130;
constexpr int kAheadOfAll = -131;  // hears also the touches that those take
