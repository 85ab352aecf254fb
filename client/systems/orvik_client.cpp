/*
 * Turns the arena servers' messages into the state in CGameUser::orvik and into CEV_ORVIK events,
 * and sends the player's requests. Init binds each command to an RC_ handler, and a handler that
 * stores something does so before it broadcasts, so listeners read the new values. The handlers
 * use both rooms without a null test, which relies on Event_CreEnterWorld having created them. An
 * invitation accepted during a fight spans two moments: RC_AgreeInvite sets m_waitsForHub, and
 * EnterWaitRoom consumes it once there is no fight map.
 */
#include "client/systems/orvik_client.h"

#include <algorithm>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/scene/battle/map_client.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsOrvikMgrClt, CGsOrvikMgr, 0)

qo_lib::QoEventDefine CEV_ORVIK_HALL("OrvikHall", "");
qo_lib::QoEventDefine CEV_ORVIK_INFO("OrvikInfo", "");
qo_lib::QoEventDefine CEV_ORVIK_ROOM("OrvikRoom", "");
qo_lib::QoEventDefine CEV_ORVIK_ROOM_CLOSED("OrvikRoomClosed", "");
qo_lib::QoEventDefine CEV_ORVIK_HERO("OrvikHero", "");
qo_lib::QoEventDefine CEV_ORVIK_TOP("OrvikTop", "");
qo_lib::QoEventDefine CEV_ORVIK_INVITED("OrvikInvited", "p");
qo_lib::QoEventDefine CEV_ORVIK_NO_DIAMONDS("OrvikNoDiamonds", "");
qo_lib::QoEventDefine CEV_ORVIK_ERROR("OrvikError", "i");

namespace {

// The hero that represents the player. Both ends identify it by its place in the roster.
void TakeChosenHero(CGameUser& user) {
    // Callers skip this while FightMap() returns a map, so the hero isn't exchanged in the middle
    // of a fight.
    user.SetServerFightHero(user.GetHeroes().GetHero(user.orvik.heroSlot));
}

// Shows the player the text for a code, unless the code is 0.
bool IsRefused(uint8_t code) {
    // The test itself sends the error event, so a caller must not broadcast the same code again.
    if (code != kOrvikOk) Broadcast(CEV_ORVIK_ERROR, int{code});
    return code != kOrvikOk;
}

}  // namespace

CGsOrvikMgrClt* OrvikSystem() {
    return FindSystem<CGsOrvikMgrClt>(kOrvikSystemName);
}

