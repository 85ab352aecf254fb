#pragma once

#include <functional>

namespace engine {

// From any thread: runs the call on the engine's thread at the start of the next frame, in the order of posting.
void PostToMainThread(std::function<void()> call);

// The engine's own calls. What is posted while the queue runs waits for the next time.
void RunMainThreadQueue();
void ClearMainThreadQueue();

}  // namespace engine
