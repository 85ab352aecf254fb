// What the game stage does when the model announces a change.

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/stages/game_stage.h"
#include "client/core/sync/sync_system.h"
#include "client/scene/hub/main_city.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/kit/level_up.h"
#include "common/model/creature/creature_events.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/shop/shop_container.h"
#include "common/world/events.h"

namespace {

// What the player was about to buy from the travelling merchant is no longer on offer.
void CloseMerchantsCounter() {
    // The buying window counts as the merchant's only while his own window is open too. Without
    // that it stays open, as it may belong to another shop.
    CGameBaseLayer* counter = FindWindow(kFuncMerchant) ? FindWindow(kFuncBuyItem) : nullptr;
    if (counter) counter->CloseUI();
}

}  // namespace

void CGameStageGame::ListenToModel() {
    Listen(CEV_SET_USER, this, &CGameStageGame::Event_SetUser);
    Listen(CEV_SET_CONTROL, this, &CGameStageGame::Event_SetControl);
    Listen(EV_UserEnterWorld, this, &CGameStageGame::Event_UserEnterWorld);
    // Entering a map and entering a battle share a handler. If both are announced, the second call
    // only clears a scene reference that is already null.
    Listen(EV_HeroEnterMap, this, &CGameStageGame::Event_HeroEnterBattle);
    Listen(EV_HeroEnterBattle, this, &CGameStageGame::Event_HeroEnterBattle);
    Listen(EV_HeroLeaveMap, this, &CGameStageGame::Event_HeroLeaveMap);
    Listen(EV_HeroLeaveBattle, this, &CGameStageGame::Event_HeroLeaveBattle);
    Listen(EV_CreLevelUp, this, &CGameStageGame::Event_CreLevelUp);
    Listen(EV_UserRewardVip, this, &CGameStageGame::Event_UserRewardVip);
    Listen(EV_CreMoneyChanged, this, &CGameStageGame::Event_UserChangedGold);
    Listen(EV_CreDiamondChanged, this, &CGameStageGame::Event_UserChangedDiamond);
    Listen(EV_UserChangedBp, this, &CGameStageGame::Event_UserChangedBp);
    Listen(EVENT_RECHARGE, this, &CGameStageGame::Event_Recharge);
    // These five changes to heroes, equipment and bag need the same answer, a fresh hero tip, so
    // one handler without arguments serves them all.
    for (qo_lib::QoEventDefine* event : {&EVENT_HERO_EQUIP, &EVENT_HERO_ADDED, &EVENT_ITEM_BAGITEM_AFTER_ADD,
                                         &EVENT_ITEM_BAGITEM_UPDATE, &EVENT_ITEM_BAGITEM_AFTER_REMOVE}) {
        Listen(*event, this, &CGameStageGame::Event_HeroesOrBagChanged);
    }
    Listen(EVENT_HERO_ADVANCED, this, &CGameStageGame::Event_HeroAdvanced);
    Listen(EVENT_HERO_EVOLUTION, this, &CGameStageGame::Event_HeroEvolution);
    Listen(EVENT_ITEM_SYNTHESIS, this, &CGameStageGame::Event_ItemSynthenes);
    Listen(EVENT_ITEM_SMITHING, this, &CGameStageGame::Event_ItemEnchant);
    Listen(EVENT_ITEM_USE_EXP, this, &CGameStageGame::Event_WaitIsOver);
    Listen(EVENT_USER_RECONNECT, this, &CGameStageGame::Event_WaitIsOver);
    Listen(EVENT_SHOP_PACKAGE_INFO, this, &CGameStageGame::Event_PackageInfo);
    Listen(EVENT_SHOP_MAN_COME, this, &CGameStageGame::Event_ShopManCome);
    Listen(EVENT_SHOP_MAN_LEAVE, this, &CGameStageGame::Event_ShopManLeave);
}

void CGameStageGame::Event_SetUser(CGameUser* user) {
    SetUser(user);
}

void CGameStageGame::Event_SetControl(CGameCreature* creature) {
    SetCtrlCre(creature);
}

void CGameStageGame::Event_UserEnterWorld() {
    // Without a HUD nothing below happens, including the reset of game speed and automatic
    // fighting.
    if (!Hud()) return;
    Hud()->updateAll();
    if (MainCity()) MainCity()->RefreshBuliding();
    // The sync system is null without a world. It limits its own requests, so entering again
    // within 30 seconds sends no second one.
    if (CGameSystemSyncClt* sync = SystemSync()) sync->OnGetServerTime();
    App()->setGameSpeed(1);
    App()->automaticFight = false;
}

void CGameStageGame::Event_HeroEnterBattle() {
    // The battle takes the place of the hub scene, so the stage gives up its reference and
    // GetScene returns null until RunHubScene shows the hub again.
    ForgetScene();
}

void CGameStageGame::Event_HeroLeaveMap() {
    Event_HeroLeaveBattle();
    // Happens even when this stage isn't current and no hub scene was started.
    App()->Preloads().removeAllEfectPlist();
}

