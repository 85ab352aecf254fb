#pragma once

#include <vector>

#include "client/ui/framework/shown_texts.h"
#include "engine/host/headless.h"

// Whether something lies over a text that is to be read.
namespace desktop {

struct SCoveredText {
    SShownText text;
    std::vector<engine::Ref<const engine::Node>> covers;  // when one of them moves, it is only passing by
};

// Of what is in front: the foremost window, box or tip, else the scene without its city, which scrolls. Only texts,
// bars, buttons and plates count as covers: a stamp, a tick or a stroke is put on a text on purpose.
//
// "picture" shows the screen as it is now.
std::vector<SCoveredText> FindCoveredTexts(engine::Headless& phone, const engine::Image& picture);

}  // namespace desktop
