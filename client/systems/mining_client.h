#pragma once

#include <optional>

#include "common/protocol/mining.h"
#include "common/systems/mining/mining_system.h"
#include "common/world/events.h"

class CGameCreature;

// the player's mines, the raids on them or the player's own raid have changed
extern qo_lib::QoEventDefine CEV_MINING_HALL;
extern qo_lib::QoEventDefine CEV_MINING_FOUND;         // a mine to raid has been found
extern qo_lib::QoEventDefine CEV_MINING_LINE_UP_DONE;  // the line-up has been used, or can't be used
extern qo_lib::QoEventDefine CEV_MINE_COLLECTED;       // int CGsMiningInfoOne::Kind, int amount, int diamonds
extern qo_lib::QoEventDefine CEV_PLUNDER_COLLECTED;    // the same
extern qo_lib::QoEventDefine CEV_PLUNDER_LIST;         // the player can see who has raided the mines
extern qo_lib::QoEventDefine CEV_PLUNDER_FIGHTS;       // uint32_t plunder: and its fights
extern qo_lib::QoEventDefine CEV_MINING_ERROR;         // int EMiningError

// The game system "mining" on the client: the player's mines as the server has sent them, the player's requests, and
// the fights of a raid. The families' war for their mines has its own class.
class CGsMiningMgrClt : public CGsMiningMgr {
    QO_CLASS(CGsMiningMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    // The windows run the checks before these. A line-up's heroes travel without gaps.
    void Send_EnterHall() const;
    void Send_OpenMining(uint8_t kind, uint8_t levelIndex, const LineUp& heroes) const;
    void Send_ChangeHero(uint32_t mineId, const LineUp& heroes) const;
    void Send_MiningReward(uint32_t mineId) const;

    void Send_GetPlunderList() const;
    void Send_GetPlunderFight(uint32_t plunderId) const;  // shows those that are already known at once

    void Send_SearchMining() const;
    void Send_EnterFight(const LineUp& heroes);
    void Send_PlunderFight();  // what the fight on the map has come to
    void Send_PlunderReward() const;
    void Send_BuyTime() const;

    uint32_t changedMine = 0;  // whose heroes the line-up shows

private:
    template <class... Fields>
    void Send(int16_t id, int16_t replyId, Fields... fields) const;

    void Event_CrePostLeaveWorld(CGameCreature* creature);
    void Event_RosterRead(CGameUser* user);
    void Event_Reconnect(CGameUser*) { Report(); }
    void Report();

    int RC_Info(qo_lib::QoPacket& in);
    int RC_EnterHall(qo_lib::QoPacket& in);
    int RC_GetPlunderList(qo_lib::QoPacket& in);
    int RC_GetPlunderFight(qo_lib::QoPacket& in);
    int RC_HeroesSent(qo_lib::QoPacket& in);  // into a new mine or an old one
    int RC_SearchMining(qo_lib::QoPacket& in);
    int RC_PlunderInfo(qo_lib::QoPacket& in);
    int RC_PlunderReward(qo_lib::QoPacket& in);
    int RC_PlunderFight(qo_lib::QoPacket& in);
    int RC_MiningReward(qo_lib::QoPacket& in);
    int RC_PlunderRewardBack(qo_lib::QoPacket& in);
    int RC_BuyTimeBack(qo_lib::QoPacket& in);
    int RC_PlunderTime(qo_lib::QoPacket& in);
    int RC_EnterFight(qo_lib::QoPacket& in);

    bool m_awaitsFight = false;
    std::optional<SPlunderFought> m_report;  // of the last fight, until the server has answered
};

CGsMiningMgrClt* MiningSystem();  // null without a world
