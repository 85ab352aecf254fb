/*
 * Reads the challenge's targets from a script and finds the player's next one, or the one that a
 * stage belongs to.
 */
#include "common/systems/challenge/challenge_rules.h"

#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"

bool GetKUSOInfo(int index, SKUSO_Info& info) {
    int number = 0;
    int stageId = 0;
    const char* text = nullptr;
    // The script counts from 1, so index 0 asks for target 1.
    if (!CallScript("GetKUSOInfo GetKusoInfo script error: %s", "GetKusoInfo", "i:iis", index + 1, &number, &stageId,
                    &text)) {
        return false;
    }
    info = {static_cast<uint8_t>(index), static_cast<uint8_t>(number), stageId, text ? text : ""};
    return true;
}

int CurrentTarget(const CGameUser& user) {
    int target = 0;
    while (target < kKusoTargets && user.IsKUSOFinished(static_cast<uint8_t>(target))) ++target;
    return target;
}

// An id below 1 ends the loop before any script call, and a target whose script fails is passed
// over.
std::optional<int> TargetOf(int32_t stageId) {
    for (int target = 0; stageId > 0 && target < kKusoTargets; ++target) {
        SKUSO_Info info;
        if (GetKUSOInfo(target, info) && info.stageId == stageId) return target;
    }
    return std::nullopt;
}
