#pragma once

#include <memory>
#include <string>

#include "engine/host/app.h"
#include "engine/host/host.h"
#include "engine/input/key.h"
#include "engine/input/touch.h"

namespace engine {

class Canvas;

// The border between a host and the engine: everything that comes from outside comes through here.
//
// There is one at a time, and the thread that makes it is the engine's thread. It borrows the host. When it ends it
// takes the scene down and empties every cache and service, so that another can follow in the same process.
class Engine {
public:
    Engine(Host& host, Size pixels);
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    bool Launch(std::unique_ptr<App> app);
    bool HasQuit() const;

    // A frame is Step, then Draw. Step runs the main-thread queue, swaps in a pending scene, hands out the input,
    // then runs timers, updates and actions. While paused and after Quit it does nothing. A frame counts as a
    // second at most.
    void Step(float seconds);
    // Into the current GL surface; needs SurfaceIsNew first. A host whose surface is larger than the pixels that it
    // gave says where their bottom left lies in it; the rest is black.
    void Draw(Vec2 corner = {});
    const Canvas& Record();  // what Draw would draw, without GL

    // Input may come from any thread; it waits for the next Step. Points are pixels from the top left.
    void TouchAt(TouchPhase phase, int finger, Vec2 pixel);
    void PressKey(Key key, bool pressed);
    void Type(std::string text);

    void Pause();  // cancels the touches under way
    void Resume();
    // A new GL context is current, and all that the former one held is lost. Raises "event_come_to_foreground".
    void SurfaceIsNew(Size pixels);
    void Resize(Size pixels);

private:
    struct State;
    const std::unique_ptr<State> m_state;
};

}  // namespace engine
