/*
 * Finds the file behind each requested sound and hands its path to the current device. The device,
 * the pause flag and the effects begun in this frame share one state, which OpenAudio fills and
 * CloseAudio empties. Without a device nothing is played.
 */
#include "engine/services/audio.h"

#include <filesystem>
#include <set>
#include <utility>

#include "engine/base/lasting.h"
#include "engine/services/audio_device.h"
#include "engine/services/files.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

struct Audio {
    AudioDevice* device = nullptr;
    bool paused = false;
    std::set<std::string> effectsOfFrame;
};

AudioDevice* Device() {
    return Lasting<Audio>().device;
}

// Empty when there is nothing to play.
std::string SoundPath(const std::string& name) {
    if (name.empty()) return {};
    const std::string path = FullPath(name);
    std::error_code error;
    // On failure file_size returns the largest number, not 0, so the error must be checked too. A
    // name that FullPath didn't find arrives here as an empty path and fails the same way.
    if (std::filesystem::file_size(path, error) != 0 && !error) return path;
    qo_lib::qoLog().Warning("there is no sound \"%s\"", name.c_str());
    return {};
}

}  // namespace

void PlayMusic(const std::string& name, bool loop) {
    const std::string path = SoundPath(name);
    if (path.empty()) return StopMusic();
    if (Device()) Device()->PlayMusic(path, loop);
}

void StopMusic() {
    if (Device()) Device()->StopMusic();
}

void PlayEffect(const std::string& name, bool loop) {
    const std::string path = SoundPath(name);
    if (path.empty() || !Device()) return;
    // A path enters the set once until BeginAudioFrame clears it; looping requests neither consult
    // nor enter it.
    if (loop || Lasting<Audio>().effectsOfFrame.insert(path).second) Device()->PlayEffect(path, loop);
}

void StopEffects() {
    if (Device()) Device()->StopEffects();
}

void SetAudioPaused(bool paused) {
    if (std::exchange(Lasting<Audio>().paused, paused) != paused && Device()) Device()->SetPaused(paused);
}

void BeginAudioFrame() {
    Lasting<Audio>().effectsOfFrame.clear();
}

void OpenAudio(AudioDevice* device) {
    Lasting<Audio>() = {device, false, {}};
}

void CloseAudio() {
    // These calls still need the device, so the state is reset last.
    StopMusic();
    StopEffects();
    SetAudioPaused(false);  // the device may be used by another engine
    Lasting<Audio>() = {};
}

}  // namespace engine
