/*
 * Plays music and effects through SDL_mixer without making the caller wait. Each request becomes a
 * job for one worker thread, which alone touches the loaded sounds while it runs, so they need no
 * lock. Failures show up in the log and not in a result. The destructor first ends the worker and
 * then frees the sounds itself.
 */
#include "desktop/speaker.h"

#include <SDL.h>

#include "qo_lib/log.h"

namespace desktop {
namespace {

constexpr int kSamplesASecond = 44100;
constexpr int kStereo = 2;
// 1024 samples at 44100 a second are about 23 ms, which is roughly how late a sound may start.
constexpr int kBufferSamples = 1024;
constexpr int kEffectsAtOnce = 32;
constexpr int kAnyChannel = -1;
constexpr int kEndless = -1;
constexpr int kFadeMs = 80;  // a sound that is cut off would click

void LogUnplayable(const std::string& path) {
    qo_lib::qoLog().Warning("%s cannot be played: %s", path.c_str(), Mix_GetError());
}

}  // namespace

std::unique_ptr<Speaker> Speaker::Open() {
    if (Mix_OpenAudio(kSamplesASecond, MIX_DEFAULT_FORMAT, kStereo, kBufferSamples) != 0) {
        qo_lib::qoLog().Notice("There is no sound: %s", Mix_GetError());
        return nullptr;
    }
    Mix_AllocateChannels(kEffectsAtOnce);
    return std::unique_ptr<Speaker>(new Speaker);
}

Speaker::~Speaker() {
    m_worker.Post(SDL_TLSCleanup);  // frees what SDL keeps for a thread that it has not made
    m_worker.Await();
    m_worker.Stop();
    // The sounds have to be freed while the mixer is still open, and only after the worker has
    // stopped using them.
    m_music.reset();
    m_effects.clear();
    Mix_CloseAudio();
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Speaker::PlayMusic(const std::string& path, bool loop) {
    // The path is copied, since the job runs after the caller has returned. The new music is
    // loaded before the old one is freed, and if loading fails the old one ends all the same.
    m_worker.Post([this, path, loop] {
        m_music.reset(Mix_LoadMUS(path.c_str()));
        if (!m_music || Mix_FadeInMusic(m_music.get(), loop ? kEndless : 1, kFadeMs) != 0) LogUnplayable(path);
    });
}

void Speaker::StopMusic() {
    m_worker.Post([this] { m_music.reset(); });
}

void Speaker::PlayEffect(const std::string& path, bool loop) {
    m_worker.Post([this, path, loop] {
        // A file that fails to load keeps its null entry, so it is logged once and not read again.
        const auto [entry, isNew] = m_effects.try_emplace(path);
        if (isNew) {
            entry->second.reset(Mix_LoadWAV(path.c_str()));
            if (!entry->second) LogUnplayable(path);
        }
        // Effects count repeats and music counts plays, so 0 here and 1 there both mean once. When
        // all 32 channels are busy, the effect is dropped without a word.
        if (entry->second) Mix_PlayChannel(kAnyChannel, entry->second.get(), loop ? kEndless : 0);
    });
}

void Speaker::StopEffects() {
    m_worker.Post([] { Mix_FadeOutChannel(kAnyChannel, kFadeMs); });
}

void Speaker::SetPaused(bool paused) {
    m_worker.Post([paused] {
        if (paused) {
            Mix_PauseMusic();
            Mix_Pause(kAnyChannel);
        } else {
            Mix_ResumeMusic();
            Mix_Resume(kAnyChannel);
        }
    });
}

}  // namespace desktop
