#pragma once

#include <vector>

#include "engine/base/color.h"
#include "engine/figures/playhead.h"
#include "engine/figures/rig.h"

namespace engine {

// The current pose of one figure's bones, at first the set-up pose. It borrows the rig and allocates memory only when
// it is made.
class Pose {
public:
    struct Joint {
        Stance stance;
        Transform toFigure;
        Color tint;  // combined with the tint of the bones above it
    };

    explicit Pose(const Rig& rig);

    const Joint& operator[](int bone) const { return m_joints[bone]; }

    // The next animation fades in from the current pose, so even an interrupted fade never jumps.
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
