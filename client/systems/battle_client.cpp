/*
 * Takes a battle on the client from the request to the result. EnterBattle notes the team and the
 * awaited stage, RC_EnterBack builds the map from them and notes the values before the fight in
 * m_fight, and SenderEndBattle reports a win. Event_OutPveBattle then counts the win from m_fight
 * and clears it, so the report has to be sent before that. A report that may have been lost waits
 * in m_report for the player's record after a reconnect. Sweeps, bought plays and chests are
 * separate: their answers update the user and then raise an event.
 */
#include "client/systems/battle_client.h"

#include <algorithm>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/map_scene.h"
#include "client/scene/battle/mode_fight.h"
#include "client/scene/battle/stations.h"
#include "client/systems/explore_client.h"
#include "client/systems/hero_client.h"
#include "common/data/drop_table.h"
#include "common/data/encounter_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/challenge/challenge_rules.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "qo_lib/log.h"

QO_DEFINE_CLASS(CGsBattleMgrClt, CGsBattleMgr, 0)

qo_lib::QoEventDefine CEV_BATTLE_REFUSED("BattleRefused", "i");
// The pointer is to an SSweep that lives only during the broadcast, with its lists already cut to
// the lengths shown.
qo_lib::QoEventDefine CEV_BATTLE_SWEPT("BattleSwept", "p");
qo_lib::QoEventDefine CEV_BATTLE_PLAYS("BattlePlays", "i");
qo_lib::QoEventDefine CEV_BATTLE_CHEST("BattleChest", "ii");
qo_lib::QoEventDefine CEV_BATTLE_DOUBLE("BattleDouble", "");
// The stage to show next, the stage to play again or 0, whether the fight was won, and the id of
// the following stage.
qo_lib::QoEventDefine CEV_BATTLE_LEFT("BattleLeft", "iibi");
qo_lib::QoEventDefine CEV_STAGE_WON("StageWon", "i");
// The npc id of the help hero and the script's advice, kDrop or kAskForOne.
qo_lib::QoEventDefine CEV_HELP_HERO("HelpHero", "ii");
qo_lib::QoEventDefine EVENT_PVE_OUT_BATTLE("pve out battle", "pdcibbb");

namespace {

// Exploration saves its line-up by itself.
bool SavesLineUp(int mapType) {
    return mapType == kMapGeneral || mapType == kMapElite || mapType == kMapStageLike;
}

bool CountsForCampaign(int mapType) {
    return mapType == kMapGeneral || mapType == kMapElite || mapType == kMapExplore;
}

// The value that grows with a victory once the server has counted it, and with nothing else in the meantime.
int ProgressOf(const CGameUser& user, int32_t stageId, int mapType) {
    return mapType == kMapStageLike ? CurrentTarget(user) : user.GetBattle().GetPlayBattlCount(stageId);
}

int TabOf(uint8_t stageType) {  // of the exploration window
    constexpr uint8_t kFirstWithOwnTickets = 3;
    // Types 0 to 2 share tab 0, types from 3 up to the one before kStageFirstSpecial go to tab 1,
    // and the rest to tab 2.
    return stageType < kFirstWithOwnTickets ? 0 : stageType < kStageFirstSpecial ? 1 : 2;
}

void TakeOut(LineUp& lineUp, int32_t hero) {
    std::replace(lineUp.begin(), lineUp.end(), hero, kNoHero);
    CloseGaps(lineUp);
}

template <class T>
void Shorten(std::vector<T>& list, size_t most) {
    // The check matters because resize would also lengthen a list: 2 entries with a limit of 5
    // have to stay 2.
    if (list.size() > most) list.resize(most);
}

}  // namespace

CGsBattleMgrClt* BattleSystem() {
    return FindSystem<CGsBattleMgrClt>(kBattleSystemName);
}

