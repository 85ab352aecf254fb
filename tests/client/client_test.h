#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <optional>
#include <thread>

#include "client/boot/app_start.h"
#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/core/screen_fit.h"
#include "client/ui/framework/shown_texts.h"
#include "common/data/language.h"
#include "engine/host/headless.h"
#include "engine/host/screen.h"
#include "engine/services/audio_device.h"
#include "engine/services/files.h"
#include "engine/tree/scene.h"
#include "platform/java/java_recorder.h"
#include "platform/sdk/channel_stand_in.h"
#include "qo_lib/util.h"
#include "tests/common/test_clock.h"
#include "tests/qo_lib/temporary_folder.h"

constexpr engine::Size kDesignSizes[] = {{1024, 768}, {1136, 640}, {960, 640}};

// A phone on which the game is installed but not started: a headless engine, a clock that stands still, a Java part
// and a speaker that take notes, and no channel SDK. Files that a test writes come before the assets, as an update's.
class ClientTest : public testing::Test {
protected:
    static constexpr uint32_t kFrameMs = 25;

    struct Speaker : engine::AudioDevice {
        void PlayMusic(const std::string& path, bool) override { music = NameOf(path); }
        void StopMusic() override { music.clear(); }
        void PlayEffect(const std::string& path, bool) override { effects.push_back(NameOf(path)); }
        void StopEffects() override { effects.clear(); }
        void SetPaused(bool) override {}
        static std::string NameOf(const std::string& path) { return std::filesystem::path(path).filename(); }

        std::string music;
        std::vector<std::string> effects;
    };

    ClientTest() {
        engine::PutSearchPathFirst(folder.Path("Resource"));
        ViewAutoScale();
        UseSdk(false);
        ViewAutoScale();
    }
    ~ClientTest() override { platform::ResetChannel(); }

    // Starts the client as the launcher does; ExitApp ends it, and so does the end of the test.
    bool StartApp() {
        LoadFonts();
        const bool started = InitApp();
        qo_lib::qoRandomSeed(1);
        return started;
    }

    // The SDK is ready after the next frame.
    static void UseSdk(bool on) {
        SetPluginsMgr(nullptr);
        platform::ResetChannel();
        g_bOpenPlugins = on;
        PluginsMgr()->InitPlugins();
    }

    void WriteFile(const std::string& name, const std::string& content) const {
        const std::string file = "Resource/" + name;
        std::filesystem::create_directories(std::filesystem::path(folder.Path(file)).parent_path());
        folder.Write(file, content);
    }
    void RestoreFile(const std::string& name) const { std::filesystem::remove(folder.Path("Resource/" + name)); }

    // For the next start: SetIni("client_user.ini", "rtt", "open", "true").
    void SetIni(const std::string& file, const std::string& section, const std::string& key,
                const std::string& value) const {
        WriteFile(file, engine::ReadFile(file).value_or("") + "\n[" + section + "]\n" + key + " = " + value + "\n");
    }
    void SetListServerPort(int port) const { SetIni("client_user.ini", "network", "port", std::to_string(port)); }

    // Before the scene is made: one of the design sizes, pixel for pixel, and the language.
    void UseScreen(engine::Size size) {
        host.GetEngine().Resize(size);
        ViewAutoScale();
    }
    static void UseChinese() { saveFontID(2); }

    // With a finger in its middle, after a pause that the hub does not take for a double tap.
    void Tap(const engine::Node& node) {
        const engine::Ref<const engine::Node> alive(&node);
        Pass(625);
        host.Tap(node.ToWorld(node.Middle()));
    }
    bool TapText(const std::string& keyOrText) {  // false when no such text is shown
        Frame();
        const engine::Node* text = FindShownText(*engine::RunningScene(), LanStringFind(keyOrText.c_str()));
        if (text) Tap(*text);
        return text != nullptr;
    }
    static bool Shows(const std::string& keyOrText) {
        return FindShownText(*engine::RunningScene(), LanStringFind(keyOrText.c_str())) != nullptr;
    }

    // For the eye: the screen as NAME-WIDTHxHEIGHT.png in the folder that TOLVARNE_PICTURES names, if it names one.
    void KeepPicture(const std::string& name) {
        const char* pictures = std::getenv("TOLVARNE_PICTURES");
        if (!pictures) return;
        const engine::Image picture = host.Picture();
        std::filesystem::create_directories(pictures);
        engine::SavePng(picture, FormatText("%s/%s-%dx%d.png", pictures, name, picture.width, picture.height));
    }

    // Frames and the clock, together.
    void Pass(uint32_t milliseconds) {
        for (uint32_t passed = 0; passed < milliseconds; passed += kFrameMs) {
            clock.Pass(kFrameMs);
            Frame();
        }
    }

    // Frames while the clock stands still, so that nothing times out however slow sockets and threads are. False when
    // the condition has not come true in many real seconds and many frames: a busy machine grants few in that time.
    bool Await(const std::function<bool()>& condition) {
        constexpr int kFewestFrames = 20'000;
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        for (int frame = 0; !condition(); ++frame) {
            if (frame >= kFewestFrames && std::chrono::steady_clock::now() > limit) return false;
            // The network is ticked in every third frame.
            if (frame % 3 == 0) std::this_thread::sleep_for(std::chrono::microseconds(200));
            Frame();
        }
        return true;
    }

    void Frame() {
        BeforeFrame();
        host.Frames();
    }
    virtual void BeforeFrame() {}  // where a fixture ticks its servers

    void ReleaseServices() { m_services.reset(); }  // for a shell, which has its own

    TestClock clock;
    TemporaryFolder folder;
    platform::JavaRecorder java;
    Speaker speaker;
    engine::Headless host{TOLVARNE_ASSETS, folder.Path(), {960, 640}, &speaker};

private:
    std::optional<CAppServices> m_services{std::in_place};
};
