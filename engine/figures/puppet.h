#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/figures/rig.h"
#include "engine/pictures/frame.h"

namespace engine {

// A rig together with the frames of one sheet: all that the figures of a kind have in common.
struct Puppet {
    std::shared_ptr<const Rig> rig;
    std::vector<Frame> frames;   // by the rig's pictures; empty where the sheet leaves out one of the base file
    std::vector<int> drawOrder;  // the bones that ever show a picture, from back to front
    Rect box;                    // as the file gives it, or else around the set-up pose

    // The frame of a stance and where it lies in the bone's space; null when the bone shows nothing.
    const Frame* FrameOf(const Stance& stance) const;
    Rect AreaOf(const Frame& frame, int bone) const;
};

// Null, and a log line, when the sheet cannot be read or lacks a picture.
std::shared_ptr<const Puppet> MakePuppet(std::shared_ptr<const Rig> rig, const std::string& sheetFile);

// Always false. Silent without a puppet: that it is missing has been logged already.
bool LogMissingAnimation(const Puppet* puppet, std::string_view animation);

}  // namespace engine
