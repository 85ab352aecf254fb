// A node's place and look. Its other subjects are in the files node_*.cpp.
#include "engine/tree/node.h"

#include "engine/tree/agenda.h"
#include "engine/tree/ears.h"

namespace engine {

Node::Node() = default;

Node::Node(Size size) : m_size(size) {
}

Node::~Node() {
    // Objects that die with the node may still call it, and must find it whole and empty.
    m_agenda.reset();
    m_ears.reset();
    // Others may hold a Ref to a child and keep it alive, so its pointer to this node must be
    // cleared first.
    for (const Ref<Node>& node : m_below) node->m_parent = nullptr;
    // The list moves into a temporary, so m_below is already empty while the children are
    // released.
    std::exchange(m_below, {});
}

void Node::SetPosition(Vec2 position) {
    if (position == m_position) return;
    m_position = position;
    m_toParentIsStale = true;
    onMoved();
}

void Node::SetAnchor(Vec2 anchor) {
    m_anchor = anchor;
    m_toParentIsStale = true;
}

void Node::SetScale(Vec2 scale) {
    m_scale = scale;
    m_toParentIsStale = true;
}

void Node::SetRotation(float degrees) {
    m_rotation = degrees;
    m_toParentIsStale = true;
}

void Node::SetSize(Size size) {
    if (size == m_size) return;
    m_size = size;
    // The anchor is a share of the size, so its point in the node's space moves with it.
    m_toParentIsStale = true;
    onResized();
}

void Node::Place(const Placement& placement) {
    // The position is always applied, the other values only where the placement holds them.
    SetPosition(placement.position);
    if (placement.anchor) SetAnchor(*placement.anchor);
    if (placement.scale) SetScale(*placement.scale);
    if (placement.z) SetZ(*placement.z);
    if (placement.tag) SetTag(*placement.tag);
}

Placement Node::GetPlacement() const {
    return {m_position, m_anchor, m_scale, m_z, {}};
}

void Node::CopyLookFrom(const Node& other) {
    // Placement and size go through the setters, which mark the transform stale and call the hooks
    // if the values differ.
    Place(other.GetPlacement());
    SetRotation(other.m_rotation);
    SetSize(other.m_size);
    m_tag = other.m_tag;
    m_name = other.m_name;
    m_tint = other.m_tint;
    m_visible = other.m_visible;
    m_clips = other.m_clips;
    m_grey = other.m_grey;
    m_cascadesOpacity = other.m_cascadesOpacity;
    m_cascadesColor = other.m_cascadesColor;
}

bool Node::IsShown() const {
    return m_visible && (!m_parent || m_parent->IsShown());
}

const Transform& Node::ToParentSpace() const {
    // Reading the flag also clears it, so several changes in a row cost one calculation, at the
    // next use.
    if (std::exchange(m_toParentIsStale, false)) {
        m_toParent = Transform::Of(m_position, m_rotation, m_scale, m_size.At(m_anchor));
    }
    return m_toParent;
}

Transform Node::ToWorldSpace() const {
    return m_parent ? m_parent->ToWorldSpace() * ToParentSpace() : ToParentSpace();
}

bool Node::IsHit(Vec2 world, float margin) const {
    // The margin counts in the node's own units: at a scale of 2, a margin of 10 reaches 20 units
    // in the parent's space.
    if (!ownArea().Grown(margin).Contains(ToLocal(world))) return false;
    for (const Node* above = m_parent; above; above = above->m_parent) {
        // The margin doesn't widen an ancestor's clipping, so an enlarged area still ends at that
        // edge.
        if (above->m_clips && !Rect::Of(above->m_size).Contains(above->ToLocal(world))) return false;
    }
    return true;
}

}  // namespace engine
