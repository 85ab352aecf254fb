#pragma once

#include <string>

// One piece of music and any number of effects, by the names of their files; for the engine's thread. An empty name
// stays silent, and so does a missing or empty file, which is logged.
namespace engine {

class AudioDevice;

void PlayMusic(const std::string& name, bool loop = true);  // the former ends, also when this one stays silent
void StopMusic();
void PlayEffect(const std::string& name, bool loop = false);  // asked for again in the same frame, it sounds once
void StopEffects();

// Music and effects; the engine calls it when it pauses and resumes. Saying the same twice changes nothing.
void SetAudioPaused(bool paused);

// The engine's own calls in each frame, and when it starts and ends. The device is borrowed, and may be null.
void BeginAudioFrame();
void OpenAudio(AudioDevice* device);
void CloseAudio();

}  // namespace engine
