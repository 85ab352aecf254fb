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

extern qo_lib::QoEventDefine CEV_ORVIK_HALL;         // the player may enter the hall
extern qo_lib::QoEventDefine CEV_ORVIK_INFO;         // the player's score, rank or fights have changed
extern qo_lib::QoEventDefine CEV_ORVIK_ROOM;         // the player is in a wait room, or in another one
extern qo_lib::QoEventDefine CEV_ORVIK_ROOM_CLOSED;  // the player isn't in a wait room any more
extern qo_lib::QoEventDefine CEV_ORVIK_HERO;         // the player brings another hero
extern qo_lib::QoEventDefine CEV_ORVIK_TOP;          // the ranking has come
extern qo_lib::QoEventDefine CEV_ORVIK_INVITED;      // const SOrvikInvitation*
extern qo_lib::QoEventDefine CEV_ORVIK_NO_DIAMONDS;  // for another fight
extern qo_lib::QoEventDefine CEV_ORVIK_ERROR;        // int OrvikError, which may also be good news

// The game system "orvik" on the client: the arena's hall, wait room and fight as the servers have sent them, and the
// player's requests. The events in the headers of the two rooms report their changes.
//
// CGameUser::orvik contains both rooms from the entry into the world on.
class CGsOrvikMgrClt : public CGsOrvikMgr {
    QO_CLASS(CGsOrvikMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    void Send_EnterHall();
    void LeaveHall() { m_hall.Leave(); }          // an answer that is still to come does not open it again
    void Send_EnterWait(uint8_t roomKind) const;  // an EOrvikRoomKind; nothing for any other
    void Send_LeaveWait() const;
    void Send_StartFight(bool start) const;  // does nothing unless the player owns the room
    void Send_ChangeHero(int32_t heroSlot) const;
    void Send_ChangeState() const;
    void Send_LeaveFight() const;
    void Send_GetTop() const;
    void Send_InvitePlayer(uint64_t userId) const;
    void Send_KickPlayer(uint64_t userId) const;
    void Send_BuyNum() const;
    bool OnInviteAgree(const SOrvikInvitation& invitation) const;  // false, with a message, when the player can't come

    // Also chooses a hero when the player's own is missing or too weak.
    OrvikError CheckEnterWait(CGameUser& user) const override;

    // For code that brings the player back to the city. A room that the player has agreed to join during a battle opens
    // now.
    bool EnterWaitRoom();
    bool HasRoomWaiting() const { return m_waitsForHub; }

    const std::array<OrvikRanking, kOrvikTopSize>& GetTop() const { return m_top; }

private:
    void RC_Init(CGameUser& user, const SOrvikInfo& info);
    void RC_EnterHall(CGameUser&, OrvikError code);
    void RC_WaitInit(CGameUser& user, const OrvikWaitRoom& room);
    void RC_Code(CGameUser&, OrvikError code);  // shown unless it is 0
    void RC_EnterWait(CGameUser&, OrvikError code);
    void RC_MemberChange(CGameUser& user, int32_t seat, const OrvikWaitRoloInfo& member);
    void RC_OwnerChange(CGameUser& user, SOrvikRoomInfo&& info);
    void RC_ChangeHero(CGameUser& user, OrvikError code, int32_t heroSlot);
    void RC_FightRoomInit(CGameUser& user, SOrvikFight&& fight);
    void RC_FightRoomState(CGameUser& user, EOrvikFightState state);
    void RC_GetTop(CGameUser&, const SOrvikTop& top);
    void RC_InvitePlayerFight(CGameUser&, const SOrvikInvitation& invitation);
    void RC_AgreeInvite(CGameUser&, OrvikError code);
    void RC_KickPlayer(CGameUser&);
    void RC_BuyCountTip(CGameUser&, uint8_t code);

    void Event_CreEnterWorld(CGameCreature* creature);
    void Event_CreLeaveWorld(CGameCreature* creature);
    void Event_UserReconnect();
    void Event_HeroEnterMap();
    void Event_HeroLeaveMap();
    void Event_OrvikFightRoomState(OrvikFightRoom* room, int32_t state);

    std::array<OrvikRanking, kOrvikTopSize> m_top;
    COpeningAnswer m_hall;
    bool m_waitsForHub = false;  // a wait room that the player has agreed to join
};

CGsOrvikMgrClt* OrvikSystem();  // null without a world
