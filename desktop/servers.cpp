/*
 * Starts and ends the local servers under the lock of their data folder. Start claims the folder,
 * tries sets of ports in turn, sets a thread going that ticks the servers, and only then makes the
 * ports known. The destructor ends the thread before it stops the servers, so that no tick runs
 * during the stop.
 */
#include "desktop/servers.h"

#include <unistd.h>

#include <cstdio>
#include <vector>

namespace desktop {

using localserver::Ports;

Servers::~Servers() {
    if (!m_thread.joinable()) return;
    m_ending = true;
    m_thread.join();
    m_servers.Stop();
    // The note of the ports is withdrawn only when nobody plays. Otherwise it stays, and a game
    // that is still open takes it as the sign to start servers again.
    if (m_lock.ClaimUnplayed()) m_lock.LeavePorts(std::nullopt);
}

bool Servers::Start(const std::string& assetFolder, const std::string& dataFolder, bool printLog, bool forGames) {
    if (!m_lock.Open(dataFolder)) return false;
    if (!m_lock.ClaimServing()) {
        if (!forGames) std::fprintf(stderr, "The local servers of %s run in another process.\n", dataFolder.c_str());
        return false;
    }
    // These are tried from front to back, and ports left by former servers go in front of both.
    std::vector<Ports> choices = {localserver::kUsualPorts, Ports()};
    if (const std::optional<Ports> left = m_lock.FindLeftPorts()) {
        std::printf("The former servers ended while somebody played.\n");
        // Reached only after the claim, so a process that loses the race cannot empty the winner's
        // log. After a crash the log is kept.
        choices.insert(choices.begin(), *left);
    } else if (forGames && ftruncate(STDOUT_FILENO, 0) != 0) {
        std::printf("The log of the former servers cannot be removed.\n");
    }

    localserver::Settings settings;
    settings.assetFolder = assetFolder;
    settings.dataFolder = dataFolder + "/servers";
    settings.printLog = printLog;
    for (const Ports& ports : choices) {
        settings.ports = ports;
        if (m_servers.Start(settings)) break;
        // Other ports help only against a port in use. The loop variable refers into the vector,
        // so its address tells the last choice.
        if (!m_servers.PortWasInUse() || &ports == &choices.back()) return false;
        std::fprintf(stderr, "Trying other ports.\n");
    }

    const Ports ports = m_servers.GetPorts();
    std::printf("The local servers are on %s: list %d, login %d, game %d and %d, chat %d, update %d.\n",
                localserver::kHost, ports.list, ports.login, ports.firstGame, ports.secondGame, ports.chat,
                ports.update);
    m_thread = std::thread([this] {
        for (; !m_ending; m_servers.AwaitWork()) m_servers.Tick();
    });
    if (!m_lock.LeavePorts(forGames ? std::optional(ports) : std::nullopt)) {
        std::printf("Their ports cannot be noted, so no game can start them again.\n");
    }
    return m_lock.TellPort(ports.update);
}

}  // namespace desktop
