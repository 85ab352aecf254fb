#pragma once

#include <sys/types.h>

#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <string>
#include <thread>

#include "desktop/folder_lock.h"

namespace desktop {

// A game's place at the local servers of its data folder. They run in a process of their own: the first game starts it,
// and it ends by itself when no game is left. So a game that closes, crashes or is killed takes nobody's servers along.
//
// Each game watches them on a thread of its own, and starts them again when they have died. The processes of several
// games that do so agree by the lock which one serves.
class SharedServers {
public:
    SharedServers() = default;
    ~SharedServers();

    // Finds the running servers or starts them, and waits until they answer. False after a line on the standard error
    // stream that says why there are none.
    bool Join(const std::string& assetFolder, const std::string& dataFolder);

    uint16_t UpdatePort() const { return m_updatePort; }

private:
    void Watch(const std::string& dataFolder, pid_t process);

    FolderLock m_lock;
    uint16_t m_updatePort = 0;
    std::mutex m_mutex;
    std::condition_variable m_end;
    bool m_ending = false;
    std::thread m_watch;
};

}  // namespace desktop
