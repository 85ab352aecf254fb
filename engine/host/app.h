#pragma once

namespace engine {

// The program that runs on the engine, which owns it.
class App {
public:
    virtual ~App() = default;

    virtual bool onLaunched() = 0;  // shows the first scene; false ends the program
    virtual void onBackground() {}
    virtual void onForeground() {}
};

void Quit();  // after this frame

}  // namespace engine
