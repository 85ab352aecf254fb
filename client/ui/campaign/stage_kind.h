#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "common/systems/campaign/battle_system.h"

// What the stage window does in another way for a mode that plays on stages of its own:
//
//     const RegisterStageKind places(kDiffExplore, [](SStageKind& kind) {
//         kind.start = ChooseExploreLineUp;
//     });
//
// An empty rule leaves it as in the campaign.
struct SStageKind {
    std::function<std::vector<int32_t>(const SNodeInfo&)> drops;  // items; empty for what the stage's table says
    std::function<int(int tableLevel, const SNodeInfo&)> enemyLevel;
    std::function<int(const SNodeInfo&)> playsLeft;  // that can be swept today; below 0 where that is never possible
    std::function<EBattleError(int32_t stageId, int count)> sweep;
    std::function<bool(const SNodeInfo&)> start;  // false, and he has been told why, when he cannot begin
};

const SStageKind& StageKindOf(int32_t diff);

// For as long as it lives.
class RegisterStageKind {
public:
    RegisterStageKind(int32_t diff, const std::function<void(SStageKind&)>& describe);
    ~RegisterStageKind();
    RegisterStageKind(const RegisterStageKind&) = delete;
    RegisterStageKind& operator=(const RegisterStageKind&) = delete;

private:
    const int32_t m_diff;
};
