#include "common/script/script_random.h"

#include <cmath>

#include "qo_lib/lua.h"
#include "qo_lib/util.h"

namespace {

// From 0 to below 1. Only the lower half of a draw's bits is even.
double DrawShare() {
    const uint32_t high = qo_lib::qoRandomBits() << 16;
    return std::ldexp(high | (qo_lib::qoRandomBits() & 0xffff), -32);
}

// Without arguments a number from 0 to 1. Otherwise a whole number from 1 to the only argument, or from the first to
// the second.
int Random(lua_State* state) {
    const int count = lua_gettop(state);
    const double lowest = count > 1 ? luaL_checknumber(state, 1) : 1;
    const double highest = count > 0 ? luaL_checknumber(state, count > 1 ? 2 : 1) : 0;
    const double share = DrawShare();
    lua_pushnumber(state, count > 0 ? std::floor(share * (highest - lowest + 1)) + lowest : share);
    return 1;
}

}  // namespace

void BindRandom(qo_lib::QoLuaScript& script) {
    script.Run([](lua_State* state) {
        lua_getglobal(state, "math");
        lua_pushcfunction(state, Random);
        lua_setfield(state, -2, "random");
        lua_pop(state, 1);
    });
}
