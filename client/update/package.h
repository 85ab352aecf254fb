#pragma once

#include <atomic>
#include <filesystem>
#include <string>

enum class EUpdateResult {
    kDone,
    kStopped,
    kNoDownload,  // the server is unreachable, has fallen silent or has sent an error page
    kDamaged,     // also for a package that holds what no package may
    kNoRoom,      // or any other failure to write
};

// Installs a zip file in the update folder and records the version, or changes nothing. The package is deleted either
// way. It may contain plain files and folders. Their names must stay inside the folder and must not be those of the
// updater's own files.
EUpdateResult InstallPackage(const std::filesystem::path& package, const std::string& version,
                             const std::atomic<bool>& stop);
