#pragma once

#include <memory>
#include <string>
#include <vector>

#include "qo_lib/lua_call.h"
#include "qo_lib/lua_function.h"
#include "qo_lib/lua_stack.h"
#include "qo_lib/lua_var.h"

namespace qo_lib {

// One Lua interpreter with its globals. The manager creates and owns it.
//
// A script's errors never reach the game as exceptions: a failed operation returns an error, and GetError or the
// result of Call gives the reason. All scripts run on the main thread. Don't destroy a script while it runs.
class QoLuaScript {
public:
    ~QoLuaScript() { lua_close(m_state); }
    QoLuaScript(const QoLuaScript&) = delete;
    QoLuaScript& operator=(const QoLuaScript&) = delete;

    bool RunString(const char* code) { return RunChunk(code, code); }
    bool RunFile(const char* path);
    const char* GetError() const { return m_error.c_str(); }

    const QoLuaVar& Get(const char* name);  // a global; valid until the next Get
    bool Set(const char* name, const QoLuaVar& value);

    // Calls a global function with the arguments, followed by the places for the results:
    //
    //     const char* text = nullptr;
    //     if (const char* error = script->Call("GetItemRim", "ii:s", color, camp, &text)) ...
    //
    // Returns null or the error text, which is valid until the next call of any script. A text result is valid until
    // the next call of this one. After an error in the script the places keep their values.
    template <class... Arguments>
    const char* Call(const char* function, const char* signature, Arguments... arguments) {
        return RunCall(QoLuaCallHelper(function, signature, {arguments...}));
    }

    // Makes a plain function of the game a global function of the script.
    bool registry_function(const char* name, const QoLuaFunction& function);

    // Runs "body" with the interpreter's state. lua_stack.h describes the rules for it.
    template <class Body>
    bool Run(const Body& body) {
        return QoLuaProtect(m_state, m_error, body);
    }
    lua_State* GetState() const { return m_state; }

private:
    friend class QoLuaScriptMgr;

    explicit QoLuaScript(lua_State* state) : m_state(state) {}
    bool RunChunk(const std::string& code, const std::string& name);
    const char* RunCall(QoLuaCallHelper call);

    lua_State* m_state;
    std::string m_error;
    QoLuaVar m_global;
    std::vector<std::string> m_resultTexts;
};

// Creates, owns and destroys the scripts.
class QoLuaScriptMgr {
public:
    QoLuaScript* CreateLuaScript();  // null when there isn't enough memory
    void DestroyLuaScript(QoLuaScript* script);

private:
    std::vector<std::unique_ptr<QoLuaScript>> m_scripts;
};

QoLuaScriptMgr& Script();  // the process's manager

}  // namespace qo_lib
