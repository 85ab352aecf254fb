/*
 * Follows each finger from its first contact to its end and calls the listeners that claimed it.
 * Dispatch finds the finger by its id and passes it to Begin, Move or End. Begin asks the
 * listeners in order, and the claims that Ask collects are the ones that Move and End call later.
 * Handlers may change the tree, the listeners and the fingers in the middle of this, so loops work
 * on copies or take items out first, and references keep the called objects alive.
 */
#include "engine/input/touch_dispatcher.h"

#include <algorithm>

#include "engine/base/callback.h"
#include "engine/base/lasting.h"
#include "engine/tree/ears.h"
#include "engine/tree/stage.h"

namespace engine {
namespace {

// False when the list didn't contain it.
template <class T>
bool TakeOut(std::vector<Ref<T>>& list, const T& item) {
    const auto found = std::find(list.begin(), list.end(), &item);
    if (found == list.end()) return false;
    list.erase(found);
    return true;
}

template <class List, class Value>
bool Contains(const List& list, const Value& value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

}  // namespace

TouchDispatcher& TouchDispatcher::Get() {
    return Lasting<TouchDispatcher>();
}

Ref<TouchListener> TouchDispatcher::NewListener(std::optional<int> priority) {
    static uint64_t arrivals = 0;
    Ref<TouchListener> listener = MakeRef<TouchListener>();
    listener->m_priority = priority;
    listener->m_arrival = ++arrivals;
    return listener;
}

Ref<TouchListener> TouchDispatcher::AddFree(int priority) {
    return m_free.emplace_back(NewListener(priority));
}

void TouchDispatcher::RemoveFree(const TouchListener& listener) {
    TakeOut(m_free, listener);
}

// Leaves out `enabled` on purpose: switching a listener off stops new claims, but touches it
// already holds go on.
bool TouchDispatcher::Hears(const TouchListener& listener) {
    return !listener.m_removed && (!listener.m_node || listener.m_node->IsRunning());
}

// The listener whose fixed priority applies to this one. Null when it is called in the order of the tree.
const TouchListener* TouchDispatcher::RankOf(const TouchListener& listener) {
    if (listener.m_priority) return &listener;
    // The walk starts at the listener's own node, so the nearest enabled lifting listener wins
    // over one further up.
    for (const Node* node = listener.m_node; node; node = node->Parent()) {
        if (!node->m_ears) continue;
        for (const Ref<TouchListener>& other : node->m_ears->touches) {
            if (other->m_lifts && other->enabled) return other.Get();
        }
    }
    return nullptr;
}

TouchDispatcher::Listeners TouchDispatcher::InOrderOfAsking() const {
    Listeners listeners = Stage::Get().TouchListeners();
    listeners.insert(listeners.end(), m_free.begin(), m_free.end());
    const auto isFixed = [](const auto& listener) { return RankOf(*listener) != nullptr; };
    // Free listeners were appended last but have a priority, so they move to the front part. The
    // rest keep the order of the tree.
    const auto fixedEnd = std::stable_partition(listeners.begin(), listeners.end(), isFixed);
    // Priorities 5, -1 and 5 are called as -1, then the newer 5, then the older. Listeners that
    // share one lifting listener compare as equal, and the stable sort leaves them in tree order.
    std::stable_sort(listeners.begin(), fixedEnd, [](const auto& one, const auto& other) {
        const TouchListener* a = RankOf(*one);
        const TouchListener* b = RankOf(*other);
        return a->m_priority != b->m_priority ? a->m_priority < b->m_priority : a->m_arrival > b->m_arrival;
    });
    return listeners;
}

void TouchDispatcher::Dispatch(TouchPhase phase, int id, Vec2 point) {
    const auto isIt = [id](const Ref<Finger>& finger) { return finger->touch.finger == id; };
    if (const auto found = std::find_if(m_fingers.begin(), m_fingers.end(), isIt); found != m_fingers.end()) {
        const Ref<Finger> finger = *found;
        // A repeated "began" doesn't move the old touch, which is then cancelled at its last known
        // point.
        if (phase != TouchPhase::kBegan) finger->touch.previous = std::exchange(finger->touch.point, point);
        if (phase == TouchPhase::kMoved) return Move(*finger);
        End(*finger, phase != TouchPhase::kEnded);  // also when a touch begins twice: the host has lost its end
    }
    // A repeated "began" also gets here after End and starts afresh. A move or end of an unknown
    // finger does nothing.
    if (phase == TouchPhase::kBegan && m_enabled) Begin(id, point);
}

void TouchDispatcher::Begin(int id, Vec2 point) {
    const Ref<Finger> finger = m_fingers.emplace_back(MakeRef<Finger>());
    finger->touch = {id, point, point, point};
    Ask(*finger, InOrderOfAsking());
}

void TouchDispatcher::Ask(Finger& asked, const Listeners& listeners) {
    const Ref<Finger> finger(&asked);
    for (const Ref<TouchListener>& listener : listeners) {
        if (!listener->enabled || !Hears(*listener)) continue;
        const Ref<Node> alive(listener->m_node);
        // Each listener gets its own copy, so whatever a handler writes into it doesn't reach the
        // next one.
        Touch touch = finger->touch;
        const auto began = listener->began;
        const bool claims = !began || began(touch);
        // A handler that refuses the touch can still hide it with `stopped`, but `swallows` counts
        // only together with a claim.
        const bool hides = touch.stopped || (claims && listener->swallows);

        // The handler may have removed its listener or ended this finger, for example through
        // CancelAll. End has then already emptied the claims, so a late one is not entered but
        // cancelled at once.
        if (claims && Hears(*listener) && !finger->lifted) {
            finger->claims.push_back(listener);
        } else if (claims) {
            Cancel(*listener, finger->touch);
        }
        if (hides || finger->lifted) return;
    }
}

void TouchDispatcher::Move(Finger& finger) {
    for (const Ref<TouchListener>& listener : Listeners(finger.claims)) {
        // An earlier handler in this loop may have ended claims that are still in the copy.
        if (!Contains(finger.claims, listener) || !Hears(*listener)) continue;
        const Ref<Node> alive(listener->m_node);
        Touch touch = finger.touch;
        CallCopy(listener->moved, touch);
        if (touch.stopped || listener->swallows) return;
    }
}

void TouchDispatcher::End(Finger& finger, bool cancelled) {
    // Set before any handler runs: FindDown no longer finds the finger, so Give and AskAgain can't
    // add claims while the list is emptied.
    finger.lifted = true;
    // Taking claims from the front lets a handler end the same finger again: the inner call
    // handles what is left, and nobody is called twice.
    while (!finger.claims.empty()) {
        const Ref<TouchListener> listener = finger.claims.front();
        TakeOut(finger.claims, *listener);
        if (cancelled || !Hears(*listener)) {
            Cancel(*listener, finger.touch);
            continue;
        }
        const Ref<Node> alive(listener->m_node);
        Touch touch = finger.touch;
        CallCopy(listener->ended, touch);
        // Stays true once set. With claims A, B and C, where A swallows, A hears "ended" while B
        // and C hear "cancelled".
        cancelled = touch.stopped || listener->swallows;
    }
    // Callers hold their own reference to the finger, because the list drops its one here.
    TakeOut(m_fingers, finger);
}

void TouchDispatcher::Cancel(TouchListener& listener, Touch touch) {
    if (listener.m_removed) return;
    // The data that the nodes of an outgoing scene use may already be gone.
    if (!Hears(listener) && Stage::Get().IsSwapPending()) return listener.m_unfinished.push_back(touch);
    const Ref<Node> alive(listener.m_node);
    CallCopy(listener.cancelled, touch);
}

void TouchDispatcher::CancelAll() {
    for (const Ref<Finger>& finger : std::vector(m_fingers)) End(*finger, true);
}

void TouchDispatcher::EndClaimsOffScene() {
    for (const Ref<Finger>& finger : std::vector(m_fingers)) {
        for (const Ref<TouchListener>& listener : Listeners(finger->claims)) {
            // The finger stays down for claims whose nodes still run. TakeOut returns false if a
            // handler has ended this claim meanwhile, which prevents a second cancel.
            if (!Hears(*listener) && TakeOut(finger->claims, *listener)) Cancel(*listener, finger->touch);
        }
    }
}

Ref<TouchDispatcher::Finger> TouchDispatcher::FindDown(int id) const {
    const auto isIt = [id](const Ref<Finger>& finger) { return finger->touch.finger == id && !finger->lifted; };
    const auto found = std::find_if(m_fingers.begin(), m_fingers.end(), isIt);
    return found != m_fingers.end() ? *found : nullptr;
}

std::vector<Ref<Node>> TouchDispatcher::HoldersOf(int id) const {
    std::vector<Ref<Node>> holders;
    if (const Ref<Finger> finger = FindDown(id)) {
        // A listener without a node adds a null entry, and a node with two claims stands in the
        // list twice.
        for (const Ref<TouchListener>& listener : finger->claims) holders.emplace_back(listener->m_node);
    }
    return holders;
}

void TouchDispatcher::AskAgain(const std::vector<Ref<Node>>& nodes, int id) {
    const Ref<Finger> finger = FindDown(id);
    if (!finger) return;
    Listeners listeners;
    for (const Ref<TouchListener>& listener : InOrderOfAsking()) {
        // Without the first test, a null among the nodes would match the listeners that belong to
        // no node.
        const bool isMeant = listener->m_node && Contains(nodes, listener->m_node);
        if (isMeant && !Contains(finger->claims, listener)) listeners.push_back(listener);
    }
    Ask(*finger, listeners);
}

bool TouchDispatcher::Give(TouchListener& listener, int id) {
    const Ref<Finger> finger = FindDown(id);
    if (!finger) return false;
    // The claim goes behind the existing ones. A listener that already holds the finger isn't
    // entered twice, and the result is still true.
    if (!Contains(finger->claims, &listener)) finger->claims.emplace_back(&listener);
    return true;
}

void TouchDispatcher::SetEnabled(bool enabled) {
    m_enabled = enabled;
    if (!enabled) CancelAll();
}

void TouchDispatcher::Clear() {
    // The member is empty before the old fingers are destroyed, so anything their release sets off
    // finds no finger.
    std::exchange(m_fingers, {});
    while (!m_free.empty()) m_free.back()->Remove();
    m_enabled = true;
}

Ref<TouchListener> ListenToAllTouches(int priority) {
    return TouchDispatcher::Get().AddFree(priority);
}

void EnableTouches(bool enabled) {
    TouchDispatcher::Get().SetEnabled(enabled);
}

}  // namespace engine
