#pragma once

#include <array>

#include "common/protocol/pve_orvik.h"
#include "common/systems/pve_orvik/pve_orvik_system.h"
#include "qo_lib/event.h"

class PveOrvikFightRoom;

// What the ladder's windows must show.
extern qo_lib::QoEventDefine CEV_PVE_ORVIK;        // int EPveOrvikNews
extern qo_lib::QoEventDefine CEV_PVE_ORVIK_ERROR;  // int PveOrvikError

enum EPveOrvikNews : int {
    kPveOrvikEntered,    // everything for the hall has arrived
    kPveOrvikInfo,       // the player's rank, defence or fights
    kPveOrvikOpponents,  // others have been found
    kPveOrvikCoolDown,
    kPveOrvikReports,  // the player can read about past fights
    kPveOrvikRanking,
    kPveOrvikDefenceSet,
    kPveOrvikFightRefused,
};

// The game system "pveorvik" on the client: the player's place on the ladder as the server has sent it, which is in
// CGameUser::pveOrvik, and the player's requests.
class CGsPveOrvikMgrClt : public CGsPveOrvikMgr {
    QO_CLASS(CGsPveOrvikMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    using Ranking = std::array<PveOrvikTopInfo, SPveOrvikRanking::kSize>;
    const Ranking& GetRanking() const { return m_ranking; }  // the best first; the last ones may have no name
    // Before the player's latest fight, and after it in case of a victory, which gives the player the rank of a better
    // opponent.
    struct SRanks {
        int32_t before = 0;
        int32_t now = 0;  // 0 for none
    };
    SRanks GetRanksOfWin() const { return m_ranks; }
    SPveOrvikNewBest TakeNewBest();  // once: what the last victory has brought; an old rank of 0 means nothing

    // The windows run the checks before these. A line-up's heroes travel without gaps.
    void Send_EnterHall() const;
    void Send_Search() const;
    void Send_BuyNum() const;
    void Send_CoolTime() const;
    void Send_Fight(int opponent, const SFightTeam& team);  // by the place among the opponents found
    void Send_LeaveFight() const;
    void Send_GetFightList() const;
    void Send_Defance(const SFightTeam& team) const;
    void Send_GetTop() const;

private:
    template <EPveOrvikNews kNews>
    void RC_Code(CGameUser&, PveOrvikError code);  // which is news only if it is 0

    void Event_PVEFightRoomState(PveOrvikFightRoom* room, int state);

    void RC_Info(CGameUser& user, const SPveOrvikInfo& info);
    void RC_Search(CGameUser& user, SPveOrvikOpponents found);
    void RC_FightNum(CGameUser& user, const SPveOrvikFights& fights);
    void RC_Fight(CGameUser&, PveOrvikError code);
    void RC_FightRoomInit(CGameUser& user, PveOrvikFightRoom::EResult result);
    void RC_FightRoomState(CGameUser& user, PveOrvikFightRoom::EState state);
    void RC_GetFightList(CGameUser& user, SPveOrvikReports&& reports);
    void RC_Defence(CGameUser&);
    void RC_GetTop(CGameUser&, SPveOrvikRanking ranking);
    void RC_UpMaxTop(CGameUser&, const SPveOrvikNewBest& best);

    Ranking m_ranking;
    SPveOrvikNewBest m_newBest;
    SRanks m_ranks;
};

CGsPveOrvikMgrClt* PveOrvikSystem();  // null without a world
