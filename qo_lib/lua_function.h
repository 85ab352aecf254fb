#pragma once

#include <array>
#include <cstring>
#include <exception>
#include <functional>
#include <stdexcept>
#include <string>
#include <tuple>
#include <type_traits>

#include "qo_lib/lua_stack.h"

namespace qo_lib {

// A plain function as scripts call it.
//
// Parameters are bool, integers up to 32 bits, double, const char*, const QoLuaTable& and pointers to script
// objects. Arguments that the script leaves out arrive as 0, null or an empty table. A text argument is valid until the
// function returns. Results have the same types, or std::string. An exception reaches the script as an error.
class QoLuaFunction {
public:
    template <class Result, class... Parameters>
    QoLuaFunction(Result (*function)(Parameters...)) : QoLuaFunction(&Call<Result, Parameters...>, function) {}

    // An entry with other parameters. It finds its target through GetTarget.
    template <class Target>
    QoLuaFunction(lua_CFunction entry, Target target) : m_entry(entry) {
        static_assert(sizeof(target) <= sizeof(m_target));
        std::memcpy(m_target.data(), &target, sizeof(target));
    }
    template <class Target>
    static Target GetTarget(lua_State* state) {
        return *static_cast<const Target*>(lua_touserdata(state, lua_upvalueindex(1)));
    }

    void Push(lua_State* state) const {
        std::memcpy(lua_newuserdata(state, sizeof(m_target)), m_target.data(), sizeof(m_target));
        lua_pushcclosure(state, m_entry, 1);
    }

private:
    template <class Result, class... Parameters>
    static int Call(lua_State* state);

    lua_CFunction m_entry;
    std::array<char, sizeof(void (QoLuaFunction::*)())> m_target{};  // a pointer to a function or a method
};

namespace detail {

inline double ReadLuaNumber(lua_State* state, int index) {
    return lua_isboolean(state, index) ? lua_toboolean(state, index) : lua_tonumber(state, index);
}

// The argument in the next slot.
template <class T>
auto ReadLuaArgument(lua_State* state, int& next) {
    const int index = next++;
    using Value = std::decay_t<T>;
    if constexpr (std::is_same_v<Value, bool>) {
        return ReadLuaNumber(state, index) != 0;
    } else if constexpr (std::is_integral_v<Value>) {
        static_assert(sizeof(Value) <= sizeof(int), "scripts know integers of 32 bits");
        return static_cast<Value>(QoLuaNumberToInt(ReadLuaNumber(state, index)));
    } else if constexpr (std::is_floating_point_v<Value>) {
        return static_cast<Value>(ReadLuaNumber(state, index));
    } else if constexpr (std::is_same_v<Value, const char*>) {
        return lua_tostring(state, index);
    } else if constexpr (std::is_same_v<Value, QoLuaTable>) {
        QoLuaTable& table = NewLuaOwnedVar(state).SetNewTable();
        GetLuaTable(table, state, index);
        return std::cref(table);
    } else {
        static_assert(std::is_pointer_v<Value>, "scripts cannot pass this type");
        return CheckUserType<std::remove_pointer_t<Value>>(state, index);
    }
}

inline void PushLuaResult(lua_State* state, bool value) {
    lua_pushboolean(state, value);
}
inline void PushLuaResult(lua_State* state, int value) {
    lua_pushinteger(state, value);
}
inline void PushLuaResult(lua_State* state, unsigned int value) {
    lua_pushinteger(state, static_cast<int>(value));
}
inline void PushLuaResult(lua_State* state, double value) {
    lua_pushnumber(state, value);
}
inline void PushLuaResult(lua_State* state, const char* value) {
    lua_pushstring(state, value);
}
template <class T>
void PushLuaResult(lua_State* state, QoLuaObject<T>* value) {
    PushUserType(state, value);
}

// Game code raises no Lua errors, so every exception can be caught here. Elsewhere "..." may catch Lua's own errors
// too.
template <class Body>
void RunGameCode(const Body& body) {
    try {
        body();
    } catch (const std::exception&) {
        throw;
    } catch (...) {
        throw std::runtime_error("unknown exception");
    }
}

// Calls the function with the script's arguments from the given index on, pushes its result and returns the number of
// results.
template <class Result, class... Parameters, class Function>
int CallFromLua(lua_State* state, int index, const Function& function) {
    lua_settop(state, index + static_cast<int>(sizeof...(Parameters)) - 1);
    const std::tuple arguments{ReadLuaArgument<Parameters>(state, index)...};
    static_assert(std::is_trivially_destructible_v<decltype(arguments)>, "see lua_stack.h");

    using Value = std::decay_t<Result>;
    if constexpr (std::is_void_v<Value>) {
        RunGameCode([&] { std::apply(function, arguments); });
        return 0;
    } else if constexpr (std::is_trivially_destructible_v<Value>) {
        Value result{};
        RunGameCode([&] { result = std::apply(function, arguments); });
        PushLuaResult(state, result);
    } else {
        QoLuaVar& result = NewLuaOwnedVar(state);
        RunGameCode([&] { result = std::apply(function, arguments); });
        Push(state, result);
    }
    return 1;
}

}  // namespace detail

template <class Result, class... Parameters>
int QoLuaFunction::Call(lua_State* state) {
    return QoLuaEntry(state, [state] {
        return detail::CallFromLua<Result, Parameters...>(state, 1, GetTarget<Result (*)(Parameters...)>(state));
    });
}

}  // namespace qo_lib
