#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/ref.h"
#include "engine/tree/recipe.h"

namespace engine {

// Frame times never add up exactly. Anything due within this many seconds counts as due now.
constexpr double kTimeTolerance = 1e-5;

// One running action on one node. It allocates all its memory when it is made, however often its parts repeat.
class Performance : public Counted {
public:
    // Counts, for each property of a node, how many changes have begun on it. Only the last of them may still set it.
    using Turns = std::array<uint32_t, Action::Recipe::kPropertyCount>;

    Performance(const Action& action, uint64_t round);

    bool Advance(Node& node, Turns& turns, float seconds);  // returns true at its end
    void Stop() { m_stopped = true; }                       // also when called by one of its own calls
    bool IsStopped() const { return m_stopped; }
    uint64_t Round() const { return m_round; }  // the round in which it began

private:
    struct Scope;

    // The progress of one recipe. Each Advance subtracts the time that it uses from the seconds, and returns whether it
    // is done.
    struct Progress {
        explicit Progress(const Action::Recipe& of);

        void Rewind();
        bool Advance(const Scope& scope, double& seconds);
        bool AdvanceOver(const Scope& scope, double& seconds);
        bool AdvanceChange(const Scope& scope, double& seconds);
        bool AdvanceSequence(const Scope& scope, double& seconds);
        bool AdvanceForever(const Scope& scope, double& seconds);
        bool AdvanceTogether(const Scope& scope, double& seconds);
        bool AdvanceEased(const Scope& scope, double& seconds);
        bool Spend(double& seconds);
        float Share() const;

        const Action::Recipe* recipe;
        std::vector<Progress> parts;
        double elapsed = 0;
        size_t partsDone = 0;
        Vec2 from;
        Vec2 last;  // the value that it set last
        uint32_t turn = 0;
        bool begun = false;
        bool done = false;
    };

    const Action m_action;
    Progress m_progress;
    const uint64_t m_round;
    bool m_stopped = false;
};

}  // namespace engine
