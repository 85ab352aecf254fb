#pragma once

#include <cstdint>
#include <string>

#include "desktop/folder_lock.h"

namespace desktop {

// A game's place at the local servers of its data folder. They run in a process of their own: the first game starts it,
// and it ends by itself when no game is left. So a game that closes, crashes or is killed takes nobody's servers along.
class SharedServers {
public:
    // Finds the running servers or starts them, and waits until they answer. False after a line on the standard error
    // stream that says why there are none.
    bool Join(const std::string& dataFolder);

    uint16_t UpdatePort() const { return m_updatePort; }

private:
    FolderLock m_lock;
    uint16_t m_updatePort = 0;
};

}  // namespace desktop
