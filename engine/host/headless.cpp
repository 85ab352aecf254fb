/*
 * Runs an engine by hand: input goes straight to it and is followed by a recorded frame, so its
 * effects show when the call returns. The engine calls back through the private Host side. Drawing
 * is separate and needs a surface, which is opened when a picture is first wanted or the pixel
 * size has changed.
 */
#include "engine/host/headless.h"

#include "engine/host/screen.h"
#include "engine/pictures/textures.h"
#include "engine/render/offscreen_surface.h"
#include "engine/tree/clock.h"

namespace engine {

Headless::Headless(std::string assetFolder, std::string writableFolder, Size pixels, AudioDevice* speaker)
    : m_assetFolder(std::move(assetFolder)), m_writableFolder(std::move(writableFolder)), m_speaker(speaker) {
    // Host is a private base, so the conversion must happen here; make_unique has no access to it.
    m_engine = std::make_unique<Engine>(static_cast<Host&>(*this), pixels);
}

Headless::~Headless() {
    m_engine.reset();
}

void Headless::Frames(int count) {
    for (int frame = 0; frame < count; ++frame) {
        AwaitBackgroundTextures();  // these frames take no real time and would overtake the other thread
        m_engine->Step(FrameInterval());
        m_engine->Record();
    }
}

void Headless::Wait(float seconds) {
    constexpr float kRounding = 0.01f;  // as a share of one frame
    // Float division may give 3.0001 for three whole frames. Less 0.01 that still rounds up to 3,
    // not 4, while 2.5 becomes 3.
    Frames(static_cast<int>(std::ceil(seconds / FrameInterval() - kRounding)));
}

void Headless::TouchAt(TouchPhase phase, Vec2 point, int finger) {
    const Vec2 fromBottom = point * PixelsPerUnit();
    // World points count y from the bottom, the engine's touches from the top: on 480 pixels, 100
    // becomes 380.
    m_engine->TouchAt(phase, finger, {fromBottom.x, ScreenPixels().height - fromBottom.y});
    Frames();
}

void Headless::Press(Vec2 point, int finger) {
    TouchAt(TouchPhase::kBegan, point, finger);
}

void Headless::Move(Vec2 point, int finger) {
    TouchAt(TouchPhase::kMoved, point, finger);
}

void Headless::Lift(Vec2 point, int finger) {
    TouchAt(TouchPhase::kEnded, point, finger);
}

void Headless::Tap(Vec2 point) {
    Press(point);
    Lift(point);
}

void Headless::Drag(Vec2 from, Vec2 to, int steps) {
    Press(from);
    // With 8 steps the shares run from 1/8 to 8/8, so the last move reaches the target before the
    // lift.
    for (int step = 1; step <= steps; ++step) Move(Mix(from, to, static_cast<float>(step) / steps));
    Lift(to);
}

void Headless::Strike(Key key) {
    for (const bool pressed : {true, false}) {
        m_engine->PressKey(key, pressed);
        Frames();
    }
}

void Headless::Type(const std::string& text) {
    m_engine->Type(text);
    Frames();
}

Image Headless::Picture() {
    if (!m_surface || m_surfacePixels != ScreenPixels()) LoseSurface();
    if (!m_surface) return {};
    m_engine->Draw();
    return m_surface->Read();
}

void Headless::LoseSurface() {
    m_surface.reset();
    m_surfacePixels = ScreenPixels();
    m_surface = OffscreenSurface::Open(m_surfacePixels);
    m_engine->SurfaceIsNew(m_surfacePixels);
}

}  // namespace engine
