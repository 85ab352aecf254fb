/*
 * Mirrors the player's mines and raids in the user's CUserMiningInfo and runs a raid's fights on
 * the client. The Send_ methods put requests to the server; the RC_ handlers store its answers and
 * tell the windows by events. A fight goes from Send_EnterFight, which stores the line-up and sets
 * m_awaitsFight, through RC_EnterFight, which builds the map, to Send_PlunderFight, which reports
 * the outcome. The stored line-up links these steps. Mines, plunders and raid states are read into
 * a scratch CUserMiningInfo first, so a message that can't be read leaves the user's data alone.
 */
#include "client/systems/mining_client.h"

#include <utility>

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/mode_fight.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

QO_DEFINE_CLASS(CGsMiningMgrClt, CGsMiningMgr, 0)

qo_lib::QoEventDefine CEV_MINING_HALL("MiningHall", "");
qo_lib::QoEventDefine CEV_MINING_FOUND("MiningFound", "");
qo_lib::QoEventDefine CEV_MINING_LINE_UP_DONE("MiningLineUpDone", "");
qo_lib::QoEventDefine CEV_MINE_COLLECTED("MineCollected", "iii");
qo_lib::QoEventDefine CEV_PLUNDER_COLLECTED("PlunderCollected", "iii");
qo_lib::QoEventDefine CEV_PLUNDER_LIST("PlunderList", "");
qo_lib::QoEventDefine CEV_PLUNDER_FIGHTS("PlunderFights", "d");
qo_lib::QoEventDefine CEV_MINING_ERROR("MiningError", "i");

namespace {

constexpr char kFightSettings[] = "ttt";

// Works on its own copy, so the caller's line-up keeps its gaps.
LineUp WithoutGaps(LineUp heroes) {
    CloseGaps(heroes);
    return heroes;
}

// Shows the player the text for a code, unless the code is 0.
bool IsRefused(uint8_t code) {
    if (code != kMiningOk) Broadcast(CEV_MINING_ERROR, int{code});
    return code != kMiningOk;
}

// Returns whether they could be read.
bool TakeMines(CGameUser& user, SMines& mines) {
    // Just the mines are moved out of the scratch object, so the user's raid, line-up and hero
    // states survive. MarkMiners comes after the move, so that it sees the new mines.
    CUserMiningInfo news(user);
    if (!mines.Read(news)) return false;
    user.GetMining().mines = std::move(news.mines);
    user.GetMining().MarkMiners();
    return true;
}

bool IsPlundering() {
    // A settled fight no longer counts, so RC_PlunderInfo may store the server's states again even
    // while the map is still there.
    const CMap* map = FightMap();
    return map && map->type == kMapPlunder && !map->settled;
}

}  // namespace

CGsMiningMgrClt* MiningSystem() {
    return FindSystem<CGsMiningMgrClt>(kMiningSystemName);
}

bool CGsMiningMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsMiningMgr::Init(config)) return false;
    using Self = CGsMiningMgrClt;
    using namespace s2c_mining;
    static const Command<Self> kCommands[] = {
        {kMines, &Self::RC_Info, "s2c_mining_info"},
        {kHallEntered, &Self::RC_EnterHall, "s2c_mining_enter_hall_back"},
        {kPlunderList, &Self::RC_GetPlunderList, "s2c_mining_get_plunder_list_back"},
        {kPlunderFights, &Self::RC_GetPlunderFight, "s2c_mining_get_plunder_figh_back"},
        {kMineOpened, &Self::RC_HeroesSent, "s2c_mining_open_mining_back"},
        {kHeroesChanged, &Self::RC_HeroesSent, "s2c_mining_change_mining_hero_back"},
        {kFound, &Self::RC_SearchMining, "s2c_mining_search_mining_back"},
        {kPlunder, &Self::RC_PlunderInfo, "s2c_mining_plunder_info"},
        {kPlunderReward, &Self::RC_PlunderReward, "s2c_mining_plunder_reward"},
        {kPlunderFought, &Self::RC_PlunderFight, "s2c_mining_plunder_fight_back"},
        {kMineCollected, &Self::RC_MiningReward, "s2c_mining_mining_reward_back"},
        {kPlunderCollected, &Self::RC_PlunderRewardBack, "s2c_mining_plunder_reward_back"},
        {kPlundersBought, &Self::RC_BuyTimeBack, "s2c_mining_buy_time_back"},
        {kPlundersLeft, &Self::RC_PlunderTime, "s2c_mining_plunder_time_info"},
        {kFightEntered, &Self::RC_EnterFight, "s2c_mining_enter_fight_back"},
    };
    RegisterCmd(this, kCommands);
    // Both events end the wait for a fight, so a late answer can't open one for a player who has
    // left the world or whose heroes have been read anew.
    Listen(EVENT_CRE_LEAVEWORLD, this, &Self::Event_CrePostLeaveWorld);
    Listen(EVENT_ROSTER_READ, this, &Self::Event_RosterRead);
    return true;
}

