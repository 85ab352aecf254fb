#pragma once

namespace engine {

// The single object of a service. It is created at its first use and never destroyed, because a node that a static
// variable keeps until the process ends can still call it. The Engine empties each service when it ends.
template <class T>
T& Lasting() {
    static T& object = *new T;
    return object;
}

}  // namespace engine