bool CGsBattleMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsBattleMgr::Init(config)) return false;
    using Self = CGsBattleMgrClt;
    using namespace s2c_battle;
    static const Command<Self> kCommands[] = {
        {kDoubleTime, &Self::RC_DoubleTime, "s2c_battle_double_time"},
        {kEntered, &Self::RC_EnterBack, "s2c_battle_enter_back"},
        {kEliteReset, &Self::RC_EnterEliteBack, "s2c_battle_enter_elite_back"},
        {kSwept, &Self::RC_RadioBack, "s2c_battle_raids_back"},
        {kPlaysBought, &Self::RC_BuyCount, "s2c_battle_buy_count_back"},
        {kChestTaken, &Self::RC_StarItemGet, "s2c_battle_star_item_get"},
        {kExploreSwept, &Self::RC_ExplorRaid, "s2c_battle_explore_raid_back"},
    };
    RegisterCmd(this, kCommands);
    Listen(EVENT_PVE_OUT_BATTLE, this, &Self::Event_OutPveBattle);
    Listen(EVENT_USER_RECONNECT, this, &Self::Event_Reconnect);
    Listen(EVENT_ROSTER_READ, this, &Self::Event_RosterRead);
    return true;
}

EBattleError CGsBattleMgrClt::EnterBattle(int32_t stageId, int mapType, const SFightTeam& team) {
    if (!GetUser()) return kBattleNoRecord;
    // Relies on kBattleOk being zero, as the other checks of this form do.
    if (const EBattleError error = CheckCanFight(GetUser(), stageId)) return error;
    // The answer doesn't bring the team back, so it is kept here for RC_EnterBack. A second call
    // before the answer replaces both team and stage, and an acceptance of the earlier stage is
    // then ignored.
    m_team = team;
    m_enteringStage = stageId;
    Ask(c2s_battle::kEnter, stageId, mapType);
    return kBattleOk;
}

// The server knows only the player's own heroes; the help hero stays in the client's copy.
EBattleError CGsBattleMgrClt::SenderSaveLineup(int kind, const LineUp& lineUp) const {
    if (!GetUser()) return kBattleNoRecord;
    if (!SavesLineUp(kind)) return kBattleUnknown;

    // A reference into the user's record, so the line-up changes at once, without an answer from
    // the server.
    LineUp& saved = GetUser()->GetBattle().lineUps[UserBattle::LineUpFor(kind)];
    saved = lineUp;
    LineUp told = lineUp;
    for (int32_t& slot : saved) slot = std::max(slot, kNoHero);
    // An index from kMaxHeroes up, such as the help hero's, becomes an empty slot for the server
    // only. Both copies turn values below kNoHero into kNoHero. Their gaps are closed separately
    // because they can differ: the help hero followed by hero 4 is saved as both, but told as hero
    // 4 alone.
    for (int32_t& slot : told) slot = slot < CHeroContainer::kMaxHeroes ? std::max(slot, kNoHero) : kNoHero;
    CloseGaps(saved);
    CloseGaps(told);
    Ask(c2s_battle::kSaveLineUp, static_cast<EMapType>(kind), told);
    return kBattleOk;
}

void CGsBattleMgrClt::SenderEndBattle(bool won, int32_t stageId, int stars, int mapType) {
    // A lost fight is not reported.
    if (!GetUser() || !won) return;
    const SBattleEnd end{true, stageId, static_cast<uint8_t>(stars), false, mapType};
    const bool isBuffered = !App()->IsServerConnected() || App()->Link().hold;
    // A copy is kept only for a report that went out over a working link. One that is buffered
    // gets none, or Event_RosterRead could send it a second time. The progress is the value from
    // before the fight, for the comparison there.
    if (!isBuffered && m_fight) m_report = SReport{end, m_fight->progress};
    Ask(c2s_battle::kEnd, end);
}

// After a lost connection the player's record shows whether the report has arrived.
void CGsBattleMgrClt::Event_RosterRead(CGameUser* user) {
    // The user is compared first, so that another user's event does not use up the flag. Without a
    // reconnect before it, reading the roster changes nothing.
    if (user != GetUser() || !std::exchange(m_wasReconnected, false)) return;
    const std::optional<SReport> report = std::exchange(m_report, std::nullopt);
    // If the stage had 2 plays before the fight and the fresh record still says 2, the win was not
    // counted and the report goes out again; with 3 it has arrived. The exchange above has emptied
    // m_report, so the same report isn't sent a third time.
    if (report && ProgressOf(*user, report->end.stageId, report->end.mapType) == report->progressBefore) {
        Ask(c2s_battle::kEnd, report->end);
    }
}

