#pragma once

#include <map>
#include <memory>
#include <string>

#include <SDL_mixer.h>

#include "engine/base/worker.h"
#include "engine/services/audio_device.h"

namespace desktop {

// The desk's sound output. An effect is decoded at its first use and kept; music is streamed. All is done on a thread
// of its own, for decoding and the mixer's lock could hold up a frame.
class Speaker : public engine::AudioDevice {
public:
    static std::unique_ptr<Speaker> Open();  // null on a machine without sound
    ~Speaker() override;

    void PlayMusic(const std::string& path, bool loop) override;
    void StopMusic() override;
    void PlayEffect(const std::string& path, bool loop) override;
    void StopEffects() override;
    void SetPaused(bool paused) override;

    void Await() { m_worker.Await(); }  // until everything that was requested is done

private:
    Speaker() = default;

    struct Free {
        void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
        void operator()(Mix_Chunk* effect) const { Mix_FreeChunk(effect); }
    };

    std::unique_ptr<Mix_Music, Free> m_music;
    std::map<std::string, std::unique_ptr<Mix_Chunk, Free>> m_effects;  // null: a file that cannot be played
    engine::Worker m_worker;                                            // the only one to touch the members above
};

}  // namespace desktop
