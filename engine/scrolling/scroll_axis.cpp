#include "engine/scrolling/scroll_axis.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr float kGive = 0.55f;  // the share of a finger's movement by which content first follows beyond an end
// free content covers the distance that its initial speed would take it in this time
constexpr float kGlideSeconds = 0.4f;
constexpr float kSpringRate = 14;  // per second; the way back takes about half a second
constexpr float kRestingSpeed = 15;
constexpr float kRestingDistance = 1;

// The gap that a pull beyond an end opens. It never becomes as long as the view.
float GapOf(float pull, float viewLength) {
    return pull * kGive * viewLength / (std::abs(pull) * kGive + viewLength);
}

float PullOf(float gap, float viewLength) {
    return gap * viewLength / (kGive * std::max(viewLength - std::abs(gap), 1.0f));
}

// A critically damped spring, solved exactly so that it works with frames of any length.
ScrollAxis::Motion SprungTo(float end, ScrollAxis::Motion motion, float seconds) {
    const float gap = motion.offset - end;
    const float drift = motion.speed + kSpringRate * gap;
    const float fade = std::exp(-kSpringRate * seconds);
    const float newGap = (gap + drift * seconds) * fade;
    const float speed = (motion.speed - kSpringRate * drift * seconds) * fade;
    if (std::abs(newGap) <= kRestingDistance && std::abs(speed) < kRestingSpeed) return {end, 0};
    return {end + newGap, speed};
}

}  // namespace

float ScrollAxis::Dragged(float offset, float step) const {
    // Content that its owner has placed beyond an end doesn't jump when it is touched.
    if (!bounces || viewLength <= 0) {
        return std::clamp(offset + step, std::min(smallest, offset), std::max(0.0f, offset));
    }
    const float within = std::clamp(offset, smallest, 0.0f);
    const float wanted = within + PullOf(offset - within, viewLength) + step;
    const float reached = std::clamp(wanted, smallest, 0.0f);
    return reached + GapOf(wanted - reached, viewLength);
}

ScrollAxis::Motion ScrollAxis::Coasted(Motion motion, float seconds) const {
    const float within = std::clamp(motion.offset, smallest, 0.0f);
    if (within != motion.offset) return bounces ? SprungTo(within, motion, seconds) : Motion{motion.offset, 0};
    if (std::abs(motion.speed) < kRestingSpeed) return {within, 0};

    const float speed = motion.speed * std::exp(-seconds / kGlideSeconds);
    const float wanted = within + (motion.speed - speed) * kGlideSeconds;
    const float reached = std::clamp(wanted, smallest, 0.0f);
    if (reached == wanted) return {reached, speed};
    if (!bounces) return {reached, 0};
    return SprungTo(reached, {reached, speed}, std::min(seconds, (wanted - reached) / motion.speed));
}

}  // namespace engine
