#pragma once

#include <map>
#include <memory>
#include <string>

#include <SDL_mixer.h>

#include "engine/services/audio_device.h"

namespace desktop {

// The desk's sound output. An effect is decoded at its first use and kept; music is streamed.
class Speaker : public engine::AudioDevice {
public:
    static std::unique_ptr<Speaker> Open();  // null on a machine without sound
    ~Speaker() override;

    void PlayMusic(const std::string& path, bool loop) override;
    void StopMusic() override;
    void PlayEffect(const std::string& path, bool loop) override;
    void StopEffects() override;
    void SetPaused(bool paused) override;

private:
    Speaker() = default;

    struct Free {
        void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
        void operator()(Mix_Chunk* effect) const { Mix_FreeChunk(effect); }
    };

    std::unique_ptr<Mix_Music, Free> m_music;
    std::map<std::string, std::unique_ptr<Mix_Chunk, Free>> m_effects;  // null: a file that cannot be played
};

}  // namespace desktop
