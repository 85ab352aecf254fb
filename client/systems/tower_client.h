#pragma once

#include <optional>

#include "common/model/user/line_up.h"
#include "common/protocol/tower.h"
#include "qo_lib/event.h"

class CMap;

extern qo_lib::QoEventDefine CEV_TOWER_TOLD;     // the player's floor, heroes or remaining tries have changed
extern qo_lib::QoEventDefine CEV_TOWER_FOUGHT;   // the server has heard of a fight
extern qo_lib::QoEventDefine CEV_TOWER_REWARD;   // const STowerClimb*: a chest or a fast climb has brought that
extern qo_lib::QoEventDefine CEV_TOWER_REFUSED;  // int BabelError

// The game system "babel" on the client: the climb of the tower, and the fights that the client runs for it.
//
// Fighters carry their wounds from fight to fight, in the player's CBabelHeroInfo. The roster's heroes never do.
class CGsBabelMgrClt : public CGsBabelMgr {
    QO_CLASS(CGsBabelMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    void Send_SaveInfo(const SFightTeam& team);  // into the fight
    void Send_Result(CMap& map);                 // it is decided
    // The window has made the checks.
    void Send_GetReward() const;
    void Send_Reset() const;
    void Send_FastFight() const;

private:
    // A fight whose outcome may have been lost with the connection.
    struct SReport {
        STowerEnd end;
        SBabelHeroState hired;
    };

    void RC_HeroInfo(CGameUser& user, STowerHeroes&& heroes, STowerLineUp&& lineUp);
    void RC_Enemy(CGameUser& user, STowerEnemies&& enemies);
    void RC_EnemyInfo(CGameUser& user, STowerEnemyStates&& states);
    void RC_Result(CGameUser&, uint8_t status);
    void RC_Reset(CGameUser& user);
    void RC_GetReward(CGameUser&, const STowerReward& reward);
    void RC_Garrison(CGameUser& user, const SBabelHeroState& state);
    void RC_GarrisonHero(CGameUser& user, CBabelHeroInfo::Hire hire, STowerHiredHero copy);
    void RC_FastTime(CGameUser& user, uint8_t climbs);
    void RC_FastFight(CGameUser&, Result<BabelError, STowerClimb> gain);
    void RC_EnterFight(CGameUser&, SSentFighters fighters);

    void Event_Reconnect(CGameUser*) { m_wasReconnected = true; }

    void SetTeam() const;
    void EnterFight(std::array<COwnedNpc, kLineUpSize> copies);
    void Report(const SReport& report);
    void Send_SaveGarrison() const;
    void Send_SaveGarrisonHero() const;

    bool m_awaitsFight = false;
    SFightTeam m_team;  // of the fight that is being entered
    std::optional<SReport> m_report;
    bool m_wasReconnected = false;  // and the player's climb is still to come
};

CGsBabelMgrClt* BabelSystem();  // null without a world
