/*
 * Runs the page on which the player prepares to fight the world boss. init builds the widgets once
 * and connects the buttons; ReloadFight then fills them from WorldBossSystem and the user. The
 * purchases of power and of an earlier end to the rest check first, then ask or offer coins, and
 * finally send a request. They don't touch the widgets themselves, so the page shows their effect
 * when it is reloaded.
 */
#include "client/systems/world_boss_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/world_boss/errors.h"
#include "client/ui/modes/world_boss/pages.h"
#include "common/data/vip_table.h"
#include "common/data/world_boss_tables.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kDescription = 27, kRestCaption = 28, kRestTime = 29, kSkipRest = 30, kGoldPrice = 39, kDiamondPrice = 41,
    kGoldPower = 42, kDiamondPower = 44, kGoldText = 45, kDiamondText = 47, kFight = 48, kHead = 50, kTotal = 55,
    kDigits = 122, kOwn = 600, kRank = 12, kDamage = 13,
};
// clang-format on

struct SPower {
    EWorldBossPower kind;
    ECoin coin;
    // A pointer to the price method lets BuyPower and its later price check serve both coins with
    // the same code.
    int (CGsWorldBossMgr::*price)(CGameUser& user) const;
    int button;
    int text;
    const char* captionKey;
    const char* lackKey;
};

// The button callbacks and the purchase keep references to these entries, so the table must live
// as long as the program.
constexpr SPower kPowers[] = {
    {kPowerForGold, ECoin::kGold, &CGsWorldBossMgr::PowerGold, kGoldPower, kGoldText, "UI_WORLDBOSS_FIGHT_UP_GOLD",
     "UI_BOSS_GOLD"},
    {kPowerForDiamonds, ECoin::kDiamonds, &CGsWorldBossMgr::PowerDiamonds, kDiamondPower, kDiamondText,
     "UI_WORLDBOSS_FIGHT_UP_DIAMOND", "UI_BOSS_DIAMOND"},
};

void BuyPower(const SPower& power) {
    if (!GetUser()) return;
    const CGsWorldBossMgrClt& system = *WorldBossSystem();
    // Worked out before the check because the text about lacking coins names the price too.
    const int price = (system.*power.price)(*GetUser());
    const bool isGold = power.kind == kPowerForGold;
    if (isGold ? system.CheckUpPowerGold(*GetUser()) : system.CheckUpPowerDiamond(*GetUser())) {
        return OfferMore(Windows(), power.coin, FormatText(LanStringFind(power.lackKey), price));
    }
    // Gives no price once the power is owned, whichever coin paid for it. The price is otherwise
    // calculated afresh instead of reusing the one above.
    const auto priceNow = [&power](const CGameUser&) -> std::optional<int64_t> {
        if (WorldBossSystem()->GetFight().hasPower) return std::nullopt;
        return (WorldBossSystem()->*power.price)(*GetUser());
    };
    Spend(Windows(), {{power.coin, price}, priceNow, [&power] { WorldBossSystem()->Send_UpPower(power.kind); }});
}

void SkipRest() {
    if (!GetUser()) return;
    const CGameUser& user = *GetUser();
    if (const EWorldBossError error = WorldBossSystem()->CheckCoolTime(user)) return ShowWorldBossError(error);
    const int price = CGsWorldBossMgr::CoolTimePrice(user);
    const int bought = user.worldBoss.coolDownPurchases;
    // The length of the VIP level's list is the number of purchases allowed. With three entries
    // and one purchase made, the question gets 1 and 3 after the price.
    const int most = static_cast<int>(user.GetVipInfo()->worldBossCd.size());
    const auto priceNow = [](const CGameUser& buyer) -> std::optional<int64_t> {
        if (!WorldBossSystem()->CheckFight(buyer)) return std::nullopt;  // they have rested
        return CGsWorldBossMgr::CoolTimePrice(buyer);
    };
    ConfirmSpending(Windows(), FormatText(LanStringFind("UI_WORLDBOSS_CD_COST"), price, bought, most),
                    {{ECoin::kDiamonds, price}, priceNow, [] { WorldBossSystem()->Send_CoolTime(); }});
}

}  // namespace

bool CWorldBossFightPage::init() {
    const SWorldBossInfo* boss = WorldBossSystem()->GetBoss();
    const Ref<Widget> layout = LoadGameLayout("res/worldboss_fight.ExportJson");
    if (!boss || !layout) return false;
    // The root comes before the first Get or OnTap, which look for their widgets in it.
    SetRoot(Add(layout));
    SetSize(layout->GetSize());
    Widget& place = Get(kHead);
    place.Add(CHeroHead::CreateHead(boss->headIcon, 1, 0, 0), At(place.Middle()).Scale(0.9f));
    SetText(kDescription, boss->description);
    for (const SPower& power : kPowers) OnTap(power.button, [&power] { BuyPower(power); });
    OnTap(kSkipRest, SkipRest);
    OnTap(kFight, [] { ChooseLineUp({kLineUpWorldBoss}); });
    return HasAllWidgets();
}

// Checks the user on behalf of the three methods it calls, which use GetUser() without asking.
void CWorldBossFightPage::ReloadFight() {
    if (!GetUser()) return;
    ShowOwn();
    ShowPower();
    ShowRest();
}

// Players who haven't attacked the boss yet see a text about it instead.
void CWorldBossFightPage::ShowOwn() {
    const SWorldBossFight& fight = WorldBossSystem()->GetFight();
    Show(kOwn, fight.damage != 0);
    Show(kDescription, fight.damage == 0);
    // The rank and the damage are looked up inside kOwn, the group that is hidden as a whole
    // before the first attack.
    SetText({kOwn, kRank}, std::to_string(fight.rank));
    SetText({kOwn, kDamage}, numToThreeString(fight.damage));
    SetText({kTotal, kDigits}, numToThreeString(GetUser()->worldBoss.lastResult));
}

void CWorldBossFightPage::ShowPower() {
    const bool hasPower = WorldBossSystem()->GetFight().hasPower;
    SetText(kGoldPrice, FormatText("x%'d", WorldBossSystem()->PowerGold(*GetUser())));
    SetText(kDiamondPrice, FormatText("x%'d", WorldBossSystem()->PowerDiamonds(*GetUser())));
    for (const SPower& power : kPowers) {
        // One flag covers both offers: buying either power disables both buttons and changes both
        // captions.
        Allow(power.button, !hasPower);
        SetText(power.text, LanStringFind(hasPower ? "UI_WORLDBOSS_FIGHT_UP_ALLEADY" : power.captionKey));
    }
}

// Any answer of CheckFight other than kWorldBossOk counts as resting: it shows the rest widgets
// and blocks the fight button.
void CWorldBossFightPage::ShowRest() {
    const bool isResting = WorldBossSystem()->CheckFight(*GetUser()) != kWorldBossOk;
    for (const int tag : {kRestCaption, kRestTime, kSkipRest}) Show(tag, isResting);
    Allow(kFight, !isResting);
    // A rest that was bought off ends before its countdown does, so the old countdown has to be
    // stopped here.
    if (!isResting) return StopCountdown(Get(kRestTime));
    // Minutes aren't split into hours: 125 seconds show as 02:05, and 3600 as 60:00. At the end
    // ShowRest runs again and asks CheckFight anew, which frees the fight button if the answer is
    // kWorldBossOk.
    Countdown(
        Get(kRestTime), GetUser()->worldBoss.nextFightTime,
        [this](uint32_t seconds) { SetText(kRestTime, FormatText("%02d:%02d", seconds / 60, seconds % 60)); },
        [this] { ShowRest(); });
}
