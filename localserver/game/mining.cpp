// The mines of all players: who works there, what they yield, and who raids them.

#include "common/protocol/mining.h"

#include <algorithm>
#include <cmath>

#include "common/data/head_table.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/arithmetic.h"
#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mining/mining_system.h"
#include "common/world/game_host.h"
#include "localserver/game/mine_strangers.h"
#include "localserver/people/best_line_up.h"
#include "localserver/people/own_line_up.h"
#include "localserver/realm/false_future.h"
#include "localserver/realm/stored.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

// In seconds, counted from the moment when Search has found a mine.
constexpr uint32_t kTimeToPlunder = 15 * 60;
constexpr size_t kMostReports = 10;  // of one plunder

// A plunder that a mine has suffered, until its owner's record takes it in.
struct Raid {
    // One function for both directions. The id goes through the same operator either way, but the
    // entry has separate calls for reading and writing, so the direction must be asked for. The id
    // comes first in both.
    bool Serialize(QoPacket& packet) {
        packet << mineId;
        return packet.IsReading() ? entry.Load(packet) : entry.Save(packet);
    }
    uint32_t mineId = 0;
    CPlunderInfo entry;
};
struct Raids {
    bool Serialize(QoPacket& packet) {
        SerializeList<uint16_t>(packet, list);
        return !packet.IsError();
    }
    std::vector<Raid> list;
};

// Marks a fight that was entered and not yet told as fought. EnterFight sets it, the first
// EndFight clears it, and a new Search starts without it, so one entered fight can change the
// record only once.
struct OpenPlunder {
    bool isFighting = false;
};

int Setting(const char* key) {
    return GetSpecialSetting("mining", key);
}

// An index beyond the table gives 0 instead of reading past its end. A level of 240 minutes gives
// 14400.
uint32_t WorkSeconds(uint8_t levelIndex) {
    const std::vector<int>& minutes = MiningSystem_Shared()->GetWorkMinutes();
    return levelIndex < minutes.size() ? minutes[levelIndex] * 60 : 0;
}

// The end itself no longer counts as work. A mine can be raided or get other heroes only while
// this is true, and be collected only once it is false, so the two never overlap.
bool IsWorking(const CGsMiningInfoOne& mine) {
    return !mine.IsEmpty() && GetServerTime() < mine.endTime;
}

// Nobody is revived, and no number leaves its limits, whatever a client says.
void Take(SBabelHeroState& state, const SBabelHeroState& told) {
    // Death is final for the rest of the plunder: later messages about this hero change nothing.
    // For a living one, health of 1.7 becomes 1 and fury of -5 becomes 0. Health that is not
    // finite is caught before the clamp, because NaN would pass through std::clamp unchanged.
    if (state.dead) return;
    state.dead = told.dead;
    state.hpRate = told.dead || !std::isfinite(told.hpRate) ? 0 : std::clamp(told.hpRate, 0.f, 1.f);
    state.fury = told.dead ? 0 : std::clamp(told.fury, 0, CGameCreature::kMaxFury);
}

// The common test for line-ups that a client sends: OpenMine, ChangeHeroes and EnterFight all ask
// it before they use the heroes.
bool IsTeam(const CGameUser& user, const LineUp& heroes) {
    return IsOwnTeam(user, heroes, Setting("enter_wait_level"));
}

// Copies by saving the mine and loading it again, so the copy holds what the saved form holds and
// shares nothing with the owner's mine. If saving fails, the result is an empty mine, which Search
// treats like finding none.
CGsMiningInfoOne CopyOf(CGsMiningInfoOne& mine) {
    QoPacket& form = BeginBlock();
    CGsMiningInfoOne copy;
    if (!mine.Save(form)) return copy;
    form.BeginRead();
    copy.Load(form);
    return copy;
}

