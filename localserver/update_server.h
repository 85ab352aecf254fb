#pragma once

#include <atomic>
#include <chrono>
#include <list>
#include <thread>

#include "localserver/net/faults.h"
#include "localserver/store/files.h"
#include "qo_lib/http_server.h"

namespace localserver {

// Serves the version answer, the notice, the area table, the resource versions and their packages over HTTP.
//
// It ticks the engine "netsimple" on a thread of its own, and shares nothing with the other servers but the faults.
class UpdateServer : private qo_lib::QoHttpServer {
public:
    explicit UpdateServer(Faults& faults) : m_faults(faults) {}
    ~UpdateServer() override;

    // A file is searched for in the folders in their order. The packages are in the first.
    bool Start(uint16_t port, std::vector<Path> folders, const std::string& appVersion, uint16_t listPort);
    uint16_t GetPort() const { return m_port; }
    bool AddPackage(const std::string& version, std::string_view bytes) const;

private:
    using Clock = std::chrono::steady_clock;  // the servers' own clock may stand still while a client waits
    struct Delayed {
        qo_lib::QoHttpSocket* socket;
        Clock::time_point due;
        std::string body;
    };

    void Run();
    void OnRequest(qo_lib::QoHttpSocket* socket, int method, const std::string& path, const std::string&) override;
    std::optional<std::string> FindPage(const std::string& name) const;
    std::string ListPackages() const;
    void Misbehave(qo_lib::QoHttpSocket& socket, const Fault& fault, std::string body);

    Faults& m_faults;
    uint16_t m_port = 0;
    std::vector<Path> m_folders;
    std::string m_versionAnswer;
    std::list<Delayed> m_delayed;
    std::atomic<bool> m_stopping{false};
    std::thread m_thread;
};

}  // namespace localserver
