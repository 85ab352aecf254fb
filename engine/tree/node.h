#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/base/geometry.h"
#include "engine/base/ref.h"
#include "engine/input/key.h"
#include "engine/input/touch.h"
#include "engine/render/material.h"
#include "engine/tree/action.h"
#include "engine/tree/placement.h"

namespace engine {

class Canvas;
struct Paint;

constexpr int kNoTag = -1;

// Makes a node from its constructor's arguments and runs its hooks; null when init answers false.
template <class T, class... Arguments>
Ref<T> create(Arguments&&... arguments);

// A thing in the tree that is drawn, and the base of all others. A plain node draws nothing and groups its children.
//
// A parent owns its children. Timers, actions and listeners belong to their node: they may be set up at any time,
// work only while the node is on the running scene, and keep it alive while they call. So any callback may remove
// its own node, an ancestor or the scene: what is removed during a frame lives to the end of that frame. A listener
// must not hold a Ref to its own node or an ancestor. A node's own space has its origin at the lower left of its size.
class Node : public Counted {
public:
    Node();
    explicit Node(Size size);

    // Hooks. An override calls its base first.
    virtual bool init() { return true; }
    virtual void onEnter() {}  // on the running scene now, as are its children; a parent's comes before theirs
    virtual void onExit() {}   // leaving it, by whatever way; the children's come first
    virtual void update(float /*seconds*/) {}  // each frame between StartUpdates and StopUpdates

    // Children. Adding one that has a parent moves it, with its timers and actions; adding null gives null.
    template <class T>
    T* Add(const Ref<T>& child) {
        return Adopt(child.Get()) ? child.Get() : nullptr;
    }
    template <class T>
    T* Add(const Ref<T>& child, int z, int tag = kNoTag) {
        if (child) child->SetZ(z);
        if (child && tag != kNoTag) child->SetTag(tag);
        return Add(child);
    }
    template <class T>
    T* Add(const Ref<T>& child, const Placement& placement) {
        if (child) child->Place(placement);
        return Add(child);
    }
    // Makes, places and adds in one: auto& ok = frame.Put<Button>(At(200, 50), "button_47.png");
    template <class T, class... Arguments>
    T& Put(const Placement& placement, Arguments&&... arguments) {
        static_assert(std::is_same_v<decltype(OwnerOf(&T::init)), Node*>,
                      "this kind has an init that can fail: use Add(create<T>(...), placement), which may give null");
        return *Add(create<T>(std::forward<Arguments>(arguments)...), placement);
    }

    // Removing stops the timers and actions of the node and of all below it; Detach leaves them to go on later.
    // Either cancels the touches that they hold, and keeps their listeners.
    void Remove();
    Ref<Node> Detach();
    void RemoveChild(int tag);
    void RemoveChildren();

    Node* Parent() const { return m_parent; }
    bool IsRunning() const { return m_running; }
    std::vector<Ref<Node>> Children() const;  // a copy, in drawing order
    size_t ChildCount() const;

    // Look-ups give null for a node that is missing or of another kind. Child sees direct children only, with a
    // list of tags level by level; Find looks anywhere below, nearer levels first.
    template <class T = Node>
    T* Child(int tag) const {
        return dynamic_cast<T*>(ChildAt({tag}));
    }
    template <class T = Node>
    T* Child(std::initializer_list<int> tags) const {
        return dynamic_cast<T*>(ChildAt(tags));
    }
    template <class T = Node>
    T* Find(int tag) const {
        return dynamic_cast<T*>(FindBelow([tag](const Node& node) { return node.m_tag == tag; }));
    }
    template <class T = Node>
    T* Find(std::string_view name) const {
        return dynamic_cast<T*>(FindBelow([name](const Node& node) { return node.m_name == name; }));
    }

    int Tag() const { return m_tag; }
    void SetTag(int tag) { m_tag = tag; }
    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }

    // Siblings are drawn by z, equals by arrival; a node whose z changes arrives anew. Below 0 is behind the parent.
    int Z() const { return m_z; }
    void SetZ(int z);
    void BringToFront();  // of its equals

