// What the shops do on the model's events.

#include <memory>

#include "client/core/reactions.h"
#include "client/scene/hub/main_city.h"
#include "client/systems/battle_client.h"
#include "client/systems/shop_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/kit/level_up.h"
#include "client/ui/kit/reward_popup.h"
#include "client/ui/story/talk_layers.h"
#include "common/systems/shop/shop_container.h"
#include "common/world/game_host.h"

namespace {

// What the player was about to buy from the travelling merchant is no longer on offer.
void CloseMerchantsCounter() {
    CGameBaseLayer* counter = FindWindow(kFuncMerchant) ? FindWindow(kFuncBuyItem) : nullptr;
    if (counter) counter->CloseUI();
}

void Event_ShopManCome(CGameUser* user) {
    if (MainCity() && user == GetUser()) MainCity()->runManComeAction(true);
    CloseMerchantsCounter();
}

void Event_ShopManLeave(CGameUser* user) {
    if (MainCity() && user == GetUser()) MainCity()->runManLeaveAction(true);
    CloseMerchantsCounter();
    if (CGameBaseLayer* shop = FindWindow(kFuncMerchant)) shop->CloseUI();
}

bool IsHubQuiet() {
    if (!Hud() || FindWindow(kFuncRaids)) return false;
    for (const int tag : {CGameTalkLayer::kZ, CGameCardTypeReward::kZ, CGameUserLevelUp::kZ}) {
        if (Hud()->Child(tag)) return false;
    }
    return true;
}

// The news that the merchant has come waits for the hub, and for the end of the dialogues, rewards and new levels
// there: one may follow the other a frame later.
void AnnounceMerchant(CReactions& on) {
    const auto isDue = std::make_shared<bool>(false);
    on.Event(EVENT_SHOP_MAN_COME, [isDue] { *isDue = true; });
    on.Event(EVENT_SHOP_MAN_LEAVE, [isDue] { *isDue = false; });
    on.EveryTick([isDue, quietTicks = 0]() mutable {
        constexpr int kPause = 3;
        quietTicks = *isDue && IsHubQuiet() ? quietTicks + 1 : 0;
        if (quietTicks >= kPause) {
            *isDue = false;
            ShowTip(LanStringFind("UI_MAN_COME"));
        }
    });
}

const RegisterReactions reactions("shop", [](CReactions& on) {
    on.Event(EVENT_SHOP_MAN_COME, Event_ShopManCome);
    on.Event(EVENT_SHOP_MAN_LEAVE, Event_ShopManLeave);
    on.Event(CEV_BATTLE_SWEPT, [] {
        if (ShopSystem()) ShopSystem()->OnSendCheckManCome();
    });
    AnnounceMerchant(on);
});

}  // namespace
