#include "platform/desktop/servers.h"

#include <chrono>
#include <cstdio>

namespace desktop {

Servers::~Servers() {
    m_ending = true;
    if (m_thread.joinable()) m_thread.join();
}

bool Servers::Start(const std::string& assetFolder, const std::string& dataFolder, bool printLog) {
    localserver::Settings settings;
    settings.assetFolder = assetFolder;
    settings.dataFolder = dataFolder + "/servers";
    settings.ports = localserver::kUsualPorts;
    settings.printLog = printLog;
    if (!m_servers.Start(settings)) return false;

    const localserver::Ports ports = m_servers.GetPorts();
    std::printf("The local servers are on %s: list %d, login %d, game %d and %d, chat %d, update %d.\n",
                localserver::kHost, ports.list, ports.login, ports.firstGame, ports.secondGame, ports.chat,
                ports.update);
    m_thread = std::thread([this] {
        for (; !m_ending; std::this_thread::sleep_for(std::chrono::milliseconds(2))) m_servers.Tick();
    });
    return true;
}

}  // namespace desktop
