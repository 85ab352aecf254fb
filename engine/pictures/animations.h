#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/pictures/frame.h"

// Frame animations: files that name sequences of frames from their sheets. The node that shows one switches the frames.
namespace engine {

// It keeps its frames, so it can still be shown after it has been unloaded.
struct FrameAnimation : Counted {
    std::vector<Frame> frames;  // at least one
    float delay = 0;            // seconds from one frame to the next
};

// Loads all animations of the file and keeps its sheets loaded. Returns quickly when the file is loaded already. A
// missing or damaged file, or one that names an unknown frame, is logged and adds nothing.
bool LoadAnimationFile(const std::string& file);
// from the newest file that contains it; otherwise null
Ref<const FrameAnimation> FindAnimation(std::string_view name);

void UnloadAnimationFile(const std::string& file);  // and releases its sheets
void UnloadAnimations();

}  // namespace engine
