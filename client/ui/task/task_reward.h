#pragma once

namespace engine {
class Node;
}
struct STaskInfo;

// The popup with what a task brings that has just been handed in. It comes before the rewards themselves, so that it
// can tell a new hero from one who turns into soul stones.
void ShowTaskReward(engine::Node& parent, const STaskInfo& task);
