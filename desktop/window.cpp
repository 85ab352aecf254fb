/*
 * Runs the engine in an SDL window with an OpenGL ES 2 context, and turns SDL's events into
 * touches, keys and text. Open sets everything up or gives null, and Run then polls events, steps
 * the game and draws it in a single loop until the engine has quit. Drawing and mouse input both
 * depend on Picture, the centred area that keeps the configured shape, so they agree after any
 * change of size. The minimised state is shared too: window events set it and pause or resume the
 * game, and the loop doesn't draw while it lasts.
 */
#include "desktop/window.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <thread>

#include "engine/tree/clock.h"
#include "qo_lib/log.h"

namespace desktop {
namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<float>;
using engine::Key;
using engine::TouchPhase;

constexpr const char* kTitle = "Tolvarne";
constexpr int kMouseFinger = 0;

// The last column tells whether a key that is held down goes on counting. Backspace and Tab
// repeat, while Back and Enter act once for each press.
const struct {
    SDL_Keycode code;
    Key key;
    bool repeats;
} kKeys[] = {
    {SDLK_ESCAPE, Key::kBack, false},  {SDLK_BACKSPACE, Key::kBackspace, true}, {SDLK_TAB, Key::kTab, true},
    {SDLK_RETURN, Key::kEnter, false}, {SDLK_KP_ENTER, Key::kEnter, false},
};

// Without a display, SDL opens an invisible window, and the program would seem to hang.
bool HasDisplay() {
    const auto isSet = [](const char* name) { return std::getenv(name) && *std::getenv(name); };
    return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY") || isSet("SDL_VIDEODRIVER");
}

// Call this only after SDL_Init has succeeded, since there is no driver name before that. An
// invisible driver is accepted if the environment asks for one, but not if SDL has fallen back on
// it by itself.
bool IsSeenByNobody() {
    const std::string driver = SDL_GetCurrentVideoDriver();
    return !std::getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy");
}

void HandleKey(const SDL_KeyboardEvent& stroke, engine::Engine& game) {
    for (const auto& row : kKeys) {
        // Releases don't carry the repeat flag, so a held Enter gives one press and one release,
        // and the strokes between them are dropped.
        if (row.code != stroke.keysym.sym || (stroke.repeat && !row.repeats)) continue;
        const bool backwards = row.key == Key::kTab && (stroke.keysym.mod & KMOD_SHIFT);
        game.PressKey(backwards ? Key::kShiftTab : row.key, stroke.state == SDL_PRESSED);
    }
}

}  // namespace

std::unique_ptr<Window> Window::Open(const Options& options) {
    if (!HasDisplay()) return nullptr;

    // Made before SDL starts, so that on every later failure its destructor releases whatever
    // exists by then.
    std::unique_ptr<Window> made(new Window(options));
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    if (SDL_Init(SDL_INIT_VIDEO) == 0 && !IsSeenByNobody()) {
        // These attributes only affect windows created after them, so they must come before
        // SDL_CreateWindow.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        made->m_window =
            SDL_CreateWindow(kTitle, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                             static_cast<int>(options.pixels.width), static_cast<int>(options.pixels.height),
                             SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    }
    if (made->m_window) made->m_context = SDL_GL_CreateContext(made->m_window);
    // Covers each failure above, since without SDL or a window there is no context either.
    if (!made->m_context) {
        qo_lib::qoLog().Warning("No window can be opened. %s", SDL_GetError());
        return nullptr;
    }
    // SDL may begin with text input switched on. It is stopped until the game asks for the
    // keyboard, or keys would arrive as text with no box open.
    SDL_StopTextInput();
    made->m_speaker = desktop::Speaker::Open();
    return made;
}

// The speaker goes first and SDL last, because sound and window must not outlive the library, and
// the context is deleted before its window. The null checks are for a window that Open couldn't
// finish.
Window::~Window() {
    m_speaker.reset();
    if (m_context) SDL_GL_DeleteContext(m_context);
    if (m_window) SDL_DestroyWindow(m_window);
    SDL_Quit();
}

bool Window::Run(std::unique_ptr<engine::App> app) {
    // Local to this method, so the engine is gone before the destructor deletes the GL context.
    engine::Engine game(*this, Picture().GetSize());
    game.SurfaceIsNew(Picture().GetSize());
    if (!game.Launch(std::move(app))) return false;

    Clock::time_point last = Clock::now();
    Clock::time_point due = last;
    while (!game.HasQuit()) {
        for (SDL_Event event; SDL_PollEvent(&event);) Handle(event, game);

        const Clock::time_point now = Clock::now();
        // The game moves by the time that has really passed, so a slow frame is followed by a
        // longer step.
        game.Step(Seconds(now - last).count());
        last = now;
        if (!m_minimised) {
            game.Draw(Picture().At(engine::kBottomLeft));
            SDL_GL_SwapWindow(m_window);
        }
        // Frames keep their rhythm, but a late one isn't followed by a burst.
        due += std::chrono::duration_cast<Clock::duration>(Seconds(engine::FrameInterval()));
        // With a step of 17 ms, a frame due at 117 ms but ready at 130 moves the due time to 130.
        // The next is then due at 147, and the lost 13 ms aren't caught up.
        due = std::max(due, Clock::now());
        std::this_thread::sleep_until(due);
    }
    return true;
}

void Window::ShowMessage(const std::string& message, const std::string& title) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), message.c_str(), m_window);
}

