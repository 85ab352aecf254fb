/*
 * Lets a test watch a tree of nodes and its touches, and compare what happened as one line of
 * text. Touch callbacks and node hooks append words to a diary, while the node subclass forwards
 * its overridden methods to function fields that a test may fill or leave empty. These callbacks
 * hold a pointer or reference to the diary, so it must outlive the nodes and listeners that write
 * to it.
 */
#pragma once

#include <functional>
#include <string>

#include "engine/tree/scene.h"

// What has happened, in order.
class Diary {
public:
    void Note(const std::string& entry) { m_text += (m_text.empty() ? "" : " ") + entry; }
    // Empties the diary as well, so a check sees just the entries since the one before.
    std::string Take() { return std::exchange(m_text, {}); }

    // Notes "name:began" and so on, and claims every touch.
    engine::TouchListener& Follow(engine::TouchListener& listener, const std::string& name) {
        listener.began = [this, name](engine::Touch&) {
            Note(name + ":began");
            return true;
        };
        listener.moved = [this, name](engine::Touch&) { Note(name + ":moved"); };
        listener.ended = [this, name](engine::Touch&) { Note(name + ":ended"); };
        listener.cancelled = [this, name](engine::Touch&) { Note(name + ":cancelled"); };
        return listener;
    }

private:
    std::string m_text;
};

// A node whose hooks a test defines, and whose protected operations it may call.
class Probe : public engine::Scene {
public:
    Probe() = default;
    // Records "+name" when it enters and "-name" when it leaves.
    Probe(Diary& diary, const std::string& name)
        : entered([&diary, name] { diary.Note("+" + name); }), left([&diary, name] { diary.Note("-" + name); }) {}

    using Node::AddPart;
    using Node::SetAnimating;
    using Node::SetGrey;

    void HoldChildrenIn(const engine::Ref<Node>& holder) {
        AddHolder(holder);
        m_holder = holder.Get();
    }

    void onEnter() override { Call(entered); }
    void onExit() override { Call(left); }
    void update(float seconds) override { Call(updated, seconds); }
    void Ring(float seconds) { Call(rang, seconds); }

    std::function<void()> entered, left, died;
    std::function<void(float)> updated, rang, animated;
    std::function<void(const engine::Paint&)> drawn;

private:
    template <class Hook, class... Arguments>
    static void Call(Hook hook, const Arguments&... arguments) {
        // An empty hook is skipped, as calling it would throw. The hook is a copy, so it may
        // replace or clear its own field while it runs.
        if (hook) hook(arguments...);
    }

    // Being private, it rules out probes as local variables; died still finds the fields alive.
    ~Probe() override { Call(died); }
    void animate(float seconds) override { Call(animated, seconds); }
    void draw(engine::Canvas&, const engine::Paint& paint) const override { Call(drawn, paint); }
    const Node& childHost() const override { return m_holder ? *m_holder : Node::childHost(); }

    Node* m_holder = nullptr;
};
