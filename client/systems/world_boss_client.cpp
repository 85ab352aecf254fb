/*
 * Shows the player how it stands with the world boss and runs the fight against it on this device.
 * The server's answers fill m_wait or m_fight, and m_canFight tells which of the two came last.
 * Send_StartFight keeps the team until RC_StartFight brings the copies of its heroes; EnterFight
 * then stages the map, Event_Damage adds up the hits, and Send_EndFight reports the sum. m_bossId
 * ties these together: AddBoss sets it, the damage count and the reading of live HP depend on it,
 * and ending the fight or leaving the map clears it.
 */
#include "client/systems/world_boss_client.h"

#include <algorithm>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/scene/battle/stations.h"
#include "common/battle/fighters.h"
#include "common/data/world_boss_tables.h"
#include "common/model/arithmetic.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/arena/fighters.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsWorldBossMgrClt, CGsWorldBossMgr, 0)

qo_lib::QoEventDefine CEV_WORLD_BOSS("WorldBoss", "");
qo_lib::QoEventDefine CEV_WORLD_BOSS_OWN("WorldBossOwn", "");
qo_lib::QoEventDefine CEV_WORLD_BOSS_ERROR("WorldBossError", "i");

namespace {

// Back to the places that the player has chosen. The server has left no gap for the hired hero.
CFightCopies ByPlace(CFightCopies copies, const SFightTeam& team) {
    CFightCopies placed;
    auto next = copies.begin();
    for (int place = 0; place < kLineUpSize; ++place) {
        // The next copy is used up just by a place that has a hero: heroes {5, -1, 8} with copies
        // A, B give A, nothing, B.
        if (team.heroes[place] >= 0) placed[place] = std::move(*next++);
    }
    return placed;
}

}  // namespace

CGsWorldBossMgrClt* WorldBossSystem() {
    return FindSystem<CGsWorldBossMgrClt>(kWorldBossSystemName);
}

bool CGsWorldBossMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsWorldBossMgr::Init(config)) return false;
    using Self = CGsWorldBossMgrClt;
    using namespace s2c_world_boss;
    static const Command<Self> kCommands[] = {
        {kWaitInfo, &Self::RC_WaitInfo, "s2c_worldboss_top_info"},
        {kFightInfo, &Self::RC_FightInfo, "s2c_worldboss_fight_info"},
        {kStartFight, &Self::RC_StartFight, "s2c_worldboss_start_fight_back"},
        {kRewardState, &Self::RC_RewardState, "s2c_worldboss_reward_state"},
        {kSelfTopInfo, &Self::RC_SelfTopInfo, "s2c_worldboss_self_top_info"},
        {kEndFight, &Self::RC_EndFight, "s2c_worldboss_end_fight"},
    };
    RegisterCmd(this, kCommands);
    Listen(EVENT_CRE_RECVDAMAGE, this, &Self::Event_Damage);
    Listen(EV_HeroLeaveMap, this, &Self::Event_LeaveMap);
    return true;
}

void CGsWorldBossMgrClt::Send_OpenWorldBoss(bool waits) {
    // Noted before the request, because the handlers of the answer broadcast CEV_WORLD_BOSS only
    // if Come() agrees.
    m_lair.Ask();
    Ask(waits ? c2s_world_boss::kOpen : c2s_world_boss::kRefresh);
}

void CGsWorldBossMgrClt::Send_StartFight(const SFightTeam& team) {
    if (!GetUser()) return;
    m_awaitedTeam = team;
    GetUser()->worldBoss.lineUp = PackLineUp(team);
    Ask(c2s_world_boss::kStartFight, GetUser()->worldBoss.lineUp);
}

