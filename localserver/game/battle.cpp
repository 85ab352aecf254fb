// The campaign, and the fights of all modes that use stages. The client runs them, so the servers trust it about the
// winner. Everything else is checked.

#include "common/protocol/battle.h"

#include <algorithm>
#include <map>

#include "common/data/drop_table.h"
#include "common/data/encounter_table.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/arithmetic.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/challenge/challenge_rules.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "localserver/game/hires.h"
#include "localserver/game/stage_fights.h"
#include "localserver/people/own_line_up.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

constexpr int kMostSweeps = 10;
constexpr int kDoubleTimes = 2;

using Items = std::map<int32_t, int>;  // pieces by item id

// The fight that a player has entered. It outlasts a lost connection, but not the login.
struct SOpenFight {
    int32_t stageId = 0;  // 0 when there is none
    int32_t mapType = 0;
    int32_t lastWon = 0;  // whose report may arrive a second time
    // End compares this with the shortest time that the stage allows.
    uint32_t startTime = 0;
    bool linkWasLost = false;
    // Copied on entering, so a line-up saved during the fight doesn't change who gets the
    // experience.
    LineUp heroes = kEmptyLineUp;
    // Gold, heroes' experience and player's experience, in the order that ValuesOf returns.
    std::array<int32_t, 3> values{};
    Items items;
};

bool IsDoubleTime(const CGameUser& user) {
    return user.campaign.doubleExpEndTime > GetServerTime();
}

std::map<int32_t, StageFight>& StageFights() {
    // Created on first use, because the RegisterStageFight objects fill it while static objects
    // are still being constructed, and the order of that between source files isn't fixed.
    static std::map<int32_t, StageFight> fights;
    return fights;
}

const RegisterStageFight g_general(kMapGeneral, [](StageFight& fight) {
    fight.mayEnter = [](Player&, const SNodeInfo& stage) { return stage.diff == kDiffGeneral; };
});
const RegisterStageFight g_elite(kMapElite, [](StageFight& fight) {
    fight.lineUp = UserBattle::kElite;
    fight.hires = kLineUpElite;
    fight.mayEnter = [](Player&, const SNodeInfo& stage) {
        return stage.diff == kDiffElite || (stage.diff == kDiffPlain && !TargetOf(stage.id));
    };
});

// By SBattleEntry::EValue.
std::array<int32_t, 3> ValuesOf(const SNodeInfo& stage, const CGameUser& user) {
    int64_t gold = 0;
    if (const SMeetEnemy* encounter = ResFindMeetEnemy(stage.enemyTableId)) {
        for (const SMeetEnemy::SWave& wave : encounter->waves) {
            for (const SMeetEnemy::SEnemyInfo& enemy : wave.enemies) gold += enemy.gold;
        }
    }
    // Double time applies to both kinds of experience but not to gold: 50 for heroes and 20 for
    // the player become 100 and 40. The sums are made in 64 bits and only narrowed at the end.
    const int times = IsDoubleTime(user) ? kDoubleTimes : 1;
    return {Saturate(gold), Saturate(int64_t{stage.exp} * times), Saturate(int64_t{stage.userExp} * times)};
}

std::vector<SDropPile> DrawDrops(const SDropInfo::SGroup& group) {
    std::vector<SDropPile> drops;
    // Without weights there is nothing to draw, and the roll below would have an empty range.
    if (group.weightTotal == 0) return drops;
    for (int left = RandomNumber(group.minDrops, group.maxDrops); left > 0; --left) {
        const int roll = RandomNumber(1, group.weightTotal);
        // Takes the first entry whose cumulative weight reaches the roll. With cumulative weights
        // of 20, 50 and 100, a roll of 20 draws the first and 21 the second. If the weights end
        // below weightTotal, a higher roll draws nothing. Draws are independent, so an item can
        // come up more than once.
        const auto drawn = std::find_if(group.rates.begin(), group.rates.end(),
                                        [roll](const auto& rate) { return rate.cumulativeWeight >= roll; });
        if (drawn != group.rates.end()) drops.push_back({drawn->itemId, drawn->count});
    }
    return drops;
}

