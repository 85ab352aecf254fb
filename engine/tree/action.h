#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/geometry.h"

namespace engine {

class Node;

// Something that a node does over time: Run(act::Sequence({act::Wait(1), act::FadeOut(1), act::Remove()})).
//
// An action is a value that only describes what to do. It can be kept, copied and run on many nodes. Each step starts
// from the node's state when the step begins. An empty action does nothing and takes no time.
class Action {
public:
    struct Recipe;

    Action() = default;
    explicit Action(std::shared_ptr<const Recipe> recipe) : m_recipe(std::move(recipe)) {}

    const std::shared_ptr<const Recipe>& GetRecipe() const { return m_recipe; }

private:
    std::shared_ptr<const Recipe> m_recipe;
};

namespace act {

Action Wait(float seconds);
Action Call(std::function<void()> call);
Action Call(std::function<void(Node&)> call);
Action Show();
Action Hide();
Action Remove();

Action MoveTo(float seconds, Vec2 position);
Action MoveBy(float seconds, Vec2 way);  // relative, so other movements of the node are kept
Action ScaleTo(float seconds, Vec2 scale);
Action ScaleTo(float seconds, float both);
Action ScaleBy(float seconds, float factor);
Action RotateBy(float seconds, float degrees);
Action FadeTo(float seconds, uint8_t opacity);
Action FadeIn(float seconds);
Action FadeOut(float seconds);
Action FillTo(float seconds, float percent);  // for a Gauge; on any other node it only takes its time
Action FillBetween(float seconds, float fromPercent, float toPercent);
// Calls the function with the share of the time that has passed, and with exactly 1 at the end.
Action Over(float seconds, std::function<void(Node&, float share)> step);

Action Sequence(std::vector<Action> steps);
Action Together(std::vector<Action> actions);
Action Repeat(int times, Action action);
Action Forever(Action action);
Action EaseOut(Action action);  // fast at first and slow at the end, along a quarter of a sine

}  // namespace act
}  // namespace engine