// The raider's share, rounded down but at least 1 of the main yield. At a rate of 0.2, for
// example, a reward of 1234 gives 246 and a reward of 3 gives 1, while 4 diamonds give 0. Diamonds
// are capped to fit their 16 bits.
CSelfPlunderInfo::Reward BootyOf(const CGsMiningInfoOne& mine) {
    const double rate = CGsMiningMgr::GetPlunderRate();
    const int amount = std::max(1, Truncate(mine.reward * rate));
    const int diamonds = Truncate(mine.diamonds * rate);
    return {mine.kind, static_cast<int16_t>(std::min<int>(diamonds, INT16_MAX)), amount};
}

// Mines live in the records of their owners, and nothing here runs on a timer: BringUpToDate books
// yields and losses when a request needs them. A plunder goes through Search, EnterFight and
// EndFight, the last two repeated until the guards are beaten, and then CollectPlunder. It works
// on a copy of the mine. The owner's loss waits in m_raids until the owner's own record is next
// brought up to date, so a raid never writes into another player's mine directly.
class Mining : public Feature {
    bool Start() override {
        Serve(c2s_mining::kEnterHall, &Mining::EnterHall);
        Serve(c2s_mining::kOpenMine, &Mining::OpenMine);
        Serve(c2s_mining::kChangeHeroes, &Mining::ChangeHeroes);
        Serve(c2s_mining::kCollectMine, &Mining::CollectMine);
        Serve(c2s_mining::kGetPlunderList, &Mining::GetPlunderList);
        Serve(c2s_mining::kGetPlunderFights, &Mining::GetPlunderFights);
        Serve(c2s_mining::kSearch, &Mining::Search);
        Serve(c2s_mining::kEnterFight, &Mining::EnterFight);
        Serve(c2s_mining::kPlunderFought, &Mining::EndFight);
        Serve(c2s_mining::kCollectPlunder, &Mining::CollectPlunder);
        Serve(c2s_mining::kBuyPlunders, &Mining::BuyPlunders);
        return true;
    }

    void Keep(CGameUser& user, CStoredFields& fields) override { fields.Block("mining", user.GetMining()); }

    void OnEnter(Player& player) override {
        CUserMiningInfo& mining = player.user->GetMining();
        // The second number is how far ahead such a time can properly lie: a mine ends at most its
        // full work time from now, a last reward is never ahead, and a plunder ends within 900
        // seconds. The miners are marked last, as after any change of a mine's team.
        for (CGsMiningInfoOne& mine : mining.mines) {
            EndFalseFuture(mine.endTime, WorkSeconds(mine.levelIndex));
            EndFalseFuture(mine.lastRewardTime, 0);
        }
        EndFalseFuture(mining.plunder.endTime, kTimeToPlunder);
        mining.MarkMiners();
    }
    void OnWholeUser(Player& player) override {
        player.Send(s2c_mining::kMines, player.user->GetMining());
        TellPlundersLeft(player);
    }
    void OnNewDay(Player& player) override { TellPlundersLeft(player); }

    static void TellPlundersLeft(Player& player) {
        const CUserMiningInfo& mining = player.user->GetMining();
        player.Send(s2c_mining::kPlundersLeft, mining.plundersLeft, mining.plundersBought);
    }
    static void TellPlunder(Player& player) { player.Send(s2c_mining::kPlunder, player.user->GetMining()); }

    Reply EnterHall(Player& player) {
        // A refusal goes out as kPlunderFought with the error, since kHallEntered carries the
        // whole mining record instead.
        if (const EMiningError error = CGsMiningMgr::CheckEnterHall(*player.user)) {
            return Reply(s2c_mining::kPlunderFought, error);
        }
        BringUpToDate(player);
        TellPlundersLeft(player);
        TellPlunder(player);
        // A booty that was won but not collected is offered again here. Without it a player who
        // missed the first message could not go on, because Search refuses as long as a booty
        // waits.
        const CSelfPlunderInfo::Reward& reward = player.user->GetMining().plunder.reward;
        if (!reward.IsEmpty()) player.Send(s2c_mining::kPlunderReward, reward);
        return Reply(s2c_mining::kHallEntered, player.user->GetMining());
    }

