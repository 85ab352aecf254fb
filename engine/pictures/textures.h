#pragma once

#include <functional>
#include <string>

#include "engine/pictures/frame.h"

// Picture files, found through the search paths. A file is read once for as long as somebody uses it.
namespace engine {

// Null, and a log line, when it cannot be read. Its pixels are decoded when it is first drawn.
Ref<Texture> LoadTexture(const std::string& file);
Frame LoadPicture(const std::string& file);  // the whole file as a frame

// Decodes on another thread and keeps the texture until it is forgotten. Calls done exactly once, on the engine's
// thread and never inside this call; with null when the file cannot be read.
void LoadTextureInBackground(const std::string& file, std::function<void(Texture*)> done);
void AwaitBackgroundTextures();                // so that the next frame completes them all
void ReleaseTexture(const std::string& file);  // not kept any longer: it lives on while somebody uses it

// The next load reads the file again; those who use the texture keep it.
void ForgetTexture(const std::string& file);
void ForgetTextures();

// The engine's own call when it ends: waits for the other thread, drops the calls still owed and forgets everything.
void CloseTextures();

}  // namespace engine
