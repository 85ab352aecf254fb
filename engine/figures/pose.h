#pragma once

#include <vector>

#include "engine/base/color.h"
#include "engine/figures/playhead.h"
#include "engine/figures/rig.h"

namespace engine {

// How the bones of one figure stand just now; at first in the set-up pose. It borrows the rig and allocates only
// when it is made.
class Pose {
public:
    struct Joint {
        Stance stance;
        Transform toFigure;
        Color tint;  // with that of the bones above it
    };

    explicit Pose(const Rig& rig);

    const Joint& operator[](int bone) const { return m_joints[bone]; }

    // The next animation fades in from the pose as it is now, so even a fade that is cut short never jumps.
    void BeginFade(float seconds);
    void Follow(const Playhead& playhead);

private:
    void Assemble();

    const Rig* m_rig;
    std::vector<Joint> m_joints;
    std::vector<Stance> m_fadeFrom;
    float m_fadeSeconds = 0;
};

}  // namespace engine
