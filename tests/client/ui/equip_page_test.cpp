/*
 * Shows a hero's equipment page without the window that normally surrounds it and acts in its
 * place. The fixture listens to the hero's events and passes them to the page: old values are
 * recorded before a change, then the slot is redrawn and the gains rise. Enter has to come before
 * Show, which needs the player's heroes. Buttons send real requests to a local server, so tests
 * settle before they look at the hero.
 */
#include "client/core/reactions.h"
#include "client/systems/item_client.h"
#include "client/ui/hero/equip/attribute_gains.h"
#include "client/ui/hero/equip/equip_layer.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

namespace {

// The page alone, in a window that reports changes like a hero's window does.
class EquipPageTest : public OnlineTest {
protected:
    bool Enter() { return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame(); }
    // The hero must be one of the player's own, as a missing one is not checked for.
    static CGameNpc& Hero(uint32_t npcId) { return *GetUser()->GetHeroes().FindHeroByIndex(npcId); }

    // Takes away the former window first, so a test can go from one hero to the next. False means
    // that the page could not be made.
    bool Show(uint32_t npcId, bool isOwn = true) {
        if (window) window->Remove();
        window = Hud()->Add(engine::create<CGameBaseLayer>(), 500);
        page = window->Add(CGameEquipLayer::Make(isOwn, [this](ERoleInfoType shown) { wanted = shown; }),
                           At(window->Middle()));
        if (page) page->RefreshInfo(Hero(npcId), true);
        return page != nullptr;
    }
    // The page and its window are let go before the application ends, so no widget is held beyond
    // it.
    void Leave() {
        page = nullptr;
        window = nullptr;
        ExitApp();
    }
    void TearDown() override {
        Leave();
        OnlineTest::TearDown();
    }

    static int CountGains() {  // texts that are rising
        int gains = 0;
        for (const SShownText& text : ShownTexts(*Hud())) {
            // Each text counts as one if its parent is the node that lets texts rise, otherwise as
            // zero.
            gains += text.node->Parent() && dynamic_cast<CRisingTexts*>(text.node->Parent());
        }
        return gains;
    }