// The loot of the three waves. The last wave with enemies also gives the fixed drops, those that are due after a number
// of plays, and the mode's treasure.
std::array<std::vector<SDropPile>, 3> DrawDrops(Player& player, const SNodeInfo& stage, const StageFight& mode) {
    std::array<std::vector<SDropPile>, 3> waves;
    const SMeetEnemy* encounter = ResFindMeetEnemy(stage.enemyTableId);
    const SDropInfo* drops = ResFindDropInfo(stage.dropId);
    if (!encounter || !drops) return waves;
    std::vector<SDropPile>* last = nullptr;
    for (size_t wave = 0; wave < waves.size(); ++wave) {
        if (encounter->waves[wave].enemies.empty()) continue;
        // Remembers the latest wave that has enemies. If only the first two have any, the extra
        // drops below go to the second; if none has, there is no loot at all.
        last = &(waves[wave] = DrawDrops(drops->groups[wave]));
    }
    if (!last) return waves;

    for (const SDropInfo::SIDandCount& drop : drops->fixedDrops) last->push_back({drop.itemId, drop.count});
    const SUserSubBattleInfo* record = player.user->GetBattle().FindUserSubBattleInfo(stage.id);
    for (size_t i = 0; record && i < std::min(drops->countedDrops.size(), record->dropCounters.size()); ++i) {
        const auto& [count, threshold] = record->dropCounters[i];
        const SDropInfo::SCountedDrop& drop = drops->countedDrops[i];
        // The play now beginning isn't counted yet, hence the + 1: with a threshold of 5, the drop
        // is due when 4 plays are counted. A threshold of 0 means that counting hasn't begun.
        // Nothing is advanced here; CountWins does that after the win.
        if (threshold > 0 && count + 1 >= threshold) last->push_back({drop.id, drop.count});
    }
    for (const SReward& item : mode.treasure ? mode.treasure(player, stage) : std::vector<SReward>()) {
        last->push_back({item.code, static_cast<uint8_t>(std::min<int>(item.count, UINT8_MAX))});
    }
    return waves;
}

Items Sum(const std::array<std::vector<SDropPile>, 3>& waves) {
    Items items;
    for (const std::vector<SDropPile>& wave : waves) {
        for (const SDropPile& drop : wave) items[drop.itemId] += drop.count;
    }
    return items;
}

std::vector<SDropPile> Piles(const Items& items) {
    std::vector<SDropPile> piles;
    for (const auto& [itemId, count] : items) {
        // Limits only what is listed for the client. Of 300 pieces the list says 255, while the
        // player is given the full number from Items.
        piles.push_back({itemId, static_cast<uint8_t>(std::min<int>(count, UINT8_MAX))});
    }
    return piles;
}

class Battle : public Feature {
    bool Start() override {
        Serve(c2s_battle::kEnter, &Battle::Enter);
        Serve(c2s_battle::kSaveLineUp, &Battle::SaveLineUp);
        Serve(c2s_battle::kEnd, &Battle::End);
        Serve(c2s_battle::kSweep, &Battle::Sweep);
        Serve(c2s_battle::kBuyPlays, &Battle::BuyPlays);
        Serve(c2s_battle::kTakeChest, &Battle::TakeChest);
        Serve(c2s_battle::kSweepExplore, &Battle::SweepExplore);
        return true;
    }

    void OnEnter(Player& player) override {
        const CGameUser& user = *player.user;
        if (IsDoubleTime(user)) player.Send(s2c_battle::kDoubleTime, user.campaign.doubleExpEndTime);
    }
    // Only remembered here. End then sends the whole user after the win.
    void OnLinkLost(Player& player) override { player.State<SOpenFight>().linkWasLost = true; }

    // The client asks the same rules first, so it is behind; then it gets the whole user.
    static Reply Reject(Player& player, const Reply& reply = Reply::None(), ESysMsgFlag place = kSysMsgToast) {
        player.user->SysMsg("MSG_NOT_POSSIBLE", place);
        player.SendWholeUser();
        return reply;
    }

    static void Give(Player& player, std::vector<SReward> rewards, const Items& items = {}) {
        // Adds the loot to the other rewards, so that everything is granted and told in one go.
        for (const auto& [itemId, count] : items) rewards.push_back({itemId, count});
        GrantAndTell(player, rewards);
    }

    Reply SaveLineUp(Player& player, EMapType kind, const LineUp& lineUp) {
        // Checked before anything is stored, since Enter later takes the saved line-up as it is.
        if (!IsOwnLineUp(*player.user, lineUp)) return Reject(player);
        UserBattle& battle = player.user->GetBattle();
        if (kind == kMapGeneral || kind == kMapStageLike) {
            battle.lineUps[UserBattle::kGeneral] = lineUp;
        } else if (kind == kMapElite) {
            battle.lineUps[UserBattle::kElite] = lineUp;
        } else {
            return Reject(player);
        }
        return Reply::None();
    }

