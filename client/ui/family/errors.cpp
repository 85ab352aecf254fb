// The texts for the family's codes.

#include "client/ui/family/family_window.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/kit/vip_limit.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/systems/family/family_system.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

namespace {

// Reads the same setting that the family's entrance uses as its gate, so the text and the gate
// name one level.
std::string WithJoinLevel(const char* text) {
    return FormatText(text, static_cast<int>(GetSpecialSetting("family", "join_level")));
}

// Gives whole hours and the minutes that remain: 5000 seconds become 1 and 23, and anything below
// a minute becomes 0 and 0. It uses the user without a check, so ShowError has to make sure of one
// first.
std::string WithWait(const char* text) {
    const uint32_t seconds = GetUser()->family.waitSeconds;
    return FormatText(text, seconds / 3600, seconds % 3600 / 60);
}

// Each entry has a code and the key of its text, and may add the way to show it and a function
// that fills in values. Those functions run when the error is shown, as the level and the wait
// aren't known when this constant table is built. The garrison's codes are looked up in the same
// table, so they must differ from the family's own.
constexpr SError kErrors[] = {
    {kFamilyLacksDiamonds, "UI_NOR_RMB", SError::kOfferDiamonds},
    {kFamilyLacksLevel, "FAMILYE_NOT_LEVEL", SError::kTip, WithJoinLevel},
    {kFamilyNameTaken, "FAMILYE_NAME_HAVE"},
    {kFamilyNameLength, "FAMILYE_NAME_LONG"},
    {kFamilyNameBanned, "FAMILYE_NAME_NOT_ALLOW"},
    {kFamilyTakesNobody, "FAMILYE_CAN_NOT_JOIN"},
    {kFamilyAlreadyApplied, "FAMILYE_ALLREADY_APPLY"},
    {kFamilyApplied, "FAMILYE_APPLY"},
    {kFamilyNotFound, "FAMILYE_CAN_NOT_FIND"},
    {kFamilyNoSuchHero, "FAMILYE_NOT_HERO"},
    {kFamilyPlaceTaken, "FAMILYE_ALLREADY_HERO"},
    {kFamilyHeroStaysOn, "FAMILYE_HERO_NOT_TIME"},
    {kFamilyPlaceEmpty, "FAMILYE_ALLREADY_NOT_HERO"},
    {kFamilyStaminaFull, "FAMILYE_BP_MAX"},
    {kFamilyWorshipsHigher, "FAMILYE_WORSHIP_NOT_LEVEL"},
    {kFamilyNotAllowed, "FAMILYE_INFO_FAIL"},
    {kFamilyApplicationGone, "FAMILYE_APPLY_INFO_FAIL"},
    {kFamilyNoMember, "FAMILYE_NOT_MEMBER"},
    {FamilyGarrisonInfo::kFamilyTooLow, "FAMILYE_NOT_OPEN"},
    {kFamilyNoSuchEmblem, "FAMILYE_EMBLEM_NOT_ALLOW"},
    {kFamilyChanged, "FAMILYE_CHANGE_OK"},
    {kFamilyRejoinsLater, "FAMILYE_NOT_LEAVE_TIME", SError::kTip, WithWait},
    {FamilyGarrisonInfo::kVipTooLow, "FAMILYE_NOT_OPEN"},
    {kFamilyHeroIsBusy, "FAMILYE_AREADY_STATE"},
    {kFamilyFull, "FAMILYE_MAX_MEMBER"},
    {kFamilyKickedLately, "FAMILYE_NOT_KICK_TIME", SError::kTip, WithWait},
    {kFamilyManyApplications, "FAMILYE_APPLY_BIG"},
    {kFamilyManyElders, "FAMILYE_MAX_ELDERS"},
    {kFamilyVoteRuns, "FAMILYE_ALLREADY_IN_KICK"},
    {kFamilyHandOverRuns, "FAMILYE_ALLREADY_IN_CHANGE"},
    {kFamilyLeaderIsActive, "FAMILYE_LEADER_ONLINE"},
    {kFamilyVoteForbidsHandOver, "FAMILYE_ALLREADY_IN_CHANGE1"},
    {kFamilyHeirStays, "FAMILYE_ALLREADY_IN_CHANGE2"},
    {kFamilyHeirKeepsJob, "FAMILYE_ALLREADY_IN_CHANGE3"},
};

}  // namespace

void CGameFamilyOpenUI::ShowError(int code) {
    // WithJoinLevel and WithWait run within ShowErrorOf, and the wait is read from the user.
    if (!GetUser()) return;
    // This code has no entry in the table, because the limit on worships is explained by
    // ShowVipLimit.
    if (code == kFamilyNoWorshipLeft) return ShowVipLimit(EVipThing::kWorships, EVipLimit::kUsedUp);
    ShowErrorOf(kErrors, code);
}