    engine::Ref<CGameBaseLayer> window;
    engine::Ref<CGameEquipLayer> page;
    ERoleInfoType wanted = kRoleNothing;

private:
    // Declared last and therefore removed first, so no event can reach a page that is already
    // destroyed. The handlers check the page because events also come before Show, while the
    // player enters.
    const RegisterReactions reactions{
        "test", [this](CReactions& on) {
            // Comes before the hero changes. Without these old values there would be nothing to
            // compare the new ones with.
            on.Event(EVENT_HERO_BEFORE_EQUIP, [this] {
                if (page) page->RecordOldCreData();
            });
            on.Event(EVENT_HERO_EQUIP, [this](CGameCreature*, int slot) {
                if (page) page->RefreshEquip(slot);
                if (page) page->runEquipAction();
            });
            on.Event(CEV_EQUIPPED_FULLY, [this] {
                if (page) page->EndKeyEquip();
            });
            on.Event(EVENT_HERO_ADVANCED, [this](CGameNpc* hero, int before, int after) {
                // The page is handed its refresh as a callback, so the animation can still start
                // from the old look.
                if (page) page->runAdvancedAction(before, after, [this, hero] { page->RefreshInfo(*hero, false); });
            });
            on.Event(EVENT_HERO_EVOLUTION, [this](CGameNpc* hero, int before, int after) {
                if (page) page->runEvolutionAction(before, after, [this, hero] { page->RefreshInfo(*hero, false); });
            });
        }};
};

TEST_F(EquipPageTest, OneTapPutsOnAllThatCanBeHad) {
    ASSERT_TRUE(Enter() && Show(114));  // undressed, and her weapon has to be made
    KeepPicture("undressed");
    const int money = GetUser()->data.money;
    ASSERT_TRUE(TapText("HERO_ONEKEY_EQUIP") && Shows("UI_HECHENG"));
    KeepPicture("equip-all");
    ASSERT_TRUE(TapText("BUTTON_CANCEL"));
    Pass(200);
    // Asking and cancelling has put nothing on.
    EXPECT_EQ(Hero(114).Equipment().CountWorn(), 0);

    ASSERT_TRUE(TapText("HERO_ONEKEY_EQUIP") && TapText("BUTTON_OK") && Settle());
    EXPECT_EQ(Hero(114).Equipment().CountWorn(), 6);
    EXPECT_LT(GetUser()->data.money, money);
    // With all six pieces worn, the page offers the advance instead.
    EXPECT_TRUE(Shows("HeroEquip_jinjie_1"));
    Pass(900);
    EXPECT_GE(CountGains(), 3);
    KeepPicture("gains");
    Pass(5000);
    EXPECT_EQ(CountGains(), 0);
}

TEST_F(EquipPageTest, AnAdvanceTakesThePiecesAndAnEvolutionTheStones) {
    ASSERT_TRUE(Enter() && Show(101));
    const int color = Hero(101).data.colorLevel;
    const int stars = Hero(101).data.starLevel;
    ASSERT_TRUE(TapText("HeroEquip_jinjie_1"));
    KeepPicture("advance-question");
    ASSERT_TRUE(TapText("BUTTON_OK") && Settle());
    EXPECT_EQ(Hero(101).data.colorLevel, color + 1);
    Pass(400);
    KeepPicture("advance");
    // The advance has used up the pieces, so the slots are empty and the offer to fill them
    // returns.
    EXPECT_TRUE(Shows("HERO_ONEKEY_EQUIP"));

    ASSERT_TRUE(TapText("HeroEquip_jinhua_1") && Settle());
    EXPECT_EQ(Hero(101).data.starLevel, stars + 1);
    Pass(400);
    EXPECT_GT(CountGains(), 0);
    // That was the last star: a note stands where the button was.
    EXPECT_TRUE(Shows("HERO_MAX_STAR") && !Shows("HeroEquip_jinhua_1"));
}

TEST_F(EquipPageTest, WhatCannotBePaidIsExplainedAndNotSent) {
    ASSERT_TRUE(Enter() && Show(101));
    const int color = Hero(101).data.colorLevel;
    // Too little for either step, while the bag still holds the stones. Both questions therefore
    // end at the price.
    GetUser()->data.money = 10;
    ASSERT_TRUE(TapText("HeroEquip_jinjie_1") && Shows("UI_BUY_GOLD") && TapText("BUTTON_CANCEL"));
    ASSERT_TRUE(TapText("HeroEquip_jinhua_1") && Shows("NOT_ENOUGH_MONEY") && TapText("BUTTON_CANCEL"));
    // Now the stones are missing as well as the gold, and the box names the stones: they are
    // checked first.
    GetUser()->GetBags().ClearBag();
    ASSERT_TRUE(TapText("HeroEquip_jinhua_1"));
    EXPECT_EQ(BoxText(), LanStringFind("UI_EVOLUTION_SOUL"));
    // Hero 114 wears nothing, and the empty bag has nothing for her either.
    ASSERT_TRUE(TapBox() && Show(114) && TapText("HERO_ONEKEY_EQUIP"));
    EXPECT_EQ(BoxText(), LanStringFind("NOT_CAN_EQUIP"));
    EXPECT_EQ(Hero(101).data.colorLevel, color);
}

TEST_F(EquipPageTest, AForeignHeroCanOnlyBeLookedAt) {
    ASSERT_TRUE(Enter() && Show(109, false));
    KeepPicture("foreign");
    for (const char* button : {"HERO_ONEKEY_EQUIP", "HeroEquip_jinhua_1", "HeroEquiplabel_28", "HERO_EQUIP"}) {
        EXPECT_FALSE(Shows(button)) << button;
    }
    // Looking is still allowed: the tap reaches the window through the callback given in Show.
    ASSERT_TRUE(TapText("HeroEquip_skills"));
    EXPECT_EQ(wanted, kRoleSkills) << "an icon's caption belongs to it";
}

// What an advance swallows is no gain, and the question changes nothing.
TEST_F(EquipPageTest, GainsAreWhatIsNewToTheHero) {
    ASSERT_TRUE(Enter());
    CGameNpc& hero = Hero(101);
    hero.data.Recompute();
    const AttributeValues now = TotalsOf(hero.data);
    // Reckons what the hero would have with five stars. The next line makes sure that the hero
    // himself was not changed by it.
    EXPECT_GT(TotalsWithStars(hero, 5)[kAttrStr], now[kAttrStr]);
    EXPECT_EQ(TotalsOf(hero.data), now);

    AttributeValues before{};
    AttributeValues after{};
    after[kAttrPhyA] = 20;
    // These two are in hundredths of a percent: 150 reads 1.50%, and 200 reads 2% without the
    // empty decimals.
    after[kAttrPhyChit] = 150;
    after[kAttrMagicChit] = 200;
    after[kAttrStr] = 7;
    after[kAttrOrvik] = 99;  // never shown
    // Falls from 5 to 0, and a loss gets no text.
    before[kAttrDodge] = 5;
    const auto gain = [](const char* key, const char* value) { return LanStringFind(key) + std::string(value); };
    // The order is that of the page and not that of the assignments above, so strength comes
    // first.
    EXPECT_EQ(GainTexts(before, after),
              (std::vector<std::string>{gain("PRO_Str", " +7"), gain("PRO_PhyA", " +20"),
                                        gain("PRO_PhyChit", " +1.50%"), gain("PRO_MagicChit", " +2%")}));
}

TEST_F(EquipPageTest, ItLooksWellOnEveryScreen) {
    for (const engine::Size size : kDesignSizes) {
        // Language, font and screen are set before Enter, so that the page is built with them from
        // the start.
        if (size.width == 1136) UseChinese();
        if (size.width == 960) saveFontID(1);
        UseScreen(size);
        ASSERT_TRUE(Enter() && Show(109));
        Pass(500);
        KeepPicture("equip-page");
        ASSERT_TRUE(TapText("HERO_ONEKEY_EQUIP"));
        KeepPicture("equip-all");
        // Each size gets a fresh start of the application, so this round's has to end here.
        Leave();
    }
}

}  // namespace
