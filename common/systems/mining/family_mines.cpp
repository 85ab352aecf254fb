/*
 * Looks up mines by place or owner and decides whether a player may claim, fight or collect the
 * daily reward. The checks change nothing and return the first obstacle they find, so their order
 * decides which error the player sees.
 */
#include "common/systems/mining/family_mines.h"

#include <algorithm>

#include "common/data/resources.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

CFamilyMiningInfo* CFamilyMines::Find(int32_t place) {
    return place >= 0 && place < kFamilyMineCount ? &mines[place] : nullptr;
}

const CFamilyMiningInfo* CFamilyMines::Find(int32_t place) const {
    return place >= 0 && place < kFamilyMineCount ? &mines[place] : nullptr;
}

int CFamilyMines::FindMineOf(uint64_t familyId) const {
    const auto isHeld = [familyId](const CFamilyMiningInfo& mine) { return mine.ownerId == familyId; };
    const auto found = std::find_if(mines.begin(), mines.end(), isHeld);
    // Unowned mines have ownerId 0, so without the test for 0 a player without a family would seem
    // to hold the first of them.
    return familyId != 0 && found != mines.end() ? static_cast<int>(found - mines.begin()) : -1;
}

EMiningError CFamilyMines::CheckHaveSendFamilyApply(const CGameUser& user) const {
    const auto hasApplied = [&user](const CFamilyMiningInfo& mine) { return mine.HaveSendApply(user.family.id); };
    // Looks at all the mines, so a family with a claim to one can't claim another.
    return std::any_of(mines.begin(), mines.end(), hasApplied) ? kMiningHasApplied : kMiningOk;
}

EMiningError CFamilyMines::CheckCanSendFamilyApply(const CGameUser& user) const {
    const int level = GetSpecialSetting("mining", "familyFightApplyLevel");
    // The record can be missing although the id is set, so it has to be tested before its level is
    // read.
    if (user.family.id == 0 || !user.family.record) return kMiningNoFamily;
    if (user.family.record->level < level) return kMiningFamilyLacksLevel;
    return CheckHaveSendFamilyApply(user);
}

EMiningError CFamilyMines::CheckCanFamilyFight(const CGameUser& user) const {
    if (user.family.id == 0) return kMiningNoFamily;
    // The fight is allowed from the very second in which the cooldown ends.
    return user.GetMining().familyFightCoolDownEnd > GetServerTime() ? kMiningFightsLater : kMiningOk;
}

EMiningError CFamilyMines::CheckCanGetDayReward(const CGameUser& user) const {
    if (user.family.id == 0) return kMiningNoFamily;
    // Tested before ownership, so whoever has collected today is told so even if the family has
    // lost its mine since.
    if (user.GetMining().familyRewardDay == GetNowDay(CROSS_DAY_HOUR)) return kMiningRewardTaken;
    return FindMineOf(user.family.id) < 0 ? kMiningHoldsNoMine : kMiningOk;
}

bool CFamilyMines::SerializeFamilyList(qo_lib::QoPacket& packet, EWarPhase& phase) {
    packet << phase;
    // No count is sent, so both ends must agree on kFamilyMineCount. If reading fails, the mines
    // before that point already have their new values.
    for (CFamilyMiningInfo& mine : mines) {
        if (!mine.Serialize(packet) || !mine.SerializeApplications(packet)) return false;
    }
    return !packet.IsError();
}
