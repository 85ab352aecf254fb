/*
 * Moves a running action forward by the time of one frame. A tree of progress mirrors the tree of
 * the recipe: the seconds are passed down by reference, and what one part leaves over goes to the
 * next, so a sequence loses no time between its parts. A part that changes a property reads and
 * writes the node through one pair of helpers. Steps may call the game, so every part first checks
 * whether the action may still go on.
 */
#include "engine/tree/performance.h"

#include <algorithm>

#include "engine/tree/gauge.h"
#include "engine/tree/node.h"

namespace engine {
namespace {

using Recipe = Action::Recipe;
using Kind = Recipe::Kind;

Vec2 Read(const Node& node, Recipe::Property property) {
    if (property == Recipe::kPosition) return node.Position();
    if (property == Recipe::kScale) return node.Scale();
    if (property == Recipe::kRotation) return {node.Rotation(), 0};
    if (property == Recipe::kOpacity) return {static_cast<float>(node.Opacity()), 0};
    const auto* gauge = dynamic_cast<const Gauge*>(&node);
    return {gauge ? gauge->Percent() : 0, 0};
}

void Write(Node& node, Recipe::Property property, Vec2 value) {
    if (property == Recipe::kPosition) return node.SetPosition(value);
    if (property == Recipe::kScale) return node.SetScale(value);
    if (property == Recipe::kRotation) return node.SetRotation(value.x);
    if (property == Recipe::kOpacity) return node.SetOpacity(static_cast<uint8_t>(std::lround(value.x)));
    if (auto* gauge = dynamic_cast<Gauge*>(&node)) gauge->SetPercent(value.x);
}

// The first quarter of a sine, fast at first: a third of the time gives half of the way.
double Eased(float share) {
    return std::sin(share * 90.0 * kRadiansPerDegree);
}

}  // namespace

struct Performance::Scope {
    // Any call may have stopped the action, or removed its node from the scene.
    bool IsInterrupted() const { return stopped || !node.IsRunning(); }

    Node& node;
    Turns& turns;
    // A reference, so that a Stop() from within a step is seen by the very next part.
    const bool& stopped;
};

// The action must have a recipe, which Node::Run checks.
Performance::Performance(const Action& action, uint64_t round)
    : m_action(action), m_progress(*action.GetRecipe()), m_round(round) {
}

bool Performance::Advance(Node& node, Turns& turns, float seconds) {
    double left = seconds;
    return m_progress.Advance({node, turns, m_stopped}, left);
}

Performance::Progress::Progress(const Recipe& of) : recipe(&of) {
    parts.reserve(of.parts.size());
    for (const auto& part : of.parts) parts.emplace_back(*part);
}

// The starting values needn't be reset, because AdvanceChange takes new ones when it hasn't begun.
void Performance::Progress::Rewind() {
    elapsed = 0;
    partsDone = 0;
    begun = done = false;
    for (Progress& part : parts) part.Rewind();
}

// A finished part returns true and uses no time. An interrupted one returns false, which also
// keeps a sequence from going on to its next part.
bool Performance::Progress::Advance(const Scope& scope, double& seconds) {
    if (done || scope.IsInterrupted()) return done;
    switch (recipe->kind) {
        case Kind::kOver:
            done = AdvanceOver(scope, seconds);
            break;
        case Kind::kChangeTo:
        case Kind::kChangeBy:
        case Kind::kChangeTimes:
            done = AdvanceChange(scope, seconds);
            break;
        case Kind::kSequence:
            done = AdvanceSequence(scope, seconds);
            break;
        case Kind::kForever:
            done = AdvanceForever(scope, seconds);
            break;
        case Kind::kTogether:
            done = AdvanceTogether(scope, seconds);
            break;
        case Kind::kEaseOut:
            done = AdvanceEased(scope, seconds);
            break;
    }
    begun = true;
    return done;
}

// With 0.4 of 0.5 seconds elapsed, a frame of 0.25 ends the part and leaves 0.15.
bool Performance::Progress::Spend(double& seconds) {
    const double missing = recipe->seconds - elapsed;
    const bool ends = seconds >= missing - kTimeTolerance;
    elapsed = ends ? recipe->seconds : elapsed + seconds;
    seconds = std::max(0.0, seconds - missing);
    return ends;
}

// A duration of zero gives 1 and is never divided by.
float Performance::Progress::Share() const {
    return elapsed < recipe->seconds ? static_cast<float>(elapsed / recipe->seconds) : 1;
}

bool Performance::Progress::AdvanceOver(const Scope& scope, double& seconds) {
    const bool ends = Spend(seconds);
    if (recipe->step) recipe->step(scope.node, Share());
    return ends;
}

bool Performance::Progress::AdvanceChange(const Scope& scope, double& seconds) {
    const Recipe::Property property = recipe->property;
    const Vec2 now = Read(scope.node, property);
    const bool adds = recipe->kind == Kind::kChangeBy;
    if (!begun) {
        from = last = now;
        // A later change takes the property over. This one then stops writing but still uses up
        // its time, so whatever follows it isn't early.
        if (!adds) turn = ++scope.turns[property];
    }

    const bool ends = Spend(seconds);
    if (adds) {
        // Adding 20 to 10 gives 20 at half time. If someone then moves it to 25, the start becomes
        // 15 and the end 35.
        from = from + (now - last);  // changes that others made since the last step are kept
        last = from + recipe->value * Share();
        Write(scope.node, property, last);
    } else if (turn == scope.turns[property]) {
        const Vec2 target = recipe->kind == Kind::kChangeTo ? recipe->value : from * recipe->value;
        Write(scope.node, property, ends ? target : Mix(from, target, Share()));
    }
    return ends;
}

bool Performance::Progress::AdvanceSequence(const Scope& scope, double& seconds) {
    // Counts across all repeats: with 3 parts run twice it goes to 6, and 4 means the second part
    // of the second run.
    for (; partsDone < parts.size() * recipe->times; ++partsDone) {
        Progress& part = parts[partsDone % parts.size()];
        if (!part.Advance(scope, seconds)) return false;
        part.Rewind();
    }
    return true;
}

bool Performance::Progress::AdvanceForever(const Scope& scope, double& seconds) {
    constexpr double kShortestPass = 1e-3;  // a shorter action runs once a frame, or the frame would never end
    Progress& part = parts.front();
    while (true) {
        // Only a pass that starts in this call is measured. The rest of an older one may be tiny
        // although the whole is long.
        const bool wholePass = !part.begun;
        const double before = seconds;
        if (!part.Advance(scope, seconds)) return false;
        part.Rewind();
        if (wholePass && before - seconds < kShortestPass) return false;
    }
}

bool Performance::Progress::AdvanceTogether(const Scope& scope, double& seconds) {
    const double given = seconds;
    bool allDone = true;
    for (Progress& part : parts) {
        double left = given;
        if (!part.Advance(scope, left)) allDone = false;
        // The longest part decides what is left: if 0.5 seconds are given and two parts need 0.1
        // and 0.3, then 0.2 remain.
        seconds = std::min(seconds, left);
    }
    return allDone;
}

bool Performance::Progress::AdvanceEased(const Scope& scope, double& seconds) {
    // Read before Spend() moves the time on. The part gets the eased difference: in the first
    // third of a one-second action, half a second.
    const double before = Eased(Share());
    const bool ends = Spend(seconds);
    // At the end a part gets extra time, so that rounding can't keep it from finishing.
    double eased = ends ? recipe->seconds + 1 : std::max(0.0, Eased(Share()) - before) * recipe->seconds;
    return parts.front().Advance(scope, eased) && ends;
}

}  // namespace engine
