/*
 * Plays sounds through a device that writes down each call it gets, and compares the list with
 * what should have reached the loudspeaker. The engine in between decides what gets through: it
 * checks files, drops repeated effects and follows pauses.
 */
#include "engine/services/audio.h"

#include "engine/services/audio_device.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

using Texts = std::vector<std::string>;

struct Speaker : AudioDevice {
    void PlayMusic(const std::string& path, bool loop) override { heard.push_back("music " + path + Mark(loop)); }
    void StopMusic() override { heard.push_back("no music"); }
    void PlayEffect(const std::string& path, bool loop) override { heard.push_back("effect " + path + Mark(loop)); }
    void StopEffects() override { heard.push_back("no effects"); }
    void SetPaused(bool paused) override { heard.push_back(paused ? "paused" : "resumed"); }
    static const char* Mark(bool loop) { return loop ? " looped" : ""; }

    Texts heard;
};

class AudioTest : public testing::Test {
protected:
    TemporaryFolder folder;
    Speaker speaker;
    const std::string tune = folder.Write("tune.ogg", "sound");
    // Declared last, since it uses the folder and the speaker and must end before them. It is
    // optional so that a test can end the engine early.
    std::optional<Headless> host{std::in_place, folder.Path(), folder.Path("writable"), Size{96, 64}, &speaker};
};

TEST_F(AudioTest, OnlyAFileWithContentIsPlayed) {
    PlayMusic("tune.ogg");
    PlayEffect("tune.ogg");
    PlayEffect("tune.ogg");
    // Music loops, an effect does not, and the second hit in the same frame is dropped.
    EXPECT_EQ(speaker.heard, (Texts{"music " + tune + " looped", "effect " + tune})) << "five hits at once are one";
    host->Frames(1);
    PlayEffect("tune.ogg");
    EXPECT_EQ(speaker.heard.size(), 3u);

    folder.Write("empty.ogg", "");
    for (const char* name : {"", "missing.ogg", "empty.ogg"}) {
        speaker.heard.clear();
        PlayMusic(name);
        PlayEffect(name);
        // A tune that cannot be played still silences the one before it.
        EXPECT_EQ(speaker.heard, Texts{"no music"}) << name;
    }
}

TEST_F(AudioTest, SoundPausesAndEndsWithTheEngine) {
    host->GetEngine().Pause();
    SetAudioPaused(true);
    host->GetEngine().Resume();
    host.reset();
    // Comes after the engine's end, so it must leave no trace. The second request to pause adds no
    // entry either.
    PlayMusic("tune.ogg");
    EXPECT_EQ(speaker.heard, (Texts{"paused", "resumed", "no music", "no effects"}));
}

}  // namespace
