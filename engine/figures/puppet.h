#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/figures/rig.h"
#include "engine/pictures/frame.h"

namespace engine {

// A rig together with the frames of one sheet: everything that figures of one kind share.
struct Puppet {
    std::shared_ptr<const Rig> rig;
    // by the rig's pictures; empty where the sheet has no frame for a picture of the base file
    std::vector<Frame> frames;
    std::vector<int> drawOrder;  // the bones that ever show a picture, from back to front
    Rect box;                    // from the file, or else the box around the set-up pose

    // The frame of a stance and its place in the bone's space. Null when the bone shows nothing.
    const Frame* FrameOf(const Stance& stance) const;
    Rect AreaOf(const Frame& frame, int bone) const;
};

// Null, with a log line, when the sheet can't be read or a picture is missing.
std::shared_ptr<const Puppet> MakePuppet(std::shared_ptr<const Rig> rig, const std::string& sheetFile);

// Always returns false. Without a puppet it logs nothing, because the missing puppet has been logged already.
bool LogMissingAnimation(const Puppet* puppet, std::string_view animation);

}  // namespace engine
