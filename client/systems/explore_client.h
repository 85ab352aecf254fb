#pragma once

#include "common/protocol/explore.h"
#include "common/systems/explore/explore_system.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_EXPLORE_OPENED;   // int tab: the server has sent what is open today
extern qo_lib::QoEventDefine CEV_EXPLORE_AREA;     // int EExploreAreaError, int area id: the player enters it, or not
extern qo_lib::QoEventDefine CEV_EXPLORE_TICKETS;  // some were bought, used up or given
extern qo_lib::QoEventDefine CEV_EXPLORE_BOUGHT;   // int error, 0 for none: a special ticket

// The game system "explore" on the client. A place's fight is begun by the campaign's system, since it is a stage.
class CGameSystemExplore_Clt : public CGameSystemExplore {
    QO_CLASS(CGameSystemExplore_Clt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    bool SenderSaveLineup(const LineUp& lineUp) const;  // false without a player
    // The windows follow the answers to these two.
    void SenderInBattle(uint32_t areaId, int tab);
    void SenderOpen(int tab);
    void SenderSD_Buy(int record, int kind, uint32_t areaId) const;
    void OnExploreBuy(uint8_t stageType) const;

private:
    void RC_Explore_Change(CGameUser& user, const SExploreChange& change);
    void RC_Explore_Battle_Back(CGameUser&, EExploreAreaError error, uint32_t areaId);
    void RC_Explore_Open_Back(CGameUser&, const SExploreTabs& tabs);
    void RC_Explore_SD_Buy(CGameUser& user, const SSpecialBought& bought);
    void RC_Explore_RechargeChange(CGameUser& user, const SSpecialTickets& tickets);
    void RC_ExploreBuy(CGameUser& user, EExploreBuyError error, uint8_t stageType);

    int m_awaitedTabs = 0;  // an answer that nobody waits for opens nothing
    uint32_t m_awaitedArea = 0;
};

CGameSystemExplore_Clt* SysExplore_Clt();  // null without a world
