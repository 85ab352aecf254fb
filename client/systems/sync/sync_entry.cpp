// How the player's whole record arrives: when the player enters the game, and after a reconnect.

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/systems/sync/sync_system.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::qoLog;

void CGameSystemSyncClt::Event_UserEnterGame(SSentPlayer* player) {
    if (player && !RC_UserEnterWorld(*player)) {
        qoLog().Error("RC_UserEnterWorld \xCA\xFD\xBE\xDD\xB4\xED");  // "data error"
    }
}

// Nothing after the read happens unless the record is whole, so a broken one sets no clock here
// and announces no player. A player who already exists is only logged, and the read goes on.
bool CGameSystemSyncClt::RC_UserEnterWorld(SSentPlayer& player) {
    if (GetUser()) qoLog().Error("check code GetUser not null");
    SPlayerEntry told;
    const bool isWhole = player.Read(told);
    CGameUser* user = told.user;
    if (!isWhole) {
        // A record that breaks off may already have made the player. Only one made by this read is
        // destroyed; a player from before stays.
        if (user && told.isNew) World()->DestroyObject(user, true);
        return false;
    }

    const SWorldEntry& entry = told.entry;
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

void CGameSystemSyncClt::Event_UserEnterUpdate(SPlayerReturn* player) {
    CGameUser* user = GetUser();
    if (!user || !player) return;
    World()->ChangeObjectId(*user, player->objId);  // first, so that the player stays in the world whatever follows
    Broadcast(CEV_USER_RETURNS);

    // UpdateUser calls this only after a complete record, and before the roster's OnRead, so the
    // fight hero is already set by then. If the time can't be read, both the clock and the fight
    // hero stay as they are.
    ReadUserUpdate(player->mode, player->record, [player](CGameUser& updated) {
        uint32_t serverTime = 0;
        if (!player->serverTime.Read(serverTime)) return;
        App()->Clocks().SetServerTime(serverTime);
        updated.SetServerFightHero(updated.GetHeroes().GetHero(updated.orvik.heroSlot));
    });
}
