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

// Makes a node from its constructor's arguments and runs its hooks. Null when init returns false.
template <class T, class... Arguments>
Ref<T> create(Arguments&&... arguments);

// Something in the tree that is drawn, and the base of all other nodes. A plain node draws nothing and groups its
// children.
//
// A parent owns its children. Timers, actions and listeners belong to their node. They can be set up at any time, work
// only while the node is in the running scene, and keep the node alive while they call. So any callback may remove its
// own node, an ancestor or the scene: whatever is removed during a frame exists until the end of that frame. A listener
// must not hold a Ref to its own node or an ancestor. The origin of a node's own space is the lower left of its size.
class Node : public Counted {
public:
    Node();
    explicit Node(Size size);

    // Hooks. An override calls its base first.
    virtual bool init() { return true; }
    virtual void onEnter() {}  // the node and its children are now in the running scene; the parent's hook comes first
    virtual void onExit() {}   // leaving the running scene in any way; the children's hooks come first
    virtual void update(float /*seconds*/) {}  // in each frame between StartUpdates and StopUpdates

    // Children. Adding a node that has a parent moves it, with its timers and actions. Adding null gives null.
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
    // Makes, places and adds a node: auto& ok = frame.Put<Button>(At(200, 50), "button_47.png");
    template <class T, class... Arguments>
    T& Put(const Placement& placement, Arguments&&... arguments) {
        static_assert(std::is_same_v<decltype(OwnerOf(&T::init)), Node*>,
                      "this kind has an init that can fail: use Add(create<T>(...), placement), which may give null");
        return *Add(create<T>(std::forward<Arguments>(arguments)...), placement);
    }

    // Removing a node stops the timers and actions of the node and of everything below it. Detach lets them continue
    // later. Both cancel the touches that they hold, and keep their listeners.
    void Remove();
    Ref<Node> Detach();
    void RemoveChild(int tag);
    void RemoveChildren();

    Node* Parent() const { return m_parent; }
    bool IsRunning() const { return m_running; }
    std::vector<Ref<Node>> Children() const;  // a copy, in drawing order
    size_t ChildCount() const;

    // These return null for a node that is missing or of another kind. Child searches direct children only, and with a
    // list of tags it goes down level by level. Find searches everything below, the nearer levels first.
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

    // Siblings are drawn by z, and equals in the order in which they were added or last changed their z. Children below
    // 0 lie behind the parent.
    int Z() const { return m_z; }
    void SetZ(int z);
    void BringToFront();  // among children with the same z

    Vec2 Position() const { return m_position; }
    void SetPosition(Vec2 position);
    void SetX(float x) { SetPosition({x, m_position.y}); }
    void SetY(float y) { SetPosition({m_position.x, y}); }
    Vec2 Anchor() const { return m_anchor; }
    void SetAnchor(Vec2 anchor);
    Vec2 Scale() const { return m_scale; }
    void SetScale(Vec2 scale);  // a negative scale mirrors
    void SetScale(float both) { SetScale({both, both}); }
    float Rotation() const { return m_rotation; }
    void SetRotation(float degrees);
    Size GetSize() const { return m_size; }
    void SetSize(Size size);
    float Width() const { return m_size.width; }
    float Height() const { return m_size.height; }
    Vec2 Middle() const { return m_size.Middle(); }  // in its own space, where a centred child stands

    void Place(const Placement& placement);
    Placement GetPlacement() const;  // everything except the tag, for a node that replaces a placeholder

