#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "common/systems/arena/fighters.h"
#include "common/systems/campaign/stage_tables.h"
#include "common/systems/campaign/user_battle.h"
#include "common/world/game_system.h"

class CGameUser;

// What the checks answer; the windows turn the numbers into texts.
enum EBattleError : uint8_t {
    kBattleOk = 0,
    kBattleUnknown = 1,
    kBattleLacksStamina = 2,
    kBattleWonBefore = 3,    // a stage that is played once
    kBattleLacksStages = 4,  // others come first
    kBattleLacksLevel = 5,
    kBattleUsedUp = 6,
    kBattleNoRecord = 7,
    kBattleLacksStars = 9,
    kBattleLacksTickets = 10,
    kBattleBoughtAll = 12,
    kBattleLacksDiamonds = 13,
    kBattleLacksVip = 14,
};

// The game system "battle": the campaign's tables and the rules that client and server both check.
//
// The checks change nothing, except that they begin a stage's new day when it is due.
class CGsBattleMgr : public CGameSystemImp {
    QO_CLASS(CGsBattleMgr)

public:
    static constexpr int kChapterSlots = CGameSectionInfo::kChapterSlots;

    bool Init(const qo_lib::QoIni& config) override;

    const SSection* GetBattleInfo(EDIFF diff, int number) const;  // null for an empty place
    const SSection* FindBattleInfo(uint32_t chapterId) const;
    const SNodeInfo* FindSubBattleInfo(int32_t stageId) const;
    const SStarGet* FindStarItemGetInfo(uint32_t rewardId) const;

    EBattleError CheckCanFight(CGameUser* user, int32_t stageId) const;
    static bool CheckWinBp(const CGameUser& user, const SNodeInfo& stage);
    EBattleError CheckRaids(CGameUser* user, int32_t stageId, int count) const;
    EBattleError CheckExploreRaid(CGameUser* user, int32_t stageId, int& count) const;  // may lower the count
    EBattleError CheckCanBuyCount(CGameUser* user, int32_t stageId) const;
    bool CheckOpenMoreRadio(const CGameUser* user) const;                          // several sweeps at once
    int CheckStarItem(CGameUser* user, uint32_t chapterId, unsigned chest) const;  // an EStarChestResult
    // A win moves the furthest stage that is open to the next one, if that lies further along the campaign. The
    // chapters and the places in them decide that, not the ids.
    void OpenNextStage(UserBattle& battle, const SNodeInfo& won) const;
    static int CountStars(const CGameUser& user, const SSection& chapter);  // without stages that are played once

    // The position of each fighter, by its place in the line-up or among the enemies. The enemies' x is measured from
    // the right edge of the screen.
    const Stations& OwnStations() const { return m_ownStations; }
    const Stations& EnemyStations() const { return m_enemyStations; }

private:
    bool LoadTables();

    std::unique_ptr<CGameSectionInfo> m_chapters;
    std::unique_ptr<CGameNodeInfo> m_stages;
    std::unique_ptr<CGameStarGetInfo> m_rewards;
    Stations m_ownStations;
    Stations m_enemyStations;
    uint8_t m_vipForMoreSweeps = 0;
};

CGsBattleMgr* BattleSystem_Shared();  // null without a world
