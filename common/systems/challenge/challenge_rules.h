#pragma once

#include <cstdint>
#include <optional>
#include <string>

class CGameUser;

// The time-limited challenge: five targets, each a stage, to be beaten one after the other.

constexpr int kKusoTargets = 5;

struct SKUSO_Info {
    uint8_t index = 0;   // from 0
    uint8_t number = 5;  // shown: the level that suits it
    int32_t stageId = 0;
    std::string text;  // in the player's language
};

bool GetKUSOInfo(int index, SKUSO_Info& info);  // false, and nothing has changed, when the script fails

int CurrentTarget(const CGameUser& user);      // the first that is not beaten; kKusoTargets when all are
std::optional<int> TargetOf(int32_t stageId);  // nothing for a stage of the other modes
