#pragma once

#include <functional>
#include <string>

#include "engine/pictures/frame.h"

// Picture files, found through the search paths. A file is read only once while somebody uses it.
namespace engine {

// Null, with a log line, when the file can't be read. Its pixels are decoded when it is first drawn.
Ref<Texture> LoadTexture(const std::string& file);
Frame LoadPicture(const std::string& file);  // the whole file as a frame

// Decodes on another thread and keeps the texture until it is forgotten. "done" is called exactly once, on the engine's
// thread and never during this call. It gets null when the file can't be read.
void LoadTextureInBackground(const std::string& file, std::function<void(Texture*)> done);
void AwaitBackgroundTextures();                // so that the next frame completes all of them
void ReleaseTexture(const std::string& file);  // stops keeping it; it stays loaded while somebody uses it

// The next load reads the file again. Nodes that use the texture keep it.
void ForgetTexture(const std::string& file);
void ForgetTextures();

// Called by the engine when it ends: waits for the other thread, drops pending callbacks and forgets everything.
void CloseTextures();

}  // namespace engine
