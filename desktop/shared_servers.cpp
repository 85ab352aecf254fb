#include "desktop/shared_servers.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstring>
#include <thread>

namespace desktop {
namespace {

// This program once more, in a session of its own, so that neither Ctrl+C nor a closed terminal ends it. Its log goes
// into the file. The standard error stream stays ours until it runs: there it says why it does not start.
pid_t StartServers(const std::string& dataFolder, const std::string& log) {
    std::string arguments[] = {"tolvarne_desktop", "servers", "--while-played", "--data", dataFolder};
    char* pointers[std::size(arguments) + 1] = {};
    for (size_t i = 0; i < std::size(arguments); ++i) pointers[i] = arguments[i].data();

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, log.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND, 0600);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);

    pid_t process = 0;
    const int error = posix_spawn(&process, "/proc/self/exe", &files, &attributes, pointers, environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (error == 0) return process;
    std::fprintf(stderr, "The local servers cannot be started with the log %s: %s.\n", log.c_str(),
                 std::strerror(error));
    return 0;
}

}  // namespace

bool SharedServers::Join(const std::string& dataFolder) {
    const std::string log = dataFolder + "/servers.log";
    if (!m_lock.Open(dataFolder) || !m_lock.Join()) return false;

    pid_t process = 0;
    for (; (m_updatePort = m_lock.FindPort()) == 0; std::this_thread::sleep_for(std::chrono::milliseconds(20))) {
        if (m_lock.IsServed()) continue;  // by servers that are about to run
        if (process == 0) {
            process = StartServers(dataFolder, log);
            if (process == 0) return false;
        } else if (waitpid(process, nullptr, WNOHANG) != 0 && !m_lock.IsServed()) {
            std::fprintf(stderr, "There is nothing to play on. The log of the local servers is %s.\n", log.c_str());
            return false;
        }
    }
    std::printf("The log of the local servers is %s.\n", log.c_str());
    return true;
}

}  // namespace desktop
