#pragma once

#include "qo_lib/event.h"

// The connection to the login or game server.
extern qo_lib::QoEventDefine CEV_CONNECTSERVER_OK;
extern qo_lib::QoEventDefine CEV_CONNECTSERVER_FAILED;  // int: a QoConnectResult; may come from inside ConnectServer
extern qo_lib::QoEventDefine CEV_DISCONNECT_SERVER;
extern qo_lib::QoEventDefine CEV_SYS_CLOSE_REASON;  // const char*: what the server said
extern qo_lib::QoEventDefine CEV_GO_HOME;           // from another game server; nothing for a player who isn't on one
extern qo_lib::QoEventDefine CEV_ASK_SERVER_TIME;   // the clock may have drifted

// Steps on the player's way into the game.
extern qo_lib::QoEventDefine CEV_CREATE_ROLE;     // uint8_t: the server's result, 0 for created
extern qo_lib::QoEventDefine EV_UserEnterGame;    // SSentPlayer*: the player's record, still to be read
extern qo_lib::QoEventDefine EV_UserEnterUpdate;  // SPlayerReturn*: the same after a reconnect
extern qo_lib::QoEventDefine EV_UserEnterWorld;
extern qo_lib::QoEventDefine CEV_SET_USER;      // CGameUser*
extern qo_lib::QoEventDefine CEV_SET_CONTROL;   // CGameCreature*
extern qo_lib::QoEventDefine CEV_GM_COMMAND;    // const char*
extern qo_lib::QoEventDefine CEV_USER_RETURNS;  // after a reconnect, right before the player's record is read
// the player is about to spend something: what is already spent but not sent must be sent first
extern qo_lib::QoEventDefine CEV_SPENDING;

// Changes that the screens must show.
extern qo_lib::QoEventDefine CEV_USER_UPDATED;      // the server has sent the player's values again
extern qo_lib::QoEventDefine CEV_CHALLENGE;         // the time-limited challenge has moved on
extern qo_lib::QoEventDefine CEV_ENTRANCE_CHANGED;  // int: a function's id; see RefreshEntrance
extern qo_lib::QoEventDefine CEV_BLOCK_PLAYER;      // const SUserValues::BlockedPlayer*: the player has blocked them
extern qo_lib::QoEventDefine CEV_REWARDS;           // const std::vector<SReward>*, const char* title's key: for a popup

// Between the city and a battle.
extern qo_lib::QoEventDefine EV_HeroEnterMap;
extern qo_lib::QoEventDefine EV_HeroLeaveMap;
extern qo_lib::QoEventDefine EV_HeroEnterBattle;
extern qo_lib::QoEventDefine EV_HeroLeaveBattle;

// A fight that the server runs has come to a new state: int EServerFightStep. Each mode translates its own.
extern qo_lib::QoEventDefine CEV_SERVER_FIGHT;
enum EServerFightStep : int { kServerFightRuns, kServerFightDecided, kServerFightTimeUp, kServerFightBroken };