bool CGsOrvikMgrClt::Init(const qo_lib::QoIni& config) {
    // The base goes first: if it fails, no command or listener of this class is registered.
    if (!CGsOrvikMgr::Init(config)) return false;
    using Self = CGsOrvikMgrClt;
    using namespace s2c_orvik;
    // Starting a fight and inviting a player share RC_Code, because their success needs no
    // reaction here and only a refusal is shown.
    static const Command<Self> kCommands[] = {
        {kInit, &Self::RC_Init, "s2c_orvik_init"},
        {kEnterHall, &Self::RC_EnterHall, "s2c_orvik_enter_hall_back"},
        {kWaitInit, &Self::RC_WaitInit, "s2c_orvik_enter_wait_init"},
        {kStartFight, &Self::RC_Code, "s2c_orvik_start_fight_back"},
        {kEnterWait, &Self::RC_EnterWait, "s2c_orvik_enter_wait_back"},
        {kMemberChange, &Self::RC_MemberChange, "s2c_orvik_member_change"},
        {kOwnerChange, &Self::RC_OwnerChange, "s2c_orvik_owner_change"},
        {kChangeHero, &Self::RC_ChangeHero, "s2c_orvik_change_hero_back"},
        {kFightRoomInfo, &Self::RC_FightRoomInit, "s2c_orvik_fight_room_info"},
        {kFightRoomState, &Self::RC_FightRoomState, "s2c_orvik_fight_room_state"},
        {kGetTop, &Self::RC_GetTop, "s2c_orvik_get_top_back"},
        {kInvitePlayer, &Self::RC_Code, "s2c_orvik_invite_player_back"},
        {kInvited, &Self::RC_InvitePlayerFight, "s2c_orvik_invite_player_fight"},
        {kInviteAgree, &Self::RC_AgreeInvite, "s2c_orvik_agree_invite_back"},
        {kKicked, &Self::RC_KickPlayer, "s2c_orvik_kick_player"},
        {kBuyNum, &Self::RC_BuyCountTip, "s2c_orvik_buy_num_back"},
    };
    RegisterCmd(this, kCommands);
    Listen(EVENT_CRE_ENTERWORLD, this, &Self::Event_CreEnterWorld);
    Listen(EVENT_CRE_LEAVEWORLD, this, &Self::Event_CreLeaveWorld);
    Listen(EVENT_USER_RECONNECT, this, &Self::Event_UserReconnect);
    Listen(EV_HeroEnterMap, this, &Self::Event_HeroEnterMap);
    Listen(EV_HeroLeaveMap, this, &Self::Event_HeroLeaveMap);
    // RC_FightRoomState broadcasts this event itself, so a state travels from the message through
    // the event to Event_OrvikFightRoomState.
    Listen(EV_OrvikFightRoomState, this, &Self::Event_OrvikFightRoomState);
    return true;
}

// The player's rooms, which are filled from the servers' messages. They exist as long as the player, because a window
// may still need them while the player leaves the world.
void CGsOrvikMgrClt::Event_CreEnterWorld(CGameCreature* creature) {
    // A creature that isn't a user fails the cast and gets no rooms.
    if (CGameUser* user = ObjectCast<CGameUser>(creature)) {
        // Another entry replaces both rooms with empty ones, while whoever still holds an earlier
        // pointer keeps the old object alive.
        user->orvik.waitRoom = std::make_shared<OrvikWaitRoom>();
        user->orvik.fightRoom = std::make_shared<OrvikFightRoom>();
    }
}

void CGsOrvikMgrClt::Event_CreLeaveWorld(CGameCreature* creature) {
    // Other creatures leave the world too, and they must not cancel the player's pending room. The
    // rooms themselves are kept.
    if (creature == GetUser()) m_waitsForHub = false;
}

// The servers have removed the player when the connection was lost.
void CGsOrvikMgrClt::Event_UserReconnect() {
    m_waitsForHub = false;
}

// The requests.

void CGsOrvikMgrClt::Send_EnterHall() {
    // Notes the question before it is sent, because RC_EnterHall opens the hall only if m_hall
    // still expects the answer.
    m_hall.Ask();
    Ask(c2s_orvik::kEnterHall);
}

void CGsOrvikMgrClt::Send_EnterWait(uint8_t roomKind) const {
    // The range test comes before the cast below, so only values under kOrvikRoomKinds become an
    // EOrvikRoomKind.
    if (!GetUser() || roomKind >= kOrvikRoomKinds) return;
    GetUser()->orvik.roomKind = roomKind;
    Ask(c2s_orvik::kEnterWait, SOrvikChoice{static_cast<EOrvikRoomKind>(roomKind), GetUser()->orvik.heroSlot});
}

void CGsOrvikMgrClt::Send_LeaveWait() const {
    Ask(c2s_orvik::kLeaveWait);
}

void CGsOrvikMgrClt::Send_StartFight(bool start) const {
    // The user is tested first, because the room is reached through it.
    if (GetUser() && GetUser()->orvik.waitRoom->IsOwner(GetUser()->GetDbId())) Ask(c2s_orvik::kStartFight, start);
}

void CGsOrvikMgrClt::Send_ChangeHero(int32_t heroSlot) const {
    Ask(c2s_orvik::kChangeHero, heroSlot);
}