    Reply Enter(Player& player, int32_t stageId, int32_t mapType) {
        CGameUser& user = *player.user;
        const CGsBattleMgr& rules = *BattleSystem_Shared();
        const SNodeInfo* stage = rules.FindSubBattleInfo(stageId);
        EBattleError error = rules.CheckCanFight(&user, stageId);
        const StageFight* mode = FindStageFight(mapType);
        // The mode is asked only after the rules have accepted the stage, because stage may be
        // null until then. A map type that nobody has registered is refused as well.
        if (error == kBattleOk && (!mode || !mode->mayEnter(player, *stage))) error = kBattleUnknown;
        if (error != kBattleOk) {
            player.SendWholeUser();
            return Reply(s2c_battle::kEntered, error);
        }

        // Only the price of entering is paid here. The winCost follows in End, so a fight that is
        // never won costs just the enterCost.
        user.SubUserBp(stage->enterCost);
        ++(stage->diff == kDiffElite ? user.campaign.eliteFights : user.campaign.fights);
        SBattleEntry entry;
        entry.stageId = stageId;
        entry.mapType = mapType;
        entry.values = ValuesOf(*stage, user);
        // The loot is drawn once, on entering. The client gets it in the reply, and the open fight
        // keeps the sums, so End gives exactly what was announced and takes no amounts from the
        // client.
        entry.waveDrops = DrawDrops(player, *stage, *mode);

        // Replaces a fight that was still open, which is lost without a refund. It also clears
        // lastWon, so End ignores a repeated report only until the next fight is entered.
        SOpenFight& fight = player.State<SOpenFight>() = {};
        fight.stageId = stageId;
        fight.mapType = mapType;
        fight.startTime = GetServerTime();
        fight.heroes = user.GetBattle().lineUps[mode->lineUp];
        fight.values = entry.values;
        fight.items = Sum(entry.waveDrops);
        GetRealm().features.Get<Hires>().Take(player.roleId, mode->hires);
        if (mode->onEntered) mode->onEntered(player, *stage, 1);
        return Reply(s2c_battle::kEntered, Result<EBattleError, SBattleEntry>{kBattleOk, entry});
    }

    Reply End(Player& player, const SBattleEnd& end) {
        SOpenFight& fight = player.State<SOpenFight>();
        // A victory that is reported again is ignored quietly. Rejecting it would show the player
        // an error for a fight that was already rewarded.
        if (fight.stageId == 0 && fight.lastWon != 0 && fight.lastWon == end.stageId) return Reply::None();
        const SNodeInfo* stage = BattleSystem_Shared()->FindSubBattleInfo(fight.stageId);
        // The report has to match the open fight in stage and map type, and may not come too
        // early: with a minTime of 20, a fight begun at 1000 can be won from 1020 on. The player
        // must also still be able to pay the winCost.
        const bool isSound = stage && end.won && end.stageId == fight.stageId && end.mapType == fight.mapType &&
                             end.stars >= 1 && end.stars <= SUserSubBattleInfo::kMaxStars &&
                             GetServerTime() - fight.startTime >= stage->minTime &&
                             CGsBattleMgr::CheckWinBp(*player.user, *stage);
        if (!isSound) return Reject(player, Reply::None(), kSysMsgCenter);  // the player is still in that fight

        // The fight is closed before anything is given, so a second report finds no open fight to
        // be rewarded for. The lines below work on the copy.
        const SOpenFight won = std::exchange(fight, {});
        fight.lastWon = won.stageId;
        player.user->SubUserBp(stage->winCost);
        // Enter has found this mode before it opened the fight, and registrations are not removed,
        // so the pointer isn't null.
        const StageFight& mode = *FindStageFight(won.mapType);
        CountWins(player, *stage, mode, end.stars, 1);
        if (mode.onWon) mode.onWon(player, *stage);
        // The values fixed on entering count, even if double time has ended during the fight.
        const auto [gold, heroExp, userExp] = won.values;
        Give(player, {{kRewardGold, gold}, {kRewardExp, userExp}}, won.items);
        TrainHeroes(*player.user, won.heroes, heroExp);
        if (won.linkWasLost) player.SendWholeUser();  // the client has read it once since the fight, without this win
        return Reply::None();
    }