EBattleError CGsBattleMgrClt::SenderRaids(int32_t stageId, int count) const {
    if (!GetUser()) return kBattleNoRecord;
    if (const EBattleError error = CheckRaids(GetUser(), stageId, count)) return error;
    Ask(c2s_battle::kSweep, stageId, static_cast<uint8_t>(count));
    return kBattleOk;
}

void CGsBattleMgrClt::SendBuyCount(int32_t stageId) const {
    Ask(c2s_battle::kBuyPlays, stageId);
}

int CGsBattleMgrClt::SenderStarItemGet(uint32_t chapterId, unsigned chest) const {
    const int result = CheckStarItem(GetUser(), chapterId, chest);
    // Only this result leads to a request. The caller gets the result in either case and can tell
    // the player why nothing was asked.
    if (result == kStarChestClosed) {
        Ask(c2s_battle::kTakeChest, static_cast<int32_t>(chapterId), static_cast<uint8_t>(chest));
    }
    return result;
}

EBattleError CGsBattleMgrClt::SendExploreRaid(int32_t stageId, int count) const {
    if (const EBattleError error = CheckExploreRaid(GetUser(), stageId, count)) return error;
    Ask(c2s_battle::kSweepExplore, stageId, count);
    return kBattleOk;
}

void CGsBattleMgrClt::RC_DoubleTime(CGameUser& user, uint32_t endTime) {
    user.campaign.doubleExpEndTime = endTime;
    Broadcast(CEV_BATTLE_DOUBLE);
}

// An answer that nobody waits for any more creates nothing, and the awaited one can still come.
void CGsBattleMgrClt::RC_EnterBack(CGameUser& user, const Result<EBattleError, SBattleEntry>& entered) {
    const SBattleEntry& entry = entered.value;
    // If stage 12 was asked for and then 15, an acceptance of 12 is dropped here and 15 stays
    // awaited. A refusal is not compared by stage; it ends the wait whichever request it belongs
    // to.
    if (m_enteringStage == 0 || (entered.code == kBattleOk && entry.stageId != m_enteringStage)) return;
    // Cleared before the broadcast, so a listener can call EnterBattle again at once without its
    // new request being wiped.
    m_enteringStage = 0;
    if (entered.code != kBattleOk) return Broadcast(CEV_BATTLE_REFUSED, int{entered.code});

    UserBattle& battle = user.GetBattle();
    // After a reconnect the server has sent the previous line-up.
    LineUp& lineUp = battle.lineUps[UserBattle::LineUpFor(entry.mapType)];
    lineUp = m_team.heroes;
    CloseGaps(lineUp);
    battle.curStage = entry.stageId;
    battle.enterValues = entry.values;
    battle.enterFlag = entry.flag;
    for (size_t wave = 0; wave < entry.waveDrops.size(); ++wave) {
        // Emptied first, or the drops of the previous battle would remain in the wave.
        battle.waveDrops[wave].clear();
        for (const SDropPile& drop : entry.waveDrops[wave]) {
            battle.waveDrops[wave].push_back({drop.itemId, drop.count});
        }
    }

    // A new fight gives up the resend of the last one's report.
    m_report.reset();
    const SNodeInfo* stage = FindSubBattleInfo(entry.stageId);
    SUserValues::Campaign& counters = user.campaign;
    // These values must be read before the fight changes anything. CountWin sets the totals from
    // them, and ProgressOf gives the value that a resend is decided by.
    m_fight = SFight{entry.stageId,
                     {},
                     stage && stage->diff == kDiffElite ? counters.eliteWins : counters.wins,
                     ProgressOf(user, entry.stageId, entry.mapType)};
    if (const SUserSubBattleInfo* record = battle.FindUserSubBattleInfo(entry.stageId)) m_fight->before = *record;
    if (!stage || !CreateMapAndHero(*stage, entry.mapType)) {
        qo_lib::qoLog().Error("stage %d cannot be shown", entry.stageId);
        // Without this a later leave event for the stage would be counted as a fight that was
        // really shown.
        m_fight.reset();
        return Broadcast(CEV_BATTLE_REFUSED, int{kBattleUnknown});
    }
    // Fights are counted only once the map stands, so an entry that could not be shown leaves the
    // counter alone.
    ++(stage->diff == kDiffElite ? counters.eliteFights : counters.fights);
}

