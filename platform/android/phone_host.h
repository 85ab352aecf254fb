#pragma once

#include <string>

#include "engine/host/host.h"
#include "engine/services/audio_device.h"

namespace platform {

// The phone as the engine's host. Keyboard, message box and sound are calls to the Java part.
class PhoneHost : public engine::Host, private engine::AudioDevice {
public:
    struct Folders {
        std::string assets;
        std::string writable;
        std::string keys;
    };

    explicit PhoneHost(Folders folders) : m_folders(std::move(folders)) {}

private:
    std::string AssetFolder() const override { return m_folders.assets; }
    std::string WritableFolder() const override { return m_folders.writable; }
    std::string PrivateFolder() const override { return m_folders.keys; }
    engine::AudioDevice* Speaker() override { return this; }
    void ShowKeyboard(engine::Keyboard keyboard) override;
    void HideKeyboard() override;
    void ShowMessage(const std::string& message, const std::string& title) override;

    void PlayMusic(const std::string& path, bool loop) override;
    void StopMusic() override;
    void PlayEffect(const std::string& path, bool loop) override;
    void StopEffects() override;
    void SetPaused(bool paused) override;

    const Folders m_folders;
};

}  // namespace platform
