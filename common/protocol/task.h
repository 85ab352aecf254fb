#pragma once

#include <cstdint>
#include <vector>

#include "common/systems/task/user_task.h"
#include "common/world/message.h"

// The messages of the game system "task". A task is named by its id.

inline constexpr char kTaskSystemName[] = "task";

// All tasks of the player, read into the player's record. They run to the end of the packet.
using STasks = Form<&CUserTask::Serialize>;

// The progress of one task. Its reader must know the task's row before.
using STaskProgress = Form<&SUserTaskInfo::Serialize>;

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

namespace s2c_task {
template <class... Fields>
using Message = SystemMessage<kTaskSystemName, Fields...>;

constexpr Message<STasks> kUpdate{101};
constexpr Message<uint16_t, STaskProgress> kUpdateOne{102};  // task
constexpr Message<uint16_t> kAccepted{103};                  // task
constexpr Message<uint16_t> kFinished{104};                  // task; 0 for a refusal
constexpr Message<std::vector<uint16_t>> kCancelled{105};    // tasks
constexpr Message<uint16_t> kFastFinished{106};              // task
constexpr Message<SFinishedTasks> kOneKeyFinished{107};
}  // namespace s2c_task

namespace c2s_task {
template <class... Fields>
using Request = SystemRequest<kTaskSystemName, Fields...>;

constexpr Request<uint16_t> kAccept{101};  // task
constexpr Request<STimedTasks> kReportTimed{102};
constexpr Request<uint16_t> kFinish{103, s2c_task::kFinished};  // task
constexpr Request<uint16_t> kFast{104};                         // task
constexpr Request<> kOneKeyFinish{105};
}  // namespace c2s_task
