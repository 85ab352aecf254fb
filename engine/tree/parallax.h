#pragma once

#include <vector>

#include "engine/tree/node.h"

namespace engine {

// Layers that follow this node at their own speeds. Seen from this node's parent, a layer stands at the node's position
// times its ratio, plus its offset. The node itself should only be moved, not scaled or turned.
class Parallax : public Node {
public:
    template <class T>
    T* AddLayer(const Ref<T>& layer, int z, Vec2 ratio, Vec2 offset = {}) {
        if (layer) Follow({layer, ratio, offset});
        return Add(layer, z);
    }

protected:
    void onMoved() override;

private:
    struct Follower {
        Ref<Node> node;
        Vec2 ratio;
        Vec2 offset;
    };

    void Follow(Follower follower);
    void Move(const Follower& follower) const;

    std::vector<Follower> m_followers;
};

}  // namespace engine
