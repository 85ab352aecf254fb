#include "platform/desktop/tour.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "client/boot/launcher.h"
#include "client/core/game_client.h"

namespace desktop {
namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::seconds kPatience{60};

const struct {
    const char* name;
    bool (*isReached)();
} kStops[] = {
    {"logo", [] { return true; }},
    {"launcher", [] { return engine::RunningScene()->Child(HelloWorld::kTag) != nullptr; }},
    {"title", [] { return App() != nullptr; }},
};

// The logo and the servers go by the machine's clock.
bool Await(engine::Headless& host, bool (*condition)()) {
    for (const auto limit = Clock::now() + kPatience; !condition(); host.Frames()) {
        if (Clock::now() > limit) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

}  // namespace

bool PlayTour(engine::Headless& host, const std::string& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    for (const auto& stop : kStops) {
        const bool reached = Await(host, stop.isReached);
        host.Wait(0.4f);
        if (!reached || !engine::SavePng(host.Picture(), folder + "/" + stop.name + ".png")) {
            std::printf("The tour has no picture of the %s.\n", stop.name);
            return false;
        }
    }
    return true;
}

}  // namespace desktop
