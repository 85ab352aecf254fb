// The server's updates of the player's account and heroes.

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/systems/sync/sync_system.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

void CGameSystemSyncClt::RC_Stamina(CGameUser& user, int16_t points, uint32_t lastAddTime, uint32_t serverTime) {
    user.stamina.points = points;
    user.stamina.lastAddTime = lastAddTime;
    App()->Clocks().SetServerTime(serverTime);
    user.OnChangedUserBp();
}

void CGameSystemSyncClt::RC_SkillPoints(CGameUser& user, uint8_t points, uint32_t lastAddTime, uint8_t purchases) {
    user.skillPoints = {points, lastAddTime, purchases};
    user.OnChangedSP();
}

void CGameSystemSyncClt::RC_Exp(CGameUser& user, const SGainedExp& gained) {
    CGameCreature* learner = &user;
    if (!gained.isUser) learner = user.GetHeroes().GetHero(gained.rosterIndex);
    if (learner) learner->AddExp(gained.exp, false, false);
}

void CGameSystemSyncClt::RC_LevelUp(CGameUser& user, uint16_t level) {
    constexpr uint16_t kUntold = 0;
    App()->SetChatLevel(level);
    user.data.level = level;
    Broadcast(EV_CreLevelUp, static_cast<CGameCreature*>(&user), false, kUntold, kUntold, kUntold, kUntold);
    PluginsMgr()->SubmitLoginGameRole(kRoleLevelUp);
}

void CGameSystemSyncClt::RC_Charm(CGameUser& user, uint32_t heroId, uint8_t count) {
    if (CGameNpc* hero = user.GetHeroes().FindHeroIns(heroId)) {
        hero->charmCount = count;
        hero->OnCharmChanged();
    }
}

void CGameSystemSyncClt::RC_RewardVip(CGameUser& user, uint32_t points) {
    user.AddRewardVip(points);
}

void CGameSystemSyncClt::RC_KusoData(uint32_t endTime, SChallengeRecord&& record) {
    CGameUser* user = GetUser();
    SUserValues::Challenge challenge = user ? user->kuso : SUserValues::Challenge();
    if (!record.Read(challenge)) return;
    App()->kusoEndTime = endTime;
    if (user) user->kuso = challenge;
    Broadcast(CEV_CHALLENGE);
}

void CGameSystemSyncClt::RC_UserUpdate(uint8_t mode, SUserRecord&& record) {
    ReadUserUpdate(mode, record);
}

void CGameSystemSyncClt::ReadUserUpdate(uint8_t mode, SUserRecord& record,
                                        const std::function<void(CGameUser&)>& then) {
    const auto read = [&](CGameUser& user) {
        SUserInMode told{user, mode};
        return record.Read(told);
    };
    if (UpdateUser(mode, read, then)) Broadcast(CEV_USER_UPDATED);
}

void CGameSystemSyncClt::RC_CrossDay(ECrossDay kind, SDailyRecord&& record) {
    if (kind == kDailyCountersReset && GetUser()) GetUser()->ResetDailyCounters();  // the form has only some of them
    const auto read = [&](CGameUser& user) {
        SUserOnNewDay told{user, kind};
        return record.Read(told);
    };
    if (!UpdateUser(CGameUser::kDailyForm, read)) return;
    // the player's own clock won't do it, because it already has the new day
    if (GetUser()) Broadcast(EV_UserCrossDay, GetUser(), kind);
}

// The form doesn't begin with its length and is read in place. So a form for an unknown player is read into a temporary
// one. After a form that breaks off, the player is restored, who would otherwise miss the rest of the heroes and items.
bool CGameSystemSyncClt::UpdateUser(int32_t mode, const ReadUser& read, const std::function<void(CGameUser&)>& then) {
    CGameUser* user = GetUser();
    if (!user) return read(*std::make_unique<CGameUser>());
    QoPacket before(QoPacket::kMaxCapacity);
    before.BeginWrite();
    user->Serialize(before, mode);

    const bool whole = read(*user);
    if (whole && then) then(*user);
    if (!whole && !before.IsError()) {
        before.BeginRead();
        user->Serialize(before, mode);
    }
    // Restoring the player also creates new heroes.
    if (mode == CGameUser::kFullForm && (whole || !before.IsError())) user->GetHeroes().OnRead();
    return whole;
}