    Reply OpenMine(Player& player, uint8_t kind, uint8_t levelIndex, const LineUp& heroes) {
        CGameUser& user = *player.user;
        // The checks run in order and the first error stays. A team that fails IsTeam is reported
        // as busy, and CheckHeroState is asked only about a team that has passed.
        EMiningError error = MiningSystem_Shared()->CheckOpenMining(user, kind, levelIndex);
        if (!error) error = IsTeam(user, heroes) ? CGsMiningMgr::CheckHeroState(user, heroes) : kMiningHeroIsBusy;
        if (error) return Reply(s2c_mining::kMineOpened, error);

        CGsMiningInfoOne mine;
        mine.id = NewId();
        mine.kind = kind;
        mine.levelIndex = levelIndex;
        // Work starts now, with nothing booked yet. At a level of 240 minutes the mine ends 14400
        // seconds later.
        mine.lastRewardTime = GetServerTime();
        mine.endTime = mine.lastRewardTime + WorkSeconds(levelIndex);
        SetTeam(user, mine, heroes);
        user.GetMining().OpenMining(std::move(mine));
        user.GetMining().MarkMiners();
        player.Send(s2c_mining::kMineOpened, error);
        return Reply(s2c_mining::kHallEntered, player.user->GetMining());
    }

    Reply ChangeHeroes(Player& player, uint32_t mineId, const LineUp& heroes) {
        // Must come before the change: it books what the mine has yielded so far under the old
        // team, before SetTeam overwrites the strength. It also takes in waiting raids.
        BringUpToDate(player);
        CGameUser& user = *player.user;
        CGsMiningInfoOne* mine = user.GetMining().GetMining(mineId);
        EMiningError error = mine && IsWorking(*mine) ? kMiningOk : kMiningNoSuchMine;
        if (!error && !IsTeam(user, heroes)) error = kMiningHeroIsBusy;
        if (!error) error = CGsMiningMgr::CheckHeroState(user, *mine, heroes);
        if (error) return Reply(s2c_mining::kHeroesChanged, error);

        SetTeam(user, *mine, heroes);
        user.GetMining().MarkMiners();
        player.Send(s2c_mining::kHeroesChanged, error);
        return Reply(s2c_mining::kHallEntered, player.user->GetMining());
    }

    // Fills in strength, heroes and the owner's details as they are at this moment. Raiders see
    // the mine through this snapshot, so a new level or picture shows after the next call.
    static void SetTeam(const CGameUser& user, CGsMiningInfoOne& mine, const LineUp& heroes) {
        mine.strength = GetLineUpCombat(user, heroes);
        mine.SetHeroes(user, heroes);
        mine.ownerId = user.GetDbId();
        mine.ownerName = user.name;
        mine.ownerLevel = static_cast<int16_t>(user.GetLevel());
        mine.ownerPicture = HeadFrame(user.profile.headId);
    }

    Reply CollectMine(Player& player, uint32_t mineId) {
        BringUpToDate(player);
        CUserMiningInfo& mining = player.user->GetMining();
        const CGsMiningInfoOne* mine = mining.GetMining(mineId);
        // A mine that still works is refused with the same error as an unknown one.
        if (!mine || IsWorking(*mine)) return Reply(s2c_mining::kMineCollected, SMineYield{kMiningNoSuchMine});
        // The yield is worked out before CloseMining, because the mine pointer leads into the
        // record that CloseMining changes. Fractions are dropped, but the main yield is at least
        // 1: a reward of 0.4 pays 1.
        const int diamonds = std::min<int>(Truncate(mine->diamonds), INT16_MAX);
        const CSelfPlunderInfo::Reward yield{mine->kind, static_cast<int16_t>(diamonds),
                                             std::max(1, Truncate(mine->reward))};
        mining.CloseMining(mineId);
        player.Send(s2c_mining::kMines, player.user->GetMining());  // its heroes are free again
        Pay(player, yield);
        const int itemId = yield.kind == CGsMiningInfoOne::kItems ? Setting("itemID") : 0;
        return Reply(s2c_mining::kMineCollected,
                     SMineYield{kMiningOk, yield.diamonds, yield.amount, itemId, yield.kind});
    }

