/*
 * Defines the event objects through which parts of the client tell each other about the
 * connection, the way into the game, changed values and battles. Each has a name and a string with
 * one letter for each argument: "i" for an int, "c" for a uint8_t, "p" for a pointer, "s" for
 * text, nothing for no arguments. Sender and receiver must both keep to that string.
 */
#include "client/core/client_events.h"

using qo_lib::QoEventDefine;

QoEventDefine CEV_CONNECTSERVER_OK("ConnectServer", "");
QoEventDefine CEV_CONNECTSERVER_FAILED("ConnectFailed", "i");
QoEventDefine CEV_DISCONNECT_SERVER("DisconnectServer", "");
QoEventDefine CEV_SYS_CLOSE_REASON("SystemCloseReason", "p");
QoEventDefine CEV_GO_HOME("GoHome", "");
QoEventDefine CEV_ASK_SERVER_TIME("AskServerTime", "");

QoEventDefine CEV_CREATE_ROLE("CreateRole", "c");
QoEventDefine EV_UserEnterGame("user_enter_game", "p");
QoEventDefine EV_UserEnterUpdate("user_enter_update", "p");
QoEventDefine EV_UserEnterWorld("user_enter_world", "");
QoEventDefine CEV_SET_USER("SetUser", "p");
QoEventDefine CEV_SET_CONTROL("SetControl", "p");
QoEventDefine CEV_GM_COMMAND("CEV_GM_COMMAND", "s");

QoEventDefine CEV_USER_UPDATED("UserUpdated", "");
QoEventDefine CEV_CHALLENGE("Challenge", "");
QoEventDefine CEV_ENTRANCE_CHANGED("EntranceChanged", "i");
QoEventDefine CEV_BLOCK_PLAYER("BlockPlayer", "p");
// "ps" means two arguments in this order: the pointer to the rewards, then the title's key.
QoEventDefine CEV_REWARDS("Rewards", "ps");

QoEventDefine EV_HeroEnterMap("user_enter_map", "");
QoEventDefine EV_HeroLeaveMap("user_leave_map", "");
QoEventDefine EV_HeroEnterBattle("EV_HeroEnterBattle", "");
QoEventDefine EV_HeroLeaveBattle("EV_HeroLeaveBattle", "");
QoEventDefine CEV_USER_RETURNS("UserReturns", "");
QoEventDefine CEV_SPENDING("Spending", "");
QoEventDefine CEV_SERVER_FIGHT("ServerFight", "i");
