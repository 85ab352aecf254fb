// The texts for the codes of the mines, including those of the families' war.

#include "client/core/reactions.h"
#include "client/systems/mining_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/kit/vip_limit.h"
#include "common/data/resources.h"
#include "qo_lib/ini.h"

namespace {

// The level is read at each call from the same setting that gates the entrance in entrance.cpp, so
// the text and the gate name the same number.
std::string WithHallLevel(const char* text) {
    return FormatText(text, static_cast<int>(GetSpecialSetting("mining", "enter_hall_level")));
}
std::string WithApplyLevel(const char* text) {
    return FormatText(text, static_cast<int>(GetSpecialSetting("mining", "familyFightApplyLevel")));
}

// ShowErrorOf looks the code up here. kMiningVipTooLow and kMiningNoPurchaseLeft have no row,
// because ShowError answers them before it comes to the table. The two rows about levels also name
// a function, since their texts need a number filled in.
constexpr SError kErrors[] = {
    {kMiningLacksLevel, "MNE_NOT_LEVEL", SError::kTip, WithHallLevel},
    {kMiningMinesFull, "MNE_NOT_EMPTY_MINING"},
    {kMiningNoSuchKind, "MNE_WRONG_MINING_TYPE"},
    {kMiningNoSuchTime, "MNE_WRONG_MINING_TINY_TYPE"},
    {kMiningNoSuchMine, "MNE_WRONG_MINING"},
    {kMiningHeroIsBusy, "MNE_WRONG_HERO_STATE"},
    {kMiningNothingFound, "MNE_WRONG_NOT_FIND_MINING"},
    {kMiningNoPlunderLeft, "MNE_NOT_PLUNDER_NUM"},
    {kMiningPlunderEnded, "MNE_PLUNDER_TIME_OUT"},
    {kMiningLacksDiamonds, "MNE_NOT_DIMONDS", SError::kOfferDiamonds},
    {kMiningHasApplied, "MNE_FAMILY_HAVE_SEND"},
    {kMiningNoFamily, "MNE_FAMILY_NO_FAMILY"},
    {kMiningFightsLater, "MNE_FAMILY_FIGHT_NOT_TIME"},
    {kMiningRewardTaken, "MNE_FAMILY_HAVE_GET_DAY_REWARD"},
    {kMiningHoldsNoMine, "MNE_FAMILY_NOT_GET_MINING"},
    {kMiningFamilyLacksLevel, "MNE_FAMILY_NOT_LEVEL", SError::kTip, WithApplyLevel},
    {kMiningDefenderBeaten, "MNE_FAMILY_NPC_IS_DEAD"},
    {kMiningPlunderedOut, "MNE_WRONG_PLUNDER_NUM"},
};

void ShowError(int code) {
    if (code == kMiningVipTooLow) return ShowVipLimit(EVipThing::kPlunders, EVipLimit::kNone);
    if (code == kMiningNoPurchaseLeft) return ShowVipLimit(EVipThing::kPlunders, EVipLimit::kUsedUp);
    // A code without a row still shows, as its bare number, so that a new code does not pass
    // unseen.
    if (!ShowErrorOf(kErrors, code)) ShowTip(std::to_string(code));
}

// The client raises this event itself too: TouchMine in the mines panel and Touch in the list of
// defenders broadcast it for refusals they can tell without a request.
const RegisterReactions reactions("mining errors", [](CReactions& on) { on.Event(CEV_MINING_ERROR, ShowError); });

}  // namespace
