/*
 * Drives the desktop window and speaker through SDL without a screen or a sound device. The input
 * tests queue their events first and then call Run, which plays them to a Listener; the closing
 * Escape makes it quit, and what it heard is compared as text. The sound test asks SDL_mixer
 * directly what is playing, and the last test feeds senseless arguments to ReadOptions.
 */
#include <gtest/gtest.h>

#include "desktop/window.h"
#include "engine/host/screen.h"
#include "engine/tree/scene.h"
#include "tests/qo_lib/temporary_folder.h"

using namespace engine;

namespace {

// Writes down what it hears, and quits at the Back key.
class Listener : public App {
public:
    // Keeps a reference, so the string must outlive the app that Run takes over.
    explicit Listener(std::string& heard) : m_heard(heard) {}

    bool onLaunched() override {
        SetDesignSize({800, 400});
        const auto scene = create<Scene>();
        TouchListener& touches = scene->ListenToTouches();
        touches.moved = [this](Touch& touch) { Note("moved", touch.point); };
        touches.ended = [this](Touch& touch) { Note("ended, from", touch.start); };
        scene->ListenToKeys([](Key key, bool pressed) {
            if (key == Key::kBack && pressed) Quit();
        });
        // If the Back key is lost, this ends the run with a failure, where the test would
        // otherwise hang.
        scene->After(5, [] {
            ADD_FAILURE() << "the key never came";
            Quit();
        });
        ShowScene(scene);
        return true;
    }

private:
    void Note(const char* what, Vec2 point) {
        m_heard +=
            what + (" " + std::to_string(std::lround(point.x)) + " " + std::to_string(std::lround(point.y)) + "; ");
    }

    std::string& m_heard;
};

void PushButton(Uint8 button, bool down, int x, int y) {
    SDL_Event event{};
    event.type = down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
    event.button.button = button;
    event.button.state = down ? SDL_PRESSED : SDL_RELEASED;
    event.button.x = x;
    event.button.y = y;
    SDL_PushEvent(&event);
}

void PushMotion(Uint32 buttons, int x, int y) {
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.state = buttons;
    event.motion.x = x;
    event.motion.y = y;
    SDL_PushEvent(&event);
}

void PushKey(SDL_Keycode code) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.state = SDL_PRESSED;
    event.key.keysym.sym = code;
    SDL_PushEvent(&event);
}

std::string OneSecondOfSound() {
    const char head[] = "RIFF\x64\x1f\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\x40\x1f\0\0";
    // The explicit length keeps the null bytes inside the header, at which a conversion from a
    // plain pointer would stop; the - 1 drops the literal's own terminator.
    return std::string(head, sizeof head - 1) + std::string(8000, 'x');
}

class DesktopTest : public testing::Test {
protected:
    // SDL reads these variables when video and audio are opened, so they must be set before a test
    // opens a window or speaker.
    DesktopTest() {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
    }

    TemporaryFolder folder;
};

}  // namespace

TEST_F(DesktopTest, TheLeftButtonIsAFingerAndEscapeIsBack) {
    const auto options = desktop::ReadOptions({"--size", "400x400", "--data", folder.Path()});
    ASSERT_TRUE(options);
    const auto window = desktop::Window::Open(*options);
    ASSERT_TRUE(window);

    PushButton(SDL_BUTTON_RIGHT, true, 1, 1);
    PushButton(SDL_BUTTON_RIGHT, false, 1, 1);
    PushMotion(0, 5, 5);
    PushButton(SDL_BUTTON_LEFT, true, 100, 100);
    PushMotion(SDL_BUTTON_LMASK, 200, 350);
    PushButton(SDL_BUTTON_LEFT, false, 200, 350);
    PushKey(SDLK_ESCAPE);
    std::string heard;
    EXPECT_TRUE(window->Run(std::make_unique<Listener>(heard)));
    // The design of 800 x 400 fills the 400 x 400 window, so x doubles, and y counts from the
    // bottom: (200, 350) becomes (400, 50) and the start (100, 100) becomes (200, 300). The right
    // button and the motion without a button leave no trace.
    EXPECT_EQ(heard, "moved 400 50; ended, from 200 300; ");
}

TEST_F(DesktopTest, AResizedWindowKeepsThePicturesShapeAndTheBarsTakeNoTouch) {
    const auto options = desktop::ReadOptions({"--size", "400x400", "--data", folder.Path()});
    ASSERT_TRUE(options);
    const auto window = desktop::Window::Open(*options);
    ASSERT_TRUE(window);
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 800, 200);  // the picture is 200 x 200, from 300 on

    // 100 lies in the left bar, 350 within the picture.
    for (const int x : {100, 350}) {
        PushButton(SDL_BUTTON_LEFT, true, x, 50);
        PushButton(SDL_BUTTON_LEFT, false, x, 50);
    }
    PushKey(SDLK_ESCAPE);
    std::string heard;
    EXPECT_TRUE(window->Run(std::make_unique<Listener>(heard)));
    // The picture is scaled by 4 across and 2 down: (350 - 300) * 4 = 200 and 400 - 50 * 2 = 300.
    EXPECT_EQ(heard, "ended, from 200 300; ");
}

TEST_F(DesktopTest, SoundPlaysPausesAndStaysSilentForADamagedFile) {
    const auto speaker = desktop::Speaker::Open();
    ASSERT_TRUE(speaker);
    const std::string sound = folder.Write("sound.wav", OneSecondOfSound());
    const std::string damaged = folder.Write("damaged.wav", "RIFF and no more");

    speaker->PlayMusic(sound, true);
    for (const std::string& path : {sound, damaged, sound}) speaker->PlayEffect(path, true);
    speaker->Await();
    EXPECT_TRUE(Mix_PlayingMusic());
    // -1 asks about all channels together; of the three effects the damaged one takes none.
    EXPECT_EQ(Mix_Playing(-1), 2);
    speaker->SetPaused(true);
    speaker->Await();
    EXPECT_TRUE(Mix_PausedMusic());
    EXPECT_EQ(Mix_Paused(-1), 2);

    speaker->SetPaused(false);
    // The damaged piece still ends the one before it, so that no music is left.
    speaker->PlayMusic(damaged, true);
    speaker->StopEffects();
    speaker->Await();
    EXPECT_FALSE(Mix_PlayingMusic());
    // Waits up to 100 times 10 ms, about a second, for the fading to finish.
    for (int tries = 0; tries < 100 && Mix_Playing(-1) != 0; ++tries) SDL_Delay(10);  // they fade
    EXPECT_EQ(Mix_Playing(-1), 0);
}

TEST(DesktopOptions, SenselessArgumentsAreRefused) {
    // The cases cover a missing or empty value, sizes of zero, of three factors or too large,
    // words that are no option, and an unknown language.
    const std::vector<std::string> cases[] = {
        {"--size"},     {"--size", "0x0"}, {"--size", "960x640x2"},  {"--size", "99999x640"},
        {"--data", ""}, {"fly", "away"},   {"--language", "elvish"},
    };
    for (const auto& arguments : cases) EXPECT_FALSE(desktop::ReadOptions(arguments)) << arguments.back();
}
