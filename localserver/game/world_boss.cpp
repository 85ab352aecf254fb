// The world boss. One is there for all servers of the realm, and stays until the next one comes. The clients run the
// fights, so what they report is only believed within limits.

#include "common/protocol/world_boss.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>

#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/data/world_boss_tables.h"
#include "common/model/arithmetic.h"
#include "common/model/creature/npc.h"
#include "common/model/creature/owned_npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/world_boss/world_boss_system.h"
#include "common/world/game_host.h"
#include "localserver/game/hires.h"
#include "localserver/game/mail.h"
#include "localserver/people/own_line_up.h"
#include "localserver/realm/false_future.h"
#include "localserver/realm/realm.h"
#include "qo_lib/time.h"

namespace localserver {
namespace {

constexpr uint64_t kWholeRealm = 0;
constexpr size_t kBestShown = 20;
constexpr uint32_t kLastMinute = 60;     // before the boss comes, when the window counts down to it
constexpr double kPoolInCeilings = 2.3;  // a good fight deals half of what worldbossmaxdmg.csv allows
constexpr int kRivals = 8;               // whose levels are nearest to the player's,
constexpr int kStrikingRivals = 3;       // and how many of them fight after the player
constexpr int kLeastShare = 1;           // the damage of each of them, in percent of the boss's health
constexpr int kLargestShare = 5;

struct Boss {
    bool Serialize(QoPacket& packet) {
        return !(packet << day << level << maxHp << hp << killerId << killer).IsError();
    }

    uint32_t day = 0;  // CGsWorldBossMgr::GetBossDay
    uint16_t level = 0;
    int32_t maxHp = 0;
    int32_t hp = 0;
    uint64_t killerId = 0;
    std::string killer;
};

struct Challenger {
    bool Serialize(QoPacket& packet) {
        entry.SerializeTopDB(packet);
        return !(packet << gold << nextFightTime << hasPower << lineUp).IsError();
    }

    WorldBossRanking entry;
    uint32_t gold = 0;  // from the player's fights against this boss
    uint32_t nextFightTime = 0;
    bool hasPower = false;
    LineUp lineUp = kEmptyLineUp;
};

// What a player has earned with one boss.
struct Share {
    bool Serialize(QoPacket& packet) { return !(packet << bossDay << rank << hasKilled).IsError(); }

    uint32_t bossDay = 0;
    int32_t rank = 0;
    bool hasKilled = false;
};

struct SOpenFight {
    uint32_t day = 0;  // the day of the boss that the player is fighting; 0 for none
};

const CGsWorldBossMgr& Rules() {
    return *WorldBossSystem_Shared();
}

// How long ago that boss's day was, because the tables go by weekdays.
int SecondsSince(uint32_t bossDay) {
    constexpr int kNoon = 12;
    const auto [year, dayOfYear] = std::div(static_cast<int>(bossDay), CGsWorldBossMgr::kDaysOfYear);
    return static_cast<int>(GetServerTime() - qo_lib::QoTime(year, 1, dayOfYear + 1, kNoon, 0, 0).seconds);
}

std::vector<SReward> RewardsFor(const Player& player, const Share& share) {
    std::vector<SReward> rewards;
    const auto add = [&](const std::vector<qo_lib::QoExpr*>& formulas) {
        const std::vector<SReward> more = RewardsOf(player, formulas);
        rewards.insert(rewards.end(), more.begin(), more.end());
    };
    const int secondsBack = SecondsSince(share.bossDay);
    if (const auto* rank = ResFindWoldBossRewardInfo(share.rank, secondsBack)) add(rank->rewards);
    if (const SWorldBossInfo* boss = ResFindWoldBossInfo(secondsBack)) {
        add(boss->partRewards);
        if (share.hasKilled) add(boss->killRewards);
    }
    return rewards;
}

Reply Code(EWorldBossError error) {
    return Reply(s2c_world_boss::kStartFight, error);
}

class WorldBoss : public Feature {
    bool Start() override {
        Serve(c2s_world_boss::kOpen, &WorldBoss::Open);
        Serve(c2s_world_boss::kStartFight, &WorldBoss::StartFight);
        Serve(c2s_world_boss::kEndFight, &WorldBoss::EndFight);
        Serve(c2s_world_boss::kCoolTime, &WorldBoss::BuyCoolTime);
        Serve(c2s_world_boss::kUpPower, &WorldBoss::BuyPower);
        Serve(c2s_world_boss::kGetReward, &WorldBoss::TakeReward);
        return true;
    }

