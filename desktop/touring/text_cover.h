#pragma once

#include <vector>

#include "client/ui/framework/shown_texts.h"
#include "engine/host/headless.h"

// Finds texts that should be readable but are covered by something.
namespace desktop {

struct SCoveredText {
    SShownText text;
    std::vector<engine::Ref<const engine::Node>> covers;  // when one of them moves, it is only passing by
};

// Checks the foremost window, box or tip, or otherwise the scene without its city, which scrolls. Only texts,
// bars, buttons and plates count as covers: stamps, ticks and strokes lie on a text on purpose.
//
// "picture" shows the current screen.
std::vector<SCoveredText> FindCoveredTexts(engine::Headless& phone, const engine::Image& picture);

}  // namespace desktop
