#pragma once

#include <array>

#include "common/systems/mining/family_mine.h"
#include "common/systems/mining/mining_system.h"
#include "common/systems/mining/war_phase.h"

// The five mines together, and what a player's family may do about them. Places count from 0.
class CFamilyMines {
public:
    CFamilyMiningInfo* Find(int32_t place);
    const CFamilyMiningInfo* Find(int32_t place) const;
    int FindMineOf(uint64_t familyId) const;  // the place of the mine that the family owns, or -1

    EMiningError CheckHaveSendFamilyApply(const CGameUser& user) const;
    EMiningError CheckCanSendFamilyApply(const CGameUser& user) const;
    EMiningError CheckCanFamilyFight(const CGameUser& user) const;
    EMiningError CheckCanGetDayReward(const CGameUser& user) const;

    bool SerializeFamilyList(qo_lib::QoPacket& packet, EWarPhase& phase);

    std::array<CFamilyMiningInfo, kFamilyMineCount> mines;
};