    // Whatever is requested, the boss of the day appears first. Its level is that of the day's first visitor, so
    // requests must first refuse players below the required level.
    Boss& BossFor(const Player& visitor) {
        Boss& boss = m_boss[kWholeRealm];
        if (boss.day == Rules().GetBossDay()) return boss;
        SettleAccounts();
        boss = {};
        boss.day = Rules().GetBossDay();
        boss.level = visitor.user->GetLevel();
        const SWorldBossMaxDmgInfo* limit = ResFindWorldBossMaxDmgInfo(boss.level);
        boss.hp = boss.maxHp = limit ? Saturate(static_cast<int64_t>(limit->maxDamage * kPoolInCeilings)) : 0;
        return boss;
    }

    // When the boss's day is over, rewards that haven't been claimed are sent by mail.
    void SettleAccounts() {
        const Boss& boss = m_boss[kWholeRealm];
        if (boss.day == Rules().GetBossDay()) return;
        for (const WorldBossRanking& entry : Rank()) {
            if (entry.rewardTaken || StandIns::HasId(entry.id)) continue;
            m_owed[entry.id] = {boss.day, static_cast<int32_t>(entry.rank), boss.killerId == entry.id};
        }
        for (auto& [id, challenger] : m_challengers) {
            WorldBossRanking fresh;
            fresh.id = id;
            challenger.entry = fresh;
            challenger.gold = 0;
        }
    }

    // The player's record, as the rules find it in the user.
    Challenger& Enlist(const Player& player) {
        Challenger& own = m_challengers[player.roleId];
        EndFalseFuture(own.nextFightTime, CGsWorldBossMgr::GetCoolTime());
        own.entry.id = player.roleId;
        own.entry.name = player.user->name;
        own.entry.level = player.user->GetLevel();
        player.user->worldBoss.nextFightTime = own.nextFightTime;
        player.user->worldBoss.lineUp = own.lineUp;
        return own;
    }

    static bool CanBeFought(const Boss& boss) { return Rules().GetShowTime().isOpen && boss.hp > 0; }

    std::vector<WorldBossRanking> Rank() const {
        std::vector<WorldBossRanking> ranked;
        for (const auto& [id, challenger] : m_challengers) {
            if (challenger.entry.damage > 0) ranked.push_back(challenger.entry);
        }
        std::sort(ranked.begin(), ranked.end(), [](const WorldBossRanking& a, const WorldBossRanking& b) {
            return std::tie(b.damage, a.time, a.id) < std::tie(a.damage, b.time, b.id);
        });
        uint32_t rank = 0;
        for (WorldBossRanking& entry : ranked) entry.rank = ++rank;
        return ranked;
    }
    int32_t RankOf(uint64_t roleId) const {
        for (const WorldBossRanking& entry : Rank()) {
            if (entry.id == roleId) return static_cast<int32_t>(entry.rank);
        }
        return 0;
    }

    void OnEnter(Player& player) override { PostOwed(player); }
    void OnNewDay(Player& player) override { PostOwed(player); }

    Reply Open(Player& player) {
        if (const EWorldBossError error = Rules().CheckEnter(*player.user)) return Code(error);
        PostOwed(player);
        TellResult(player);
        player.Send(RewardState(player));
        return Show(player);
    }

    // A boss that nobody has beaten stays until shortly before the next one, so only a few players are there to claim
    // their reward.
    void PostOwed(const Player& player) {
        SettleAccounts();
        const auto owed = m_owed.find(player.roleId);
        if (owed == m_owed.end()) return;
        const std::string text = "TOLD_MAIL_BOSS_TEXT|" + std::to_string(owed->second.rank);
        GetRealm().features.Get<Mail>().Post(player.roleId, {"TOLD_MAIL_BOSS", text, RewardsFor(player, owed->second)});
        m_owed.erase(owed);
    }

    void TellResult(Player& player) {
        BossFor(player);
        const Challenger& own = Enlist(player);
        player.Send(s2c_world_boss::kEndFight, own.gold);
        player.Send(s2c_world_boss::kSelfTopInfo, RankOf(player.roleId), own.entry.damage);
    }