bool CGsBattleMgrClt::CreateMapAndHero(const SNodeInfo& stage, int mapType) const {
    const SMeetEnemy* encounter = ResFindMeetEnemy(stage.enemyTableId);
    const SDropInfo* drops = ResFindDropInfo(stage.dropId);
    // Both tables are checked before Begin, so missing data does not start a map.
    if (!encounter || !drops) return false;
    CMap* map = MapSystem()->Begin(stage.mapId, static_cast<uint8_t>(mapType));
    if (!map) return false;
    map->user = GetUser();
    map->stage = &stage;
    map->encounter = encounter;
    map->dropInfo = drops;

    CMapScene* scene = MapSystem()->Show();
    if (!scene) return false;
    scene->addPlist(stage.plistPath);
    if (!stage.map.empty()) scene->ChangeMapBackWithFrame(stage.map.front());

    FightersByPlace own{};
    for (int place = 0; place < kLineUpSize; ++place) {
        // Taken from the team as it was set up, not from the saved line-up, whose gaps are closed.
        // A hero at place 2 behind an empty place 1 therefore fights at place 2.
        own[place] = GetUser()->GetHeroes().GetHero(m_team.heroes[place]);
    }
    EnterOwnSide(*map, own, {TakeHiredHero(*GetUser(), m_team.hire), m_team.hire.place});
    AddEnemyWave(*map, 1);
    BeginBattle();
    return true;
}

void CGsBattleMgrClt::RC_EnterEliteBack(CGameUser& user, uint8_t reset) {
    if (reset != 0) user.GetBattle().nextElite = 0;
}

void CGsBattleMgrClt::RC_RadioBack(CGameUser& user, SSweep sweep) {
    // One play for each row. This must come before the lists are cut: of ten rows with only some
    // shown, all ten count as plays.
    for (size_t i = 0; i < sweep.rows.size(); ++i) user.GetBattle().AddSubBattlePlayCount(sweep.stageId, nullptr);
    Shorten(sweep.rows, kShownSweeps);
    for (SSweep::SRow& row : sweep.rows) Shorten(row.items, kShownItems);
    Shorten(sweep.extras, kShownExtras);
    Broadcast(CEV_BATTLE_PLAYS, sweep.stageId);
    Broadcast(CEV_BATTLE_SWEPT, &sweep);
}

void CGsBattleMgrClt::RC_BuyCount(CGameUser& user, int32_t stageId) {
    if (SUserSubBattleInfo* record = user.GetBattle().FindUserSubBattleInfo(stageId)) {
        // The record is brought to the current day first, so that the purchase is added to today's
        // values and not to those of an earlier day.
        record->BeginDay(UserBattle::GetNowDay());
        ++record->purchases;
        // plays counts the used ones, so zero makes the stage playable again.
        record->plays = 0;
    }
    Broadcast(CEV_BATTLE_PLAYS, stageId);
}

void CGsBattleMgrClt::RC_StarItemGet(CGameUser& user, int32_t chapterId, uint8_t chest) {
    user.GetBattle().AddStarGetCount(chapterId, chest);
    Broadcast(CEV_BATTLE_CHEST, chapterId, int{chest});
}

