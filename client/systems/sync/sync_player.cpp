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

// A currency's new total, and the change that has led to it.
int CGameSystemSyncClt::ReadAmount(QoPacket& in, const SCurrency& currency) {
    int32_t total = 0;
    int32_t change = 0;
    if ((in << total << change).IsError()) return kUnreadable;
    if (CGameUser* user = GetUser()) {
        currency.amount(*user) = total;
        user->OnCurrencyUpdate(currency.type, change);
    }
    return kHandled;
}

int CGameSystemSyncClt::RC_Stamina(QoPacket& in) {
    int16_t points = 0;
    uint32_t lastAddTime = 0;
    uint32_t serverTime = 0;
    if ((in << points << lastAddTime << serverTime).IsError()) return kUnreadable;
    if (CGameUser* user = GetUser()) {
        user->stamina.points = points;
        user->stamina.lastAddTime = lastAddTime;
        App()->Clocks().SetServerTime(serverTime);
        user->OnChangedUserBp();
    }
    return kHandled;
}

int CGameSystemSyncClt::RC_SkillPoints(QoPacket& in) {
    SUserValues::SkillPoints told;
    if ((in << told.points << told.lastAddTime << told.purchases).IsError()) return kUnreadable;
    if (CGameUser* user = GetUser()) {
        user->skillPoints = told;
        user->OnChangedSP();
    }
    return kHandled;
}

int CGameSystemSyncClt::RC_Exp(QoPacket& in) {
    uint8_t isUser = 0;
    int32_t rosterIndex = 0;
    int32_t exp = 0;
    in << isUser;
    if (!isUser) in << rosterIndex;
    if ((in << exp).IsError()) return kUnreadable;
    CGameCreature* learner = GetUser();
    if (learner && !isUser) learner = GetUser()->GetHeroes().GetHero(rosterIndex);
    if (learner) learner->AddExp(exp, false, false);
    return kHandled;
}

int CGameSystemSyncClt::RC_LevelUp(QoPacket& in) {
    constexpr uint16_t kUntold = 0;
    uint16_t level = 0;
    if (!in.ReadWord(level)) return kUnreadable;
    if (CGameCreature* user = GetUser()) {
        App()->SetChatLevel(level);
        user->data.level = level;
        Broadcast(EV_CreLevelUp, user, false, kUntold, kUntold, kUntold, kUntold);
        PluginsMgr()->SubmitLoginGameRole(kRoleLevelUp);
    }
    return kHandled;
}

int CGameSystemSyncClt::RC_Charm(QoPacket& in) {
    uint32_t heroId = 0;
    uint8_t count = 0;
    if ((in << heroId << count).IsError()) return kUnreadable;
    if (CGameNpc* hero = GetUser() ? GetUser()->GetHeroes().FindHeroIns(heroId) : nullptr) {
        hero->charmCount = count;
        hero->OnCharmChanged();
    }
    return kHandled;
}

int CGameSystemSyncClt::RC_RewardVip(QoPacket& in) {
    uint32_t points = 0;
    if (!in.ReadUint(points)) return kUnreadable;
    if (CGameUser* user = GetUser()) user->AddRewardVip(points);
    return kHandled;
}

int CGameSystemSyncClt::RC_KusoData(QoPacket& in) {
    CGameUser* user = GetUser();
    uint32_t endTime = 0;
    SUserValues::Challenge challenge = user ? user->kuso : SUserValues::Challenge();  // an empty block keeps it
    if ((in << endTime << challenge.finished).IsError()) return kUnreadable;
    App()->kusoEndTime = endTime;
    if (user) user->kuso = challenge;
    Broadcast(CEV_CHALLENGE);
    return kHandled;
}

int CGameSystemSyncClt::RC_UserUpdate(QoPacket& in) {
    uint8_t mode = 0;
    if (!in.ReadByte(mode)) return kUnreadable;
    const auto read = [&](CGameUser& user) {
        user.Serialize(in, mode);
        return !in.IsError();
    };
    return ReadUserUpdate(mode, read) ? kHandled : kUnreadable;
}

bool CGameSystemSyncClt::ReadUserUpdate(int32_t mode, const ReadUser& read,
                                        const std::function<void(CGameUser&)>& then) {
    if (!UpdateUser(mode, read, then)) return false;
    Broadcast(CEV_USER_UPDATED);
    return true;
}

int CGameSystemSyncClt::RC_CrossDay(QoPacket& in) {
    uint8_t kind = 0;
    if (!in.ReadByte(kind)) return kUnreadable;
    if (kind == kDailyCountersReset) {
        if (GetUser()) GetUser()->ResetDailyCounters();  // the form has only some of them
        const auto read = [&in](CGameUser& user) {
            user.Serialize(in, CGameUser::kDailyForm);
            return !in.IsError();
        };
        if (!UpdateUser(CGameUser::kDailyForm, read)) return kUnreadable;
    }
    // the player's own clock won't do it, because it already has the new day
    if (GetUser()) Broadcast(EV_UserCrossDay, GetUser(), kind);
    return kHandled;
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