    Reply Show(Player& player) {
        const Boss& boss = BossFor(player);
        const Challenger& own = Enlist(player);
        if (CanBeFought(boss)) {
            SWorldBossFight fight;
            fight.nextFightTime = own.nextFightTime;
            fight.maxHp = boss.maxHp;
            fight.hp = boss.hp;
            fight.hasPower = own.hasPower;
            fight.level = boss.level;
            fight.coolDownPurchases = player.user->worldBoss.coolDownPurchases;
            fight.rank = static_cast<uint32_t>(RankOf(player.roleId));
            fight.damage = own.entry.damage;
            fight.lineUp = own.lineUp;
            return Reply(s2c_world_boss::kFightInfo, fight);
        }
        const CGsWorldBossMgr::SShowTime time = Rules().GetShowTime();
        SWorldBossWait wait;
        wait.nextStart = Rules().GetNextStart();
        wait.hasDetails = true;
        wait.isAboutToStart = !time.isOpen && time.seconds <= kLastMinute;
        wait.killer = boss.killer;
        if (!wait.isAboutToStart) {
            wait.best = Rank();
            wait.best.resize(std::min(wait.best.size(), kBestShown));
        }
        return Reply(s2c_world_boss::kWaitInfo, wait);
    }

    // The cool-down starts here, so that nobody can avoid it by leaving a fight.
    Reply StartFight(Player& player, const LineUp& lineUp) {
        CGameUser& user = *player.user;
        if (const EWorldBossError error = Rules().CheckEnter(user)) return Code(error);
        const Boss& boss = BossFor(player);
        Challenger& own = Enlist(player);
        if (!CanBeFought(boss)) return Refuse(player, "WORLDBOSS_GONE", Show(player));
        if (const EWorldBossError error = Rules().CheckFight(user)) return Code(error);
        // The request only names the player's own heroes, so a hired hero is added wherever there is room.
        const auto heroes = kLineUpSize - std::count(lineUp.begin(), lineUp.end(), kNoHero);
        const bool isSound = IsOwnLineUp(user, lineUp, CGsWorldBossMgr::GetLowestHeroLevel());
        const bool hasHired =
            isSound && heroes < kLineUpSize && GetRealm().features.Get<Hires>().Take(player.roleId, kLineUpWorldBoss);
        if (!isSound || (heroes == 0 && !hasHired)) return Refuse(player, "MSG_NOT_POSSIBLE", Show(player));

        own.lineUp = lineUp;
        own.nextFightTime = GetServerTime() + CGsWorldBossMgr::GetCoolTime();
        player.State<SOpenFight>().day = boss.day;
        ++user.worldBoss.fights;
        return Reply(s2c_world_boss::kStartFight,
                     Result<EWorldBossError, SSentFighters>{kWorldBossOk, FightersOf(user, lineUp)});
    }

    // Each fight counts once. A client that tells it again has missed the answer.
    Reply EndFight(Player& player, int32_t damage, int32_t lostHp) {
        if (const EWorldBossError error = Rules().CheckEnter(*player.user)) return Code(error);
        const uint32_t day = std::exchange(player.State<SOpenFight>().day, 0);
        if (day == Rules().GetBossDay()) TakeOutcome(player, damage, lostHp);
        TellResult(player);
        return Reply::None();
    }

    void TakeOutcome(Player& player, int32_t damage, int32_t lostHp) {
        Boss& boss = BossFor(player);
        Challenger& own = Enlist(player);
        const SWorldBossMaxDmgInfo* limit = ResFindWorldBossMaxDmgInfo(player.user->GetLevel());
        const int64_t most = limit ? int64_t{limit->maxDamage} * (own.hasPower ? 2 : 1) : 0;
        damage = static_cast<int32_t>(std::clamp<int64_t>(damage, 0, Saturate(most)));
        own.hasPower = false;
        own.nextFightTime = GetServerTime() + CGsWorldBossMgr::GetCoolTime();

        Strike(boss, own.entry, damage, std::min(lostHp, damage));
        if (const SVipInfo* vip = player.user->GetVipInfo()) {
            const auto share = static_cast<int64_t>(static_cast<double>(vip->worldBossMoneyRate) * damage);
            const int32_t gold = Saturate(vip->worldBossMoneyLow + share);
            own.gold = static_cast<uint32_t>(std::min<int64_t>(int64_t{own.gold} + gold, INT32_MAX));
            GrantAndTell(player, {{kRewardGold, gold}});
        }
        SendRivals(boss, player.user->GetLevel(), damage);
    }