void CGameStageGame::Event_HeroLeaveBattle() {
    // Events reach stages that aren't current too. Without this check, a battle that ends after
    // the player has gone back to the login would put the hub over that stage's scene.
    if (IsCurrent()) RunHubScene();
}

void CGameStageGame::Event_UserChangedGold() {
    if (Hud()) Hud()->updateGold(true);
}

void CGameStageGame::Event_UserChangedDiamond() {
    if (Hud()) Hud()->updateDiamond(true);
}

void CGameStageGame::Event_UserChangedBp() {
    if (Hud()) Hud()->updateBp();
}

void CGameStageGame::Event_CreLevelUp(CGameCreature* creature, bool, uint16_t oldLevel, uint16_t newLevel,
                                      uint16_t oldStamina, uint16_t newStamina) {
    App()->SendRegister(0);  // the chat shows the level beside each message
    // Everything below concerns the player himself; the level-up of another creature ends here.
    if (!Hud() || creature != GetUser()) return;

    if (MainCity()) MainCity()->RefreshBuliding();
    Hud()->updateLv();
    Hud()->updateBp();
    // The popup needs a real rise from a known level: 11 to 12 shows it, while 0 to 12 only
    // refreshes the HUD and the city. The sound below plays in both cases.
    if (oldLevel != 0 && oldLevel < newLevel) {
        if (auto* popup = Hud()->Add(engine::create<CGameUserLevelUp>(), CGameUserLevelUp::kZ)) {
            popup->OverLoad(oldLevel, oldStamina, newLevel, newStamina);
        }
    }
    App()->Sound().PlayEffectMusic(kSoundLevelUp);
}

void CGameStageGame::Event_UserRewardVip(CGameUser* user) {
    if (user && user == GetUser()) user->UpdateVipInfo();  // first, or the badge would show the former level
    if (Hud()) Hud()->updateVip();
}

void CGameStageGame::Event_Recharge() {
    if (Hud()) Hud()->updateVip();
}

void CGameStageGame::Event_HeroesOrBagChanged() {
    if (Hud()) Hud()->HeroTip();
}

void CGameStageGame::Event_HeroAdvanced(CGameCreature* hero, int oldLevel, int newLevel) {
    // Only a real rise counts: 3 to 4 refreshes the tip and plays the sound, 4 to 4 does neither.
    if (!Hud() || !hero || !hero->IsHero() || oldLevel >= newLevel) return;
    Hud()->HeroTip();
    App()->Sound().PlayEffectMusic(kSoundAdvance);
}

void CGameStageGame::Event_HeroEvolution(CGameCreature* hero, int oldStars, int newStars) {
    if (Hud() && hero && hero->IsHero() && oldStars < newStars) App()->Sound().PlayEffectMusic(kSoundEvolve);
}

void CGameStageGame::Event_ItemSynthenes() {
    ShowToast(LanStringFind("SYNTHESIS_SUCCESS"));
}

void CGameStageGame::Event_ItemEnchant(CGameCreature* hero, int, int levelRose) {
    // The waiting node goes away first and whatever the outcome, since the answer has come even if
    // no level was gained.
    Event_WaitIsOver();
    if (Hud() && hero && levelRose == 1) App()->Sound().PlayEffectMusic(kSoundEnchant);
}

void CGameStageGame::Event_WaitIsOver() {
    if (Hud()) Hud()->CloseWaitingNode();
}

void CGameStageGame::Event_PackageInfo() {
    OpenWindow(kFuncPackages);
    Event_WaitIsOver();
}

void CGameStageGame::Event_ShopManCome(CGameUser* user) {
    // Only noted here; TickShopMan shows the tip once there is a HUD. The city's animation, in
    // contrast, needs the city to exist now and is otherwise left out.
    m_shopManCame = true;
    if (MainCity() && user == GetUser()) MainCity()->runManComeAction(true);
    // A buying window still open from the merchant's previous visit shows an old offer.
    CloseMerchantsCounter();
}

void CGameStageGame::Event_ShopManLeave(CGameUser* user) {
    // If he leaves before TickShopMan could show the tip, it is dropped, so the player isn't told
    // of a merchant who has gone.
    m_shopManCame = false;
    if (MainCity() && user == GetUser()) MainCity()->runManLeaveAction(true);
    // Must come before the shop closes: the counter is recognised by the merchant's window being
    // open, and could otherwise be left behind.
    CloseMerchantsCounter();
    if (CGameBaseLayer* shop = FindWindow(kFuncMerchant)) shop->CloseUI();
}

void CGameStageGame::TickShopMan() {
    // While there is no HUD the flag stays set, so the tip is delayed rather than lost. Clearing
    // it below makes the tip appear once for each arrival, not in every tick.
    if (!m_shopManCame || !Hud()) return;
    m_shopManCame = false;
    ShowTip(LanStringFind("UI_MAN_COME"));
}