    // Includes fallen heroes. Their level is limited by the player's, which has just grown.
    static void TrainHeroes(CGameUser& user, const LineUp& heroes, int32_t exp) {
        for (const int32_t slot : heroes) {
            // Slots without a hero are skipped. Each of the others gets the full experience; it
            // isn't divided among them.
            if (CGameNpc* hero = user.GetHeroes().GetHero(slot)) hero->AddExp(exp, true, true);
        }
    }

    // For victories and sweeps alike.
    static void CountWins(Player& player, const SNodeInfo& stage, const StageFight& mode, int stars, int times) {
        // Modes that don't count plays leave the campaign's progress, stars, drop counters and
        // deeds alone.
        if (!mode.countsPlays) return;
        CGameUser& user = *player.user;
        UserBattle& battle = user.GetBattle();
        const SDropInfo* drops = ResFindDropInfo(stage.dropId);
        const bool elite = stage.diff == kDiffElite;
        BattleSystem_Shared()->OpenNextStage(battle, stage);
        (elite ? user.campaign.eliteWins : user.campaign.wins) += times;

        // Asked before AddBattleStar, so that it tells whether the stage was finished before this
        // win. The counters are set up only then; doing it at each win would draw new thresholds
        // and start them from 0 again.
        const bool isFirst = !battle.IsFinishSubBattle(stage.id);
        battle.AddBattleStar(stage.id, stars);
        if (isFirst && drops) BeginCounting(*battle.FindUserSubBattleInfo(stage.id), *drops);
        // One call for each win, since the drop counters advance play by play.
        for (int i = 0; i < times; ++i) battle.AddSubBattlePlayCount(stage.id, drops);
        Count(player, mode.deed, stage.id, times);
    }

    // A counter that stands at 0 would never count.
    static void BeginCounting(SUserSubBattleInfo& record, const SDropInfo& drops) {
        for (size_t i = 0; i < std::min(drops.countedDrops.size(), record.dropCounters.size()); ++i) {
            const SDropInfo::SCountedDrop& drop = drops.countedDrops[i];
            // No plays so far, and a threshold drawn between minPlays and maxPlays. DrawDrops
            // compares the two.
            record.dropCounters[i] = {0, static_cast<uint8_t>(RandomNumber(drop.minPlays, drop.maxPlays))};
        }
    }

    Reply Sweep(Player& player, int32_t stageId, uint8_t count) {
        CGameUser& user = *player.user;
        const CGsBattleMgr& rules = *BattleSystem_Shared();
        const SNodeInfo* stage = rules.FindSubBattleInfo(stageId);
        const bool mayBeSwept = stage && stage->type != kStageOnce && stage->diff <= kDiffElite && count <= kMostSweeps;
        if (!mayBeSwept || rules.CheckRaids(&user, stageId, count) != kBattleOk) return Reject(player);

        // The general and the elite mode are both registered in this file, so the lookup always
        // finds one.
        return Reply(s2c_battle::kSwept,
                     Play(player, *stage, *FindStageFight(stage->diff == kDiffElite ? kMapElite : kMapGeneral), count));
    }

    // Takes the price of this many sweeps, and gives their rewards.
    static SSweep Play(Player& player, const SNodeInfo& stage, const StageFight& mode, int count) {
        CGameUser& user = *player.user;
        // The callers must have checked that the player can pay. A sweep costs what entering and
        // winning cost together: with 2 and 4, three sweeps take 18.
        user.SubUserBp(static_cast<int16_t>(count * (stage.enterCost + stage.winCost)));
        user.GetBags().SubItemCount(GetRaidsId(), count * GetRaidCount(), kItemLogNone);
        if (mode.onEntered) mode.onEntered(player, stage, count);
        SSweep sweep;
        sweep.stageId = stage.id;
        Items items;
        // Worked out once for all the sweeps, so they have equal values. The heroes' experience
        // isn't given, as no line-up fights.
        const auto [gold, heroExp, userExp] = ValuesOf(stage, user);
        for (int i = 0; i < count; ++i) {
            // Each sweep draws its loot before CountWins counts it, as in a real fight. Drawing
            // all the loot first would test every sweep against the same counters, and a drop that
            // falls due in the middle would come at the wrong one.
            const Items dropped = Sum(DrawDrops(player, stage, mode));
            for (const auto& [itemId, pieces] : dropped) items[itemId] += pieces;
            sweep.rows.push_back({gold, userExp, Piles(dropped)});
            CountWins(player, stage, mode, SUserSubBattleInfo::kMaxStars, 1);
        }
        Items extras;
        // These come on top of the drops for each sweep: a pile of 2 gives 10 for five sweeps. The
        // client gets them in a list of their own, but they are granted with the rest.
        for (const SNodeInfo::SPile& pile : stage.raidItems) extras[pile.itemId] += pile.count * count;
        sweep.extras = Piles(extras);
        for (const auto& [itemId, pieces] : extras) items[itemId] += pieces;

        // Multiplied in 64 bits, because the total may be too large for 32: 1000000000 gold times
        // 3 is already beyond 2147483647.
        Give(player, {{kRewardGold, Saturate(int64_t{gold} * count)}, {kRewardExp, Saturate(int64_t{userExp} * count)}},
             items);
        return sweep;
    }

