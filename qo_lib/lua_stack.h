#pragma once

#include <cstdio>
#include <exception>
#include <lua.hpp>
#include <memory>
#include <string>
#include <type_traits>

#include "qo_lib/lua_object.h"
#include "qo_lib/lua_var.h"

// Values on an interpreter's stack. Game code uses QoLuaScript for all this; these functions are for the
// library's own bridge between the two.
//
// Like the interpreter's own functions, they report problems (no memory, a value nested too deeply) as a Lua
// error, which leaves the calling functions without running their destructors. So call them only within
// QoLuaProtect or from a script, from functions that hold nothing but numbers, pointers and references to
// objects outside or in NewLuaOwnedVar.

namespace qo_lib {

void Push(lua_State* state, const QoLuaVar& value);
void Push(lua_State* state, const QoLuaTable& table);
void GetLuaVar(QoLuaVar& value, lua_State* state, int index);
void GetLuaTable(QoLuaTable& table, lua_State* state, int index);  // empty when the slot holds no table

// For a script, an object is always the same table, as long as the script holds it.
void PushUserType(lua_State* state, const std::shared_ptr<QoLuaReference>& object);
template <class T>
void PushUserType(lua_State* state, QoLuaObject<T>* object) {
    object ? PushUserType(state, object->GetLuaReference()) : lua_pushnil(state);
}

// Null when the slot holds no existing object of the class.
void* CheckUserType(lua_State* state, int index, const char* className);
template <class T>
T* CheckUserType(lua_State* state, int index) {
    static_assert(std::is_base_of_v<QoLuaObject<T>, T>, "scripts know this object as one of its base class");
    return static_cast<T*>(CheckUserType(state, index, T::kLuaClass));
}

void InitLuaStack(lua_State* state);  // once for each interpreter, before all others

// Puts a nil value on top of the stack. The script's garbage collector destroys it.
QoLuaVar& NewLuaOwnedVar(lua_State* state);

// The frame of every function that Lua calls. A C++ exception in "body" becomes a Lua error, which is raised after the
// exception has been handled.
template <class Body>
int QoLuaEntry(lua_State* state, const Body& body) {
    char reason[256];
    try {
        return body();
    } catch (const std::exception& exception) {  // not "...", which may catch Lua's errors
        std::snprintf(reason, sizeof(reason), "%s", exception.what());
    }
    return luaL_error(state, "%s", reason);
}

bool RunProtected(lua_State* state, lua_CFunction function, void* argument, std::string& error);

// Runs "body" on the state and stops every Lua error and exception in it. When it returns false, "error" gives the
// reason.
template <class Body>
bool QoLuaProtect(lua_State* state, std::string& error, Body body) {
    const lua_CFunction enter = [](lua_State* inner) {
        return QoLuaEntry(inner, [inner] {
            (*static_cast<Body*>(lua_touserdata(inner, 1)))(inner);
            return 0;
        });
    };
    return RunProtected(state, enter, &body, error);
}

}  // namespace qo_lib
