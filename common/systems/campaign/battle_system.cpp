/*
 * Loads the campaign's tables and answers whether a player may fight, sweep, buy more plays or
 * open a star chest. A check finds the row of the stage or chapter by its id, compares it with the
 * player's record in UserBattle and returns the first obstacle it meets. None of the checks takes
 * stamina, tickets or diamonds; that is left to the caller. Init has to run first, because the
 * checks draw on the tables and the VIP limit that it reads.
 */
#include "common/systems/campaign/battle_system.h"

#include <algorithm>

#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/explore/explore_system.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

QO_DEFINE_CLASS(CGsBattleMgr, CGameSystemImp, 0)

namespace {

bool ReadSide(const char* key, Stations& stations) {
    const EStationsFault fault = ReadStations(GetSpecialSetting("battlePos", key).value, stations);
    if (fault == EStationsFault::kCount) {
        qo_lib::qoLog().Error("special.ini battle station count must be %d!", kLineUpSize);
    } else if (fault == EStationsFault::kNumbers) {
        qo_lib::qoLog().Error("special.ini battle station error !");
    }
    return fault == EStationsFault::kNone;
}

// Asks for the whole price in advance, entry and win together: with costs of 1 and 5, three plays
// need 18 points.
bool HasStamina(const CGameUser& user, const SNodeInfo& stage, int plays) {
    return user.stamina.points >= plays * (stage.enterCost + stage.winCost);
}

// Reads the stored count as it is, so the stage's day must have been begun before. With 5 plays a
// day and 3 used, 2 more pass and 3 more do not.
bool HasPlaysLeft(const UserBattle& battle, const SNodeInfo& stage, int plays) {
    return battle.GetPlayBattlCount(stage.id) + plays <= stage.fightNum;
}

bool HasTickets(const CGameUser& user, int sweeps) {
    return user.GetBags().GetItemCount(GetRaidsId()) >= sweeps * GetRaidCount();
}

}  // namespace

CGsBattleMgr* BattleSystem_Shared() {
    return FindSystem<CGsBattleMgr>("battle");
}

bool CGsBattleMgr::Init(const qo_lib::QoIni&) {
    // This is the highest VIP level that still may not sweep several times at once, see
    // CheckOpenMoreRadio.
    m_vipForMoreSweeps = static_cast<uint8_t>(static_cast<int>(GetSpecialSetting("raids", "vip_raids_10")));
    // The first failure ends the chain, so tables are not loaded when a list of stations is bad.
    return ReadSide("SelfPos", m_ownStations) && ReadSide("EnemyPos", m_enemyStations) && LoadTables();
}

// The stages look for their chapters while they load.
bool CGsBattleMgr::LoadTables() {
    if (!LoadTable(m_chapters, "sectiontable.csv", ETexts::kTranslated)) return false;
    // The stage table keeps a reference to the chapter table, so the chapters must outlive it. The
    // order of the members sees to that: m_chapters is declared before m_stages and is therefore
    // destroyed after it.
    m_stages = std::make_unique<CGameNodeInfo>(*m_chapters);
    if (!LoadTableFile(*m_stages, "battletable.csv", ETexts::kTranslated)) {
        m_stages.reset();
        return false;
    }
    return LoadTable(m_rewards, "starget.csv", ETexts::kTranslated);
}

const SSection* CGsBattleMgr::GetBattleInfo(EDIFF diff, int number) const {
    return m_chapters ? m_chapters->At(diff, number) : nullptr;
}

const SSection* CGsBattleMgr::FindBattleInfo(uint32_t chapterId) const {
    return FindRow(m_chapters, chapterId);
}

const SNodeInfo* CGsBattleMgr::FindSubBattleInfo(int32_t stageId) const {
    // Tables and records use 0 for "no stage", so ids of 0 and below give null without a search.
    return stageId > 0 ? FindRow(m_stages, stageId) : nullptr;
}

const SStarGet* CGsBattleMgr::FindStarItemGetInfo(uint32_t rewardId) const {
    return FindRow(m_rewards, rewardId);
}

EBattleError CGsBattleMgr::CheckCanFight(CGameUser* user, int32_t stageId) const {
    const SNodeInfo* stage = FindSubBattleInfo(stageId);
    if (!user || !stage) return kBattleUnknown;
    UserBattle& battle = user->GetBattle();
    if (!HasStamina(*user, *stage, 1)) return kBattleLacksStamina;
    if (stage->type == kStageOnce && battle.IsFinishSubBattle(stageId)) return kBattleWonBefore;
    // Entries of 0 or below in needFinish name no stage and count as fulfilled, as does an empty
    // list.
    const bool othersAreWon =
        std::all_of(stage->needFinish.begin(), stage->needFinish.end(),
                    [&battle](int32_t needed) { return needed <= 0 || battle.IsFinishSubBattle(needed); });
    if (!othersAreWon) return kBattleLacksStages;
    if (user->GetLevel() < stage->needLevel) return kBattleLacksLevel;
    // Last, because this call may begin the stage's new day and so alter the record. A fightNum of
    // 0 passes without a limit.
    return battle.CheckSubBattlePlayCount(stageId, stage->fightNum) ? kBattleOk : kBattleUsedUp;
}

// Unlike HasStamina this leaves out enterCost: with costs of 1 and 5, 5 points are enough here,
// while one play needs 6 there.
bool CGsBattleMgr::CheckWinBp(const CGameUser& user, const SNodeInfo& stage) {
    return user.stamina.points >= stage.winCost;
}

