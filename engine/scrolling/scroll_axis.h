#pragma once

namespace engine {

// How content moves along one axis of its view, both under a finger and by itself afterwards.
struct ScrollAxis {
    struct Motion {
        float offset = 0;
        float speed = 0;  // in units per second
    };

    float smallest = 0;  // the largest offset is 0
    float viewLength = 0;
    bool bounces = false;

    // Beyond an end, bouncing content follows the finger less and less. Other content doesn't follow at all.
    float Dragged(float offset, float step) const;
    // Content slows down, and springs back from beyond an end. The speed is exactly 0 when it has stopped.
    Motion Coasted(Motion motion, float seconds) const;
};

}  // namespace engine
