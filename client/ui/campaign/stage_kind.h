#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "common/systems/campaign/battle_system.h"

// How the stage window differs for a mode that plays on its own stages:
//
//     const RegisterStageKind places(kDiffExplore, [](SStageKind& kind) {
//         kind.start = ChooseExploreLineUp;
//     });
//
// An empty rule keeps the behaviour of the campaign.
struct SStageKind {
    std::function<std::vector<int32_t>(const SNodeInfo&)> drops;  // items; empty for what the stage's table says
    std::function<int(int tableLevel, const SNodeInfo&)> enemyLevel;
    std::function<int(const SNodeInfo&)> playsLeft;  // that can be swept today; below 0 where that is never possible
    std::function<EBattleError(int32_t stageId, int count)> sweep;
    std::function<bool(const SNodeInfo&)> start;  // false, with a message for the player, when it can't begin
};

const SStageKind& StageKindOf(int32_t diff);

// Valid while this object exists.
class RegisterStageKind {
public:
    RegisterStageKind(int32_t diff, const std::function<void(SStageKind&)>& describe);
    ~RegisterStageKind();
    RegisterStageKind(const RegisterStageKind&) = delete;
    RegisterStageKind& operator=(const RegisterStageKind&) = delete;

private:
    const int32_t m_diff;
};
