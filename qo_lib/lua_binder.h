#pragma once

#include "qo_lib/lua.h"
#include "qo_lib/lua_function.h"

namespace qo_lib {

// One method of the script object T, with the parameters and results of QoLuaFunction. When a script calls it on
// anything but an existing T, nothing happens.
template <class T>
class QoLuaMethod {
public:
    template <class Base, class Result, class... Parameters>
    QoLuaMethod(const char* name, Result (Base::*method)(Parameters...))
        : name(name), function(&Call<decltype(method), Result, Parameters...>, method) {}
    template <class Base, class Result, class... Parameters>
    QoLuaMethod(const char* name, Result (Base::*method)(Parameters...) const)
        : name(name), function(&Call<decltype(method), Result, Parameters...>, method) {}

    const char* name;
    QoLuaFunction function;

private:
    template <class Method, class Result, class... Parameters>
    static int Call(lua_State* state) {
        return QoLuaEntry(state, [state] {
            T* object = CheckUserType<T>(state, 1);
            if (!object) return 0;
            const auto method = QoLuaFunction::GetTarget<Method>(state);
            return detail::CallFromLua<Result, Parameters...>(
                state, 2, [=](auto... arguments) { return (object->*method)(arguments...); });
        });
    }
};

// Makes the class T known to a script, once for each script and before the first object is passed to it:
//
//     const QoLuaMethod<CShop> kMethods[] = {
//         {"addItem", &CShop::addItem},
//         {"GetShopType", &CShop::GetShopType},
//     };
//     QoLuaClassBinder<CShop>::Init(script, kMethods);
//
// The script finds the methods on every object and in a global table with the name of the class.
template <class T>
class QoLuaClassBinder {
public:
    template <size_t Count>
    static bool Init(QoLuaScript& script, const QoLuaMethod<T> (&methods)[Count]) {
        return script.Run([&methods](lua_State* state) {
            lua_newtable(state);
            for (const QoLuaMethod<T>& method : methods) {
                method.function.Push(state);
                lua_setfield(state, -2, method.name);
            }
            luaL_newmetatable(state, T::kLuaClass);
            lua_pushvalue(state, -2);
            lua_setfield(state, -2, "__index");
            lua_pop(state, 1);
            lua_setglobal(state, T::kLuaClass);
        });
    }
};

}  // namespace qo_lib
