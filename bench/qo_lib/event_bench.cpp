/*
 * Times the sending of one event to three listeners and fails if that allocates memory.
 * Registration comes before the count is taken, so only SendEvent has to do without allocations.
 */
#include "qo_lib/event.h"

#include <benchmark/benchmark.h>

#include "bench/allocations.h"

// One event to three handlers. The goal is 100 ns and no memory allocated.

namespace {

class Listener : public qo_lib::QoObject {
public:
    void Hear(Listener* sender, const char* text, int number) {
        benchmark::DoNotOptimize(sender);
        benchmark::DoNotOptimize(text);
        benchmark::DoNotOptimize(number);
    }
};

void EventToThreeHandlers(benchmark::State& state) {
    // The library may call this function several times to find a suitable number of iterations;
    // being static, the event is defined only once.
    static qo_lib::QoEventDefine event("bench", "psi");
    Listener listeners[3];
    for (Listener& listener : listeners) {
        qo_lib::eventBroadcast().RegisterEventNotify(&event, &listener, &Listener::Hear);
    }
    const size_t before = AllocationCount();
    for (auto _ : state) qo_lib::eventBroadcast().SendEvent(&event, &listeners[0], "text", 7);
    if (AllocationCount() != before) state.SkipWithError("sending allocates memory");
}
BENCHMARK(EventToThreeHandlers);

}  // namespace
