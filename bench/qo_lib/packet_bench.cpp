#include <benchmark/benchmark.h>

#include "qo_lib/packet.h"

static void WriteInts(benchmark::State& state) {
    qo_lib::QoPacket packet(256);
    for (auto _ : state) {
        packet.BeginWrite();
        for (int i = 0; i < 40; ++i) packet.WriteInt(i);
        benchmark::DoNotOptimize(packet.GetData());
    }
}
BENCHMARK(WriteInts);
