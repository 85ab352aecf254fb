#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/pictures/frame.h"

// Frame animations: files that name rows of frames from their sheets. The node that shows one does the stepping.
namespace engine {

// It keeps its frames, so it may be shown on after it has been unloaded.
struct FrameAnimation : Counted {
    std::vector<Frame> frames;  // one at least
    float delay = 0;            // seconds from one frame to the next
};

// Loads all animations of the file and holds its sheets; quick for a file that is loaded. A file that is missing or
// damaged, or names a frame that there is not, is logged and gives nothing.
bool LoadAnimationFile(const std::string& file);
Ref<const FrameAnimation> FindAnimation(std::string_view name);  // from the newest file that has it; or null

// A file's sheets are let go with the last of its animations.
void UnloadAnimation(std::string_view name);
void UnloadAnimationFile(const std::string& file);
void UnloadAnimations();

}  // namespace engine
