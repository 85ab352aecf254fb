#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/model/user/line_up.h"
#include "common/systems/mining/family_mine_kind.h"
#include "common/world/game_system.h"

class CGameUser;
struct CGsMiningInfoOne;

// What the rules and the servers answer.
enum EMiningError : uint8_t {
    kMiningOk = 0,
    kMiningLacksLevel = 1,
    kMiningMinesFull = 2,
    kMiningNoSuchKind = 3,
    kMiningNoSuchTime = 4,  // to work for
    kMiningNoSuchMine = 5,
    kMiningHeroIsBusy = 6,
    kMiningNothingFound = 7,
    kMiningNoPlunderLeft = 8,
    kMiningPlunderEnded = 9,
    kMiningLacksDiamonds = 10,
    kMiningVipTooLow = 11,
    kMiningNoPurchaseLeft = 12,
    kMiningHasApplied = 13,
    kMiningNoFamily = 14,
    kMiningFightsLater = 15,
    kMiningRewardTaken = 16,
    kMiningHoldsNoMine = 17,
    kMiningFamilyLacksLevel = 18,
    kMiningDefenderBeaten = 19,
    kMiningPlunderedOut = 20,  // the mine has been plundered too often
};

// The game system "mining": the rules of mines and plunders that both ends run. Settings come from the section
// "mining".
class CGsMiningMgr : public CGameSystemImp {
    QO_CLASS(CGsMiningMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;  // fails when a list of the settings does not suit

    const std::vector<int>& GetWorkMinutes() const { return m_workMinutes; }  // by a mine's level index
    const FamilyMineKinds& GetFamilyMineKinds() const { return m_familyKinds; }
    static double GetPlunderRate();  // the share of a mine's yield that a plunder takes

    static EMiningError CheckEnterHall(const CGameUser& user);
    EMiningError CheckOpenMining(const CGameUser& user, int kind, int levelIndex) const;
    // Whether these heroes are free for a new mine, or for the given one, where they may already be working.
    static EMiningError CheckHeroState(const CGameUser& user, const LineUp& heroes);
    static EMiningError CheckHeroState(const CGameUser& user, const CGsMiningInfoOne& mine, const LineUp& heroes);
    static EMiningError CheckCanPlunder(const CGameUser& user);
    static EMiningError CheckCanBuy(const CGameUser& user);
    static int GetNeedBuyGold(const CGameUser& user);  // diamonds, whatever its name says; 0 when nothing is sold
    static int GetPlundersLeft(const CGameUser& user);

    static void ComputeReward(CGsMiningInfoOne& mine);  // what it has yielded up to now

private:
    std::vector<int> m_workMinutes;
    FamilyMineKinds m_familyKinds;
};

CGsMiningMgr* MiningSystem_Shared();  // null without a world
