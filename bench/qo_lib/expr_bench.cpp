#include "qo_lib/expr.h"

#include <benchmark/benchmark.h>

#include "bench/allocations.h"

namespace {

class Answer : public qo_lib::QoExprFunc {
public:
    using QoExprFunc::QoExprFunc;
    bool OnCall(const qo_lib::QoExpr&, int count, const qo_lib::ExprValue* arguments,
                qo_lib::ExprValue& result) override {
        result.SetInteger(count > 0 ? arguments[0].GetInteger() : 42);
        return true;
    }
};

// Goal: under 150 ns and no memory allocated.
void EvaluateFormula(benchmark::State& state) {
    qo_lib::QoExprManager manager;
    Answer level("Level"), skill("GetSkillLevel");
    manager.AddFunc(&level);
    manager.AddFunc(&skill);
    qo_lib::QoExpr* expr = manager.Analyse("Level*12+GetSkillLevel(3)/2.5-7>100");
    const size_t before = AllocationCount();
    for (auto _ : state) benchmark::DoNotOptimize(manager.Execute(expr)->GetInteger());
    if (AllocationCount() != before) state.SkipWithError("evaluating allocates memory");
}
BENCHMARK(EvaluateFormula);

}  // namespace