void Window::Handle(const SDL_Event& event, engine::Engine& game) {
    switch (event.type) {
        case SDL_QUIT:
            // Closing the window goes through the engine's own quit, and Run leaves its loop once
            // the engine reports it.
            engine::Quit();
            break;
        case SDL_WINDOWEVENT:
            HandleChange(event.window, game);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            HandleButton(event.button, game);
            break;
        case SDL_MOUSEMOTION:
            // A finger exists only while it touches, so movement without the left button is
            // ignored.
            if (!(event.motion.state & SDL_BUTTON_LMASK)) break;
            game.TouchAt(TouchPhase::kMoved, kMouseFinger, ToPixel(event.motion.x, event.motion.y));
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            HandleKey(event.key, game);
            break;
        case SDL_TEXTINPUT:
            game.Type(event.text.text);
            break;
    }
}

void Window::HandleChange(const SDL_WindowEvent& change, engine::Engine& game) {
    if (change.event == SDL_WINDOWEVENT_SIZE_CHANGED) game.Resize(Picture().GetSize());

    // Read from the window's flags on each window event and compared with the last state, so Pause
    // and Resume alternate however many events arrive.
    const bool minimised = (SDL_GetWindowFlags(m_window) & SDL_WINDOW_MINIMIZED) != 0;
    if (minimised == m_minimised) return;
    m_minimised = minimised;
    if (minimised) {
        game.Pause();
    } else {
        game.Resume();
    }
}

void Window::HandleButton(const SDL_MouseButtonEvent& button, engine::Engine& game) const {
    if (button.button != SDL_BUTTON_LEFT) return;
    const engine::Vec2 pixel = ToPixel(button.x, button.y);
    // A release is passed on wherever it happens, so a touch that was dragged onto the black bars
    // still ends. A press counts only inside the picture.
    if (button.state != SDL_PRESSED) return game.TouchAt(TouchPhase::kEnded, kMouseFinger, pixel);
    if (engine::Rect::Of(Picture().GetSize()).Contains(pixel)) game.TouchAt(TouchPhase::kBegan, kMouseFinger, pixel);
}

engine::Size Window::Pixels() const {
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

engine::Rect Window::Picture() const {
    const engine::Size room = Pixels();
    const engine::Size shape = m_options.pixels;
    // The smaller ratio lets the whole picture fit. A shape of 960 by 640 in a room of 1280 by 720
    // gets the scale 1.125, which makes 1080 by 720 with bars of 100 pixels on the left and right.
    const float scale = std::min(room.width / shape.width, room.height / shape.height);
    const float width = std::round(shape.width * scale);
    const float height = std::round(shape.height * scale);
    return {std::floor((room.width - width) / 2), std::floor((room.height - height) / 2), width, height};
}

// On a dense screen the mouse counts in points of several pixels each.
engine::Vec2 Window::ToPixel(int x, int y) const {
    int width = 1;
    int height = 1;
    SDL_GetWindowSize(m_window, &width, &height);
    const engine::Vec2 inWindow = Pixels().At({static_cast<float>(x) / width, static_cast<float>(y) / height});
    // Takes off the left bar and the one above the picture. With those bars of 100 pixels at the
    // sides, the window's centre at 640, 360 becomes 540, 360, the centre of the picture.
    return inWindow - engine::Vec2{Picture().x, Pixels().height - Picture().Top()};
}

}  // namespace desktop
