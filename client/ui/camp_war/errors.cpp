// The texts for the camp war's codes, including the good news.

#include "client/core/reactions.h"
#include "client/systems/camp_war_client.h"
#include "client/ui/framework/prompts.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

namespace {

const SCampWarSettings& Settings() {
    return CampWarSystem()->GetSettings();
}

// Like the two functions below, it fills a number into a text. They run when the text is shown, so
// they use the settings of that moment.
std::string WithOpenLevel(const char* text) {
    return FormatText(text, Settings().openLevel);
}
std::string WithWorshipReward(const char* text) {
    return FormatText(text, Settings().worshipReward);
}
// Tells how many cure items the player owns. It needs a user, which ShowError makes sure of.
std::string WithCureItems(const char* text) {
    return FormatText(text, GetUser()->GetBags().GetItemCount(Settings().cureItem));
}

// A row pairs a code with the key of its text and, where needed, says how to show it and which
// function fills in its number. The table is constant, so it holds the functions and not their
// results, which depend on a running game.
constexpr SError kErrors[] = {
    {kCampWarLacksDiamonds, "UI_NOR_RMB", SError::kOfferDiamonds},
    {kCampWarLacksLevel, "CAMPWARE_NOT_LEVEL", SError::kTip, WithOpenLevel},
    {kCampWarNoCamp, "CAMPWARE_NOT_CAMP"},
    {kCampWarCityChanged, "CAMPWARE_CITY_CHANGE"},
    {kCampWarManyTeams, "CAMPWARE_SEND_MAX"},
    {kCampWarCitySafe, "CAMPWARE_CITY_PROTECT"},
    {kCampWarHeroInCure, "CAMPWARE_HERO_CURE"},
    {kCampWarLacksGold, "NOT_ENOUGH_MONEY", SError::kOfferGold},
    {kCampWarWrongTime, "CAMPWARE_WRONG_TIME"},
    {kCampWarHeroBusy, "CAMPWARE_HERO_STATE_ERROR"},
    {kCampWarNotHead, "CAMPWARE_NOT_HEAD"},
    {kCampWarWrongBanquetTime, "CAMPWARE_WRONG_TIME1"},
    {kCampWarLacksResources, "CAMPWARE_NOT_RESOURCES"},
    {kCampWarSkillCools, "CAMPWARE_SKILL_NOT_COOL"},
    {kCampWarArmyFull, "CAMPWARE_MAX_SYS_ARMY"},
    {kCampWarNoArmy, "CAMPWARE_NONE_SYS_ARMY"},
    {kCampWarLockedForOthers, "CAMPWARE_SKILL_XIUZHAN"},
    {kCampWarLockedForOwn, "CAMPWARE_SKILL_BAXIA"},
    {kCampWarSkillUsed, "CAMPWARE_SKILL_SUCCESS"},
    {kCampWarDonated, "CAMPWARE_DONATE_SUCESS"},
    {kCampWarWorshipped, "CAMPWARE_WORSHIP_SUCESS", SError::kTip, WithWorshipReward},
    {kCampWarLacksCureItem, "CAMPWARE_NO_CURE_ITEM", SError::kTip, WithCureItems},
};

void ShowError(int code) {
    // The functions in the table use the user and the system without checking, so without both of
    // them the code is dropped silently.
    if (GetUser() && CampWarSystem()) ShowErrorOf(kErrors, code);
}

// Panels report their own refusals through this event too, such as a skill that is still cooling,
// so they need no texts of their own.
const RegisterReactions reactions("camp war errors", [](CReactions& on) { on.Event(CEV_CAMP_WAR_ERROR, ShowError); });

}  // namespace
