#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "common/model/user/line_up.h"
#include "common/protocol/battle.h"
#include "common/systems/campaign/battle_system.h"

extern qo_lib::QoEventDefine CEV_BATTLE_REFUSED;  // int EBattleError: the player does not get into the stage
extern qo_lib::QoEventDefine CEV_BATTLE_SWEPT;    // const SSweep*: sweeps have been answered
extern qo_lib::QoEventDefine CEV_BATTLE_PLAYS;    // int stage id: its plays or purchases have changed
extern qo_lib::QoEventDefine CEV_BATTLE_CHEST;    // int chapter id, int chest: it has been opened
extern qo_lib::QoEventDefine CEV_BATTLE_DOUBLE;   // the end of the double experience has arrived
// The player leaves a campaign fight: user, stage id, stars, map type, bool plays it again, bool won, bool shows the
// chapter map.
extern qo_lib::QoEventDefine EVENT_PVE_OUT_BATTLE;
// The player is back in the city and wants the chapter map: int stage id to show there, int stage id to open (0 for
// none), bool won, int next stage id (0 after the last).
extern qo_lib::QoEventDefine CEV_BATTLE_LEFT;
extern qo_lib::QoEventDefine CEV_STAGE_WON;  // int: the next stage, 0 after the last; the chapter map is shown
extern qo_lib::QoEventDefine CEV_HELP_HERO;  // int npc id, int SHelpHero::EAdvice: the hero joins or leaves

// The game system "battle" on the client: the campaign's requests, and the fights that the client runs for it.
//
// A fight begins with the server's answer to EnterBattle and ends when the player leaves its result screen. A victory
// is counted exactly once, whatever happens to the connection in between.
class CGsBattleMgrClt : public CGsBattleMgr {
    QO_CLASS(CGsBattleMgrClt)

public:
    static constexpr size_t kShownSweeps = 10;
    static constexpr size_t kShownItems = 8;   // of a sweep
    static constexpr size_t kShownExtras = 4;  // of all sweeps together

    bool Init(const qo_lib::QoIni& config) override;

    // Each sends only when its check allows it, and answers what the check says.
    EBattleError EnterBattle(int32_t stageId, int mapType, const SFightTeam& team);
    EBattleError SenderRaids(int32_t stageId, int count) const;
    int SenderStarItemGet(uint32_t chapterId, unsigned chest) const;  // an EStarChestResult
    EBattleError SendExploreRaid(int32_t stageId, int count) const;

    EBattleError SenderSaveLineup(int kind, const LineUp& lineUp) const;  // by map type; gaps close
    void SenderEndBattle(bool won, int32_t stageId, int stars, int mapType);
    void SendBuyCount(int32_t stageId) const;  // the window has called CheckCanBuyCount

private:
    // The player's current fight, with the player's record from before it.
    struct SFight {
        int32_t stageId = 0;
        SUserSubBattleInfo before;
        uint32_t wins = 0;
        int progress = 0;
    };
    // The last victory. It was sent over a connection that may have been dead already.
    struct SReport {
        SBattleEnd end;
        int progressBefore = 0;
    };

    void RC_DoubleTime(CGameUser& user, uint32_t endTime);
    void RC_EnterBack(CGameUser& user, const Result<EBattleError, SBattleEntry>& entered);
    void RC_EnterEliteBack(CGameUser& user, uint8_t reset);
    void RC_RadioBack(CGameUser& user, SSweep sweep);
    void RC_BuyCount(CGameUser& user, int32_t stageId);
    void RC_StarItemGet(CGameUser& user, int32_t chapterId, uint8_t chest);
    void RC_ExplorRaid() {}  // it only ends the wait

    bool CreateMapAndHero(const SNodeInfo& stage, int mapType) const;
    void CountWin(const SNodeInfo& stage, int stars) const;
    static void AskForHelpHero(CGameUser& user, int32_t stageId);
    void Event_OutPveBattle(CGameUser* user, uint32_t stageId, uint8_t stars, int mapType, bool again, bool won,
                            bool show);
    void Event_Reconnect(CGameUser*) { m_wasReconnected = true; }
    void Event_RosterRead(CGameUser* user);

    SFightTeam m_team;            // of the fight that is being entered
    int32_t m_enteringStage = 0;  // 0 while no entry is awaited
    std::optional<SFight> m_fight;
    std::optional<SReport> m_report;
    bool m_wasReconnected = false;  // and the whole player is still to come
};

CGsBattleMgrClt* BattleSystem();  // null without a world
