#pragma once

#include <memory>

namespace engine {

// The program that runs on the engine, which owns it.
class App {
public:
    virtual ~App() = default;

    virtual bool onLaunched() = 0;  // shows the first scene; false ends the program
    virtual void onBackground() {}
    virtual void onForeground() {}
};

// The game names its App while it is loaded, so that no host needs to know it:
//     const engine::RegisterApp<Shell> app;
using AppFactory = std::unique_ptr<App> (*)();
void SetAppFactory(AppFactory factory);
std::unique_ptr<App> MakeRegisteredApp();  // null when there is none

template <class T>
struct RegisterApp {
    RegisterApp() {
        SetAppFactory([]() -> std::unique_ptr<App> { return std::make_unique<T>(); });
    }
};

void Quit();  // after this frame

}  // namespace engine
