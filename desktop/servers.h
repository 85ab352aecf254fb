#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <thread>

#include "desktop/folder_lock.h"
#include "localserver/local_servers.h"

namespace desktop {

// The local servers of a data folder, on a thread of their own. They run from a successful Start until this object
// ends, and then save everybody. A game plays on them through SharedServers, in a process of its own.
//
// They take their usual ports, or free ones when those are in use. When they replace servers that have died while
// somebody played, they take the ports of these. Only one process at a time serves a data folder,
// since two would write over each other's accounts.
class Servers {
public:
    ~Servers();

    // Prints their ports, or why they do not start. They keep their files in "servers" within the data folder.
    // For games they start silently, or not at all: several games may start them at the same moment.
    bool Start(const std::string& assetFolder, const std::string& dataFolder, bool printLog, bool forGames = false);

    // True when no game plays on them. None can join from then on, so they have to end.
    bool AreDeserted() { return m_lock.ClaimUnplayed(); }

private:
    FolderLock m_lock;  // ends last: who waits for it finds everything saved
    localserver::LocalServers m_servers;
    std::atomic<bool> m_ending{false};
    std::thread m_thread;
};

}  // namespace desktop
