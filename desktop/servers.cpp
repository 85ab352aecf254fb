#include "desktop/servers.h"

#include <cstdio>

namespace desktop {

Servers::~Servers() {
    m_ending = true;
    if (m_thread.joinable()) m_thread.join();
    m_servers.Stop();
}

bool Servers::Start(const std::string& assetFolder, const std::string& dataFolder, bool printLog,
                    const localserver::Ports& wanted) {
    if (!m_lock.Open(dataFolder)) return false;
    if (!m_lock.ClaimServing()) {
        std::fprintf(stderr, "The local servers of %s run in another process.\n", dataFolder.c_str());
        return false;
    }

    localserver::Settings settings;
    settings.assetFolder = assetFolder;
    settings.dataFolder = dataFolder + "/servers";
    settings.ports = wanted;
    settings.printLog = printLog;
    if (!m_servers.Start(settings)) {
        if (!m_servers.PortWasInUse()) return false;
        std::fprintf(stderr, "Trying other ports.\n");
        settings.ports = {};
        if (!m_servers.Start(settings)) return false;
    }

    const localserver::Ports ports = m_servers.GetPorts();
    std::printf("The local servers are on %s: list %d, login %d, game %d and %d, chat %d, update %d.\n",
                localserver::kHost, ports.list, ports.login, ports.firstGame, ports.secondGame, ports.chat,
                ports.update);
    m_thread = std::thread([this] {
        for (; !m_ending; m_servers.AwaitWork()) m_servers.Tick();
    });
    return m_lock.TellPort(ports.update);
}

}  // namespace desktop
