/*
 * Places each layer again whenever the node moves, cancelling the part of the motion that the
 * layer gets as a child.
 */
#include "engine/tree/parallax.h"

#include <algorithm>

namespace engine {

void Parallax::Follow(Follower follower) {
    const auto isOutdated = [&](const Follower& other) {
        return other.node == follower.node || other.node->Parent() != this;
    };
    m_followers.erase(std::remove_if(m_followers.begin(), m_followers.end(), isOutdated), m_followers.end());
    Move(follower);
    m_followers.push_back(std::move(follower));
}

// With the node at 100, ratio 0.25 and offset 10, the layer is set to -65, which the node's parent
// sees at 35.
void Parallax::Move(const Follower& follower) const {
    // As a child the layer already moves the whole distance.
    follower.node->SetPosition(Position() * follower.ratio + follower.offset - Position());
}

void Parallax::onMoved() {
    for (const Follower& follower : m_followers) {
        if (follower.node->Parent() == this) Move(follower);
    }
}

}  // namespace engine