void CGsOrvikMgrClt::Send_ChangeState() const {
    Ask(c2s_orvik::kChangeState);
}

void CGsOrvikMgrClt::Send_LeaveFight() const {
    Ask(c2s_orvik::kLeaveFight);
}

void CGsOrvikMgrClt::Send_GetTop() const {
    Ask(c2s_orvik::kGetTop);
}

void CGsOrvikMgrClt::Send_InvitePlayer(uint64_t userId) const {
    Ask(c2s_orvik::kInvitePlayer, userId);
}

void CGsOrvikMgrClt::Send_KickPlayer(uint64_t userId) const {
    Ask(c2s_orvik::kKickPlayer, userId);
}

void CGsOrvikMgrClt::Send_BuyNum() const {
    Ask(c2s_orvik::kBuyNum);
}

bool CGsOrvikMgrClt::OnInviteAgree(const SOrvikInvitation& invitation) const {
    if (!GetUser()) return false;
    // This must run before heroSlot is read below, because CheckEnterWait may replace the slot
    // with that of a hero who is fit to fight.
    if (const OrvikError error = CheckEnterWait(*GetUser())) {
        Broadcast(CEV_ORVIK_ERROR, int{error});
        return false;
    }
    CGameUser::Orvik& orvik = GetUser()->orvik;
    orvik.roomKind = invitation.roomKind;
    // The second value tells the server whether the player is in a fight now. RC_AgreeInvite makes
    // the same test again when the answer comes, as the fight may have ended by then.
    Ask(c2s_orvik::kInviteAgree,
        SOrvikAgreement{invitation.roomId, FightMap() != nullptr, {invitation.roomKind, orvik.heroSlot}});
    // True means only that the request has been sent. The server can still refuse in
    // RC_AgreeInvite.
    return true;
}

OrvikError CGsOrvikMgrClt::CheckEnterWait(CGameUser& user) const {
    const OrvikError error = CGsOrvikMgr::CheckEnterWait(user);
    // Only a missing or unfit hero can be mended here. Success and the other errors go back
    // unchanged.
    if (error != kOrvikLacksHero) return error;
    // Takes the first slot that passes CheckHero. If slot 0 fails and slot 1 passes, heroSlot
    // becomes 1 and the result is kOrvikOk, even if a later hero would pass as well.
    for (int slot = 0; slot < user.GetHeroes().GetHeroCount(); ++slot) {
        if (CheckHero(user, slot) != kOrvikOk) continue;
        user.orvik.heroSlot = slot;
        return kOrvikOk;
    }
    // No hero has passed, so heroSlot still has its old value.
    return error;
}

bool CGsOrvikMgrClt::EnterWaitRoom() {
    // The exchange stands last on purpose: a call without a user or during a fight returns before
    // it and keeps the flag for a later try. Once it has run, the flag is cleared, so a second
    // call returns false.
    if (!GetUser() || FightMap() || !std::exchange(m_waitsForHub, false)) return false;
    Broadcast(CEV_ORVIK_ROOM);
    Send_ChangeState();  // the player was away, and is back
    return true;
}

// Messages from the servers.

void CGsOrvikMgrClt::RC_Init(CGameUser& user, const SOrvikInfo& info) {
    CGameUser::Orvik& orvik = user.orvik;
    orvik.patches = info.patches;
    orvik.score = info.score;
    orvik.rank = info.rank;
    orvik.freeFights = info.freeFights;
    orvik.boughtFights = info.boughtFights;
    // The server's slot overrides one that CheckEnterWait has picked locally.
    orvik.heroSlot = info.heroSlot;
    Broadcast(CEV_ORVIK_INFO);
}

void CGsOrvikMgrClt::RC_EnterHall(CGameUser&, OrvikError code) {
    // Come() is evaluated first, so an answer that is no longer expected shows neither the hall
    // nor an error.
    if (m_hall.Come() && !IsRefused(code)) Broadcast(CEV_ORVIK_HALL);
}

