#pragma once

#include <string>

#include "common/world/game_system.h"
#include "qo_lib/packet.h"

namespace qo_lib {
class QoLuaScript;
}

constexpr Message<int32_t, FreeFields> kScriptCommand{1};  // the script's own number, its fields

// The game system "luasys". Its behaviour is in a script of its own, which the section [lua] names.
//
// The script is called for the start, each tick, the exit and the server's commands. These are all sent as command 1
// with the script's own number in front. What the script writes stays in the outgoing packet: nothing here sends it.
class CGameLuaSystem : public CGameSystemImp {
    QO_CLASS(CGameLuaSystem)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Tick(uint32_t elapsedMs) override;
    void Exit() override;

    bool LuaLoadFile(const std::string& name);  // from the scripts' folder
    void LuaBeginWriteCmd(int32_t number);

    qo_lib::QoLuaScript* GetScript() const { return m_script; }
    qo_lib::QoPacket* GetReceived() const { return m_received; }  // null unless the script handles a command
    qo_lib::QoPacket& GetOutgoing() { return m_outgoing; }

private:
    bool LoadLua(const std::string& mainFile);
    void RegLuaSysAPI();
    void DestroyScript();
    void Rc_Recv(int32_t number, FreeFields&& fields);

    std::string m_folder;
    qo_lib::QoLuaScript* m_script = nullptr;
    qo_lib::QoPacket* m_received = nullptr;
    qo_lib::QoPacket m_outgoing{qo_lib::QoPacket::kMaxCapacity};
};

CGameLuaSystem* LuaSystem_Shared();  // null without a world
