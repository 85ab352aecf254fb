#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <thread>

#include "localserver/local_servers.h"

namespace desktop {

// The local servers of a data folder, on a thread of their own, so that no frame waits for them. They run from a
// successful Start until this object ends, and then save everybody.
//
// They take their usual ports, or free ones when those are in use. Only one process at a time serves a data folder,
// since two would write over each other's accounts; the others play on its servers.
class Servers {
public:
    ~Servers();

    // Prints their ports, or why they do not start. They keep their files in "servers" within the data folder.
    bool Start(const std::string& assetFolder, const std::string& dataFolder, bool printLog,
               const localserver::Ports& wanted = localserver::kUsualPorts);

    // After Start: of these servers or of the process that serves the folder; 0 when there are none.
    uint16_t UpdatePort() const { return m_updatePort; }

private:
    bool ClaimFolder(const std::string& folder);

    localserver::LocalServers m_servers;
    int m_lockFile = -1;  // holds the update port of the process that has locked it
    uint16_t m_updatePort = 0;
    std::atomic<bool> m_ending{false};
    std::thread m_thread;
};

}  // namespace desktop
