#include "engine/host/engine.h"

#include <optional>

#include "engine/base/inbox.h"
#include "engine/base/lasting.h"
#include "engine/figures/armature.h"
#include "engine/figures/skeleton.h"
#include "engine/host/screen.h"
#include "engine/input/touch_dispatcher.h"
#include "engine/layout/layout.h"
#include "engine/pictures/animations.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/textures.h"
#include "engine/render/canvas.h"
#include "engine/render/renderer.h"
#include "engine/services/audio.h"
#include "engine/services/files.h"
#include "engine/services/main_thread.h"
#include "engine/services/secrets.h"
#include "engine/services/settings.h"
#include "engine/services/signals.h"
#include "engine/text/font.h"
#include "engine/tree/clock.h"
#include "engine/tree/reprieve.h"
#include "engine/tree/stage.h"
#include "engine/tree/ticker.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

// What the Engine empties when it ends, in this order, after the app and the scene are gone.
// clang-format off
void (*const kEmptiedAtEnd[])() = {
    ResetTyping,
    // Caches and services.
    ForgetFonts,
    UnloadAnimations,
    UnloadArmatures,
    ForgetSkeletons,
    CloseSheets,
    CloseTextures,
    ForgetLayouts,
    CloseAudio,
    CloseSecrets,
    [] { Settings().Close(); },
    // These come last, because the threads of the services post to them until they have ended.
    ClearMainThreadQueue,
    ResetClock,
    ResetScreen,
};
// clang-format on

struct Program {
    Host* host = nullptr;
    bool hasQuit = false;
};

// This runs while the services still work. A node that is destroyed here may hand another node to any of them.
void LetGoOfNodes() {
    constexpr int kPasses = 16;
    for (int pass = 0; pass < kPasses; ++pass) {
        Stage::Get().Clear();
        const Reprieve reprieve;
        TouchDispatcher::Get().Clear();
        CloseTextures();
        ClearMainThreadQueue();
    }
}

void DispatchTouch(TouchPhase phase, int finger, Vec2 pixel) {
    const Vec2 perUnit = PixelsPerUnit();
    const Vec2 point{pixel.x / perUnit.x, (ScreenPixels().height - pixel.y) / perUnit.y};
    if (std::isfinite(point.x + point.y)) TouchDispatcher::Get().Dispatch(phase, finger, point);
}

}  // namespace

struct Engine::State {
    std::unique_ptr<App> app;
    Inbox<std::function<void()>> input;
    Canvas canvas;
    std::optional<Renderer> renderer;  // created by the first Draw on a surface
    bool hasSurface = false;
    bool paused = false;
};

Engine::Engine(Host& host, Size pixels) : m_state(std::make_unique<State>()) {
    Lasting<Program>() = {&host, false};
    SetScreenPixels(pixels);
    OpenFiles(host.AssetFolder(), host.WritableFolder());
    Settings().Open(WritableFolder() + "settings.json");
    OpenSecrets(host.PrivateFolder());
    OpenAudio(host.Speaker());
}

Engine::~Engine() {
    TouchDispatcher::Get().Clear();  // a finger that is still down must not call an app that is gone
    {
        const Reprieve reprieve;
        m_state->app.reset();
    }
    LetGoOfNodes();
    m_state->canvas.Begin(ScreenSize());  // releases its textures
    for (const auto empty : kEmptiedAtEnd) empty();
    Lasting<Program>() = {};
}

bool Engine::Launch(std::unique_ptr<App> app) {
    const Reprieve reprieve;
    m_state->app = std::move(app);
    const bool launched = m_state->app && m_state->app->onLaunched();
    if (!launched) Quit();
    return launched;
}

bool Engine::HasQuit() const {
    return Lasting<Program>().hasQuit;
}

void Engine::Step(float seconds) {
    if (m_state->paused || HasQuit()) return;
    const float passed = BeginFrame(seconds);
    BeginAudioFrame();
    {
        const Reprieve reprieve;
        RunMainThreadQueue();
    }
    Stage::Get().SwapInPending();

    const Reprieve reprieve;
    for (const auto& dispatch : m_state->input.TakeAll()) dispatch();
    Ticker::Get().RunRound(passed);
}

const Canvas& Engine::Record() {
    m_state->canvas.Begin(ScreenSize());
    Stage::Get().Draw(m_state->canvas);
    return m_state->canvas;
}

void Engine::Draw(Vec2 corner) {
    if (!m_state->hasSurface) return;
    if (!m_state->renderer) m_state->renderer.emplace();
    m_state->renderer->Draw(Record(), {corner.x, corner.y, ScreenPixels().width, ScreenPixels().height});
}

void Engine::TouchAt(TouchPhase phase, int finger, Vec2 pixel) {
    m_state->input.Post([=] { DispatchTouch(phase, finger, pixel); });
}

void Engine::PressKey(Key key, bool pressed) {
    m_state->input.Post([=] { DispatchKey(key, pressed); });
}

void Engine::Type(std::string text) {
    m_state->input.Post([text = std::move(text)] { DispatchText(text); });
}

void Engine::Pause() {
    if (std::exchange(m_state->paused, true)) return;
    const Reprieve reprieve;
    TouchDispatcher::Get().CancelAll();
    if (m_state->app) m_state->app->onBackground();
    SetAudioPaused(true);
    Settings().Flush();  // the phone may end the process without further notice
}

void Engine::Resume() {
    if (!std::exchange(m_state->paused, false)) return;
    m_state->input.TakeAll();  // it was meant for a screen that the player has left
    const Reprieve reprieve;
    SetAudioPaused(false);
    if (m_state->app) m_state->app->onForeground();
}

void Engine::SurfaceIsNew(Size pixels) {
    m_state->renderer.reset();
    m_state->hasSurface = true;
    Resize(pixels);
    const Reprieve reprieve;
    RaiseSignal(kComeToForeground);
}

void Engine::Resize(Size pixels) {
    SetScreenPixels(pixels);
}

void Quit() {
    Lasting<Program>().hasQuit = true;
}

Host* CurrentHost() {
    return Lasting<Program>().host;
}

void ShowSystemMessage(const std::string& message, const std::string& title) {
    if (Host* host = CurrentHost()) return host->ShowMessage(message, title);
    qo_lib::qoLog().Error("%s: %s", title.c_str(), message.c_str());
}

}  // namespace engine
