#pragma once

#include <string>

// One piece of music and any number of effects, by their file names, for the engine's thread. An empty name stays
// silent. So does a missing or empty file, which is logged.
namespace engine {

class AudioDevice;

void PlayMusic(const std::string& name, bool loop = true);  // ends the former music, even when this one stays silent
void StopMusic();
// plays once when asked for several times in the same frame
void PlayEffect(const std::string& name, bool loop = false);
void StopEffects();

// Pauses and resumes music and effects. The engine calls it. Calling it twice changes nothing.
void SetAudioPaused(bool paused);

// Called by the engine in each frame, when it starts and when it ends. The device is borrowed and may be null.
void BeginAudioFrame();
void OpenAudio(AudioDevice* device);
void CloseAudio();

}  // namespace engine