    // What finds no room comes by mail.
    static void Pay(Player& player, const CSelfPlunderInfo::Reward& reward) {
        // Items are paid as the one item named in the settings, and any other kind as gold.
        // Diamonds come on top if there are any.
        const int code = reward.kind == CGsMiningInfoOne::kItems ? Setting("itemID") : kRewardGold;
        std::vector<SReward> rewards = {{code, reward.amount}};
        if (reward.diamonds > 0) rewards.push_back({kRewardDiamonds, reward.diamonds});
        (void)Grant(player, rewards);
    }

    Reply GetPlunderList(Player& player) {
        BringUpToDate(player);
        return Reply(s2c_mining::kPlunderList, player.user->GetMining());
    }

    Reply GetPlunderFights(Player& player, uint32_t plunderId) {
        // Nothing is brought up to date here, because the id refers to an entry of the list that
        // the client already has.
        return Reply(s2c_mining::kPlunderFights, SPlunderFights{player.user->GetMining(), plunderId});
    }

    Reply Search(Player& player) {
        CGameUser& user = *player.user;
        CUserMiningInfo& mining = user.GetMining();
        // A waiting booty blocks the search, since the plunder is replaced below and the booty
        // would be lost with it.
        if (CGsMiningMgr::CheckEnterHall(user) || !mining.plunder.reward.IsEmpty()) {
            return Reply(s2c_mining::kFound, false);
        }
        // Leaving an unfinished plunder for a new search counts as repelled: the owner gets a
        // report with an empty booty. Clearing targetId at the same time keeps the old plunder
        // from being reported twice, and it stays cleared if no new mine is found.
        if (std::exchange(mining.plunder.targetId, 0) != 0) Report(player, mining.plunder, {});
        CGsMiningInfoOne mine = FindWorkingMine(player);
        if (mine.IsEmpty()) {
            mine = m_strangers.MineFor(GetRealm().standIns, GetLineUpCombat(user, BestLineUp(user)));
            if (mine.ownerId == 0) return Reply(s2c_mining::kFound, false);
            mine.id = NewId();
        }
        player.State<OpenPlunder>() = {};
        mining.ResetPlunderData();
        // Places without a guard are dead from the start. Take never revives them, so what a
        // client tells about them has no effect.
        for (int place = 0; place < kLineUpSize; ++place) {
            if (mine.heroSlots[place] == kNoHero) mining.enemyStates[place] = {0, 0, true};
        }
        // Only now can the old plunder go: FindWorkingMine has compared its mine id, and Report
        // has copied its fights. The new mine is moved in last, after its id and hero slots have
        // been read.
        mining.plunder = {};
        mining.plunder.targetId = mine.id;
        mining.plunder.endTime = GetServerTime() + kTimeToPlunder;
        mining.plunder.mine = std::move(mine);
        TellPlunder(player);
        return Reply(s2c_mining::kFound, true);
    }

    // The mine of another player in the game, but not of the player's last opponent.
    CGsMiningInfoOne FindWorkingMine(const Player& player) {
        std::vector<CGsMiningInfoOne*> found;
        for (Player& other : GetRealm().players.All()) {
            const bool isPlaying = other.phase == Player::kPlaying && other.user;
            if (!isPlaying || other.roleId == player.roleId || &other.area != &player.area) continue;
            // The other player's raids and yields are booked first, so that the state compared
            // below is current. This changes mines but adds and removes none, so the pointers
            // already collected stay valid.
            BringUpToDate(other);
            for (CGsMiningInfoOne& mine : other.user->GetMining().mines) {
                const bool isNew = mine.id != player.user->GetMining().plunder.mine.id;
                // The state counts successful raids, as Rob raises it. With a limit of 2, mines
                // with state 0 or 1 can be found.
                if (IsWorking(mine) && isNew && mine.state < Setting("plunderMaxNum")) found.push_back(&mine);
            }
        }
        if (found.empty()) return {};
        return CopyOf(*found[RandomNumber(0, static_cast<int>(found.size()) - 1)]);
    }