    bool IsVisible() const { return m_visible; }  // only its own flag
    void SetVisible(bool visible) { m_visible = visible; }
    bool IsShown() const;  // whether it and all its ancestors are visible
    uint8_t Opacity() const { return m_tint.a; }
    void SetOpacity(uint8_t opacity) { m_tint.a = opacity; }
    // Tints a picture. For a text it is the colour of the letters.
    virtual Color GetColor() const { return m_tint.WithOpacity(255); }
    virtual void SetColor(Color color) { m_tint = color.WithOpacity(m_tint.a); }
    // Passes its tint on to its children, and through them to everything below.
    void CascadeOpacity(bool on) { m_cascadesOpacity = on; }
    void CascadeColor(bool on) { m_cascadesColor = on; }
    Material* GetMaterial() const { return m_material.Get(); }
    void SetMaterial(Ref<Material> material) { m_material = std::move(material); }  // null means the plain program
    bool Clips() const { return m_clips; }
    void SetClips(bool clips) { m_clips = clips; }  // nothing below it is drawn or hit outside its size

    // Spaces. The world is the screen in design units.
    const Transform& ToParentSpace() const;
    Transform ToWorldSpace() const;
    Vec2 ToWorld(Vec2 local) const { return ToWorldSpace().Apply(local); }
    Vec2 ToLocal(Vec2 world) const { return ToWorldSpace().Inverse().Apply(world); }
    Rect Box() const { return ToParentSpace().Apply(ownArea()); }  // in the parent's space
    // Whether the point lies in the node's area, enlarged by the margin, and isn't clipped by an ancestor. Ignores
    // visibility.
    bool IsHit(Vec2 world, float margin = 0) const;

    // A timer is identified by its function. Starting a running timer only changes its interval; to restart it, stop it
    // first. An interval timer is called with its interval and carries the remainder over, at normal speed at most once
    // a frame. A timer or action that another one starts first runs in the next frame.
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
    void StopTimers();  // stops the updates too, but no action

    // Actions run side by side. When two change the same property, the one that began later counts.
    void Run(const Action& action);
    void After(float seconds, std::function<void()> call);  // an action, so StopTimers doesn't stop it
    void StopActions();
    bool HasActions() const;

    // Adds a listener in the order of the tree or, with a priority, ahead of all those. The node owns it.
    TouchListener& ListenToTouches();
    TouchListener& ListenToTouches(int priority);
    // A modal window: takes every touch that nothing in front of it took.
    TouchListener& SwallowTouches();
    // The same at a fixed priority, which also applies to the listeners and widgets inside it, so its buttons work.
    TouchListener& SwallowTouches(int priority);
    void RemoveTouchListeners();            // listeners added by the calls above; a widget keeps its own
    void ListenToKeys(KeyHandler handler);  // replaces the former one; an empty function removes it

protected:
    ~Node() override;

    // Hooks for new kinds of node.
    virtual void initRenderer() {}  // called before init: makes the parts that draw the node
    virtual void draw(Canvas&, const Paint&) const {}
    virtual void onResized() {}
    virtual void onMoved() {}
    virtual void animate(float /*seconds*/) {}  // in each frame while SetAnimating is on; StopTimers doesn't affect it
    virtual Rect ownArea() const { return Rect::Of(m_size); }
    virtual const Node& childHost() const { return *this; }  // the node that the operations on children use

    // Parts are the nodes that a kind of node is made of. Operations on children don't see them. They lie behind the
    // children on the same side of z = 0, and are always drawn with their owner's colour, opacity, grey and material.
    template <class T>
    T* AddPart(const Ref<T>& part, int z = 0) {
        AdoptPart(*part, z, true);
        return part.Get();
    }
    // A part that holds children for its owner. They get the owner's tint only where it cascades.
    void AddHolder(const Ref<Node>& holder) { AdoptPart(*holder, 0, false); }
    void SetAnimating(bool on);  // stays on when the node is removed
    void SetGrey(bool grey) { m_grey = grey; }
    TouchListener& ListenToOwnTouches();  // isn't removed by RemoveTouchListeners
    // placement, size, tag, name, tint and flags, but no child, timer or listener
    void CopyLookFrom(const Node& other);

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
    static T* OwnerOf(bool (T::*hook)());  // never called: selects the hook among its overloads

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
    bool m_entered = false;  // onEnter was called, and onExit must follow
    bool m_leaving = false;  // still with its parent while its exit hooks run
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
