#include "localserver/game/relays.h"

#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/protocol/sync.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "localserver/game/players.h"
#include "localserver/game/system_requests.h"

namespace localserver {
namespace {

template <class... Fields>
void Sync(Player& player, s2c_sync::Id id, const Fields&... fields) {
    player.Send(kSyncSystemName, id, fields...);
}

void SyncUser(Player& player, s2c_sync::Id id, uint8_t head, int32_t form) {
    QoPacket message = player.Begin(kSyncSystemName, id);
    player.user->Serialize(WriteFields(message, head), form);
    player.Send(message);
}

void Money(Player& player, CGameCreature& creature, int32_t change) {
    if (creature.IsUser()) Sync(player, s2c_sync::kMoney, creature.data.money, change);
}

void Diamonds(Player& player, CGameCreature& creature, int32_t change) {
    if (creature.IsUser()) Sync(player, s2c_sync::kDiamonds, creature.data.diamonds, change);
}

void Exp(Player& player, CGameCreature& creature, int32_t amount, bool notify) {
    if (!notify) return;
    if (creature.IsUser()) return Sync(player, s2c_sync::kExp, uint8_t{1}, amount);
    int index = 0;
    if (player.user->GetHeroes().FindHero(creature.GetObjId(), &index)) {
        Sync(player, s2c_sync::kExp, uint8_t{0}, int32_t{index}, amount);
    }
}

void Level(Player& player, CGameCreature& creature, bool notify) {
    if (notify && creature.IsUser()) Sync(player, s2c_sync::kLevelUp, creature.GetLevel());
}

void Charm(Player& player, CGameCreature& creature) {
    if (const auto* hero = ObjectCast<CGameNpc>(&creature)) {
        Sync(player, s2c_sync::kCharm, hero->GetObjId(), hero->charmCount);
    }
}

void Stamina(Player& player, CGameUser& user) {
    Sync(player, s2c_sync::kStamina, user.stamina.points, user.stamina.lastAddTime, GetServerTime());
}

void SkillPoints(Player& player, CGameUser& user) {
    const auto& skill = user.skillPoints;
    Sync(player, s2c_sync::kSkillPoints, skill.points, skill.lastAddTime, skill.purchases);
}

void OrvikPatches(Player& player, CGameUser& user, int32_t change) {
    Sync(player, s2c_sync::kOrvikPatch, user.orvik.patches, change);
}

void PveOrvikPatches(Player& player, CGameUser& user, int32_t change) {
    Sync(player, s2c_sync::kPveOrvikPatch, user.pveOrvik.patches, change);
}

void TowerPatches(Player& player, CGameUser& user, int32_t change) {
    Sync(player, s2c_sync::kBabelPatch, user.tower.patches, change);
}

void LbsFragments(Player& player, CGameUser& user, int32_t change) {
    Sync(player, s2c_sync::kLbsFragment, user.lbs.fragments, change);
}

void Feats(Player& player, CGameUser& user, int32_t change) {
    Sync(player, s2c_sync::kFeats, user.campWar.feats, change);
}

void VipPoints(Player& player, CGameUser&, uint32_t points) {
    Sync(player, s2c_sync::kRewardVip, points);
}

void CrossDay(Player& player, CGameUser&, uint8_t kind) {
    if (kind == kDailyCountersReset) return SyncUser(player, s2c_sync::kCrossDay, kind, CGameUser::kDailyForm);
    Sync(player, s2c_sync::kCrossDay, kind);
}

void Challenge(Player& player, CGameUser&) {
    SendChallenge(player);
}

void SystemMessage(Player& player, CGameUser&, const char* text, uint8_t flags) {
    Sync(player, s2c_sync::kSysMsg, text, flags);
}

void Image(Player& player, CGameUser&, const char* frame) {
    Sync(player, s2c_sync::kShowImage, frame);
}

// Calls a function with the event's arguments, and before them the player whose creature it is about.
template <class Subject, class... Args>
class Relay : public qo_lib::QoObject {
public:
    using Tell = void (*)(Player&, Subject&, Args...);

    Relay(Players& players, qo_lib::QoEventDefine& event, Tell tell) : m_players(players), m_tell(tell) {
        Listen(event, this, &Relay::OnEvent);
    }

private:
    void OnEvent(Subject* subject, Args... args) {
        const CGameCreature* owner = subject->IsUser() ? static_cast<CGameCreature*>(subject) : subject->GetMaster();
        Player* player = owner ? m_players.FindByRole(owner->GetDbId()) : nullptr;
        if (player) m_tell(*player, *subject, args...);
    }

    Players& m_players;
    const Tell m_tell;
};

template <class Subject, class... Args>
void AddRelay(Relays& relays, Players& players, qo_lib::QoEventDefine& event,
              void (*tell)(Player&, Subject&, Args...)) {
    relays.push_back(std::make_unique<Relay<Subject, Args...>>(players, event, tell));
}

}  // namespace

Relays MakeRelays(Players& players) {
    Relays relays;
    const auto on = [&](qo_lib::QoEventDefine& event, auto tell) { AddRelay(relays, players, event, tell); };
    on(EV_CreMoneyChanged, Money);
    on(EV_CreDiamondChanged, Diamonds);
    on(EV_CreExpChanged, Exp);
    on(EV_CreLevelUp, Level);
    on(EVENT_NPC_CHARM_CHANGED, Charm);
    on(EV_UserChangedBp, Stamina);
    on(EV_UserChangedSP, SkillPoints);
    on(EV_UserOrvikPatchChanged, OrvikPatches);
    on(EV_UserPveOrvikPatchChanged, PveOrvikPatches);
    on(EV_UserBabelPatchChanged, TowerPatches);
    on(EV_UserLBSFragmentChanged, LbsFragments);
    on(EV_UserFeatsChanged, Feats);
    on(EV_UserRewardVip, VipPoints);
    on(EV_UserCrossDay, CrossDay);
    on(EV_UserKUSO, Challenge);
    on(EVENT_SYSMSG, SystemMessage);
    on(EVENT_SHOWIMG, Image);
    return relays;
}

void SendWholeUser(Player& player) {
    SyncUser(player, s2c_sync::kUserUpdate, CGameUser::kFullForm, CGameUser::kFullForm);
}

}  // namespace localserver
