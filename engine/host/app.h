#pragma once

#include <memory>

namespace engine {

// The program that runs on the engine. The engine owns it.
class App {
public:
    virtual ~App() = default;

    virtual bool onLaunched() = 0;  // shows the first scene; false ends the program
    virtual void onBackground() {}
    virtual void onForeground() {}
};

// Registers the game's App while the program is loaded, so that no host needs to know its type:
//     const engine::RegisterApp<Shell> app;
using AppFactory = std::unique_ptr<App> (*)();
void SetAppFactory(AppFactory factory);
std::unique_ptr<App> MakeRegisteredApp();  // null when none is registered

template <class T>
struct RegisterApp {
    RegisterApp() {
        SetAppFactory([]() -> std::unique_ptr<App> { return std::make_unique<T>(); });
    }
};

void Quit();  // after the current frame

}  // namespace engine
