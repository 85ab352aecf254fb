#pragma once

namespace engine {
class Node;
}
struct STaskInfo;

// The popup with the rewards of a task that has just been completed. It arrives before the rewards themselves, so it
// can distinguish a new hero from one who becomes soul stones.
void ShowTaskReward(engine::Node& parent, const STaskInfo& task);
