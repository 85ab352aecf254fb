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

    int RC_HeroInfo(qo_lib::QoPacket& in);
    int RC_Enemy(qo_lib::QoPacket& in);
    int RC_EnemyInfo(qo_lib::QoPacket& in);
    int RC_Result(qo_lib::QoPacket& in);
    int RC_Reset(qo_lib::QoPacket& in);
    int RC_GetReward(qo_lib::QoPacket& in);
    int RC_Garrison(qo_lib::QoPacket& in);
    int RC_GarrisonHero(qo_lib::QoPacket& in);
    int RC_FastTime(qo_lib::QoPacket& in);
    int RC_FastFight(qo_lib::QoPacket& in);
    int RC_EnterFight(qo_lib::QoPacket& in);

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
