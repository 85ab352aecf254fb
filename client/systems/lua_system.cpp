/*
 * Runs the game's Lua script and connects it with the start, the clock and the network. Init loads
 * the main file, registers the functions that the script may call, and goes on only if
 * SystemPreInit and then SystemInit agree. After that Tick calls the script regularly, Rc_Recv
 * hands it packets, and Exit ends it. The registered functions are free functions without an
 * object, so they reach the system through LuaSystem_Shared.
 */
#include "client/systems/lua_system.h"

#include <utility>

#include "common/model/user/user.h"
#include "common/script/game_script.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

using qo_lib::qoLog;
using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameLuaSystem, CGameSystemImp, 0)

namespace {

// What the script gets when no packet is there to read from. A real -99 in a packet looks the same
// to it.
constexpr int kUnreadNumber = -99;

// A step of the start, which the script may refuse.
template <class... Arguments>
bool Agrees(qo_lib::QoLuaScript& script, const char* function, const char* signature, Arguments... arguments) {
    bool agreed = false;
    // The answer comes back through the last argument, which belongs to the "b" after the colon in
    // the signature.
    if (const char* error = script.Call(function, signature, arguments..., &agreed)) {
        qoLog().Error("CGameLuaSystem::LoadLua %s error: %s", function, error);
        return false;
    }
    if (!agreed) qoLog().Error("CGameLuaSystem::LoadLua %s false", function);
    return agreed;
}

template <class T>
T Read(const char* function, T value) {
    QoPacket* in = LuaSystem_Shared() ? LuaSystem_Shared()->GetReceived() : nullptr;
    if (!in) {
        qoLog().Error("%s error, packet nullptr", function);
    } else if ((*in << value).IsError()) {
        qoLog().Error("%s  packet read error", function);
    }
    return value;
}

template <class T>
void Write(T value) {
    if (CGameLuaSystem* system = LuaSystem_Shared()) WriteFields(system->GetOutgoing(), value);
}

bool LoadFile(const char* name) {
    return name && LuaSystem_Shared() && LuaSystem_Shared()->LuaLoadFile(name);
}

void BeginCommand(int number) {
    if (CGameLuaSystem* system = LuaSystem_Shared()) system->LuaBeginWriteCmd(number);
}

}  // namespace

CGameLuaSystem* LuaSystem_Shared() {
    return FindSystem<CGameLuaSystem>("luasys");
}

bool CGameLuaSystem::Init(const qo_lib::QoIni& config) {
    const qo_lib::QoSection& section = config["lua"];
    m_folder = section["path"].value;
    // The folder "scripts" and the file "main.lua" must join to "scripts/main.lua". An empty
    // folder stays empty, or the path would begin at the root.
    if (!m_folder.empty() && m_folder.back() != '/') m_folder += '/';
    if (!LoadLua(section["mainfile"].value)) return false;

    qo_lib::QoLuaTable settings;
    for (const qo_lib::QoEntry* entry = section.FirstEntry(); entry; entry = section.NextEntry()) {
        settings[entry->key] = entry->value;
    }
    if (!Agrees(*m_script, "SystemInit", "t:b", &std::as_const(settings))) return false;

    // Registered last, so no packet is handed to a script that has refused the start.
    static const Command<CGameLuaSystem> kCommands[] = {{kScriptCommand, &CGameLuaSystem::Rc_Recv, "lua net packet"}};
    RegisterCmd(this, kCommands);
    return true;
}

bool CGameLuaSystem::LoadLua(const std::string& mainFile) {
    m_script = qo_lib::Script().CreateLuaScript();
    if (!m_script) {
        qoLog().Error("CGameLuaSystem::LoadLua error");
        return false;
    }
    // The main file runs before the functions below are registered. Its top-level code can't call
    // them yet, but SystemPreInit can.
    if (!LuaLoadFile(mainFile)) {
        DestroyScript();
        return false;
    }
    BindGame(*m_script);
    CGameCreature::StaticInitScript(*m_script);  // for "receiver"
    RegLuaSysAPI();
    return Agrees(*m_script, "SystemPreInit", ":b");
}

void CGameLuaSystem::RegLuaSysAPI() {
    // The plus sign before a lambda turns it into a plain function pointer, like the other
    // entries.
    const std::pair<const char*, qo_lib::QoLuaFunction> functions[] = {
        {"SystemLoadLuaFile", LoadFile},
        {"SystemBeginWriteCmd", BeginCommand},
        {"SystemWriteInt", Write<int32_t>},
        {"SystemWriteNumber", Write<double>},
        {"SystemWriteString", Write<const char*>},
        {"SystemReadInt", +[] { return Read<int32_t>("SystemReadInt", kUnreadNumber); }},
        {"SystemReadNumber", +[] { return Read<double>("SystemReadNumber", kUnreadNumber); }},
        {"SystemReadString", +[] { return Read<std::string>("SystemReadString", ""); }},
    };
    for (const auto& [name, function] : functions) m_script->registry_function(name, function);
}

void CGameLuaSystem::Tick(uint32_t elapsedMs) {
    const char* error = m_script ? m_script->Call("SystemTick", "i", elapsedMs) : nullptr;
    if (error) qoLog().Error("CGameLuaSystem SystemTick error: %s", error);
}

void CGameLuaSystem::Exit() {
    // Covers a start that failed early and a second call, since DestroyScript leaves m_script
    // null.
    if (!m_script) return;
    if (const char* error = m_script->Call("SystemExit", ""))
        qoLog().Error("CGameLuaSystem SystemExit error: %s", error);
    DestroyScript();
}

void CGameLuaSystem::DestroyScript() {
    qo_lib::Script().DestroyLuaScript(std::exchange(m_script, nullptr));
}

bool CGameLuaSystem::LuaLoadFile(const std::string& name) {
    return m_script && RunScriptFile(*m_script, m_folder + name);
}

void CGameLuaSystem::LuaBeginWriteCmd(int32_t number) {
    // All script messages share one command, and this number tells them apart. On the way back it
    // reaches Rc_Recv as its first argument.
    BeginWriteCmd(m_outgoing, kScriptCommand).WriteInt(number);
}

void CGameLuaSystem::Rc_Recv(int32_t number, FreeFields&& fields) {
    if (!m_script) return;
    const auto script = [this, number](QoPacket& in) {
        m_script->Set("receiver", static_cast<CGameCreature*>(GetUser()));
        int result = kHandled;
        // Valid only during the call, because the packet belongs to the caller. At other times the
        // read functions find null and log an error.
        m_received = &in;
        const char* error = m_script->Call("SystemRecvPacket", "i:i", number, &result);
        m_received = nullptr;
        if (error) qoLog().Error("CGameLuaSystem SystemRecvPacket error: %s", error);
        // A script error is only logged. The packet is marked as bad only if the script ran
        // through and returned something other than kHandled.
        if (!error && result != kHandled) in.SetError();
    };
    fields.Read(script);
}
