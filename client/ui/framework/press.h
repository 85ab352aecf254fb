#pragma once

#include <functional>

#include "engine/tree/node.h"

// How a thing answers to the finger.
struct SPress {
    float scale = 0.9f;     // of its own, while it is pressed
    float margin = 0;       // by which it is easier to hit than it looks
    bool onlyTaps = false;  // a finger that has strayed does nothing, also when it comes back
};

// Makes any node a button: it changes its scale while pressed, and acts when the finger is lifted on it.
//
//     MakeButton(icon, [] { OpenWindow(kFuncMail); });
//     MakeButton(cross, [this] { CloseUI(); }, {1.2f, ADDWIDTH});
//
// A hidden one doesn't take touches. In a scroll view use a widget without a margin: a drag may begin on it, which
// cancels the press. Only for such a widget does a second call replace the first.
void MakeButton(engine::Node& node, std::function<void()> action, SPress press = {});

// For a button that appears, or changes its meaning, where the player may be tapping, or for a page with such buttons:
// it takes no taps for half a second, and a press on the button that has begun does nothing. A further call begins the
// half second anew.
void PauseTaps(engine::Node& node);

// More than 50 points to a side or up or down.
bool HasStrayed(const engine::Touch& touch);

// For a handler of a whole list or map: the finger has not gone far enough for a drag.
bool IsTap(const engine::Touch& touch);
