#pragma once

#include <functional>

namespace engine {

// From any thread: runs the call on the engine's thread at the start of the next frame, in the order of posting.
void PostToMainThread(std::function<void()> call);

// Called by the engine only. Calls that are posted while the queue runs wait for the next frame.
void RunMainThreadQueue();
void ClearMainThreadQueue();

}  // namespace engine
