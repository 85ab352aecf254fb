#pragma once

#include <cstdint>

namespace qo_lib {
class QoLuaScript;
class QoPacket;
}  // namespace qo_lib

class CGameCreature;
class CGameObject;
class CGameUser;

// What the shared rules need of the program that runs them: the client, or a server.
//
// There is one at a time, from its construction to its destruction. The rules reach it through the functions below.
class CGameHost {
public:
    CGameHost();
    CGameHost(const CGameHost&) = delete;
    CGameHost& operator=(const CGameHost&) = delete;
    virtual ~CGameHost();

    virtual uint32_t GetServerTime() const = 0;
    virtual uint32_t GetLocalMSecond() const = 0;
    virtual qo_lib::QoLuaScript* GetScript() const = 0;
    virtual bool DecidesServerFights() const { return false; }  // fights between players, which a client only follows
    // Sends at once to the other end of this user's connection.
    virtual bool SendPacket(CGameUser* user, qo_lib::QoPacket& packet, bool flag) = 0;

    // Forgets the user as player and controlled creature, and has the world destroy it.
    static void UserRealQuit(CGameUser* user, int reason);
};

CGameHost* GameHost();  // null when there is none, and then the three below are 0 and null

uint32_t GetServerTime();    // seconds since 1970
uint32_t GetLocalMSecond();  // the clock of all battle timing; it stands still while a battle is paused
qo_lib::QoLuaScript* GameScript();

// The packet that all requests are written into. Anything that sends or raises an event may overwrite it.
qo_lib::QoPacket& Packet();

// The player of this device and the creature that the player controls. A server has neither. The world owns both.
CGameUser* GetUser();
CGameCreature* GetCtrlCre();
void SetUser(CGameUser* user);
void SetCtrlCre(CGameCreature* creature);
void ForgetPlayer(const CGameObject* object);  // either of them, before it is destroyed