    Vec2 Position() const { return m_position; }
    void SetPosition(Vec2 position);
    void SetX(float x) { SetPosition({x, m_position.y}); }
    void SetY(float y) { SetPosition({m_position.x, y}); }
    Vec2 Anchor() const { return m_anchor; }
    void SetAnchor(Vec2 anchor);
    Vec2 Scale() const { return m_scale; }
    void SetScale(Vec2 scale);  // a negative one mirrors
    void SetScale(float both) { SetScale({both, both}); }
    float Rotation() const { return m_rotation; }
    void SetRotation(float degrees);
    Size GetSize() const { return m_size; }
    void SetSize(Size size);
    float Width() const { return m_size.width; }
    float Height() const { return m_size.height; }
    Vec2 Middle() const { return m_size.Middle(); }  // in its own space, where a centred child stands

    void Place(const Placement& placement);
    Placement GetPlacement() const;  // all but the tag: for a node that takes a placeholder's place

    bool IsVisible() const { return m_visible; }  // its own flag
    void SetVisible(bool visible) { m_visible = visible; }
    bool IsShown() const;  // it and all its ancestors are visible
    uint8_t Opacity() const { return m_tint.a; }
    void SetOpacity(uint8_t opacity) { m_tint.a = opacity; }
    // It tints a picture; of a text it is the colour of the letters.
    virtual Color GetColor() const { return m_tint.WithOpacity(255); }
    virtual void SetColor(Color color) { m_tint = color.WithOpacity(m_tint.a); }
    // Passes what it is drawn with on to its children, and through them to all below.
    void CascadeOpacity(bool on) { m_cascadesOpacity = on; }
    void CascadeColor(bool on) { m_cascadesColor = on; }
    Material* GetMaterial() const { return m_material.Get(); }
    void SetMaterial(Ref<Material> material) { m_material = std::move(material); }  // null: the plain program
    bool Clips() const { return m_clips; }
    void SetClips(bool clips) { m_clips = clips; }  // nothing below it is drawn or hit outside its size

    // Spaces. The world is the screen in design units.
    const Transform& ToParentSpace() const;
    Transform ToWorldSpace() const;
    Vec2 ToWorld(Vec2 local) const { return ToWorldSpace().Apply(local); }
    Vec2 ToLocal(Vec2 world) const { return ToWorldSpace().Inverse().Apply(world); }
    Rect Box() const { return ToParentSpace().Apply(ownArea()); }  // in the parent's space
    // The point lies in the node's area, grown by the margin, and no clipping ancestor hides it. Ignores visibility.
    bool IsHit(Vec2 world, float margin = 0) const;

    // Timers are known by their operation: starting one that runs only sets its interval (stop it first to begin it
    // anew). An interval timer is called with its interval and carries the remainder over; at normal speed once a frame
    // at most. A timer or action that is started from another first runs in the next frame.
    using Operation = void (Node::*)(float seconds);
    template <class T>
    void Every(float seconds, void (T::*operation)(float)) {
        StartTimer(static_cast<Operation>(operation), seconds, true);
    }
    template <class T>
    void EveryFrame(void (T::*operation)(float)) {
        Every(0, operation);
    }
    template <class T>
    void Once(float seconds, void (T::*operation)(float)) {
        StartTimer(static_cast<Operation>(operation), seconds, false);
    }
    template <class T>
    void StopTimer(void (T::*operation)(float)) {
        EndTimer(static_cast<Operation>(operation));
    }
    void StartUpdates() { EveryFrame(&Node::update); }
    void StopUpdates() { StopTimer(&Node::update); }
    void StopTimers();  // the updates too, but no action

    // Actions run side by side; where two set the same thing, the one that began later wins.
    void Run(const Action& action);
    void After(float seconds, std::function<void()> call);  // an action, so StopTimers leaves it
    void StopActions();
    bool HasActions() const;

    // A listener in the order of the tree, or, with a priority, ahead of all those. The node owns it.
    TouchListener& ListenToTouches();
    TouchListener& ListenToTouches(int priority);
    // A modal window: takes every touch that nothing in front of it took.
    TouchListener& SwallowTouches();
    // The same at a fixed priority, to which it lifts the listeners and widgets inside it too: its buttons work.
    TouchListener& SwallowTouches(int priority);
    void RemoveTouchListeners();            // those of the calls above; a widget keeps its own
    void ListenToKeys(KeyHandler handler);  // in place of the former one; an empty one ends it

protected:
    ~Node() override;

