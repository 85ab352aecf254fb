#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

#include "client/update/package.h"
#include "client/update/version_list.h"

// Downloads and installs entries of the version list on a separate thread, in their order and up to the first failure.
// The thread only uses this object and the update folder, and calls nobody: the owner asks for its progress. Destroying
// the job cancels it, and returns when the thread has ended and the folder is in order.
class CUpdateJob {
public:
    struct State {
        size_t number = 1;  // of the current entry
        uint64_t downloaded = 0;
        uint64_t total = 0;  // 0 while the server hasn't sent it
        std::optional<EUpdateResult> result;
    };

    explicit CUpdateJob(std::vector<SVersionUrl> entries);
    ~CUpdateJob();

    State GetState() const;

private:
    void Run();
    EUpdateResult Install(const SVersionUrl& entry);
    EUpdateResult Download(const SVersionUrl& entry, const std::filesystem::path& package);
    void Report(const State& state);

    std::vector<SVersionUrl> m_entries;  // only the thread uses it
    std::atomic<bool> m_stop{false};
    mutable std::mutex m_mutex;
    State m_state;
    std::thread m_thread;  // the last member: it starts when all others stand
};
