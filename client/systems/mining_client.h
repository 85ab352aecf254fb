#pragma once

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
    void Send_UpdateHall() const;  // the player needn't wait for the answer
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
    void Event_CrePostLeaveWorld(CGameCreature* creature);
    void Event_RosterRead(CGameUser* user);

    void RC_Info(CGameUser& user, SMines&& mines);
    void RC_EnterHall(CGameUser& user, SMines&& mines);
    void RC_GetPlunderList(CGameUser& user, SPlunders&& plunders);
    void RC_GetPlunderFight(CGameUser& user, Form<&SPlunderFights::Serialize>&& told);
    void RC_HeroesSent(CGameUser&, EMiningError code);  // into a new mine or an old one
    void RC_SearchMining(CGameUser& user, bool found);
    void RC_PlunderInfo(CGameUser& user, SSelfPlunder&& told);
    void RC_PlunderReward(CGameUser& user, const CSelfPlunderInfo::Reward& reward);
    void RC_PlunderFight(CGameUser&, EMiningError code);
    void RC_MiningReward(CGameUser&, const SMineYield& yield);
    void RC_PlunderRewardBack(CGameUser& user);
    void RC_BuyTimeBack(CGameUser&, EMiningError code);
    void RC_PlunderTime(CGameUser& user, int16_t left, int16_t bought);
    void RC_EnterFight(CGameUser& user, Result<EMiningError, SSentFighters> fighters);

    bool m_awaitsFight = false;
};

CGsMiningMgrClt* MiningSystem();  // null without a world
