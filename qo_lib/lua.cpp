#include "qo_lib/lua.h"

#include <algorithm>

#include "qo_lib/file.h"

namespace qo_lib {

bool QoLuaScript::RunFile(const char* path) {
    std::string code;
    return ReadWholeFile(qoFile(), path, code, "rt") && RunChunk(code, "@" + std::string(path));
}

// Only source text is accepted: the interpreter trusts precompiled code, and damaged code crashes it.
bool QoLuaScript::RunChunk(const std::string& code, const std::string& name) {
    return Run([&](lua_State* state) {
        if (luaL_loadbufferx(state, code.data(), code.size(), name.c_str(), "t") != 0) lua_error(state);
        lua_call(state, 0, 0);
    });
}

const QoLuaVar& QoLuaScript::Get(const char* name) {
    const bool isRead = Run([&](lua_State* state) {
        lua_getglobal(state, name);
        GetLuaVar(m_global, state, -1);
    });
    if (!isRead) m_global.Clean();
    return m_global;
}

bool QoLuaScript::Set(const char* name, const QoLuaVar& value) {
    return Run([&](lua_State* state) {
        Push(state, value);
        lua_setglobal(state, name);
    });
}

bool QoLuaScript::registry_function(const char* name, const QoLuaFunction& function) {
    return Run([&](lua_State* state) {
        function.Push(state);
        lua_setglobal(state, name);
    });
}

const char* QoLuaScript::RunCall(QoLuaCallHelper call) {
    static std::string error;
    error = call.Call(m_state, m_resultTexts);
    return error.empty() ? nullptr : error.c_str();
}

QoLuaScript* QoLuaScriptMgr::CreateLuaScript() {
    lua_State* state = luaL_newstate();
    if (!state) return nullptr;
    std::unique_ptr<QoLuaScript> script(new QoLuaScript(state));
    const bool isReady = script->Run([](lua_State* inner) {
        luaL_openlibs(inner);
        InitLuaStack(inner);
    });
    if (!isReady) return nullptr;
    m_scripts.push_back(std::move(script));
    return m_scripts.back().get();
}

void QoLuaScriptMgr::DestroyLuaScript(QoLuaScript* script) {
    const auto found =
        std::find_if(m_scripts.begin(), m_scripts.end(), [script](const auto& own) { return own.get() == script; });
    if (found != m_scripts.end()) m_scripts.erase(found);
}

QoLuaScriptMgr& Script() {
    static QoLuaScriptMgr manager;
    return manager;
}

}  // namespace qo_lib
