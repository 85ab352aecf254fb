#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/world/cmd_channel.h"
#include "common/world/game_object.h"

namespace qo_lib {
class QoIni;
}

constexpr int16_t kGameSystemMessage = 2;  // the top-level command that contains those of all systems

class CSystemPart;

class CGameSystem : public CGameObject {
    QO_CLASS(CGameSystem)
};

// One feature of the game, with a name, an index on the wire and a channel for its server's commands.
//
// The world makes it by class name and owns it. Exit is called also when Init has failed or was never reached.
class CGameSystemImp : public CGameSystem {
    QO_CLASS(CGameSystemImp)

public:
    CGameSystemImp();
    ~CGameSystemImp() override;

    virtual bool Init(const qo_lib::QoIni& config) = 0;
    virtual void Tick(uint32_t /*elapsedMs*/) {}
    virtual void Exit() {}

    const std::string& GetName() const { return m_name; }
    int GetIndex() const { return m_index; }

    const CCmdChannel& Channel() const { return m_channel; }
    bool ProcessCmd(int id, qo_lib::QoPacket& packet) const { return m_channel.RecvCmd(id, packet); }
    // Begins the packet with the head of one of this system's commands. The payload follows.
    qo_lib::QoPacket& BeginWriteCmd(qo_lib::QoPacket& packet, int16_t id) const;

    template <class Part>
    Part* FindPart() const {  // see system_part.h
        for (const auto& part : m_parts) {
            if (auto* found = dynamic_cast<Part*>(part.get())) return found;
        }
        return nullptr;
    }

protected:
    template <class Owner, size_t kCount>
    void RegisterCmd(Owner* owner, const Command<Owner> (&commands)[kCount]) {
        m_channel.AddCmds(owner, commands);
    }

private:
    friend class CGameWorld;

    void Register(std::string name, int index);

    int m_index = 0;
    std::string m_name;
    CCmdChannel m_channel;
    std::vector<std::unique_ptr<CSystemPart>> m_parts;
};
