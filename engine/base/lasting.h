#pragma once

namespace engine {

// The one object of a service. It is made at its first use and never destroyed, so that a node which a static
// keeps to the end of the process can still call it. The Engine empties each service when it ends.
template <class T>
T& Lasting() {
    static T& object = *new T;
    return object;
}

}  // namespace engine
