#pragma once

#include <chrono>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "desktop/options.h"
#include "engine/host/headless.h"
#include "localserver/reserved_ports.h"

namespace desktop {

// What ends a tour, and why. Only the tour's own code throws it, so it never passes through the game's.
struct TourFailure : std::runtime_error {
    using runtime_error::runtime_error;
};

// What a tour is played on: a phone without a display, local servers, a clock and a temporary data folder.
// Only one exists at a time.
//
// Phone and servers take turns on one thread, and the clock only moves with their frames, from Monday, 3 March 2025,
// at noon. So a tour plays the same way on every machine, however busy, at any hour and in any time zone.
class Rig {
public:
    static constexpr std::chrono::milliseconds kFrame{25};

    explicit Rig(Options options);
    ~Rig();

    void StartGame();
    void QuitGame();
    engine::Headless& Phone();  // fails while the game is not running

    void StartServers();  // starts them again when they are running
    localserver::LocalServers& Servers() { return m_servers; }
    bool serversRest = false;  // requests wait in the meantime, except those to the update server

    void Frame();
    void Skip(std::chrono::seconds span);  // in strides that keep every connection alive

    std::vector<std::string> TakeComplaints();  // the errors and warnings that both ends have logged

private:
    void TickServers();
    void AwaitThreads();

    Options m_options;
    std::optional<std::string> m_formerTimeZone;
    const localserver::ReservedPorts m_ports;
    localserver::LocalServers m_servers;
    std::optional<engine::Headless> m_phone;
};

}  // namespace desktop
