#pragma once

#include <string>

namespace engine {

// How a host plays sound: one piece of music and any number of effects. The paths are those of existing files. A file
// that can't be played stays silent.
class AudioDevice {
public:
    virtual ~AudioDevice() = default;

    virtual void PlayMusic(const std::string& path, bool loop) = 0;  // replaces the former music
    virtual void StopMusic() = 0;
    virtual void PlayEffect(const std::string& path, bool loop) = 0;
    virtual void StopEffects() = 0;
    virtual void SetPaused(bool paused) = 0;  // both music and effects
};

}  // namespace engine
