#include "client/systems/pve_orvik_client.h"

#include <algorithm>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/arena/fighters.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsPveOrvikMgrClt, CGsPveOrvikMgr, 0)

qo_lib::QoEventDefine CEV_PVE_ORVIK("PveOrvik", "i");
qo_lib::QoEventDefine CEV_PVE_ORVIK_ERROR("PveOrvikError", "i");

namespace {

constexpr int16_t kNoReply = 0;

void Tell(EPveOrvikNews news) {
    Broadcast(CEV_PVE_ORVIK, int{news});
}

SUserValues::PveOrvik& Ladder() {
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
    return std::exchange(m_newBest, {});
}

template <class... Fields>
void CGsPveOrvikMgrClt::Send(int16_t id, int16_t replyId, Fields... fields) const {
    if (GetUser()) App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), id), fields...), replyId);
}

void CGsPveOrvikMgrClt::Send_EnterHall() const {
    Send(c2s_pve_orvik::kEnterHall, s2c_pve_orvik::kHallEntered);
}
void CGsPveOrvikMgrClt::Send_Search() const {
    Send(c2s_pve_orvik::kSearch, s2c_pve_orvik::kSearched);
}
void CGsPveOrvikMgrClt::Send_BuyNum() const {
    Send(c2s_pve_orvik::kBuyFight, s2c_pve_orvik::kFightBought);
}
void CGsPveOrvikMgrClt::Send_CoolTime() const {
    Send(c2s_pve_orvik::kEndCoolDown, s2c_pve_orvik::kCoolDownEnded);
}
void CGsPveOrvikMgrClt::Send_LeaveFight() const {
    Send(c2s_pve_orvik::kLeaveFight, kNoReply);
}
void CGsPveOrvikMgrClt::Send_GetFightList() const {
    Send(c2s_pve_orvik::kGetReports, s2c_pve_orvik::kReports);
}
void CGsPveOrvikMgrClt::Send_GetTop() const {
    Send(c2s_pve_orvik::kGetRanking, s2c_pve_orvik::kRanking);
}

void CGsPveOrvikMgrClt::Send_Fight(int opponent, const SFightTeam& team) {
    if (!GetUser() || opponent < 0 || opponent >= static_cast<int>(Ladder().opponents.size())) return;
    const PveOrvikTopInfo* rival = Ladder().opponents[opponent].get();
    if (!rival) return;
    const int32_t own = Ladder().ranking ? Ladder().ranking->rank : 0;
    m_ranks = {own, std::min(own, rival->rank)};
    Ladder().attack = PackLineUp(team);
    const CHeroContainer& heroes = GetUser()->GetHeroes();
    GetUser()->SetServerFightHero(heroes.GetHero(Ladder().attack.front()));
    for (const int32_t slot : Ladder().attack) {
        if (CGameNpc* hero = slot == kNoHero ? nullptr : heroes.GetHero(slot)) hero->Revive(hero, 1);
    }
    Send(c2s_pve_orvik::kFight, s2c_pve_orvik::kFightBegun, static_cast<uint8_t>(opponent), rival->rank,
         Ladder().attack);
}

void CGsPveOrvikMgrClt::Send_Defance(const SFightTeam& team) const {
    if (!GetUser()) return;
    Ladder().defence = PackLineUp(team);
    Send(c2s_pve_orvik::kSetDefence, s2c_pve_orvik::kDefenceSet, Ladder().defence);
}

template <EPveOrvikNews kNews>
int CGsPveOrvikMgrClt::RC_Code(QoPacket& in) {
    uint8_t code = 0;
    if (!in.ReadByte(code) || !GetUser()) return kUnreadable;
    code == kPveOrvikOk ? Tell(kNews) : Broadcast(CEV_PVE_ORVIK_ERROR, int{code});
    return kHandled;
}

