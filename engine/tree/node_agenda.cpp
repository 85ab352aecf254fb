// A node's timers, and the list of its actions.
#include <algorithm>
#include <cmath>

#include "engine/tree/agenda.h"
#include "engine/tree/clock.h"
#include "engine/tree/ticker.h"

namespace engine {

Node::Agenda::~Agenda() {
    if (slot) Ticker::Get().Vacate(*slot);
}

bool Node::Agenda::IsEmpty() const {
    const auto runs = [](const Timer& timer) { return timer.operation != nullptr; };
    return !animating && actions.empty() && std::none_of(timers.begin(), timers.end(), runs);
}

void Node::Agenda::RunTimers(Node& node, float seconds, uint64_t round) {
    for (size_t i = 0; i < timers.size() && node.m_running; ++i) {
        timers[i].elapsed += timers[i].round == round ? 0 : seconds;
        // When time runs twice as fast, a frame counts as two and may bring two calls.
        float callsLeft = timers[i].interval > 0 ? std::max(1.0f, std::ceil(TimeScale())) : 1;
        while (callsLeft-- > 0 && i < timers.size() && node.m_running) {
            Timer& timer = timers[i];
            if (!timer.operation || timer.round == round || timer.elapsed < timer.interval - kTimeTolerance) break;

            // A timer that can't keep up is owed at most one call. Otherwise it would run too often long after the
            // frames have recovered.
            timer.elapsed = std::min<double>(timer.elapsed - timer.interval, timer.interval * (callsLeft + 1));
            const Operation operation = timer.repeats ? timer.operation : std::exchange(timer.operation, nullptr);
            (node.*operation)(timer.interval > 0 ? timer.interval : seconds);
        }
    }
}

void Node::Agenda::RunActions(Node& node, float seconds, uint64_t round) {
    // A call can only stop all actions or add some at the end, where they wait for the next round.
    for (size_t i = 0; i < actions.size() && node.m_running;) {
        const Ref<Performance> action = actions[i];
        if (action->Round() == round) return;
        const bool finished = action->Advance(node, turns, seconds);
        if (action->IsStopped()) return;
        if (finished) {
            actions.erase(actions.begin() + i);
        } else {
            ++i;
        }
    }
}

Node::Agenda& Node::GetAgenda() {
    if (!m_agenda) m_agenda = std::make_unique<Agenda>();
    Ticker::Enlist(*this);
    return *m_agenda;
}

void Node::StartTimer(Operation operation, float seconds, bool repeats) {
    auto& timers = GetAgenda().timers;
    const auto find = [&timers](Operation wanted) {
        return std::find_if(timers.begin(), timers.end(), [&](const auto& timer) { return timer.operation == wanted; });
    };
    auto timer = find(operation);
    if (timer == timers.end()) {
        timer = find(nullptr);
        if (timer == timers.end()) timer = timers.emplace(timer);
        *timer = {operation, 0, false, 0, Ticker::Get().Round()};
    }
    timer->interval = seconds > 0 ? seconds : 0;
    timer->repeats = repeats;
}

void Node::EndTimer(Operation operation) {
    if (!m_agenda) return;
    for (Agenda::Timer& timer : m_agenda->timers) {
        if (timer.operation == operation) timer.operation = nullptr;
    }
}

void Node::StopTimers() {
    if (m_agenda) m_agenda->timers.clear();
}

void Node::SetAnimating(bool on) {
    if (on || m_agenda) GetAgenda().animating = on;
}

void Node::Run(const Action& action) {
    if (action.GetRecipe()) GetAgenda().actions.push_back(MakeRef<Performance>(action, Ticker::Get().Round()));
}

void Node::After(float seconds, std::function<void()> call) {
    Run(act::Sequence({act::Wait(seconds), act::Call(std::move(call))}));
}

void Node::StopActions() {
    if (!m_agenda) return;
    for (const Ref<Performance>& action : std::exchange(m_agenda->actions, {})) action->Stop();
}

bool Node::HasActions() const {
    return m_agenda && !m_agenda->actions.empty();
}

}  // namespace engine