void CGsOrvikMgrClt::RC_WaitInit(CGameUser& user, const OrvikWaitRoom& room) {
    // Puts a new object in place of the room, whereas RC_MemberChange and RC_OwnerChange edit the
    // current one. Whoever keeps the old pointer doesn't see the new room.
    user.orvik.waitRoom = std::make_shared<OrvikWaitRoom>(room);
    // During a fight the room is only stored. EnterWaitRoom announces it after the fight if the
    // player has agreed to an invitation.
    if (FightMap()) return;
    TakeChosenHero(user);
    Broadcast(CEV_ORVIK_ROOM);
}

void CGsOrvikMgrClt::RC_Code(CGameUser&, OrvikError code) {
    IsRefused(code);
}

void CGsOrvikMgrClt::RC_EnterWait(CGameUser&, OrvikError code) {
    // Success needs nothing here, because RC_WaitInit brings the room and announces it.
    if (code == kOrvikOk) return;
    // After a refusal no kWaitInit will follow, so the reply is marked as answered here. Otherwise
    // the link would go on waiting for it.
    App()->Link().AwaitedReplies().Answer(static_cast<int16_t>(GetIndex()), s2c_orvik::kWaitInit);
    Broadcast(CEV_ORVIK_ERROR, int{code});
    Broadcast(CEV_ORVIK_ROOM_CLOSED);
}

void CGsOrvikMgrClt::RC_MemberChange(CGameUser& user, int32_t seat, const OrvikWaitRoloInfo& member) {
    // The seat comes from the message and becomes an array index, so only 0 to kMostSeats - 1 may
    // pass.
    if (seat < 0 || seat >= OrvikWaitRoom::kMostSeats) return;
    // This copy of the pointer keeps the room alive during the broadcast, even if a listener
    // causes the user's room to be replaced.
    const std::shared_ptr<OrvikWaitRoom> room = user.orvik.waitRoom;
    room->seats[seat] = member;
    Broadcast(EV_OrvikWaitChangeMember, room.get(), seat);
}

void CGsOrvikMgrClt::RC_OwnerChange(CGameUser& user, SOrvikRoomInfo&& info) {
    // The message is read into a temporary room, so a failed read leaves the real one as it was.
    // Only the four fields below are copied, and the seats that RC_MemberChange maintains are
    // kept.
    OrvikWaitRoom told;
    if (!info.Read(told)) return;
    const std::shared_ptr<OrvikWaitRoom> room = user.orvik.waitRoom;
    room->id = told.id;
    room->ownerSeat = told.ownerSeat;
    room->seatCount = told.seatCount;
    room->isStarting = told.isStarting;
    Broadcast(EV_OrvikWaitChangeOwner, room.get());
}

void CGsOrvikMgrClt::RC_ChangeHero(CGameUser& user, OrvikError code, int32_t heroSlot) {
    // After a refusal the old slot stays in force.
    if (IsRefused(code)) return;
    user.orvik.heroSlot = heroSlot;
    if (!FightMap()) TakeChosenHero(user);
    Broadcast(CEV_ORVIK_HERO);
}

// It arrives when a fight is about to begin, and again with the winner.
void CGsOrvikMgrClt::RC_FightRoomInit(CGameUser& user, SOrvikFight&& fight) {
    // Read into a temporary first, so a broken message changes nothing and the room's other fields
    // survive.
    OrvikFightRoom told;
    if (!fight.Read(told)) return;
    OrvikFightRoom& room = *user.orvik.fightRoom;
    // Event_HeroEnterMap gives this level to the hero, so it has to be here before the hero enters
    // the arena.
    room.averageLevel = told.averageLevel;
    room.winner = told.winner;
    room.firstValue = told.firstValue;
    room.secondValue = told.secondValue;
    if (!FightMap()) TakeChosenHero(user);
}

