/*
 * Keeps the current host, the player and the controlled creature in file-level pointers that own
 * nothing, and answers the free functions from them.
 */
#include "common/world/game_host.h"

#include "common/model/user/user.h"
#include "common/world/world.h"
#include "qo_lib/packet.h"

namespace {

CGameHost* g_host = nullptr;
CGameUser* g_user = nullptr;
CGameCreature* g_controlled = nullptr;

}  // namespace

CGameHost::CGameHost() {
    g_host = this;
}

CGameHost::~CGameHost() {
    // A host constructed later has replaced the pointer, and the end of the older one must not
    // clear it.
    if (g_host == this) g_host = nullptr;
}

void CGameHost::UserRealQuit(CGameUser* user, int reason) {
    // This comes first because UserQuit may destroy the user, and GetUser or GetCtrlCre would then
    // return a dangling pointer.
    ForgetPlayer(user);
    if (World()) World()->UserQuit(user, reason);
}

CGameHost* GameHost() {
    return g_host;
}

uint32_t GetServerTime() {
    return g_host ? g_host->GetServerTime() : 0;
}

uint32_t GetLocalMSecond() {
    return g_host ? g_host->GetLocalMSecond() : 0;
}

qo_lib::QoLuaScript* GameScript() {
    return g_host ? g_host->GetScript() : nullptr;
}

qo_lib::QoPacket& Packet() {
    // Made at the first call, then shared by all callers.
    static qo_lib::QoPacket packet(qo_lib::QoPacket::kMaxCapacity);
    return packet;
}

CGameUser* GetUser() {
    return g_user;
}

CGameCreature* GetCtrlCre() {
    return g_controlled;
}

void SetUser(CGameUser* user) {
    g_user = user;
}

void SetCtrlCre(CGameCreature* creature) {
    g_controlled = creature;
}

void ForgetPlayer(const CGameObject* object) {
    if (g_user == object) g_user = nullptr;
    if (g_controlled == object) g_controlled = nullptr;
}