EBattleError CGsBattleMgr::CheckRaids(CGameUser* user, int32_t stageId, int count) const {
    if (!user || count <= 0) return kBattleUnknown;
    if (count > 1 && !CheckOpenMoreRadio(user)) return kBattleLacksVip;
    const SNodeInfo* stage = FindSubBattleInfo(stageId);
    if (!stage) return kBattleUnknown;

    UserBattle& battle = user->GetBattle();
    if (stage->fightNum > 0) {
        // Must run before HasPlaysLeft, since it clears the plays of an earlier day. Otherwise
        // yesterday's 5 of 5 plays would still block today's sweep.
        const bool hasPlays = battle.CheckSubBattlePlayCount(stageId, stage->fightNum);
        if (!battle.FindUserSubBattleInfo(stageId)) return kBattleNoRecord;
        if (!hasPlays || !HasPlaysLeft(battle, *stage, count)) return kBattleUsedUp;
    }
    if (user->GetLevel() < stage->needLevel) return kBattleLacksLevel;
    // A stage without a record has 0 stars, so one without a daily limit, which skips the block
    // above, is refused here.
    if (battle.GetBattleStar(stageId) < SUserSubBattleInfo::kMaxStars) return kBattleLacksStars;
    if (!HasStamina(*user, *stage, count)) return kBattleLacksStamina;
    return HasTickets(*user, count) ? kBattleOk : kBattleLacksTickets;
}

// When there are several reasons, the last one is reported.
EBattleError CGsBattleMgr::CheckExploreRaid(CGameUser* user, int32_t stageId, int& count) const {
    const SNodeInfo* stage = FindSubBattleInfo(stageId);
    if (!user || !stage || count <= 0) return kBattleUnknown;
    const SUserValues::Tickets* sweeps = FindExploreTickets(*user, stage->type);
    // Lowers the caller's own variable: 10 sweeps with 3 left become 3, and the checks below ask
    // the price of 3. The lower number stays even if one of them fails.
    if (sweeps) count = std::min<int>(count, sweeps->count);

    if (user->GetBattle().GetBattleStar(stageId) < SUserSubBattleInfo::kMaxStars) return kBattleLacksStars;
    if (!HasTickets(*user, count)) return kBattleLacksTickets;
    if (!HasStamina(*user, *stage, count)) return kBattleLacksStamina;
    // A count lowered to 0 costs nothing and so passes the checks for tickets and stamina. It has
    // to be caught here.
    if (count <= 0) return kBattleUsedUp;
    // For a stage type without explore tickets the count was never limited, so the answer must not
    // be kBattleOk.
    return sweeps ? kBattleOk : kBattleUnknown;
}

EBattleError CGsBattleMgr::CheckCanBuyCount(CGameUser* user, int32_t stageId) const {
    const SNodeInfo* stage = FindSubBattleInfo(stageId);
    if (!user || !stage) return kBattleUnknown;
    UserBattle& battle = user->GetBattle();
    // Called for its effect, not its answer: on a stage with a daily limit it sets the purchases
    // of an earlier day back to 0 before they are read below.
    battle.CheckSubBattlePlayCount(stageId, stage->fightNum);
    const SUserSubBattleInfo* record = battle.FindUserSubBattleInfo(stageId);
    const SVipInfo* vip = user->GetVipInfo();
    if (!record) return kBattleUnknown;
    // The purchases made today are the index of the next price in resetDungeon. With three prices,
    // a fourth purchase has no entry, and this check keeps the index in range.
    if (!vip || record->purchases >= vip->resetDungeon.size()) return kBattleBoughtAll;
    return user->data.diamonds < vip->resetDungeon[record->purchases] ? kBattleLacksDiamonds : kBattleOk;
}

bool CGsBattleMgr::CheckOpenMoreRadio(const CGameUser* user) const {
    // The level must be above the limit: with a limit of 5, level 6 is the first that may.
    return user && user->GetVipLevel() > m_vipForMoreSweeps;
}

int CGsBattleMgr::CheckStarItem(CGameUser* user, uint32_t chapterId, unsigned chest) const {
    const SSection* chapter = FindBattleInfo(chapterId);
    // The bound on the chest protects the index into starGet, which holds at least kChests entries
    // in every accepted chapter row.
    if (!user || !chapter || chest >= SSection::kChests) return kStarChestUnknown;
    if (CountStars(*user, *chapter) < chapter->starGet[chest].stars) return kStarChestLacksStars;
    return user->GetBattle().CheckStarGet(chapterId, chest);
}

void CGsBattleMgr::OpenNextStage(UserBattle& battle, const SNodeInfo& won) const {
    // Stages outside the two grids have no chapter and end here, so the choice below is only
    // between general and elite.
    if (!won.chapter || won.nextBattleId <= 0) return;
    const auto next = static_cast<uint32_t>(won.nextBattleId);
    uint32_t& furthest = won.diff == kDiffElite ? battle.nextElite : battle.nextGeneral;
    const SNodeInfo* there = FindSubBattleInfo(won.nextBattleId);
    const SNodeInfo* here = FindSubBattleInfo(static_cast<int32_t>(furthest));
    const bool areKnown = there && there->chapter && here && here->chapter;
    const auto place = [](const SNodeInfo& stage) { return std::pair(stage.chapter->number, stage.sort); };
    // Pairs compare by chapter first, then by slot: chapter 2 slot 0 lies beyond chapter 1 slot
    // 24. If either stage is unknown, as when furthest is still 0, the ids decide. Winning an
    // earlier stage again changes nothing, since its successor is not beyond the furthest.
    if (areKnown ? place(*there) > place(*here) : next > furthest) furthest = next;
}

int CGsBattleMgr::CountStars(const CGameUser& user, const SSection& chapter) {
    int stars = 0;
    for (const SNodeInfo* stage : chapter.Stages()) {
        if (stage->type != kStageOnce) stars += user.GetBattle().GetBattleStar(stage->id);
    }
    return stars;
}