void CGsOrvikMgrClt::RC_FightRoomState(CGameUser& user, EOrvikFightState state) {
    // The state isn't stored in the room by this handler; listeners get it as the event's second
    // value.
    Broadcast(EV_OrvikFightRoomState, user.orvik.fightRoom.get(), int{state});
}

void CGsOrvikMgrClt::RC_GetTop(CGameUser&, const SOrvikTop& top) {
    // The smaller size bounds the copy, so a list longer than m_top is cut off instead of running
    // past the array.
    const size_t count = std::min(top.rows.size(), m_top.size());
    std::copy_n(top.rows.begin(), count, m_top.begin());  // the rows after them stay
    Broadcast(CEV_ORVIK_TOP);
}

void CGsOrvikMgrClt::RC_InvitePlayerFight(CGameUser&, const SOrvikInvitation& invitation) {
    // The event carries the address of the handler's argument. A listener that needs the
    // invitation after the broadcast must copy it.
    Broadcast(CEV_ORVIK_INVITED, &invitation);
}

void CGsOrvikMgrClt::RC_AgreeInvite(CGameUser&, OrvikError code) {
    // Each answer sets the flag anew, so a refusal also clears an earlier promise. Accepted in a
    // fight, the room waits for EnterWaitRoom; accepted outside one, it is announced at once.
    m_waitsForHub = code == kOrvikOk && FightMap();
    if (!IsRefused(code) && !m_waitsForHub) Broadcast(CEV_ORVIK_ROOM);
}

void CGsOrvikMgrClt::RC_KickPlayer(CGameUser&) {
    // Without this, EnterWaitRoom would later announce a room from which the player has been
    // removed.
    m_waitsForHub = false;
    Broadcast(CEV_ORVIK_ERROR, int{kOrvikKicked});  // before the hall opens, which would take it for a refusal
    Broadcast(CEV_ORVIK_ROOM_CLOSED);
}

void CGsOrvikMgrClt::RC_BuyCountTip(CGameUser&, uint8_t code) {
    // Any other code passes without an event.
    if (code == kOrvikLacksDiamonds) Broadcast(CEV_ORVIK_NO_DIAMONDS);
}

// The fight.

void CGsOrvikMgrClt::Event_HeroEnterMap() {
    CGameNpc* hero = GetOrvikHero();
    // Entering any other type of map leaves the hero's level alone.
    if (!hero || !hero->GetMap() || hero->GetMap()->type != kMapOrvikArena) return;
    // A value other than 0 also tells Event_HeroLeaveMap that there is a level to take back.
    hero->data.fixedLevel = GetUser()->orvik.fightRoom->averageLevel;
    hero->ClearAI();
    hero->ResumeInitState(true);
}

// Whatever the result screen has done in the meantime, the hero has its own level again.
void CGsOrvikMgrClt::Event_HeroLeaveMap() {
    CGameNpc* hero = GetOrvikHero();
    // A fixed level of 0 means that the hero fights at its own level, so there is nothing to undo.
    if (!hero || hero->data.fixedLevel == 0) return;
    hero->data.fixedLevel = 0;
    // The values that depend on the level are computed again only after the fixed level is gone.
    hero->data.Recompute();
}

void CGsOrvikMgrClt::Event_OrvikFightRoomState(OrvikFightRoom*, int32_t state) {
    // Translates the arena's states into the steps of CEV_SERVER_FIGHT, which the ladder's fights
    // use too. A state without a row broadcasts nothing.
    constexpr struct {
        EOrvikFightState state;
        EServerFightStep step;
    } kSteps[] = {
        {kOrvikRuns, kServerFightRuns}, {kOrvikDecided, kServerFightDecided}, {kOrvikTimeUp, kServerFightTimeUp}};
    for (const auto& row : kSteps) {
        if (row.state == state) Broadcast(CEV_SERVER_FIGHT, int{row.step});
    }
}
