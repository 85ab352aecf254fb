#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/tree/action.h"

namespace engine {

// What an action is made of: a tree that never changes, shared by all who run it.
struct Action::Recipe {
    enum class Kind {
        kOver,         // calls step as the time passes
        kChangeTo,     // brings the property to the value
        kChangeBy,     // adds the value to the property
        kChangeTimes,  // multiplies the property by the value
        kSequence,     // the parts one after the other, so many times
        kForever,
        kTogether,
        kEaseOut,
    };
    enum Property { kPosition, kScale, kRotation, kOpacity, kPercent, kPropertyCount };

    Kind kind = Kind::kOver;
    float seconds = 0;  // of the whole; infinite for one that never ends
    std::function<void(Node&, float share)> step;
    Property property = kPosition;
    Vec2 value;  // a property of one number uses x
    std::vector<std::shared_ptr<const Recipe>> parts;
    int times = 1;
};

}  // namespace engine