    Reply EnterFight(Player& player, const LineUp& heroes) {
        CGameUser& user = *player.user;
        CUserMiningInfo& mining = user.GetMining();
        EMiningError error = CGsMiningMgr::CheckCanPlunder(user);
        if (!error && mining.plunder.targetId == 0) error = kMiningPlunderEnded;
        // A hero without a recorded state counts as fit. Only one known to have died in this
        // plunder is refused.
        const auto isDead = [&mining](int32_t slot) {
            const SBabelHeroState* state = mining.heroStates.Find(slot);
            return state && state->dead;
        };
        const bool isReady = IsTeam(user, heroes) && std::none_of(heroes.begin(), heroes.end(), isDead);
        if (!error && !isReady) error = kMiningHeroIsBusy;
        // The plunder holds a copy from the time of the search, and others may have robbed the
        // real mine since then, so the real one is asked again before each fight.
        if (!error && IsPlunderedOut(mining.plunder.mine)) error = kMiningPlunderedOut;
        if (error) return Reply(s2c_mining::kFightEntered, error);

        // Kept because TakeOutcome goes by this line-up, not by the client, when it decides whose
        // states may change.
        mining.lineUp = heroes;
        player.State<OpenPlunder>().isFighting = true;
        return Reply(s2c_mining::kFightEntered,
                     Result<EMiningError, SSentFighters>{kMiningOk, FightersOf(user, heroes)});
    }

    bool IsPlunderedOut(const CGsMiningInfoOne& target) {
        Player* owner = GetRealm().players.FindByRole(target.ownerId);
        // An owner who is not in the game cannot be asked, and a mine that has been closed has no
        // count any more. Both give false, so the fight may go on.
        if (!owner) return false;
        BringUpToDate(*owner);
        const CGsMiningInfoOne* mine = owner->user->GetMining().GetMining(target.id);
        return mine && mine->state >= Setting("plunderMaxNum");
    }

    // Each fight that was entered ends once. A client that tells it again has missed the answer.
    Reply EndFight(Player& player, const SPlunderFought& fought) {
        // The flag is cleared as it is read, so a repeated message skips TakeOutcome. It still
        // gets the acknowledgement and, as long as the booty is not collected, the booty message
        // again.
        if (std::exchange(player.State<OpenPlunder>().isFighting, false)) TakeOutcome(player, fought);
        player.Send(s2c_mining::kPlunderFought, kMiningOk);
        const CSelfPlunderInfo::Reward& reward = player.user->GetMining().plunder.reward;
        if (reward.IsEmpty()) return Reply::None();
        TellPlundersLeft(player);
        return Reply(s2c_mining::kPlunderReward, reward);
    }

    // The report is the servers' own.
    void TakeOutcome(Player& player, const SPlunderFought& fought) {
        CUserMiningInfo& mining = player.user->GetMining();
        // Own states are looked up by hero slot, enemy states by place in the line-up. A slot
        // without a state in the record is skipped, so the client's array is read only for known
        // heroes.
        for (const int32_t slot : mining.lineUp) {
            SBabelHeroState* state = mining.heroStates.Find(slot);
            if (state) Take(*state, fought.states.heroStates.states[slot]);
        }
        for (int place = 0; place < kLineUpSize; ++place) {
            Take(mining.enemyStates[place], fought.states.enemyStates[place]);
        }
        // The report needs the line-up and states of this fight as they are, so it comes before
        // the dead are removed. If guards are left, the plunder stays open with all states kept
        // for the next fight, and no attempt is used up yet.
        AddReport(*player.user);
        mining.RemoveDeadHeroInfo();
        if (!mining.CheckPlunderOver()) return;

        --mining.plundersLeft;
        // The booty is a share of the mine as it was at the search. Clearing targetId closes the
        // plunder: EnterFight then refuses, and Search does not report it again as abandoned. The
        // mine itself stays in the record, so that the next search can avoid it.
        mining.plunder.reward = BootyOf(mining.plunder.mine);
        Report(player, mining.plunder, mining.plunder.reward);
        mining.plunder.targetId = 0;
    }

