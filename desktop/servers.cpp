#include "desktop/servers.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>

namespace desktop {
namespace {

// The other process may be starting just now.
uint16_t AwaitPortIn(int file) {
    uint16_t port = 0;
    for (int tries = 0; tries < 100 && pread(file, &port, sizeof port, 0) != sizeof port; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    return port;
}

}  // namespace

Servers::~Servers() {
    m_ending = true;
    if (m_thread.joinable()) m_thread.join();
    m_servers.Stop();
    if (m_lockFile >= 0) close(m_lockFile);
}

bool Servers::ClaimFolder(const std::string& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    m_lockFile = open((folder + "/servers.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (m_lockFile < 0) {
        std::printf("Nothing can be written into %s; --data names another folder.\n", folder.c_str());
        return false;
    }
    if (flock(m_lockFile, LOCK_EX | LOCK_NB) == 0) return ftruncate(m_lockFile, 0) == 0;

    m_updatePort = AwaitPortIn(m_lockFile);
    std::printf("The local servers of %s run in another process.\n", folder.c_str());
    return false;
}

bool Servers::Start(const std::string& assetFolder, const std::string& dataFolder, bool printLog,
                    const localserver::Ports& wanted) {
    if (!ClaimFolder(dataFolder)) return false;

    localserver::Settings settings;
    settings.assetFolder = assetFolder;
    settings.dataFolder = dataFolder + "/servers";
    settings.ports = wanted;
    settings.printLog = printLog;
    if (!m_servers.Start(settings)) {
        if (!m_servers.PortWasInUse()) return false;
        std::printf("Trying other ports.\n");
        settings.ports = {};
        if (!m_servers.Start(settings)) return false;
    }

    const localserver::Ports ports = m_servers.GetPorts();
    m_updatePort = ports.update;
    if (pwrite(m_lockFile, &m_updatePort, sizeof m_updatePort, 0) < 0) std::perror("servers.lock");
    std::printf("The local servers are on %s: list %d, login %d, game %d and %d, chat %d, update %d.\n",
                localserver::kHost, ports.list, ports.login, ports.firstGame, ports.secondGame, ports.chat,
                ports.update);
    m_thread = std::thread([this] {
        for (; !m_ending; m_servers.AwaitWork()) m_servers.Tick();
    });
    return true;
}

}  // namespace desktop
