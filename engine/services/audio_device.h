#pragma once

#include <string>

namespace engine {

// What a host plays sound with: one piece of music and any number of effects. Paths are those of files that exist;
// one that cannot be played stays silent.
class AudioDevice {
public:
    virtual ~AudioDevice() = default;

    virtual void PlayMusic(const std::string& path, bool loop) = 0;  // in place of the former
    virtual void StopMusic() = 0;
    virtual void PlayEffect(const std::string& path, bool loop) = 0;
    virtual void StopEffects() = 0;
    virtual void SetPaused(bool paused) = 0;  // music and effects
};

}  // namespace engine
