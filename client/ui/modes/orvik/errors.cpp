/*
 * Turns an arena error into what the player sees: a text from the table, an offer of another
 * fight, or the notice that the purchases are used up. The hall calls ShowOrvikError for its own
 * checks, and CEV_ORVIK_ERROR leads to the same function, so both look alike to the player.
 */
#include "client/ui/modes/orvik/errors.h"

#include "client/core/reactions.h"
#include "client/systems/orvik_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/vip_limit.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/world/game_host.h"

namespace {

// Two errors are missing here because ShowOrvikError handles them before it uses the table. The
// entry for a lacking hero formats its own text, since it needs the level for waiting and not the
// hall's level that is passed for the table.
const SError kErrors[] = {
    {kOrvikLacksLevel, "ORVIKE_NOT_LEVEL"},
    {kOrvikLacksHero, "ORVIKE_NOT_HERO", SError::kTip,
     [](const char* text) { return FormatText(text, CGsOrvikMgr::GetEnterWaitLevel()); }},
    {kOrvikWrongState, "ORVIKE_NOT_STATE"},
    {kOrvikNotReady, "ORVIKE_NOT_READY"},
    {kOrvikNoPlayer, "ORVIKE_NOT_PLAYER"},
    {kOrvikInvited, "ORVIKE_INVITE_SEND"},
    {kOrvikInvitationLapsed, "ORVIKE_MESSAGE_NOT_TIME"},
    {kOrvikPlayerBusy, "ORVIKE_PLAYER_PVP"},
    {kOrvikKicked, "ORVIKE_BEEN_KICK"},
};

void ShowPurchaseLimit() {
    ShowVipLimit(EVipThing::kArenaFights, EVipLimit::kUsedUp);
}

// With a maximum of 3, there is a price after two purchases and none after three.
std::optional<int64_t> FightPrice(const CGameUser& user) {
    if (user.orvik.boughtFights >= user.GetMaxOrvikBuyNum()) return std::nullopt;
    return CGsOrvikMgr::GetBuyPrice(user);
}

void OfferFight() {
    // The user is not tested here; ShowOrvikError has done so before it calls this.
    const CGameUser& user = *GetUser();
    const std::optional<int64_t> price = FightPrice(user);
    if (!price) return ShowPurchaseLimit();
    const char* question = nullptr;
    // The script gets five integers and returns the question as a string. If the call fails or
    // gives no string, the offer is dropped without a message.
    if (!CallScript("GetFuncBuyTip error: %s", "GetFuncBuyTip", "iiiii:s", static_cast<int>(user.GetObjId()),
                    static_cast<int>(EVipThing::kArenaFights), static_cast<int>(*price), int{user.orvik.boughtFights},
                    int{user.GetMaxOrvikBuyNum()}, &question) ||
        !question) {
        return;
    }
    ConfirmSpending(Windows(), question,
                    {{ECoin::kDiamonds, *price}, FightPrice, [] { OrvikSystem()->Send_BuyNum(); }});
}

const RegisterReactions reactions("orvik_errors", [](CReactions& on) {
    on.Event(CEV_ORVIK_ERROR, ShowOrvikError);
    on.Event(CEV_ORVIK_NO_DIAMONDS, [] { OfferMore(Windows(), ECoin::kDiamonds); });
});

}  // namespace

void ShowOrvikError(int error) {
    if (!GetUser()) return;
    // With no fights left, the player gets an offer and not an error text, so this comes before
    // the table.
    if (error == kOrvikNoFightsLeft) return OfferFight();
    if (error == kOrvikBoughtAll) return ShowPurchaseLimit();
    ShowErrorOf(kErrors, error, CGsOrvikMgr::GetEnterHallLevel());
}
