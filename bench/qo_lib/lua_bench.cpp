/*
 * Times calls between C++ and Lua in both directions. Fixture prepares a script with a registered
 * function, a bound object and five small Lua functions. Some benchmarks call into Lua with
 * numbers, for a text or with an object; the others start a Lua loop that calls back into C++ a
 * thousand times, and so report items as well as iterations.
 */
#include <benchmark/benchmark.h>

#include "qo_lib/lua_binder.h"

using namespace qo_lib;

namespace {

class Thing : public QoLuaObject<Thing> {
public:
    static constexpr const char* kLuaClass = "Thing";
    int Add(int number) { return m_sum += number; }

private:
    int m_sum = 0;
};

const QoLuaMethod<Thing> kMethods[] = {{"Add", &Thing::Add}};

struct Fixture {
    Fixture() {
        // The unary plus turns the lambda into a plain function pointer.
        script.registry_function(
            "Sum", +[](int a, int b) { return a + b; });
        QoLuaClassBinder<Thing>::Init(script, kMethods);
        script.Set("thing", &thing);
        script.RunString(
            "function Six(a, b, c, d, e, f) return a, b, c, d, e, f, a, b, c, d, e end\n"
            "function Text(a, b) return 'rim_' .. a end\n"
            "function Functions() for i = 1, 1000 do Sum(i, i) end end\n"
            "function Methods() for i = 1, 1000 do thing:Add(i) end end\n"
            "function Object(object) end");
    }

    QoLuaScriptMgr manager;
    // The manager creates this script, so it has to be declared first.
    QoLuaScript& script = *manager.CreateLuaScript();
    Thing thing;
};

void CallWithNumbers(benchmark::State& state) {
    Fixture fixture;
    int r[11];
    for (auto _ : state) {
        // The letters before the colon stand for the arguments and those after it for the results,
        // which are stored through the pointers: six integers go in and eleven come out.
        fixture.script.Call("Six", "iiiiii:iiiiiiiiiii", 1, 2, 3, 4, 5, 6, &r[0], &r[1], &r[2], &r[3], &r[4], &r[5],
                            &r[6], &r[7], &r[8], &r[9], &r[10]);
        benchmark::DoNotOptimize(r);
    }
}
BENCHMARK(CallWithNumbers);

void CallForText(benchmark::State& state) {
    Fixture fixture;
    const char* text = nullptr;
    // Lua turns the number into text when joining, so the result is "rim_1"; the second argument
    // is passed but not used.
    for (auto _ : state) fixture.script.Call("Text", "ii:s", 1, 2, &text);
}
BENCHMARK(CallForText);

void CallWithObject(benchmark::State& state) {
    Fixture fixture;
    for (auto _ : state) fixture.script.Call("Object", "p", &fixture.thing);
}
BENCHMARK(CallWithObject);

void ScriptCallsFunctions(benchmark::State& state) {
    Fixture fixture;
    for (auto _ : state) fixture.script.Call("Functions", "");
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(ScriptCallsFunctions);

void ScriptCallsMethods(benchmark::State& state) {
    Fixture fixture;
    for (auto _ : state) fixture.script.Call("Methods", "");
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(ScriptCallsMethods);

}  // namespace