    // Hooks for those who build a kind of node.
    virtual void initRenderer() {}  // before init: makes the parts that draw the node
    virtual void draw(Canvas&, const Paint&) const {}
    virtual void onResized() {}
    virtual void onMoved() {}
    virtual void animate(float /*seconds*/) {}  // each frame while SetAnimating is on; out of StopTimers' reach
    virtual Rect ownArea() const { return Rect::Of(m_size); }
    virtual const Node& childHost() const { return *this; }  // where the operations on children act

    // Parts are the nodes that a kind is made of. No operation on children sees them, they lie behind the children
    // of their side of z = 0, and they are always drawn with their owner's colour, opacity, grey and material.
    template <class T>
    T* AddPart(const Ref<T>& part, int z = 0) {
        AdoptPart(*part, z, true);
        return part.Get();
    }
    // A part that holds children for its owner: they see the owner's tint only where it cascades.
    void AddHolder(const Ref<Node>& holder) { AdoptPart(*holder, 0, false); }
    void SetAnimating(bool on);  // stays on through Remove
    void SetGrey(bool grey) { m_grey = grey; }
    TouchListener& ListenToOwnTouches();   // out of RemoveTouchListeners' reach
    void CopyLookFrom(const Node& other);  // placement, size, tag, name, tint and flags; no child, timer or listener

private:
    template <class T, class... Arguments>
    friend Ref<T> create(Arguments&&... arguments);
    friend class Stage;
    friend class Ticker;
    friend class TouchDispatcher;
    friend class TouchListener;

    enum class Role : uint8_t { kChild, kPart, kHolder };
    struct Agenda;
    struct Ears;
    struct Look;

    template <class T>
    static T* OwnerOf(bool (T::*hook)());  // never called: picks the hook out of its overloads

    Node& ChildHost() const;
    bool Adopt(Node* child);
    void AdoptPart(Node& part, int z, bool sharesLook);
    bool Link(Node& child, Role role);
    void Unlink();
    bool IsBehind(const Node& sibling) const;
    const std::vector<Ref<Node>>& Below() const;  // parts and children, in drawing order
    Node* ChildAt(std::initializer_list<int> tags) const;
    Node* FindBelow(const std::function<bool(const Node&)>& matches) const;

    void MarkRunning(bool running);
    void CallEnterHooks();
    void CallExitHooks();
    void StopAllBelow();

    Agenda& GetAgenda();
    void StartTimer(Operation operation, float seconds, bool repeats);
    void EndTimer(Operation operation);

    Ears& GetEars();
    TouchListener& AddListener(std::optional<int> priority, bool own);
    void CancelUnfinishedTouches();

    void DrawTree(Canvas& canvas, const Transform& parentToWorld, const Look& inherited) const;

    Node* m_parent = nullptr;
    mutable std::vector<Ref<Node>> m_below;
    std::unique_ptr<Agenda> m_agenda;  // null until it has a timer or an action
    std::unique_ptr<Ears> m_ears;      // null until it listens
    uint64_t m_arrival = 0;
    std::string m_name;
    int m_tag = kNoTag;
    int m_z = 0;
    Vec2 m_position;
    Vec2 m_anchor = kBottomLeft;
    Vec2 m_scale{1, 1};
    float m_rotation = 0;
    Size m_size;
    Color m_tint;
    Ref<Material> m_material;
    mutable Transform m_toParent;
    mutable bool m_toParentIsStale = false;
    mutable bool m_sorted = true;
    Role m_role = Role::kChild;
    bool m_running = false;
    bool m_entered = false;  // has had onEnter and is owed onExit
    bool m_leaving = false;  // still with its parent, for the time of its exit hooks
    bool m_visible = true;
    bool m_clips = false;
    bool m_grey = false;
    bool m_cascadesOpacity = false;
    bool m_cascadesColor = false;
};

template <class T, class... Arguments>
Ref<T> create(Arguments&&... arguments) {
    Ref<T> made = MakeRef<T>(std::forward<Arguments>(arguments)...);
    Node& node = *made;
    node.initRenderer();
    return node.init() ? made : nullptr;
}

}  // namespace engine
