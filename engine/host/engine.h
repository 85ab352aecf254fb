#pragma once

#include <memory>
#include <string>

#include "engine/host/app.h"
#include "engine/host/host.h"
#include "engine/input/key.h"
#include "engine/input/touch.h"

namespace engine {

class Canvas;

// The border between a host and the engine. Everything that comes from outside comes through here.
//
// Only one engine exists at a time, and it belongs to the thread that creates it. It borrows the host. When it ends, it
// takes the scene down and empties every cache and service, so another engine can follow in the same process.
class Engine {
public:
    Engine(Host& host, Size pixels);
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    bool Launch(std::unique_ptr<App> app);
    bool HasQuit() const;

    // Each frame is a Step, then a Draw. Step runs the main-thread queue, switches to a pending scene and hands out the
    // input. Then it runs timers, updates and actions. While paused and after Quit it does nothing. A frame never
    // counts as more than a second.
    void Step(float seconds);
    // Draws into the current GL surface. Call SurfaceIsNew first. A host whose surface is larger than the size it gave
    // says where the game's bottom left corner lies; the rest stays black.
    void Draw(Vec2 corner = {});
    const Canvas& Record();  // what Draw would draw, without GL

    // Input may come from any thread and waits for the next Step. Points are pixels from the top left.
    void TouchAt(TouchPhase phase, int finger, Vec2 pixel);
    void PressKey(Key key, bool pressed);
    void Type(std::string text);

    void Pause();  // cancels all current touches
    void Resume();
    // Tells the engine that a new GL context is current and everything in the former one is lost. Raises
    // "event_come_to_foreground".
    void SurfaceIsNew(Size pixels);
    void Resize(Size pixels);

private:
    struct State;
    const std::unique_ptr<State> m_state;
};

}  // namespace engine
