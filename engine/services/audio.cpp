#include "engine/services/audio.h"

#include <filesystem>
#include <utility>

#include "engine/base/lasting.h"
#include "engine/services/audio_device.h"
#include "engine/services/files.h"

namespace engine {
namespace {

struct Audio {
    AudioDevice* device = nullptr;
    bool paused = false;
};

AudioDevice* Device() {
    return Lasting<Audio>().device;
}

// Empty when there is nothing to play.
std::string SoundPath(const std::string& name) {
    const std::string path = FullPath(name);
    std::error_code error;
    return std::filesystem::file_size(path, error) != 0 && !error ? path : std::string();
}

}  // namespace

void PlayMusic(const std::string& name, bool loop) {
    if (!Device()) return;
    const std::string path = SoundPath(name);
    if (path.empty()) return StopMusic();
    Device()->PlayMusic(path, loop);
}

void StopMusic() {
    if (Device()) Device()->StopMusic();
}

void PlayEffect(const std::string& name, bool loop) {
    if (!Device()) return;
    if (const std::string path = SoundPath(name); !path.empty()) Device()->PlayEffect(path, loop);
}

void StopEffects() {
    if (Device()) Device()->StopEffects();
}

void SetAudioPaused(bool paused) {
    if (std::exchange(Lasting<Audio>().paused, paused) != paused && Device()) Device()->SetPaused(paused);
}

void OpenAudio(AudioDevice* device) {
    Lasting<Audio>() = {device};
}

void CloseAudio() {
    StopMusic();
    StopEffects();
    SetAudioPaused(false);  // the device may serve another engine
    Lasting<Audio>() = {};
}

}  // namespace engine
