#include "qo_lib/expr.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <limits>

#include "bench/allocations.h"
#include "qo_lib/lua.h"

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

class Formula {
public:
    Formula() {
        m_manager.AddFunc(&m_level);
        m_manager.AddFunc(&m_skill);
        m_expr = m_manager.Analyse("Level*12+GetSkillLevel(3)/2.5-7>100");
    }
    bool Evaluate() { return m_manager.Execute(m_expr)->GetBool(); }

private:
    Answer m_level{"Level"}, m_skill{"GetSkillLevel"};
    qo_lib::QoExprManager m_manager;
    qo_lib::QoExpr* m_expr;
};

// The same for LuaJIT, with plain C functions and none of the game's own bridge to scripts. Formulas are worked off
// from left to right, hence the parentheses.
class LuaFormula {
public:
    LuaFormula() {
        lua_register(m_state, "Level", Answer);
        lua_register(m_state, "GetSkillLevel", Answer);
        luaL_loadstring(m_state, "return ((Level() * 12 + GetSkillLevel(3)) / 2.5 - 7) > 100");
    }
    bool Evaluate() {
        lua_pushvalue(m_state, -1);
        lua_call(m_state, 0, 1);
        const bool result = lua_toboolean(m_state, -1);
        lua_pop(m_state, 1);
        return result;
    }

private:
    static int Answer(lua_State* state) {
        lua_pushinteger(state, lua_gettop(state) > 0 ? lua_tointeger(state, 1) : 42);
        return 1;
    }

    qo_lib::QoLuaScriptMgr m_manager;
    lua_State* const m_state = m_manager.CreateLuaScript()->GetState();
};

template <class AnyFormula>
double TimeThousand(AnyFormula& formula) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 1000; ++i) benchmark::DoNotOptimize(formula.Evaluate());
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Goal: no memory allocated.
void EvaluateFormula(benchmark::State& state) {
    Formula formula;
    const size_t before = AllocationCount();
    for (auto _ : state) benchmark::DoNotOptimize(formula.Evaluate());
    if (AllocationCount() != before) state.SkipWithError("evaluating allocates memory");
}
BENCHMARK(EvaluateFormula);

// Goal: a formula takes less time than LuaJIT needs for it, a ratio below 1.
//
// Both run alternately, and only the fastest of many short runs counts for each, so that other programs don't
// change the ratio. It still depends a little on the program's place in memory, so the benchmark only fails when
// the ratio is far off.
void FormulaAgainstLua(benchmark::State& state) {
    constexpr double kClearlySlower = 1.25;
    Formula formula;
    LuaFormula luaFormula;
    double time = std::numeric_limits<double>::max();
    double luaTime = time;
    for (auto _ : state) {
        time = std::min(time, TimeThousand(formula));
        luaTime = std::min(luaTime, TimeThousand(luaFormula));
    }
    state.counters["ratio"] = time / luaTime;
    if (time > luaTime * kClearlySlower) state.SkipWithError("formulas are clearly slower than LuaJIT");
}
BENCHMARK(FormulaAgainstLua)->Iterations(2000);

}  // namespace