int CGsPveOrvikMgrClt::RC_Info(QoPacket& in) {
    SPveOrvikInfo info;
    if (!info.Serialize(in) || !GetUser()) return kUnreadable;
    SUserValues::PveOrvik& ladder = Ladder();
    PveOrvikTopInfo& own = Made(ladder.ranking);
    own.power = info.power;
    own.rank = info.rank;
    ladder.previousBestRank = std::exchange(ladder.bestRank, info.bestRank);
    ladder.attack = info.attack;
    ladder.defence = info.defence;
    Tell(kPveOrvikInfo);
    return kHandled;
}

int CGsPveOrvikMgrClt::RC_Search(QoPacket& in) {
    SPveOrvikOpponents found;
    if (!found.Serialize(in) || !GetUser()) return kUnreadable;
    Ladder().opponents = std::move(found.opponents);
    return kHandled;
}

int CGsPveOrvikMgrClt::RC_FightNum(QoPacket& in) {
    SPveOrvikFights fights;
    if (!fights.Serialize(in) || !GetUser()) return kUnreadable;
    Ladder().fights = fights.fights;
    Ladder().boughtFights = fights.bought;
    Ladder().coolDownEnd = fights.coolDownEnd;
    Tell(kPveOrvikInfo);
    return kHandled;
}

// The fight begins when the map arrives.
int CGsPveOrvikMgrClt::RC_Fight(QoPacket& in) {
    uint8_t code = 0;
    if (!in.ReadByte(code) || !GetUser()) return kUnreadable;
    if (code == kPveOrvikOk) return kHandled;
    Tell(kPveOrvikFightRefused);
    if (code == kPveOrvikRankChanged) Tell(kPveOrvikOpponents);
    Broadcast(CEV_PVE_ORVIK_ERROR, int{code});
    return kHandled;
}

int CGsPveOrvikMgrClt::RC_FightRoomInit(QoPacket& in) {
    uint8_t result = 0;
    if (!in.ReadByte(result) || !GetUser()) return kUnreadable;
    Made(Ladder().fightRoom).SetResult(result);
    return kHandled;
}

int CGsPveOrvikMgrClt::RC_FightRoomState(QoPacket& in) {
    uint8_t state = 0;
    if (!in.ReadByte(state) || !GetUser()) return kUnreadable;
    Broadcast(EV_PVEFightRoomState, &Made(Ladder().fightRoom), int{state});
    return kHandled;
}

void CGsPveOrvikMgrClt::Event_PVEFightRoomState(PveOrvikFightRoom*, int state) {
    if (state == PveOrvikFightRoom::kRuns) Broadcast(CEV_SERVER_FIGHT, int{kServerFightRuns});
    if (state == PveOrvikFightRoom::kDecided) Broadcast(CEV_SERVER_FIGHT, int{kServerFightDecided});
    if (state == PveOrvikFightRoom::kTimeUp) Broadcast(CEV_SERVER_FIGHT, int{kServerFightTimeUp});
}

int CGsPveOrvikMgrClt::RC_GetFightList(QoPacket& in) {
    PveOrvikTopInfo told;
    if (!told._SerializeFightInfo(in) || !GetUser()) return kUnreadable;
    Made(Ladder().ranking).fights = std::move(told.fights);
    Tell(kPveOrvikReports);
    return kHandled;
}

int CGsPveOrvikMgrClt::RC_Defence(QoPacket&) {
    if (GetUser()) Tell(kPveOrvikDefenceSet);
    return kHandled;
}

int CGsPveOrvikMgrClt::RC_GetTop(QoPacket& in) {
    SPveOrvikRanking told;
    if (!told.Serialize(in) || !GetUser()) return kUnreadable;
    if (told.hasPlayers) {
        const size_t count = std::min(told.players.size(), m_ranking.size());
        std::move(told.players.begin(), told.players.begin() + static_cast<int>(count), m_ranking.begin());
        for (size_t i = count; i < m_ranking.size(); ++i) m_ranking[i].name.clear();
    }
    Tell(kPveOrvikRanking);
    return kHandled;
}

int CGsPveOrvikMgrClt::RC_UpMaxTop(QoPacket& in) {
    SPveOrvikNewBest best;
    if (!best.Serialize(in) || !GetUser()) return kUnreadable;
    m_newBest = best;
    return kHandled;
}
