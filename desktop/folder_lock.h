#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "localserver/local_servers.h"

namespace desktop {

// Tells the processes of one data folder who serves it and who plays there, by locks on single bytes of the file
// "servers.lock". The system ends them with their process, however that ends, so they are never out of date.
//
// Servers that games have started also leave their ports in the file while anybody plays. When they die, the open games
// still look for them there.
//
// Each object is one party, also within one process. Its locks end with it.
class FolderLock {
public:
    FolderLock() = default;
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    bool Open(const std::string& folder);  // makes the folder; false after a line on the standard error stream

    // For servers.
    bool ClaimServing();             // false while another party serves
    bool TellPort(uint16_t update);  // once they run
    bool ClaimUnplayed();            // false while anybody plays; otherwise nobody can join until this object ends
    bool LeavePorts(const std::optional<localserver::Ports>& ports);  // in place of those in the file

    // For a game.
    bool Join();                // waits while servers are ending
    bool IsServed() const;      // or about to be
    uint16_t FindPort() const;  // of the update server; 0 before TellPort
    std::filesystem::file_time_type ServedSince() const;

    // For both.
    std::optional<localserver::Ports> FindLeftPorts() const;

private:
    int m_file = -1;
    std::string m_path;
};

}  // namespace desktop
