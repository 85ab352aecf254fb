// How the player's whole record arrives: when the player enters the game, and after a reconnect.

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/systems/sync/sync_system.h"
#include "common/model/user/user.h"
#include "common/protocol/game_server.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::qoLog;
using qo_lib::QoPacket;

void CGameSystemSyncClt::Event_UserEnterGame(QoPacket* in) {
    if (in && !RC_UserEnterWorld(*in)) qoLog().Error("RC_UserEnterWorld \xCA\xFD\xBE\xDD\xB4\xED");  // "data error"
}

bool CGameSystemSyncClt::RC_UserEnterWorld(QoPacket& in) {
    if (GetUser()) qoLog().Error("check code GetUser not null");
    bool created = false;
    CGameUser* user = ObjectCast<CGameUser>(World()->ReadObject(in, created, CGameUser::ClassRecord()));
    if (!user) return false;

    SWorldEntry entry;
    uint8_t mode = 0;
    if (!(in << user->account.dbId << mode).IsError()) user->Serialize(in, mode);
    in << entry;
    if (in.IsError()) {
        if (created) World()->DestroyObject(user, true);
        return false;
    }

    App()->SetChatLevel(user->GetLevel());
    App()->Clocks().SetServerTime(entry.serverTime);
    user->account.authority = entry.authority;
    user->guide.needFightShow = !entry.firstFightDone;
    user->account.locationId = entry.locationRecordId;
    user->data.Recompute();
    user->UpdateVipInfo();
    user->StartTimers();

    Broadcast(CEV_SET_USER, user);
    Broadcast(CEV_SET_CONTROL, static_cast<CGameCreature*>(user));
    user->OnEnterWorld();
    user->GetHeroes().OnRead();
    Broadcast(EV_UserEnterWorld);
    PluginsMgr()->SubmitLoginGameRole(entry.newRole ? kRoleCreated : kRoleEntered);
    return true;
}

void CGameSystemSyncClt::Event_UserEnterUpdate(QoPacket* in) {
    CGameUser* user = GetUser();
    uint32_t objId = 0;
    if (!user || !in || !in->ReadUint(objId)) return;
    World()->ChangeObjectId(*user, objId);  // first, so that the player stays in the world whatever follows
    Broadcast(CEV_USER_RETURNS);

    ReadUserUpdate(*in, [in](CGameUser& updated) {
        uint32_t serverTime = 0;
        if (!in->ReadUint(serverTime)) return;
        App()->Clocks().SetServerTime(serverTime);
        updated.SetServerFightHero(updated.GetHeroes().GetHero(updated.orvik.heroSlot));
    });
}