// From the values before the fight: the server may have sent the whole player since, with this win or without it.
void CGsBattleMgrClt::CountWin(const SNodeInfo& stage, int stars) const {
    UserBattle& battle = GetUser()->GetBattle();
    OpenNextStage(battle, stage);
    (stage.diff == kDiffElite ? GetUser()->campaign.eliteWins : GetUser()->campaign.wins) = m_fight->wins + 1;

    SUserSubBattleInfo before = m_fight->before;
    // Plays of an earlier day must not be carried into today's count.
    before.BeginDay(UserBattle::GetNowDay());
    battle.AddBattleStar(stage.id, stars);
    battle.AddSubBattlePlayCount(stage.id, nullptr);
    if (SUserSubBattleInfo* record = battle.FindUserSubBattleInfo(stage.id)) {
        // Overwrites whatever count the record has by now. With 2 plays before the fight the
        // result is 3, whether or not the server's data already contained this win; adding one to
        // the record could give 4. kMaxPlays is the upper limit.
        record->plays = std::min<uint8_t>(before.plays + 1, SUserSubBattleInfo::kMaxPlays);
    }
}

void CGsBattleMgrClt::Event_OutPveBattle(CGameUser* user, uint32_t stageId, uint8_t stars, int mapType, bool again,
                                         bool won, bool show) {
    if (!user || user != GetUser()) return;
    const auto id = static_cast<int32_t>(stageId);
    const SNodeInfo* stage = FindSubBattleInfo(id);
    const bool isOwnFight = m_fight && m_fight->stageId == id;
    // Worked out before m_fight is cleared. No stars before the fight means that the stage had not
    // been won yet.
    const bool isFirstWin = won && isOwnFight && m_fight->before.stars == 0;
    // A win is counted only for the fight that RC_EnterBack noted; for another stage there are no
    // earlier values to count from.
    if (won && isOwnFight && stage && CountsForCampaign(mapType)) CountWin(*stage, stars);
    m_fight.reset();

    MapSystem()->Leave();
    if (mapType == kMapExplore && show && stage && SysExplore_Clt()) SysExplore_Clt()->SenderOpen(TabOf(stage->type));
    // Other maps end here, without a help hero and without CEV_BATTLE_LEFT.
    if (mapType != kMapGeneral && mapType != kMapElite) return;
    if (won && isOwnFight) AskForHelpHero(*user, id);
    if (!show || !stage) return;
    // The first win of stage 7 with 8 after it leads to 8. Winning 7 again, losing it, or having
    // no next stage leads back to 7.
    const bool leadsOn = isFirstWin && stage->nextBattleId > 0;
    Broadcast(CEV_BATTLE_LEFT, leadsOn ? stage->nextBattleId : id, again ? id : 0, won,
              static_cast<int>(stage->nextBattleId));
}

// The script lends a hero for one stage, and takes it back afterwards. The server uses the same script.
void CGsBattleMgrClt::AskForHelpHero(CGameUser& user, int32_t stageId) {
    CHeroContainer& heroes = user.GetHeroes();
    const bool hasHelp = heroes.GetHero(CHeroContainer::kHelpHeroIndex) != nullptr;
    // A hero lent for another stage stays until that stage is won.
    if (hasHelp && heroes.help.stage != static_cast<uint32_t>(stageId)) return;

    // Noted before the script and the removal, since help.npcId may name another hero afterwards,
    // while the event has to name the one that leaves.
    const uint32_t formerId = heroes.help.npcId;
    const int advice = heroes.help.ScriptHelpNpc(user.GetObjId(), stageId);
    // Advice counts only when it fits the present state: dropping needs a help hero and asking
    // needs none. In the other cases nothing is sent and no event is raised.
    if (hasHelp && advice == SHelpHero::kDrop) {
        HeroSystem()->SendRemoveHelpHero();
        for (const auto kind : {UserBattle::kGeneral, UserBattle::kElite}) {
            // SenderSaveLineup leaves the help hero in the client's line-ups, so it has to be
            // taken out of them here.
            TakeOut(user.GetBattle().lineUps[kind], CHeroContainer::kHelpHeroIndex);
        }
    } else if (!hasHelp && advice == SHelpHero::kAskForOne) {
        HeroSystem()->SendAddHelpHero(stageId);
    } else {
        return;
    }
    Broadcast(CEV_HELP_HERO, static_cast<int>(hasHelp ? formerId : heroes.help.npcId), advice);
}