    static void AddReport(const CGameUser& user) {
        CUserMiningInfo& mining = user.GetMining();
        CPlunderFightInfo fight;
        // The guards are built just for this report, so that GetEnemy has creatures to describe,
        // and are dropped again right after the loop.
        mining.plunder.mine.MakeGuards();
        for (int place = 0; place < kLineUpSize; ++place) {
            const CGameNpc* hero = user.GetHeroes().GetHero(mining.lineUp[place]);
            const SBabelHeroState* state = mining.heroStates.Find(mining.lineUp[place]);
            if (hero && state) fight.attackers.push_back(SPlunderHeroInfo::Of(*hero, *state));
            const CGameNpc* guard = mining.GetEnemy(place);
            if (guard) fight.defenders.push_back(SPlunderHeroInfo::Of(*guard, mining.enemyStates[place]));
        }
        mining.plunder.mine.guards = {};
        auto& fights = mining.plunder.fights;
        // The oldest fight makes room: the eleventh pushes out the first.
        if (fights.size() >= kMostReports) fights.erase(fights.begin());
        fights.push_back(std::move(fight));
    }

    // Reports the result of this raid to the mine's owner, unless there was no fight at all.
    void Report(Player& player, const CSelfPlunderInfo& plunder, const CSelfPlunderInfo::Reward& booty) {
        if (plunder.fights.empty() || StandIns::HasId(plunder.mine.ownerId)) return;
        const CGameUser& user = *player.user;
        Raid raid{plunder.mine.id, {}};
        raid.entry.repelled = booty.IsEmpty();
        raid.entry.lostDiamonds = booty.diamonds;
        raid.entry.lostReward = booty.amount;
        raid.entry.time = GetServerTime();
        raid.entry.mineKind = plunder.mine.kind;
        raid.entry.plundererId = user.GetDbId();
        raid.entry.name = user.name;
        raid.entry.family = user.family.name;
        raid.entry.level = static_cast<int16_t>(user.GetLevel());
        raid.entry.headId = static_cast<int16_t>(user.profile.headId);
        raid.entry.fights = plunder.fights;
        // The raid waits here under the owner's role, whether or not the owner is in the game. The
        // losses entered above are what the raider won; Rob later lowers them to what the mine
        // still held.
        m_raids[plunder.mine.ownerId].list.push_back(std::move(raid));
    }

    Reply CollectPlunder(Player& player) {
        // The booty is taken out of the record before it is paid, so a second request finds
        // nothing. This also opens the way for the next Search.
        const auto reward = std::exchange(player.user->GetMining().plunder.reward, {});
        if (reward.IsEmpty()) return Reply::None();
        Pay(player, reward);
        return Reply(s2c_mining::kPlunderCollected);
    }

    Reply BuyPlunders(Player& player) {
        CGameUser& user = *player.user;
        EMiningError error = CGsMiningMgr::CheckCanBuy(user);
        // The price is read before the purchase is counted. Buying raises plundersBought and
        // leaves plundersLeft alone, and the client is sent both.
        const int price = CGsMiningMgr::GetNeedBuyGold(user);
        if (!error && user.data.diamonds < price) error = kMiningLacksDiamonds;
        if (!error) {
            user.RemoveDiamond(price);
            ++user.GetMining().plundersBought;
            TellPlundersLeft(player);
        }
        return Reply(s2c_mining::kPlundersBought, error);
    }

