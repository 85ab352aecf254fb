#pragma once

#include <cstdint>

#include "common/world/cmd_channel.h"
#include "engine/base/ref.h"
#include "qo_lib/object.h"

namespace qo_lib {
class QoIni;
}

class CGameBaseScene;

// The stages, in the order in which a player passes them.
constexpr char kStartStage[] = "gs_start";
constexpr char kRoleStage[] = "gs_create_char";
constexpr char kGameStage[] = "gs_game";

// Where the client stands: at the login, at the choice of a role, or in the game.
//
// The application object owns all stages and ticks the current one, which shows its scene and gets the commands of
// the connection. Events reach every stage, so a handler asks IsCurrent first.
class CGameStage : public qo_lib::QoObject {
    QO_CLASS(CGameStage)

public:
    CGameStage();
    ~CGameStage() override;

    virtual bool Init(const qo_lib::QoIni& /*config*/) { return true; }
    virtual void Tick(uint32_t elapsedMs) = 0;
    virtual void TickLink() {}  // before each Tick, and also while a battle is paused
    virtual void Exit() {}
    virtual void EnterStage() {}
    virtual void LeaveStage() {}
    virtual const char* GetName() const = 0;

    const CCmdChannel& Channel() const { return m_channel; }
    bool ProcessCmd(int id, qo_lib::QoPacket& packet) const { return m_channel.RecvCmd(id, packet); }
    CGameBaseScene* GetScene() const { return m_scene.Get(); }  // null unless it is the running one
    bool IsCurrent() const;

protected:
    template <class Owner, size_t kCount>
    void RegisterCmd(Owner* owner, const Command<Owner> (&commands)[kCount]) {
        m_channel.AddCmds(owner, commands);
    }

    void RunScene(engine::Ref<CGameBaseScene> scene);
    void ForgetScene();

    // A message to the login or game server itself, in the shared packet:
    //     App()->SendPacket(ToServer(c2s::kCreateRole, name));
    template <class... Fields, class... Given>
    static qo_lib::QoPacket& ToServer(const Message<Fields...>& message, const Given&... given) {
        return WriteMessage(WritePacket(Packet()), message, given...);
    }

    void RC_CloseReason(const std::string& reason);  // the server says why it closes the connection

private:
    CCmdChannel m_channel;
    engine::Ref<CGameBaseScene> m_scene;
};
