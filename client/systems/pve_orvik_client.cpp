/*
 * Keeps the player's ladder data in CGameUser::pveOrvik as the server reports it and announces
 * changes as CEV_PVE_ORVIK news. Some messages only store data, and a later one announces it:
 * RC_Search fills the opponents, and the reply to the search tells the windows. Send_Fight
 * prepares the ranks, the line-up and the heroes before its request leaves, since the fight itself
 * starts with the map and not with RC_Fight. Fight states pass through EV_PVEFightRoomState and
 * come out as CEV_SERVER_FIGHT.
 */
#include "client/systems/pve_orvik_client.h"

#include <algorithm>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/requests.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/arena/fighters.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsPveOrvikMgrClt, CGsPveOrvikMgr, 0)

qo_lib::QoEventDefine CEV_PVE_ORVIK("PveOrvik", "i");
qo_lib::QoEventDefine CEV_PVE_ORVIK_ERROR("PveOrvikError", "i");

namespace {

void Tell(EPveOrvikNews news) {
    Broadcast(CEV_PVE_ORVIK, int{news});
}

SUserValues::PveOrvik& Ladder() {
    // Reads through GetUser() without a test, so a caller must have made sure that there is a
    // user.
    return GetUser()->pveOrvik;
}

}  // namespace

CGsPveOrvikMgrClt* PveOrvikSystem() {
    return FindSystem<CGsPveOrvikMgrClt>(kPveOrvikSystemName);
}

bool CGsPveOrvikMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsPveOrvikMgr::Init(config)) return false;
    using Self = CGsPveOrvikMgrClt;
    using namespace s2c_pve_orvik;
    // Replies that consist of a code alone share RC_Code, and the template argument says which
    // news a success becomes.
    static const Command<Self> kCommands[] = {
        {kInfo, &Self::RC_Info, "s2c_pve_orvik_info"},
        {kOpponents, &Self::RC_Search, "s2c_pve_orvik_opponents"},
        {kHallEntered, &Self::RC_Code<kPveOrvikEntered>, "s2c_pve_orvik_enter_hall_back"},
        {kFights, &Self::RC_FightNum, "s2c_pve_orvik_fight_num"},
        {kSearched, &Self::RC_Code<kPveOrvikOpponents>, "s2c_pve_orvik_search_back"},
        {kFightBought, &Self::RC_Code<kPveOrvikInfo>, "s2c_pve_orvik_buy_num_back"},
        {kCoolDownEnded, &Self::RC_Code<kPveOrvikCoolDown>, "s2c_pve_orvik_cool_time_back"},
        {kFightBegun, &Self::RC_Fight, "s2c_pve_orvik_fight_back"},
        {kResult, &Self::RC_FightRoomInit, "s2c_pve_orvik_fight_room_info"},
        {kFightState, &Self::RC_FightRoomState, "s2c_pve_orvik_fight_room_state"},
        {kReports, &Self::RC_GetFightList, "s2c_pve_orvik_get_fight_list_back"},
        {kDefenceSet, &Self::RC_Defence, "s2c_pve_orvik_defence_back"},
        {kRanking, &Self::RC_GetTop, "s2c_pve_orvik_get_top_back"},
        {kNewBest, &Self::RC_UpMaxTop, "s2c_pve_orvik_up_max_top"},
    };
    RegisterCmd(this, kCommands);
    Listen(EV_PVEFightRoomState, this, &Self::Event_PVEFightRoomState);
    return true;
}

SPveOrvikNewBest CGsPveOrvikMgrClt::TakeNewBest() {
    // Leaves a default value behind, so a second call doesn't report the same victory again.
    return std::exchange(m_newBest, {});
}

void CGsPveOrvikMgrClt::Send_EnterHall() const {
    Ask(c2s_pve_orvik::kEnterHall);
}
void CGsPveOrvikMgrClt::Send_Search() const {
    Ask(c2s_pve_orvik::kSearch);
}
void CGsPveOrvikMgrClt::Send_BuyNum() const {
    Ask(c2s_pve_orvik::kBuyFight);
}
void CGsPveOrvikMgrClt::Send_CoolTime() const {
    Ask(c2s_pve_orvik::kEndCoolDown);
}
void CGsPveOrvikMgrClt::Send_LeaveFight() const {
    Ask(c2s_pve_orvik::kLeaveFight);
}
void CGsPveOrvikMgrClt::Send_GetFightList() const {
    Ask(c2s_pve_orvik::kGetReports);
}
void CGsPveOrvikMgrClt::Send_GetTop() const {
    Ask(c2s_pve_orvik::kGetRanking);
}

void CGsPveOrvikMgrClt::Send_Fight(int opponent, const SFightTeam& team) {
    // The negative test and the cast keep the comparison signed. An index equal to the size is
    // already out of range.
    if (!GetUser() || opponent < 0 || opponent >= static_cast<int>(Ladder().opponents.size())) return;
    const PveOrvikTopInfo* rival = Ladder().opponents[opponent].get();
    // A place in the list may be empty.
    if (!rival) return;
    const int32_t own = Ladder().ranking ? Ladder().ranking->rank : 0;
    // The second rank is worked out as if the fight were won. With an own rank of 50 against 20
    // this gives 50 and 20; with 20 against 50 it gives 20 and 20, since beating a lower opponent
    // doesn't move the player.
    m_ranks = {own, std::min(own, rival->rank)};
    Ladder().attack = PackLineUp(team);
    const CHeroContainer& heroes = GetUser()->GetHeroes();
    // The hero at the front of the packed line-up is the one that represents the player.
    GetUser()->SetServerFightHero(heroes.GetHero(Ladder().attack.front()));
    for (const int32_t slot : Ladder().attack) {
        // Passes over empty places in the line-up and slots for which no hero is found.
        if (CGameNpc* hero = slot == kNoHero ? nullptr : heroes.GetHero(slot)) hero->Revive(hero, 1);
    }
    // The rank goes along with the place, because the opponent may have moved since the search.
    // RC_Fight handles the answer kPveOrvikRankChanged.
    Ask(c2s_pve_orvik::kFight, static_cast<uint8_t>(opponent), rival->rank, Ladder().attack);
}

