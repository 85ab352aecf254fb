#pragma once

#include "engine/base/ref.h"

namespace engine {

class Node;

// While an object of this class exists, removed nodes aren't destroyed. The engine has one around everything that calls
// the game, because a handler that closes a window often belongs to that window without holding it.
class Reprieve {
public:
    Reprieve();
    ~Reprieve();
    Reprieve(const Reprieve&) = delete;
    Reprieve& operator=(const Reprieve&) = delete;

    static bool IsInForce();
    static void Grant(Ref<Node> node);  // until the outermost one ends; without one, until the next one has ended
};

}  // namespace engine
