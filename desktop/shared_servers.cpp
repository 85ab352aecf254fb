/*
 * Joins a game to the servers of its data folder and keeps these alive while it plays. Join takes
 * a place under the folder's lock, starts a server process if nobody serves, and polls until a
 * port is known. Then a thread runs Watch, which reaps that process and starts a new one when
 * servers have died and left their ports noted. The destructor wakes the thread and waits for it.
 */
#include "desktop/shared_servers.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <fstream>

#include "localserver/last_change.h"

namespace desktop {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

std::string LogOf(const std::string& dataFolder) {
    return dataFolder + "/servers.log";
}

// This program once more, in a session of its own, so that neither Ctrl+C nor a closed terminal ends it. Its log goes
// into the file. Where the player waits for them, the standard error stream stays ours until they run: there they say
// why they do not start.
pid_t StartServers(const std::string& dataFolder, bool playerWaits) {
    std::string arguments[] = {"tolvarne_desktop", "servers", "--while-played", "--data", dataFolder};
    // The extra element stays null and ends the list, as posix_spawn requires. The strings must
    // live until the call, for the pointers lead into them.
    char* pointers[std::size(arguments) + 1] = {};
    for (size_t i = 0; i < std::size(arguments); ++i) pointers[i] = arguments[i].data();

    const std::string log = LogOf(dataFolder);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    // The child carries these out in the order in which they are added. The log has to be open
    // before standard error is made a copy of it, and the last one closes every other descriptor
    // inherited from the game.
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
    if (!playerWaits) posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);

    pid_t process = 0;
    // posix_spawn returns the error number itself and does not set errno. Callers get 0 for a
    // process that was not started.
    const int error = posix_spawn(&process, "/proc/self/exe", &files, &attributes, pointers, environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (error == 0) return process;
    std::fprintf(stderr, "The local servers cannot be started with the log %s: %s.\n", log.c_str(),
                 std::strerror(error));
    return 0;
}

// In their log, for they could not write it themselves.
void NoteSignal(const std::string& dataFolder, int signal) {
    std::ofstream(LogOf(dataFolder), std::ios::app)
        << "The servers were ended by a signal: " << strsignal(signal) << ".\n";
}

}  // namespace

SharedServers::~SharedServers() {
    {
        // Setting the flag under the mutex keeps Watch from missing the wake-up between its look
        // at the flag and its sleep.
        const std::lock_guard lock(m_mutex);
        m_ending = true;
    }
    m_end.notify_all();
    if (m_watch.joinable()) m_watch.join();
}

bool SharedServers::Join(const std::string& assetFolder, const std::string& dataFolder) {
    const std::string log = LogOf(dataFolder);
    if (!m_lock.Open(dataFolder) || !m_lock.Join()) return false;

    pid_t process = 0;
    // Port 0 means that none is known yet. A continue still goes through the pause of 20 ms and
    // looks for the port again.
    for (; (m_updatePort = m_lock.FindPort()) == 0; std::this_thread::sleep_for(20ms)) {
        if (m_lock.IsServed()) continue;  // by servers that are about to run
        if (process == 0) {
            process = StartServers(dataFolder, true);
            // waitpid gives 0 while the child runs. A child that ended because another game's
            // servers were quicker is no failure: then the folder is served and the loop goes on
            // waiting. Only an ended child and an unserved folder together mean defeat.
            if (process == 0) return false;
        } else if (waitpid(process, nullptr, WNOHANG) != 0 && !m_lock.IsServed()) {
            std::fprintf(stderr, "There is nothing to play on. The log of the local servers is %s.\n", log.c_str());
            return false;
        }
    }
    std::printf("The log of the local servers is %s.\n", log.c_str());
    if (localserver::LastChange(assetFolder) > m_lock.ServedSince()) {
        std::printf(
            "They have run since before the last build: its rules and tables count once all games are closed.\n");
    }
    // The thread gets its own copy of the folder's name, so the caller's string may go. From here
    // on only Watch waits for the process.
    m_watch = std::thread(&SharedServers::Watch, this, dataFolder, process);
    return true;
}

// The process is the one that this game has started, if any.
void SharedServers::Watch(const std::string& dataFolder, pid_t process) {
    constexpr Clock::duration kShortestPause = 1s;
    constexpr Clock::duration kLongestPause = 60s;
    constexpr Clock::duration kSoundRun = 300s;
    Clock::duration pause = kShortestPause;
    // Lies far enough back that the first death leads to a new start without a pause.
    Clock::time_point lastStart = Clock::now() - kSoundRun;

    std::unique_lock lock(m_mutex);
    // Each timeout of 200 ms gives one round of the loop. The mutex is held during a round, so the
    // destructor waits for it to finish.
    while (!m_end.wait_for(lock, 200ms, [this] { return m_ending; })) {
        int status = 0;
        if (process != 0 && waitpid(process, &status, WNOHANG) != 0) {
            if (WIFSIGNALED(status)) NoteSignal(dataFolder, WTERMSIG(status));
            process = 0;
        }
        // Nothing is started while the own child lives, while any process serves, or when no ports
        // were left behind.
        if (process != 0 || m_lock.IsServed() || !m_lock.FindLeftPorts()) continue;

        const Clock::time_point now = Clock::now();
        // Servers that keep dying are started at growing distances: at once, then at least 1 s
        // after the last start, then 2, 4, 8, 16, 32 and at most 60 s. Once 300 s have passed
        // since the last start, the pause is back at 1 s and the message is printed again.
        if (now - lastStart >= kSoundRun) {
            pause = kShortestPause;
            std::printf("The local servers have ended and are started again. Their log is %s.\n",
                        LogOf(dataFolder).c_str());
        } else if (now - lastStart < pause) {
            continue;
        } else {
            pause = std::min(2 * pause, kLongestPause);
        }
        lastStart = now;
        process = StartServers(dataFolder, false);
    }
}

}  // namespace desktop
