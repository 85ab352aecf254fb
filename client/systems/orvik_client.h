#pragma once

#include <array>
#include <cstdint>

#include "client/core/opening_answer.h"
#include "common/protocol/orvik.h"
#include "common/systems/orvik/fight_room.h"
#include "common/systems/orvik/orvik_system.h"
#include "common/systems/orvik/wait_room.h"
#include "qo_lib/event.h"

class CGameCreature;
class CGameUser;

extern qo_lib::QoEventDefine CEV_ORVIK_HALL;         // the hall has admitted him
extern qo_lib::QoEventDefine CEV_ORVIK_INFO;         // his score, rank or fights are others
extern qo_lib::QoEventDefine CEV_ORVIK_ROOM;         // he sits in a wait room, or it is another
extern qo_lib::QoEventDefine CEV_ORVIK_ROOM_CLOSED;  // he does not any more
extern qo_lib::QoEventDefine CEV_ORVIK_HERO;         // he brings another hero
extern qo_lib::QoEventDefine CEV_ORVIK_TOP;          // the ranking has come
extern qo_lib::QoEventDefine CEV_ORVIK_INVITED;      // const SOrvikInvitation*
extern qo_lib::QoEventDefine CEV_ORVIK_NO_DIAMONDS;  // for another fight
extern qo_lib::QoEventDefine CEV_ORVIK_ERROR;        // int OrvikError, which may also be good news

// The game system "orvik" on the client: the arena's hall, wait room and fight as the servers tell them, and the
// player's requests. How the two rooms change is told by the events of their own headers.
//
// CGameUser::orvik has both rooms from his entry into the world on.
class CGsOrvikMgrClt : public CGsOrvikMgr {
    QO_CLASS(CGsOrvikMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    void Send_EnterHall();
    void LeaveHall() { m_hall.Leave(); }          // an answer that is still to come does not open it again
    void Send_EnterWait(uint8_t roomKind) const;  // an EOrvikRoomKind; nothing for any other
    void Send_LeaveWait() const;
    void Send_StartFight(bool start) const;  // nothing unless he owns the room
    void Send_ChangeHero(int32_t heroSlot) const;
    void Send_ChangeState() const;
    void Send_LeaveFight() const;
    void Send_GetTop() const;
    void Send_InvitePlayer(uint64_t userId) const;
    void Send_KickPlayer(uint64_t userId) const;
    void Send_BuyNum() const;
    bool OnInviteAgree(const SOrvikInvitation& invitation) const;  // false, and he is told why, when he may not come

    // Also chooses a hero for him when his own is missing or too weak.
    OrvikError CheckEnterWait(CGameUser& user) const override;

    // For whoever brings the player back to the city. A room that he has agreed to join during a battle opens now.
    bool EnterWaitRoom();
    bool HasRoomWaiting() const { return m_waitsForHub; }

    const std::array<OrvikRanking, kOrvikTopSize>& GetTop() const { return m_top; }

private:
    int RC_Init(qo_lib::QoPacket& in);
    int RC_EnterHall(qo_lib::QoPacket& in);
    int RC_WaitInit(qo_lib::QoPacket& in);
    int RC_Code(qo_lib::QoPacket& in);  // shown unless it is 0
    int RC_EnterWait(qo_lib::QoPacket& in);
    int RC_MemberChange(qo_lib::QoPacket& in);
    int RC_OwnerChange(qo_lib::QoPacket& in);
    int RC_ChangeHero(qo_lib::QoPacket& in);
    int RC_FightRoomInit(qo_lib::QoPacket& in);
    int RC_FightRoomState(qo_lib::QoPacket& in);
    int RC_GetTop(qo_lib::QoPacket& in);
    int RC_InvitePlayerFight(qo_lib::QoPacket& in);
    int RC_AgreeInvite(qo_lib::QoPacket& in);
    int RC_KickPlayer(qo_lib::QoPacket& in);
    int RC_BuyCountTip(qo_lib::QoPacket& in);

    void Event_CreEnterWorld(CGameCreature* creature);
    void Event_CreLeaveWorld(CGameCreature* creature);
    void Event_UserReconnect();
    void Event_HeroEnterMap();
    void Event_HeroLeaveMap();
    void Event_OrvikFightRoomState(OrvikFightRoom* room, int32_t state);

    std::array<OrvikRanking, kOrvikTopSize> m_top;
    COpeningAnswer m_hall;
    bool m_waitsForHub = false;  // a wait room that he has agreed to join
};

CGsOrvikMgrClt* OrvikSystem();  // null without a world
