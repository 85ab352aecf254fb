#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/tree/action.h"

namespace engine {

// The description of an action: a tree that never changes and is shared by all nodes that run it.
struct Action::Recipe {
    enum class Kind {
        kOver,         // calls "step" as the time passes
        kChangeTo,     // brings the property to the value
        kChangeBy,     // adds the value to the property
        kChangeTimes,  // multiplies the property by the value
        kSequence,     // runs the parts one after the other, this many times
        kForever,
        kTogether,
        kEaseOut,
    };
    enum Property { kPosition, kScale, kRotation, kOpacity, kPercent, kPropertyCount };

    Kind kind = Kind::kOver;
    float seconds = 0;  // the duration of the whole; infinite when it never ends
    std::function<void(Node&, float share)> step;
    Property property = kPosition;
    Vec2 value;  // a property with a single number uses x
    std::vector<std::shared_ptr<const Recipe>> parts;
    int times = 1;
};

}  // namespace engine
