/*
 * Builds the constant recipes that describe actions; running them is left to others. A simple
 * action becomes one timed recipe with either a step function or a change of a property, and the
 * composing functions wrap the recipes of other actions as shared parts. Durations are worked out
 * from the parts upwards while composing. Empty actions drop out on the way, and a composition
 * without parts is itself empty.
 */
#include "engine/tree/action.h"

#include <algorithm>
#include <limits>

#include "engine/tree/gauge.h"
#include "engine/tree/node.h"
#include "engine/tree/recipe.h"

namespace engine::act {
namespace {

using Recipe = Action::Recipe;
using Kind = Recipe::Kind;

Action Of(Recipe recipe) {
    return Action(std::make_shared<const Recipe>(std::move(recipe)));
}

Recipe Timed(Kind kind, float seconds) {
    Recipe recipe;
    recipe.kind = kind;
    // Written this way round so that not-a-number fails the comparison and becomes 0, as negative
    // times do.
    recipe.seconds = seconds > 0 ? seconds : 0;
    return recipe;
}

Action Change(Kind kind, Recipe::Property property, float seconds, Vec2 value) {
    Recipe recipe = Timed(kind, seconds);
    recipe.property = property;
    recipe.value = value;
    return Of(std::move(recipe));
}

Action Composed(Kind kind, const std::vector<Action>& parts, int times = 1) {
    Recipe recipe = Timed(kind, 0);
    for (const Action& action : parts) {
        const auto& part = action.GetRecipe();
        if (!part) continue;
        recipe.parts.push_back(part);
        // Parts of 1 and 2 seconds last 2 seconds together, but 3 in the other kinds, which add
        // up.
        recipe.seconds =
            kind == Kind::kTogether ? std::max(recipe.seconds, part->seconds) : recipe.seconds + part->seconds;
    }
    if (recipe.parts.empty() || times < 1) return {};
    recipe.times = times;
    // With times at least 1, an endless part keeps the product infinite; 0 times infinity would be
    // not-a-number.
    recipe.seconds = kind == Kind::kForever ? std::numeric_limits<float>::infinity() : recipe.seconds * times;
    return Of(std::move(recipe));
}

}  // namespace

Action Over(float seconds, std::function<void(Node&, float share)> step) {
    Recipe recipe = Timed(Kind::kOver, seconds);
    recipe.step = std::move(step);
    return Of(std::move(recipe));
}

Action Wait(float seconds) {
    return Over(seconds, nullptr);
}

Action Call(std::function<void()> call) {
    // An empty function would throw when called, so it gives an empty action instead.
    return call ? Over(0, [call = std::move(call)](Node&, float) { call(); }) : Action();
}

Action Call(std::function<void(Node&)> call) {
    return call ? Over(0, [call = std::move(call)](Node& node, float) { call(node); }) : Action();
}

Action Show() {
    return Over(0, [](Node& node, float) { node.SetVisible(true); });
}

Action Hide() {
    return Over(0, [](Node& node, float) { node.SetVisible(false); });
}

Action Remove() {
    return Over(0, [](Node& node, float) { node.Remove(); });
}

Action MoveTo(float seconds, Vec2 position) {
    return Change(Kind::kChangeTo, Recipe::kPosition, seconds, position);
}

Action MoveBy(float seconds, Vec2 way) {
    return Change(Kind::kChangeBy, Recipe::kPosition, seconds, way);
}

Action ScaleTo(float seconds, Vec2 scale) {
    return Change(Kind::kChangeTo, Recipe::kScale, seconds, scale);
}

Action ScaleTo(float seconds, float both) {
    return ScaleTo(seconds, {both, both});
}

Action ScaleBy(float seconds, float factor) {
    return Change(Kind::kChangeTimes, Recipe::kScale, seconds, {factor, factor});
}

Action RotateBy(float seconds, float degrees) {
    // A single number travels in the first component of the value, here as for opacity and
    // percent.
    return Change(Kind::kChangeBy, Recipe::kRotation, seconds, {degrees, 0});
}

Action FadeTo(float seconds, uint8_t opacity) {
    return Change(Kind::kChangeTo, Recipe::kOpacity, seconds, {static_cast<float>(opacity), 0});
}

Action FadeIn(float seconds) {
    return FadeTo(seconds, 255);
}

Action FadeOut(float seconds) {
    return FadeTo(seconds, 0);
}

Action FillTo(float seconds, float percent) {
    // Limited while the action is built, so a target of 130 becomes 100.
    return Change(Kind::kChangeTo, Recipe::kPercent, seconds, {Gauge::Clamped(percent), 0});
}

Action FillBetween(float seconds, float fromPercent, float toPercent) {
    // The step without duration sets the starting value, so the second one sets off from there
    // whatever the gauge showed before.
    return Sequence({FillTo(0, fromPercent), FillTo(seconds, toPercent)});
}

Action Sequence(std::vector<Action> steps) {
    return Composed(Kind::kSequence, steps);
}

Action Together(std::vector<Action> actions) {
    return Composed(Kind::kTogether, actions);
}

Action Repeat(int times, Action action) {
    // A sequence with a single part: repeating a wait of 2 seconds 3 times lasts 6 seconds.
    return Composed(Kind::kSequence, {std::move(action)}, times);
}

Action Forever(Action action) {
    return Composed(Kind::kForever, {std::move(action)});
}

Action EaseOut(Action action) {
    // Also true for a sequence that contains an endless action, since its sum is infinite. Such an
    // action has no end to slow down towards and is returned unchanged.
    const bool endless = action.GetRecipe() && std::isinf(action.GetRecipe()->seconds);
    return endless ? action : Composed(Kind::kEaseOut, {action});
}

}  // namespace engine::act
