#include "engine/figures/pose.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

float Smooth(float share) {
    return share * share * (3 - 2 * share);
}

// A track starts from the rest value unless it has a key at 0, and stays at its last key.
float ValueAt(const Track& track, float time, float rest) {
    Keyframe before{0, rest, Curve::kStep};
    for (const Keyframe& key : track.keys) {
        if (key.time > time) {
            if (key.curve == Curve::kStep) break;
            const float share = (time - before.time) / (key.time - before.time);
            return Mix(before.value, key.value, key.curve == Curve::kSmooth ? Smooth(share) : share);
        }
        before = key;
    }
    return before.value;
}

Stance StanceAt(const Bone& bone, const Playhead& playhead) {
    const Animation& animation = playhead.GetAnimation();
    float time = playhead.Time() - bone.late;
    // In a loop, a bone with a delay is still finishing the previous round. Otherwise it waits at the start.
    if (time < 0) time = animation.loops ? animation.seconds + std::fmod(time, animation.seconds) : 0;

    Stance stance = bone.rest;
    for (const Track& track : animation.TracksOf(bone)) {
        stance[track.channel] = ValueAt(track, time, bone.rest[track.channel]);
    }
    return stance;
}

// Turns take the shorter way round, and the picture switches at once.
void FadeIn(Stance& stance, Stance from, float share) {
    from[kTurn] = stance[kTurn] + std::remainder(from[kTurn] - stance[kTurn], 360.0f);
    for (int channel = 0; channel < kPicture; ++channel) stance[channel] = Mix(from[channel], stance[channel], share);
}

Color TintOf(const Stance& stance) {
    const auto byte = [&stance](Channel channel) { return static_cast<uint8_t>(stance[channel] + 0.5f); };
    return {byte(kRed), byte(kGreen), byte(kBlue), byte(kOpacity)};
}

Transform ToParent(const Bone& bone, const Stance& stance) {
    Vec2 move{stance[kMoveX], stance[kMoveY]};
    if (bone.rotation != 0 && move != Vec2{}) move = Transform::Of({}, bone.rotation, {1, 1}).Direction(move);
    return Transform::Of(bone.position + move, bone.rotation + stance[kTurn],
                         bone.scale * Vec2{stance[kScaleX], stance[kScaleY]});
}

}  // namespace

Pose::Pose(const Rig& rig) : m_rig(&rig), m_joints(rig.bones.size()), m_fadeFrom(rig.bones.size()) {
    for (size_t i = 0; i < m_joints.size(); ++i) m_joints[i].stance = rig.bones[i].rest;
    Assemble();
}

void Pose::BeginFade(float seconds) {
    m_fadeSeconds = seconds;
    for (size_t i = 0; i < m_joints.size(); ++i) m_fadeFrom[i] = m_joints[i].stance;
}

void Pose::Follow(const Playhead& playhead) {
    // An animation that plays once must reach its final pose at its end, because it stays there.
    const float fade = playhead.Loops() ? m_fadeSeconds : std::min(m_fadeSeconds, playhead.GetAnimation().seconds);
    const auto elapsed = static_cast<float>(playhead.Elapsed());
    for (size_t i = 0; i < m_joints.size(); ++i) {
        m_joints[i].stance = StanceAt(m_rig->bones[i], playhead);
        if (elapsed < fade) FadeIn(m_joints[i].stance, m_fadeFrom[i], elapsed / fade);
    }
    Assemble();
}

void Pose::Assemble() {
    for (size_t i = 0; i < m_joints.size(); ++i) {
        const Bone& bone = m_rig->bones[i];
        Joint& joint = m_joints[i];
        joint.toFigure = ToParent(bone, joint.stance);
        joint.tint = TintOf(joint.stance);
        if (bone.parent == kNoBone) continue;
        joint.toFigure = m_joints[bone.parent].toFigure * joint.toFigure;
        joint.tint = m_joints[bone.parent].tint * joint.tint;
    }
}

}  // namespace engine