    Reply BuyPlays(Player& player, int32_t stageId) {
        CGameUser& user = *player.user;
        UserBattle& battle = user.GetBattle();
        const SNodeInfo* stage = BattleSystem_Shared()->FindSubBattleInfo(stageId);
        // Plays can be bought only when none are left, so none are lost when the count goes back
        // to 0.
        const bool isUsedUp = stage && !battle.CheckSubBattlePlayCount(stageId, stage->fightNum);
        if (!isUsedUp || BattleSystem_Shared()->CheckCanBuyCount(&user, stageId) != kBattleOk) return Reject(player);

        SUserSubBattleInfo& record = *battle.FindUserSubBattleInfo(stageId);
        // The price depends on the purchases made before this one, so it has to be read before the
        // counter grows. The first purchase costs entry 0, the second entry 1.
        user.RemoveDiamond(user.GetVipInfo()->resetDungeon[record.purchases]);
        ++record.purchases;
        record.plays = 0;
        return Reply(s2c_battle::kPlaysBought, stageId);
    }

    Reply TakeChest(Player& player, int32_t chapterId, uint8_t chest) {
        const CGsBattleMgr& rules = *BattleSystem_Shared();
        if (rules.CheckStarItem(player.user, chapterId, chest) != kStarChestClosed) return Reject(player);
        // Only reached after CheckStarItem has accepted the chapter and the chest, as neither is
        // tested again before they are used here.
        const int32_t rewardId = rules.FindBattleInfo(chapterId)->starGet[chest].rewardId;
        const SStarGet* reward = rules.FindStarItemGetInfo(rewardId);
        if (!reward) return Reject(player);
        // Room is checked before the chest is marked as taken. A player with a full bag keeps the
        // claim and can come back.
        if (!HasRoom(*player.user, reward->Rewards())) return Refuse(player, "SYNTHESIS_ERROR_BAG", Reply::None());
        player.user->GetBattle().AddStarGetCount(chapterId, chest);
        Give(player, reward->Rewards());
        return Reply(s2c_battle::kChestTaken, chapterId, chest);
    }

    Reply SweepExplore(Player& player, int32_t stageId, int32_t count) {
        const CGsBattleMgr& rules = *BattleSystem_Shared();
        const SNodeInfo* stage = rules.FindSubBattleInfo(stageId);
        const StageFight& mode = *FindStageFight(kMapExplore);
        // maySweep is called without a null test, unlike onEntered, so the explore mode has to
        // provide it. It comes last, when the stage is known to exist and the general rules have
        // agreed.
        const bool mayBeSwept = stage && stage->diff == kDiffExplore && count > 0 && count <= kMostSweeps &&
                                rules.CheckExploreRaid(player.user, stageId, count) == kBattleOk &&
                                mode.maySweep(player, *stage);
        if (!mayBeSwept) return Reject(player, Reply(s2c_battle::kExploreSwept));
        // The rewards go out first as a message of their own. The reply is kExploreSwept whether
        // the sweep was done or refused.
        player.Send(s2c_battle::kSwept, Play(player, *stage, mode, count));
        return Reply(s2c_battle::kExploreSwept);
    }
};

const FeatureEntry g_battle("battle", Make<Battle>);

}  // namespace

const StageFight* FindStageFight(int32_t mapType) {
    const auto found = StageFights().find(mapType);
    // Null for a map type without a registration. Otherwise the pointer stays valid, since a
    // std::map doesn't move its entries when others are added.
    return found == StageFights().end() ? nullptr : &found->second;
}

RegisterStageFight::RegisterStageFight(int32_t mapType, void (*describe)(StageFight&)) {
    // The entry is created with the defaults of StageFight, and describe changes only what
    // differs. Registering the same map type twice would change one shared entry.
    describe(StageFights()[mapType]);
}

}  // namespace localserver