void CGsMiningMgrClt::Send_EnterHall() const {
    Ask(c2s_mining::kEnterHall);
}
void CGsMiningMgrClt::Send_UpdateHall() const {
    Ask(c2s_mining::kUpdateHall);
}
void CGsMiningMgrClt::Send_OpenMining(uint8_t kind, uint8_t levelIndex, const LineUp& heroes) const {
    Ask(c2s_mining::kOpenMine, kind, levelIndex, WithoutGaps(heroes));
}
void CGsMiningMgrClt::Send_ChangeHero(uint32_t mineId, const LineUp& heroes) const {
    Ask(c2s_mining::kChangeHeroes, mineId, WithoutGaps(heroes));
}
void CGsMiningMgrClt::Send_MiningReward(uint32_t mineId) const {
    Ask(c2s_mining::kCollectMine, mineId);
}
void CGsMiningMgrClt::Send_GetPlunderList() const {
    Ask(c2s_mining::kGetPlunderList);
}
void CGsMiningMgrClt::Send_GetPlunderFight(uint32_t plunderId) const {
    if (!GetUser()) return;
    // Fights already held are shown by the same event as a fresh answer, so a window needn't tell
    // the two apart.
    if (GetUser()->GetMining().CheckHavePlunderFight(plunderId)) return Broadcast(CEV_PLUNDER_FIGHTS, plunderId);
    Ask(c2s_mining::kGetPlunderFights, plunderId);
}
void CGsMiningMgrClt::Send_SearchMining() const {
    Ask(c2s_mining::kSearch);
}
void CGsMiningMgrClt::Send_PlunderReward() const {
    Ask(c2s_mining::kCollectPlunder);
}
void CGsMiningMgrClt::Send_BuyTime() const {
    Ask(c2s_mining::kBuyPlunders);
}

void CGsMiningMgrClt::Send_EnterFight(const LineUp& heroes) {
    if (!GetUser()) return;
    // Stored without gaps, in the form that is sent: Send_PlunderFight and RC_EnterFight later
    // look up the heroes' states by their place in it.
    GetUser()->GetMining().lineUp = WithoutGaps(heroes);
    // Set before the request goes out, as RC_EnterFight opens no fight for an answer that isn't
    // awaited.
    m_awaitsFight = true;
    Ask(c2s_mining::kEnterFight, GetUser()->GetMining().lineUp);
}

void CGsMiningMgrClt::Send_PlunderFight() {
    if (!GetUser()) return;
    CUserMiningInfo& mining = GetUser()->GetMining();
    for (int place = 0; place < kLineUpSize; ++place) {
        // Writes the fighters' condition back to the heroes. The fighter at place 2 belongs to
        // lineUp[2]; a place without a fighter or without a stored state is skipped, and what was
        // stored stays as it was.
        const CGameNpc* fighter = App()->selfFightHeroes[place].Get();
        SBabelHeroState* state = mining.heroStates.Find(mining.lineUp[place]);
        if (fighter && state) *state = SBabelHeroState::Of(*fighter);
    }
    SPlunderFought fought;
    fought.plunder.fights = {mining.CreateFightInfo()};
    // Copies the SPlunderStates part of mining, with the states just written. RemoveDeadHeroInfo
    // runs after the message has been filled, so the server still hears of the dead.
    fought.states = mining;
    Ask(c2s_mining::kPlunderFought, fought);
    mining.RemoveDeadHeroInfo();
}

void CGsMiningMgrClt::Event_CrePostLeaveWorld(CGameCreature* creature) {
    if (GetUser() && creature == GetUser()) m_awaitsFight = false;
}

// The heroes are new, and so are their marks. An answer may have been lost on its way.
void CGsMiningMgrClt::Event_RosterRead(CGameUser* user) {
    if (!user || user != GetUser()) return;
    m_awaitsFight = false;
    user->GetMining().MarkMiners();
}

void CGsMiningMgrClt::RC_Info(CGameUser& user, SMines&& mines) {
    TakeMines(user, mines);
}

void CGsMiningMgrClt::RC_EnterHall(CGameUser& user, SMines&& mines) {
    if (TakeMines(user, mines)) Broadcast(CEV_MINING_HALL);
}

void CGsMiningMgrClt::RC_GetPlunderList(CGameUser& user, SPlunders&& plunders) {
    CUserMiningInfo news(user);
    if (!plunders.Read(news)) return;
    user.GetMining().plunders = std::move(news.plunders);
    Broadcast(CEV_PLUNDER_LIST);
}

