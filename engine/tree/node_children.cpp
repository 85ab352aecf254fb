// A node's children and their order.
#include <algorithm>
#include <tuple>

#include "engine/tree/node.h"
#include "engine/tree/reprieve.h"
#include "engine/tree/stage.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

// The numbers don't repeat, so no two siblings rank equal. Below() needs that, because std::sort
// may swap equals.
uint64_t NextArrival() {
    static uint64_t arrivals = 0;
    return ++arrivals;
}

bool IsWithin(const Node& node, const Node& tree) {
    return &node == &tree || (node.Parent() && IsWithin(*node.Parent(), tree));
}

}  // namespace

// Follows childHost() from node to node. The chain must end in a node that names itself.
Node& Node::ChildHost() const {
    const Node& host = childHost();
    return &host == this ? const_cast<Node&>(host) : host.ChildHost();
}

bool Node::Adopt(Node* child) {
    return child && ChildHost().Link(*child, Role::kChild);
}

void Node::AdoptPart(Node& part, int z, bool sharesLook) {
    part.SetZ(z);
    Link(part, sharesLook ? Role::kPart : Role::kHolder);
}

bool Node::Link(Node& child, Role role) {
    if (IsWithin(*this, child) || Stage::IsRoot(child)) {
        qo_lib::qoLog().Error("a node cannot take itself, an ancestor or the root of the screen as its child");
        return false;
    }
    // A child that is already here only changes its role and comes to the front, without any
    // hooks. One that is just leaving goes on to Detach, which completes its removal first.
    if (child.m_parent == this && !child.m_leaving) {
        child.m_role = role;
        child.BringToFront();
        return true;
    }

    // The exit hooks in Detach may drop the last other reference to this node.
    const Ref<Node> alive(this);
    const Ref<Node> held = child.Detach();
    // Its exit hooks have run, and may have added the node somewhere else.
    if (child.m_parent || IsWithin(*this, child) || Stage::IsRoot(child)) return child.m_parent == this;

    child.m_parent = this;
    child.m_role = role;
    child.m_arrival = NextArrival();
    // A newcomer that belongs at the end leaves a sorted list sorted, which spares Below() the
    // work.
    if (!m_below.empty() && child.IsBehind(*m_below.back())) m_sorted = false;
    m_below.push_back(held);
    if (!m_running) return true;

    child.MarkRunning(true);
    if (m_entered) child.CallEnterHooks();       // otherwise they follow this node's own hook, which is called next
    if (!child.m_parent) Reprieve::Grant(held);  // it has removed itself, but the caller still receives a pointer to it
    return true;
}

// Needs a parent, and a caller that holds its own reference, as the list gives up its one. base()
// points one past the entry: for the second of three it gives index 2, so index 1 is erased.
void Node::Unlink() {
    auto& siblings = std::exchange(m_parent, nullptr)->m_below;
    siblings.erase(std::find(siblings.rbegin(), siblings.rend(), this).base() - 1);
}

Ref<Node> Node::Detach() {
    Ref<Node> self(this);
    if (!m_parent) {
        m_leaving = false;  // its parent may have been destroyed during its exit hooks
        // A notification node that is being replaced may still need its exit hooks.
        if (m_entered && !Stage::IsRoot(*this)) Stage::TakeOff(*this);
        return self;
    }

    // A nested Detach from a hook clears this mark. The outer call then knows that the removal is
    // done, and leaves a node that was added again where it is.
    m_leaving = true;
    if (m_running || m_entered) Stage::TakeOff(*this);
    // A hook may have completed the removal, and even added the node again.
    if (std::exchange(m_leaving, false) && m_parent) Unlink();
    if (Reprieve::IsInForce()) Reprieve::Grant(self);
    return self;
}

void Node::Remove() {
    if (Stage::IsRoot(*this)) return;
    const Ref<Node> alive = Detach();
    if (!m_parent) StopAllBelow();
}

void Node::RemoveChild(int tag) {
    if (Node* child = Child(tag)) child->Remove();
}

void Node::RemoveChildren() {
    const Ref<Node> host(&ChildHost());
    // A copy, because exit hooks may change the list. A child that a hook has moved elsewhere
    // meanwhile is left there.
    const std::vector<Ref<Node>> children = Children();
    // From the end, where removing from the list is cheapest.
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (host == (*child)->m_parent) (*child)->Remove();
    }
}

// A changed z also counts as a new arrival, so the node lands in front of its equals.
void Node::SetZ(int z) {
    if (z == m_z) return;
    m_z = z;
    BringToFront();
}

void Node::BringToFront() {
    m_arrival = NextArrival();
    if (m_parent) m_parent->m_sorted = false;
}

bool Node::IsBehind(const Node& sibling) const {
    const auto rank = [](const Node& node) {
        // The first difference decides. Negative z comes first, then parts before children
        // whatever their z: a part with z 5 is behind a child with z 1, but a child with z -1 is
        // behind both.
        return std::tuple(node.m_z >= 0, node.m_role == Role::kChild, node.m_z, node.m_arrival);
    };
    return rank(*this) < rank(sibling);
}

// Sorts only after a change of order. Callers get the list itself, so a loop that calls hooks must
// copy it.
const std::vector<Ref<Node>>& Node::Below() const {
    if (!std::exchange(m_sorted, true)) {
        std::sort(m_below.begin(), m_below.end(), [](const auto& a, const auto& b) { return a->IsBehind(*b); });
    }
    return m_below;
}

std::vector<Ref<Node>> Node::Children() const {
    std::vector<Ref<Node>> children;
    for (const Ref<Node>& node : ChildHost().Below()) {
        if (node->m_role == Role::kChild) children.push_back(node);
    }
    return children;
}

size_t Node::ChildCount() const {
    const auto& below = ChildHost().m_below;
    return std::count_if(below.begin(), below.end(), [](const auto& node) { return node->m_role == Role::kChild; });
}

// Goes down one level per tag: {3, 7} gives the child tagged 7 of the child tagged 3. Of equal
// tags the backmost wins. No tags give null.
Node* Node::ChildAt(std::initializer_list<int> tags) const {
    Node* found = nullptr;
    for (const int tag : tags) {
        const auto& below = (found ? found : this)->ChildHost().Below();
        const auto child = std::find_if(below.begin(), below.end(), [tag](const auto& node) {
            return node->m_role == Role::kChild && node->m_tag == tag;
        });
        if (child == below.end()) return nullptr;
        found = child->Get();
    }
    return found;
}

// Searches level by level, so a nearer match wins. The list grows meanwhile, hence the index.
Node* Node::FindBelow(const std::function<bool(const Node&)>& matches) const {
    std::vector<const Node*> parents{this};
    for (size_t next = 0; next < parents.size(); ++next) {
        for (const Ref<Node>& node : parents[next]->ChildHost().Below()) {
            if (node->m_role != Role::kChild) continue;
            if (matches(*node)) return node.Get();
            parents.push_back(node.Get());
        }
    }
    return nullptr;
}

}  // namespace engine