    // Books the yield of the mines, and what others have taken from them since the last request. A stranger comes to
    // each mine once, after half of its time.
    void BringUpToDate(Player& player) {
        CGameUser& user = *player.user;
        CUserMiningInfo& mining = user.GetMining();
        std::vector<CPlunderInfo> news;
        for (CGsMiningInfoOne& mine : mining.mines) {
            if (mine.IsEmpty()) continue;
            // For a mine of 14400 seconds that ends at 24400, half is 17200. The visit happens at
            // the first request from then on. Once the yield is booked up to half, lastRewardTime
            // is no longer below it, so there is no second visit.
            const uint32_t half = mine.endTime - WorkSeconds(mine.levelIndex) / 2;
            const bool isVisited = mine.lastRewardTime < half && GetServerTime() >= half;
            if (isVisited) {
                // With the end moved to half, ComputeReward books only the first half, and the
                // visitor's share is taken from that even if the owner returns much later. The
                // real end is put back before the rest is booked below.
                const uint32_t end = std::exchange(mine.endTime, half);  // takes a part of the yield at that time
                CGsMiningMgr::ComputeReward(mine);
                mine.endTime = end;
                CPlunderInfo visit = m_strangers.Visit(GetRealm().standIns, user, mine);
                visit.time = half;
                visit.mineKind = mine.kind;
                Rob(&mine, visit, visit.repelled ? CSelfPlunderInfo::Reward() : BootyOf(mine));
                news.push_back(std::move(visit));
            }
            CGsMiningMgr::ComputeReward(mine);
        }
        // Waiting raids come after the yields, so that the mines hold all they have earned when
        // the booty is taken. A mine that has been collected since then is no longer found, and
        // Rob then enters a loss of 0.
        if (const auto raids = m_raids.find(player.roleId); raids != m_raids.end()) {
            for (Raid& raid : raids->second.list) {
                const CSelfPlunderInfo::Reward booty{0, raid.entry.lostDiamonds, raid.entry.lostReward};
                Rob(mining.GetMining(raid.mineId), raid.entry, booty);
                news.push_back(std::move(raid.entry));
            }
            m_raids.erase(raids);
        }
        if (news.empty()) return;
        // Only new entries get an id, which is why this comes before the old ones are appended
        // behind them. The joined list then replaces the stored one.
        for (CPlunderInfo& entry : news) entry.id = NewId();
        std::move(mining.plunders.begin(), mining.plunders.end(), std::back_inserter(news));
        mining.SetPlunderInfo(std::move(news));
    }

    // The entry contains what was really taken.
    static void Rob(CGsMiningInfoOne* mine, CPlunderInfo& entry, const CSelfPlunderInfo::Reward& booty) {
        // The loss cannot exceed what is there: a booty of 300 from a mine holding 180.6 takes 180
        // and leaves 0.6. The raider's own booty is not lowered by this. A repelled raid takes
        // nothing and does not count towards the limit of raids.
        entry.lostReward = mine ? std::min(booty.amount, Truncate(mine->reward)) : 0;
        entry.lostDiamonds = mine ? std::min<int16_t>(booty.diamonds, Truncate(mine->diamonds)) : int16_t{0};
        if (!mine || entry.repelled) return;
        mine->reward -= entry.lostReward;
        mine->diamonds -= entry.lostDiamonds;
        ++mine->state;
    }

    // The counter is stored under key 0 for the whole server, so mines and plunders share one
    // sequence that goes on after a restart. The first id is 1, which leaves 0 to mean no target.
    uint32_t NewId() { return ++m_lastId[0]; }

    MineStrangers m_strangers;
    Stored<uint32_t> m_lastId{*this, "last id"};  // of mines and plunders
    Stored<Raids> m_raids{*this, "raids"};        // by the owner's role
};

const FeatureEntry g_mining("mining", Make<Mining>);

}  // namespace
}  // namespace localserver
