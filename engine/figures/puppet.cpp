/*
 * Joins a rig with the pictures of a sheet into a puppet that armatures can share. MakePuppet
 * resolves picture names to frames in the rig's order, so a picture number in a stance is an index
 * into the frames. From these it derives the draw order and the box.
 */
#include "engine/figures/puppet.h"

#include <algorithm>

#include "engine/figures/pose.h"
#include "engine/pictures/sheets.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

// Checks the rest stance and the tracks of all animations, so a bone whose picture appears only
// during a movement counts too.
bool EverShowsPicture(const Rig& rig, const Bone& bone) {
    if (bone.rest[kPicture] != kNoPicture) return true;
    for (const auto& [name, animation] : rig.animations) {
        for (const Track& track : animation->TracksOf(bone)) {
            if (track.channel == kPicture) return true;
        }
    }
    return false;
}

std::vector<int> DrawOrder(const Rig& rig) {
    std::vector<int> order;
    for (size_t i = 0; i < rig.bones.size(); ++i) {
        if (EverShowsPicture(rig, rig.bones[i])) order.push_back(static_cast<int>(i));
    }
    // Stable, so bones with equal z keep their order in the rig.
    std::stable_sort(order.begin(), order.end(), [&rig](int a, int b) { return rig.bones[a].z < rig.bones[b].z; });
    return order;
}

Rect BoxOfSetUpPose(const Puppet& puppet) {
    const Pose pose(*puppet.rig);
    // Starting from an empty Rect instead would stretch the box to the point {0, 0}.
    std::optional<Rect> box;
    for (const int bone : puppet.drawOrder) {
        const Frame* frame = puppet.FrameOf(pose[bone].stance);
        if (!frame) continue;
        const Rect area = pose[bone].toFigure.Apply(puppet.AreaOf(*frame, bone));
        box = box ? box->Union(area) : area;
    }
    return box.value_or(Rect{});
}

}  // namespace

const Frame* Puppet::FrameOf(const Stance& stance) const {
    const int picture = static_cast<int>(stance[kPicture]);
    // Also null for a picture that the sheet lacks, which has an empty frame.
    return picture != kNoPicture && frames[picture] ? &frames[picture] : nullptr;
}

Rect Puppet::AreaOf(const Frame& frame, int bone) const {
    // With a density of 2, a frame 100 wide covers 50 units, and a pivot of 0.5 puts its left edge
    // at -25.
    const Size size{frame.area.width / rig->density, frame.area.height / rig->density};
    const Vec2 corner = -size.At(rig->bones[bone].pivot);
    return {corner.x, corner.y, size.width, size.height};
}

std::shared_ptr<const Puppet> MakePuppet(std::shared_ptr<const Rig> rig, const std::string& sheetFile) {
    const std::optional<FrameTable> sheet = ReadSheet(sheetFile);
    if (!sheet) return nullptr;

    auto puppet = std::make_shared<Puppet>();
    for (const std::string& picture : rig->pictures) {
        const auto found = sheet->find(picture);
        // The number of frames so far is this picture's index. With basePictures at 3, the
        // pictures 0 to 2 may be missing, but a missing picture 3 fails.
        if (found == sheet->end() && puppet->frames.size() >= rig->basePictures) {
            qo_lib::qoLog().Error("%s: there is no picture %s for %s", sheetFile.c_str(), picture.c_str(),
                                  rig->name.c_str());
            return nullptr;
        }
        // The empty frame keeps the later indices in step.
        puppet->frames.push_back(found == sheet->end() ? Frame{} : found->second);
    }
    puppet->rig = std::move(rig);
    puppet->drawOrder = DrawOrder(*puppet->rig);
    // BoxOfSetUpPose reads the rig, the frames and the draw order, so this comes last.
    puppet->box = puppet->rig->box ? *puppet->rig->box : BoxOfSetUpPose(*puppet);
    return puppet;
}

// The result is false in both cases, so a caller can return it directly.
bool LogMissingAnimation(const Puppet* puppet, std::string_view animation) {
    if (puppet) {
        qo_lib::qoLog().Warning("%s has no animation \"%s\"", puppet->rig->name.c_str(),
                                std::string(animation).c_str());
    }
    return false;
}

}  // namespace engine