void CGsMiningMgrClt::RC_GetPlunderFight(CGameUser& user, Form<&SPlunderFights::Serialize>&& told) {
    CUserMiningInfo news(user);
    // The fights are read against a copy of the known plunders, which then replaces the list. If
    // the read fails, the copy is thrown away and the list stays whole.
    news.plunders = user.GetMining().plunders;
    SPlunderFights fights{news};
    if (!told.Read(fights)) return;
    user.GetMining().plunders = std::move(news.plunders);
    Broadcast(CEV_PLUNDER_FIGHTS, fights.plunderId);
}

void CGsMiningMgrClt::RC_HeroesSent(CGameUser&, EMiningError code) {
    if (!IsRefused(code)) Broadcast(CEV_MINING_LINE_UP_DONE);
}

void CGsMiningMgrClt::RC_SearchMining(CGameUser& user, bool found) {
    // The message says just whether a mine was found; the raid's data are stored by
    // RC_PlunderInfo.
    if (found) return Broadcast(CEV_MINING_FOUND);
    user.GetMining().plunder.targetId = 0;
    Broadcast(CEV_MINING_ERROR, int{kMiningNothingFound});
}

// Enemies on the map stay as they are in their fight. Its end tells the server more than this message knows.
void CGsMiningMgrClt::RC_PlunderInfo(CGameUser& user, SSelfPlunder&& told) {
    CUserMiningInfo news(user);
    if (!told.Read(news) || IsPlundering()) return;
    CUserMiningInfo& mining = user.GetMining();
    mining.plunder = std::move(news.plunder);
    // The cast narrows the assignment to the SPlunderStates base. A plain assignment would also
    // replace the mines, the plunders and the line-up with those of the scratch object.
    static_cast<SPlunderStates&>(mining) = news;
}

void CGsMiningMgrClt::RC_PlunderReward(CGameUser& user, const CSelfPlunderInfo::Reward& reward) {
    // Kept until RC_PlunderRewardBack shows it, as that message has no amounts of its own.
    user.GetMining().plunder.reward = reward;
    user.GetMining().plunder.targetId = 0;
}

// It also refuses the hall, whose own answer has no code.
void CGsMiningMgrClt::RC_PlunderFight(CGameUser&, EMiningError code) {
    if (!IsRefused(code)) return;
    App()->Link().AwaitedReplies().Answer(static_cast<int16_t>(GetIndex()), s2c_mining::kHallEntered);
}

void CGsMiningMgrClt::RC_MiningReward(CGameUser&, const SMineYield& yield) {
    if (IsRefused(yield.code)) return;
    Broadcast(CEV_MINE_COLLECTED, int{yield.kind}, int{yield.amount}, int{yield.diamonds});
}

void CGsMiningMgrClt::RC_PlunderRewardBack(CGameUser& user) {
    // Takes the reward out and leaves a default one, so the same reward isn't shown again.
    const auto reward = std::exchange(user.GetMining().plunder.reward, {});
    Broadcast(CEV_PLUNDER_COLLECTED, int{reward.kind}, int{reward.amount}, int{reward.diamonds});
}

void CGsMiningMgrClt::RC_BuyTimeBack(CGameUser&, EMiningError code) {
    // The new count isn't in this answer; RC_PlunderTime stores it.
    if (!IsRefused(code)) Broadcast(CEV_MINING_HALL);
}

void CGsMiningMgrClt::RC_PlunderTime(CGameUser& user, int16_t left, int16_t bought) {
    user.GetMining().plundersLeft = left;
    user.GetMining().plundersBought = bought;
}

void CGsMiningMgrClt::RC_EnterFight(CGameUser& user, Result<EMiningError, SSentFighters> fighters) {
    // Cleared on a refusal too, so one request opens at most one fight.
    const bool isAwaited = std::exchange(m_awaitsFight, false);
    // A refusal sends two events: this one for the line-up, then the error from IsRefused. A
    // refusal that isn't awaited still shows its error.
    if (fighters.code != kMiningOk) Broadcast(CEV_MINING_LINE_UP_DONE);
    if (IsRefused(fighters.code) || !isAwaited) return;
    Withdraw(c2s_mining::kPlunderFought);  // the last fight's outcome must not end this one

    const uint32_t mapId = App()->Config().game[kFightSettings]["mapid"];
    // A mapid of 0 falls back to map 4, while a mapid of 7 would be used as it is.
    CMap* map = BeginModeFight(mapId ? mapId : 4, kMapPlunder, kFightSettings, std::move(fighters.value.copies));
    if (!map) return qo_lib::qoLog().Error("minging init scene error : mapid = %d", static_cast<int>(mapId));
    CUserMiningInfo& mining = user.GetMining();
    // The own heroes enter with the states that Send_PlunderFight wrote back after an earlier
    // fight, and the enemies with enemyStates, so a raid can go on over several fights. Both sides
    // enter before BeginBattle.
    EnterOwnSide(*map, OwnCopies(), {}, [&mining](int place) { return mining.heroStates.Find(mining.lineUp[place]); });
    EnterEnemies(*map, mining.plunder.mine.guards, mining.enemyStates);
    BeginBattle();
}