void CGsPveOrvikMgrClt::Send_Defance(const SFightTeam& team) const {
    if (!GetUser()) return;
    // Stored before the server answers; RC_Defence then only announces it.
    Ladder().defence = PackLineUp(team);
    Ask(c2s_pve_orvik::kSetDefence, Ladder().defence);
}

template <EPveOrvikNews kNews>
void CGsPveOrvikMgrClt::RC_Code(CGameUser&, PveOrvikError code) {
    // A success becomes the news kNews, and any other code goes out as an error instead.
    code == kPveOrvikOk ? Tell(kNews) : Broadcast(CEV_PVE_ORVIK_ERROR, int{code});
}

void CGsPveOrvikMgrClt::RC_Info(CGameUser& user, const SPveOrvikInfo& info) {
    SUserValues::PveOrvik& ladder = user.pveOrvik;
    // Only power and rank are overwritten, so the reports that RC_GetFightList has put into the
    // same entry stay.
    PveOrvikTopInfo& own = Made(ladder.ranking);
    own.power = info.power;
    own.rank = info.rank;
    // Moves the old best aside in one step: with 30 stored and 12 told, previousBestRank becomes
    // 30 and bestRank 12. If 12 is told again, both are 12.
    ladder.previousBestRank = std::exchange(ladder.bestRank, info.bestRank);
    ladder.attack = info.attack;
    ladder.defence = info.defence;
    Tell(kPveOrvikInfo);
}

void CGsPveOrvikMgrClt::RC_Search(CGameUser& user, SPveOrvikOpponents found) {
    // No news yet: the windows hear of the opponents from RC_Code when the search is answered.
    user.pveOrvik.opponents = std::move(found.opponents);
}

void CGsPveOrvikMgrClt::RC_FightNum(CGameUser& user, const SPveOrvikFights& fights) {
    user.pveOrvik.fights = fights.fights;
    user.pveOrvik.boughtFights = fights.bought;
    user.pveOrvik.coolDownEnd = fights.coolDownEnd;
    Tell(kPveOrvikInfo);
}

// The fight begins when the map arrives.
void CGsPveOrvikMgrClt::RC_Fight(CGameUser&, PveOrvikError code) {
    if (code == kPveOrvikOk) return;
    // Every refusal sends this news first. If the opponent's rank has changed, the windows are
    // also told to show the opponents again, and the error itself comes last.
    Tell(kPveOrvikFightRefused);
    if (code == kPveOrvikRankChanged) Tell(kPveOrvikOpponents);
    Broadcast(CEV_PVE_ORVIK_ERROR, int{code});
}

void CGsPveOrvikMgrClt::RC_FightRoomInit(CGameUser& user, PveOrvikFightRoom::EResult result) {
    // Stores the result without an event; the windows learn of the fight's progress from
    // RC_FightRoomState.
    Made(user.pveOrvik.fightRoom).SetResult(result);
}

void CGsPveOrvikMgrClt::RC_FightRoomState(CGameUser& user, PveOrvikFightRoom::EState state) {
    Broadcast(EV_PVEFightRoomState, &Made(user.pveOrvik.fightRoom), int{state});
}

void CGsPveOrvikMgrClt::Event_PVEFightRoomState(PveOrvikFightRoom*, int state) {
    // Only these three states are passed on; any other brings no event.
    if (state == PveOrvikFightRoom::kRuns) Broadcast(CEV_SERVER_FIGHT, int{kServerFightRuns});
    if (state == PveOrvikFightRoom::kDecided) Broadcast(CEV_SERVER_FIGHT, int{kServerFightDecided});
    if (state == PveOrvikFightRoom::kTimeUp) Broadcast(CEV_SERVER_FIGHT, int{kServerFightTimeUp});
}

void CGsPveOrvikMgrClt::RC_GetFightList(CGameUser& user, SPveOrvikReports&& reports) {
    // Read into a temporary, so a failed read keeps the earlier reports. Only the fights are taken
    // from it, not the rank or the power.
    PveOrvikTopInfo told;
    if (!reports.Read(told)) return;
    Made(user.pveOrvik.ranking).fights = std::move(told.fights);
    Tell(kPveOrvikReports);
}

void CGsPveOrvikMgrClt::RC_Defence(CGameUser&) {
    Tell(kPveOrvikDefenceSet);
}

void CGsPveOrvikMgrClt::RC_GetTop(CGameUser&, SPveOrvikRanking ranking) {
    // Without players in the message the stored table stays, and the news is sent all the same.
    if (ranking.hasPlayers) {
        const size_t count = std::min(ranking.players.size(), m_ranking.size());
        std::move(ranking.players.begin(), ranking.players.begin() + static_cast<int>(count), m_ranking.begin());
        // Clears the names behind a shorter list. If three players come, the entries from index 3
        // on lose their names, so no old player remains visible there.
        for (size_t i = count; i < m_ranking.size(); ++i) m_ranking[i].name.clear();
    }
    Tell(kPveOrvikRanking);
}

void CGsPveOrvikMgrClt::RC_UpMaxTop(CGameUser&, const SPveOrvikNewBest& best) {
    // Kept without news until TakeNewBest fetches it. A newer message replaces one that nobody has
    // taken.
    m_newBest = best;
}
