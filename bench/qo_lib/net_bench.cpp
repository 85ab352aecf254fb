/*
 * Measures how fast small packets pass from a client to a server on the same machine. One device
 * drives both ends, so the benchmark has to call tick itself, first until the client is connected
 * and then, after each batch, until the server has counted what was sent.
 */
#include <benchmark/benchmark.h>

#include "qo_lib/net.h"
#include "qo_lib/net_server.h"
#include "qo_lib/packet.h"
#include "qo_lib/time.h"

using namespace qo_lib;

namespace {

struct Client : Qo_NetClientNotify {
    void OnConnect(Qo_NetClient*, int code) override { ready = code == 0; }
    void OnDisconnect(Qo_NetClient*, int) override {}
    void OnReceive(Qo_NetClient*, QoPacket&) override {}
    bool ready = false;
};

struct Server : Qo_NetServerNotify {
    void OnConnect(Qo_NetServer*, Qo_NetClient*) override {}
    void OnDisconnect(Qo_NetServer*, Qo_NetClient*, int) override {}
    void OnReceive(Qo_NetServer*, Qo_NetClient*, QoPacket& command) override {
        int id = 0;
        // The same operator that writes to a packet reads from it here; only the first of the
        // eight integers is taken.
        command << id;
        benchmark::DoNotOptimize(id);
        ++received;
    }
    int64_t received = 0;
};

// Small scrambled commands from a client to a server, both in this thread: how many in a tick, and whether
// each is flushed.
void Commands(benchmark::State& state) {
    Qo_NetDevice device;
    Server owner;
    Qo_NetServer* server = device.CreateServer();
    int port = 0;
    // Port 0 lets the system choose a free port, and GetLocalAddr finds out which one the client
    // must connect to.
    if (!server->Init("127.0.0.1", 0, &owner) || !server->GetLocalAddr(nullptr, &port)) state.SkipWithError("listen");
    Client user;
    Qo_NetClient* client = device.CreateClient();
    if (!client->Init(nullptr, 0, &user) || !client->Connect("127.0.0.1", port)) state.SkipWithError("connect");
    const auto tick = [&] {
        QoTime::Milliseconds();
        device.Tick();
    };
    while (!user.ready) tick();

    QoPacket command(32);
    for (int i = 0; i < 8; ++i) command.WriteInt(i);
    int64_t sent = 0;
    for (auto _ : state) {
        // The results are added up instead of the tries, so the loop below doesn't wait for a
        // packet reported as not sent.
        for (int64_t i = 0; i < state.range(0); ++i) sent += client->SendPacket(command, state.range(1) != 0);
        while (owner.received < sent) tick();
    }
    state.SetItemsProcessed(sent);
    device.Exit();
}
// The first argument is the number of packets in a batch and the second the flush flag, which
// gives eight runs.
BENCHMARK(Commands)->ArgsProduct({{1, 10, 100, 1000}, {0, 1}});

}  // namespace