    static void Strike(Boss& boss, WorldBossRanking& who, int32_t damage, int32_t lostHp) {
        if (damage == 0) return;
        who.damage = static_cast<uint32_t>(std::min<int64_t>(int64_t{who.damage} + damage, INT32_MAX));
        who.time = GetServerTime();
        const bool wasAlive = boss.hp > 0;
        boss.hp -= std::clamp(lostHp, 0, boss.hp);
        if (!wasAlive || boss.hp > 0) return;
        boss.killerId = who.id;
        boss.killer = who.name;
    }

    // A player without real company fights beside stand-ins. The last blow is left for the player, but each of them
    // weakens the boss by no more than the player has just done, so that it isn't a gift to a single weak hero.
    void SendRivals(Boss& boss, int level, int32_t playersDamage) {
        std::vector<RoleSummary> rivals = GetRealm().standIns.All();
        std::stable_sort(rivals.begin(), rivals.end(), [level](const RoleSummary& a, const RoleSummary& b) {
            return std::abs(a.level - level) < std::abs(b.level - level);
        });
        rivals.resize(std::min<size_t>(rivals.size(), kRivals));
        for (int i = 0; i < kStrikingRivals && !rivals.empty(); ++i) {
            const auto chosen = rivals.begin() + RandomNumber(0, static_cast<int>(rivals.size()) - 1);
            const int64_t share = int64_t{boss.maxHp} * RandomNumber(kLeastShare, kLargestShare) / 100;
            const auto damage = static_cast<int32_t>(std::min<int64_t>(share, boss.hp / 2));
            Challenger& rival = m_challengers[chosen->id];
            rival.entry.id = chosen->id;
            rival.entry.name = chosen->name;
            rival.entry.level = static_cast<uint16_t>(chosen->level);
            Strike(boss, rival.entry, damage, std::min(damage, playersDamage));
            rivals.erase(chosen);
        }
    }

    Reply BuyCoolTime(Player& player) {
        CGameUser& user = *player.user;
        if (const EWorldBossError error = Rules().CheckEnter(user)) return Code(error);
        if (!CanBeFought(BossFor(player))) return Refuse(player, "WORLDBOSS_GONE", Show(player));
        Challenger& own = Enlist(player);
        if (!Rules().CheckFight(user)) return Show(player);  // it has just passed
        if (const EWorldBossError error = Rules().CheckCoolTime(user)) return Code(error);
        user.RemoveDiamond(CGsWorldBossMgr::CoolTimePrice(user));
        ++user.worldBoss.coolDownPurchases;
        own.nextFightTime = 0;
        return Show(player);
    }

    Reply BuyPower(Player& player, EWorldBossPower kind) {
        CGameUser& user = *player.user;
        if (const EWorldBossError error = Rules().CheckEnter(user)) return Code(error);
        if (!CanBeFought(BossFor(player))) return Refuse(player, "WORLDBOSS_GONE", Show(player));
        Challenger& own = Enlist(player);
        if (own.hasPower || (kind != kPowerForGold && kind != kPowerForDiamonds)) return Show(player);
        const bool forGold = kind == kPowerForGold;
        if (const EWorldBossError error =
                forGold ? Rules().CheckUpPowerGold(user) : Rules().CheckUpPowerDiamond(user)) {
            return Code(error);
        }
        if (forGold) {
            user.RemoveMoney(Rules().PowerGold(user));
        } else {
            user.RemoveDiamond(Rules().PowerDiamonds(user));
        }
        own.hasPower = true;
        return Show(player);
    }

    bool HasReward(const Player& player) {
        const WorldBossRanking& entry = Enlist(player).entry;
        return !CanBeFought(BossFor(player)) && entry.damage > 0 && !entry.rewardTaken;
    }
    Reply RewardState(const Player& player) { return Reply(s2c_world_boss::kRewardState, HasReward(player)); }

    Reply TakeReward(Player& player) {
        if (const EWorldBossError error = Rules().CheckEnter(*player.user)) return Code(error);
        const Boss& boss = BossFor(player);
        if (!HasReward(player)) return RewardState(player);
        Enlist(player).entry.rewardTaken = true;
        GrantAndTell(player,
                     RewardsFor(player, Share{boss.day, RankOf(player.roleId), boss.killerId == player.roleId}));
        return RewardState(player);
    }

    Stored<Boss> m_boss{*this, "boss"};                      // the single boss of the realm
    Stored<Challenger> m_challengers{*this, "challengers"};  // by role; includes the stand-ins who have fought
    Stored<Share> m_owed{*this, "owed"};                     // by role: of an earlier boss, and not collected
};

const FeatureEntry g_worldBoss("world_boss", Make<WorldBoss>);

}  // namespace
}  // namespace localserver
