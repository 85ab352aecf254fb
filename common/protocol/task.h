#pragma once

#include <cstdint>
#include <vector>

#include "common/world/wire.h"

// The commands of the game system "task".

constexpr char kTaskSystemName[] = "task";

namespace c2s_task {
enum Id : int16_t {
    kAccept = 101,       // uint16 task id
    kReportTimed = 102,  // STimedTasks
    kFinish = 103,       // uint16 task id
    kFast = 104,         // uint16 task id
    kOneKeyFinish = 105,
};
constexpr const char* SystemOf(Id) {
    return kTaskSystemName;
}
}  // namespace c2s_task

namespace s2c_task {
enum Id : int16_t {
    kUpdate = 101,          // the net form of CUserTask, to the end of the packet
    kUpdateOne = 102,       // uint16 task id, SUserTaskInfo
    kAccepted = 103,        // uint16 task id
    kFinished = 104,        // uint16 task id; 0 for a refusal
    kCancelled = 105,       // a list of uint16 task ids
    kFastFinished = 106,    // uint16 task id
    kOneKeyFinished = 107,  // SFinishedTasks
};
constexpr const char* SystemOf(Id) {
    return kTaskSystemName;
}
}  // namespace s2c_task

// Tasks with a time limit: those for which it is too late, and those whose targets have been met.
struct STimedTasks {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << expired << met).IsError(); }

    std::vector<uint16_t> expired;
    std::vector<uint16_t> met;
};

struct SFinishedTasks {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << taskIds << newHeroes).IsError(); }

    std::vector<int32_t> taskIds;
    std::vector<int32_t> newHeroes;  // the reward codes of the heroes that the player didn't have before
};
