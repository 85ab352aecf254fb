#pragma once

#include <cstdint>
#include <string>

#include "common/model/user/line_up.h"
#include "common/systems/campaign/battle_system.h"

struct SBattleEntry;
struct SSweep;

extern qo_lib::QoEventDefine CEV_BATTLE_SWEPT;  // const SSweep*: sweeps have been answered
extern qo_lib::QoEventDefine CEV_BATTLE_PLAYS;  // int stage id: its plays or purchases have changed
extern qo_lib::QoEventDefine CEV_BATTLE_CHEST;  // int chapter id, int chest: it has been opened
// The player leaves a campaign fight: user, stage id, stars, map type, bool plays it again, bool won, bool shows the
// chapter map.
extern qo_lib::QoEventDefine EVENT_PVE_OUT_BATTLE;

// The game system "battle" on the client: the campaign's requests, and the fights that the client runs for it.
//
// A fight begins with the server's answer to EnterBattle and ends when the player leaves its result screen. A win is
// counted once, whatever happens to the connection in between.
class CGsBattleMgrClt : public CGsBattleMgr {
    QO_CLASS(CGsBattleMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    EBattleError EnterBattle(int32_t stageId, int mapType, const LineUp& lineUp);
    EBattleError SenderSaveLineup(int kind, const LineUp& lineUp) const;
    void SenderEndBattle(bool won, int32_t stageId, int stars, int mapType) const;
    EBattleError SenderRaids(int32_t stageId, int count) const;
    void SendBuyCount(int32_t stageId) const;
    int SenderStarItemGet(uint32_t chapterId, unsigned chest) const;  // what CheckStarItem says
    EBattleError SendExploreRaid(int32_t stageId, int count) const;

private:
    struct SFight;

    int RC_DoubleTime(qo_lib::QoPacket& in);
    int RC_EnterBack(qo_lib::QoPacket& in);
    int RC_EnterEliteBack(qo_lib::QoPacket& in);
    int RC_RadioBack(qo_lib::QoPacket& in);
    int RC_BuyCount(qo_lib::QoPacket& in);
    int RC_StarItemGet(qo_lib::QoPacket& in);
    int RC_ExplorRaid(qo_lib::QoPacket& in);
    bool CreateMapAndHero(const SBattleEntry& entry);
    void Event_OutPveBattle(CGameUser* user, uint32_t stageId, uint8_t stars, int mapType, bool again, bool won,
                            bool show);

    LineUp m_lineUp = kEmptyLineUp;  // of the fight that is being entered
    bool m_isEntering = false;
};

CGsBattleMgrClt* BattleSystem();  // null without a world