void CGsWorldBossMgrClt::Send_EndFight() {
    if (!GetUser() || m_bossId == 0) return;
    // From 5000 HP at the start to 3800 now, 1200 are lost. A boss that is gone reads as 0, which
    // makes it all 5000, and a boss with more HP than at the start counts as 0 lost.
    const int32_t lostHp = std::max(m_startHp - ReadBossHp(), 0);
    // Cleared after ReadBossHp, which needs the id to find the boss. From here on a second call
    // sends nothing and further hits aren't counted.
    m_bossId = 0;
    Ask(c2s_world_boss::kEndFight, m_damage, lostHp);
}

void CGsWorldBossMgrClt::Send_CoolTime() const {
    Ask(c2s_world_boss::kCoolTime);
}

void CGsWorldBossMgrClt::Send_UpPower(EWorldBossPower kind) const {
    Ask(c2s_world_boss::kUpPower, kind);
}

void CGsWorldBossMgrClt::Send_GetReward() const {
    Ask(c2s_world_boss::kGetReward);
}

// The pointer leads into m_wait.best, so it must not be kept past the next RC_WaitInfo or
// ClearRanking.
const WorldBossRanking* CGsWorldBossMgrClt::GetUserRank(const CGameUser& user) const {
    const auto own = std::find_if(m_wait.best.begin(), m_wait.best.end(),
                                  [&user](const WorldBossRanking& entry) { return entry.id == user.account.dbId; });
    return own == m_wait.best.end() ? nullptr : &*own;
}

// Messages from the server.

// Any of three messages may answer a start or a purchase.
void CGsWorldBossMgrClt::EndWaiting() const {
    // Both replies are marked as answered, whichever message came, or a request answered by
    // another one would go on waiting.
    for (const int16_t reply : {s2c_world_boss::kStartFight.id, s2c_world_boss::kFightInfo.id}) {
        App()->Link().AwaitedReplies().Answer(static_cast<int16_t>(GetIndex()), reply);
    }
}

void CGsWorldBossMgrClt::RC_WaitInfo(CGameUser&, SWorldBossWait wait) {
    // Shortly before the start the former ranking is kept in place of the message's. It has to be
    // moved over before m_wait is overwritten.
    if (wait.isAboutToStart) wait.best = std::move(m_wait.best);
    m_wait = std::move(wait);
    m_canFight = false;
    EndWaiting();
    if (m_lair.Come()) Broadcast(CEV_WORLD_BOSS);
}

void CGsWorldBossMgrClt::RC_FightInfo(CGameUser& user, const SWorldBossFight& fight) {
    m_fight = fight;
    CGameUser::WorldBoss& own = user.worldBoss;
    own.nextFightTime = fight.nextFightTime;
    own.coolDownPurchases = fight.coolDownPurchases;
    own.lineUp = fight.lineUp;
    m_canFight = true;
    EndWaiting();
    if (m_lair.Come()) Broadcast(CEV_WORLD_BOSS);
}

void CGsWorldBossMgrClt::RC_StartFight(CGameUser&, Result<EWorldBossError, SSentFighters> fighters) {
    // The team is given up whatever the answer is, so a refusal ends the request, and fighters
    // that come without a pending request are ignored.
    const std::optional<SFightTeam> team = std::exchange(m_awaitedTeam, std::nullopt);
    if (fighters.code != kWorldBossOk) {
        EndWaiting();
        Broadcast(CEV_WORLD_BOSS_ERROR, int{fighters.code});
    } else if (team) {
        EnterFight(std::move(fighters.value.copies), *team);
    }
}

void CGsWorldBossMgrClt::RC_RewardState(CGameUser&, bool hasReward) {
    m_hasReward = hasReward;
    Broadcast(CEV_WORLD_BOSS_OWN);
}

void CGsWorldBossMgrClt::RC_SelfTopInfo(CGameUser&, int32_t rank, uint32_t damage) {
    // The rank is stored unsigned, so a negative one becomes 0 rather than a huge number.
    m_fight.rank = static_cast<uint32_t>(std::max(rank, 0));
    m_fight.damage = damage;
    Broadcast(CEV_WORLD_BOSS_OWN);
}

