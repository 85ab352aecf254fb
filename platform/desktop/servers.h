#pragma once

#include <atomic>
#include <string>
#include <thread>

#include "localserver/local_servers.h"

namespace desktop {

// The local servers on their usual ports and on a thread of their own, so that no frame waits for them.
// They run from a successful Start until this object ends, and then save everybody.
class Servers {
public:
    ~Servers();

    // Prints their ports, or why they cannot start. They keep their files in "servers" within the data folder.
    bool Start(const std::string& assetFolder, const std::string& dataFolder, bool printLog);

private:
    localserver::LocalServers m_servers;
    std::atomic<bool> m_ending{false};
    std::thread m_thread;
};

}  // namespace desktop
