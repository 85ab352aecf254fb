/*
 * Measures a full account in both directions of both its forms: written to and read from a packet,
 * and saved to and loaded from a record. FullAccount builds the user once and fills both forms at
 * once, so the reading benchmarks have their data from the start. Writing goes on with the same
 * user, while reading replaces the user on each pass.
 */
#include <benchmark/benchmark.h>

#include "bench/common/rules_bench.h"
#include "common/world/world.h"
#include "qo_lib/dict.h"
#include "tests/common/full_account.h"

namespace {

// The largest account there can be, in both its forms. Each direction of each should take under 2 ms.
class FullAccount {
public:
    FullAccount() {
        user = World()->CreateUser();
        FillAccount(*user, 128, 2000);
        Write();
        user->Save(&record);
    }

    // Starts the packet over on each call, so one packet serves all iterations.
    bool Write() {
        packet.BeginWrite();
        user->Serialize(packet, CGameUser::kFullForm);
        return !packet.IsError();
    }

    // Reads into a new user, as when a player enters the game.
    template <class Read>
    void MeasureReading(benchmark::State& state, Read read) {
        for (auto _ : state) {
            state.PauseTiming();
            World()->DestroyObject(user);
            World()->RealDestroyObject();
            state.ResumeTiming();
            user = World()->CreateUser();
            if (!read()) state.SkipWithError("the account cannot be read");
        }
    }

    CGameUser* user = nullptr;
    qo_lib::QoPacket packet{qo_lib::QoPacket::kMaxCapacity};
    qo_lib::QoDict record;

private:
    // Declared last, yet complete before the constructor's body asks World() for a user.
    BenchRules m_rules;
};

void WriteFullAccount(benchmark::State& state) {
    FullAccount account;
    for (auto _ : state) {
        if (!account.Write()) state.SkipWithError("the account cannot be written");
    }
    state.counters["bytes"] = account.packet.GetDataSize();
}
BENCHMARK(WriteFullAccount)->Unit(benchmark::kMillisecond);

void ReadFullAccount(benchmark::State& state) {
    FullAccount account;
    account.MeasureReading(state, [&] {
        // The packet is read again on each pass, so it has to go back to its beginning first.
        account.packet.BeginRead();
        account.user->Serialize(account.packet, CGameUser::kFullForm);
        return !account.packet.IsError();
    });
}
BENCHMARK(ReadFullAccount)->Unit(benchmark::kMillisecond);

void SaveFullAccount(benchmark::State& state) {
    FullAccount account;
    for (auto _ : state) {
        if (!account.user->Save(&account.record)) return state.SkipWithError("the account cannot be saved");
    }
    state.counters["bytes"] = account.record.GetMemPacket("data")->GetDataSize();
}
BENCHMARK(SaveFullAccount)->Unit(benchmark::kMillisecond);

void LoadFullAccount(benchmark::State& state) {
    FullAccount account;
    account.MeasureReading(state, [&] { return account.user->Load(&account.record); });
}
BENCHMARK(LoadFullAccount)->Unit(benchmark::kMillisecond);

}  // namespace