void CGsWorldBossMgrClt::RC_EndFight(CGameUser& user, uint32_t gold) {
    user.worldBoss.lastResult = gold;
    Broadcast(CEV_WORLD_BOSS_OWN);
}

// The fight.

void CGsWorldBossMgrClt::EnterFight(CFightCopies copies, const SFightTeam& team) {
    const SWorldBossInfo* boss = GetBoss();
    CMap* map = boss ? BeginModeFight(boss->mapId, kMapWorldBoss, "haidao", ByPlace(std::move(copies), team)) : nullptr;
    if (!map) return;
    Withdraw(c2s_world_boss::kEndFight);  // the last fight's outcome must not end this one
    EnterOwnSide(*map, OwnCopies(), {TakeHiredHero(*GetUser(), team.hire), team.hire.place});
    // Must stay ahead of AddBoss: the loop goes over all creatures on the map, and the boss's
    // attack would be doubled too.
    if (m_fight.hasPower) {
        map->ForEachCreature([](CGameCreature& hero) {
            for (const EAttr attack : {kAttrPhyA, kAttrMagicA, kAttrOrvikA}) hero.data[attack].base *= 2;
        });
    }
    AddBoss(*map, boss->bossId);
    ++GetUser()->worldBoss.fights;
    BeginBattle();
}

void CGsWorldBossMgrClt::AddBoss(CMap& map, int npcId) {
    m_damage = 0;
    // The server's total before this fight, against which GetCountedDamage measures what the fight
    // has added.
    m_damageBefore = m_fight.damage;
    m_startHp = m_fight.hp;
    CGameNpc* boss = HeroSystem_Shared()->CreateNpc(npcId);
    if (!boss) return;
    boss->data.level = m_fight.level;
    AddEnemy(map, *boss, 1);
    // Set after AddEnemy, so that the boss starts with the HP last told by the server, whatever
    // joining the map has done to them. m_startHp is the same number.
    boss->data[kAttrMaxHp].base = m_fight.maxHp;
    boss->data.hp = m_fight.hp;
    m_bossId = boss->GetObjId();
}

uint32_t CGsWorldBossMgrClt::GetCountedDamage() const {
    // Once the server's total has grown, the difference is used: 1000 before and 1450 now make
    // 450. Until then the local count stands in. The comparison also keeps the unsigned
    // subtraction from wrapping.
    const bool isTold = m_fight.damage > m_damageBefore;
    return isTold ? m_fight.damage - m_damageBefore : static_cast<uint32_t>(std::max(m_damage, 0));
}

int32_t CGsWorldBossMgrClt::ReadBossHp() {
    if (m_bossId != 0) {
        const CGameNpc* boss = FindNpc(m_bossId);
        // Written back into m_fight, so that the last HP read can still be shown after the fight
        // has ended.
        m_fight.hp = boss ? boss->data.hp : 0;
    }
    return m_fight.hp;
}

float CGsWorldBossMgrClt::GetWorldBossHpRate() {
    // 300 of 1200 HP give 25. The first test avoids dividing by zero before any fight info has
    // come, and the conversion to float precedes the multiplication, which could overflow an
    // int32_t.
    return m_fight.maxHp < 1 ? 0 : static_cast<float>(ReadBossHp()) * 100 / static_cast<float>(m_fight.maxHp);
}

void CGsWorldBossMgrClt::Event_Damage(CGameCreature* victim, CGameCreature* attacker, int32_t damage) {
    const CGameNpc* source = ObjectCast<CGameNpc>(attacker);
    const CGameNpc* target = ObjectCast<CGameNpc>(victim);
    // Counts what own fighters do to the other side during a fight; the boss's hits and those
    // within the own side are left out.
    if (m_bossId == 0 || !source || !target || source->side != kOwnSide || target->side == kOwnSide) return;
    // Added in 64 bits and then narrowed, so that a very high total can't wrap round to a negative
    // one.
    m_damage = Saturate(int64_t{m_damage} + damage);
}
