/*
 * Tests the list of heroes with a veteran's account: how heroes are divided and ordered, how one
 * is summoned, what a locked one shows, and how cards follow changes of their hero. Each test logs
 * in and opens the list through OpenRoster, then finds its hero by name with TapCard. Several
 * tests load a CGameHeroData of their own and use it to check the list or the outcome of a
 * summons. Some change the client's data directly to reach a state quickly.
 */
#include "client/ui/hero/roster/hero_layer.h"

#include "client/systems/hero_client.h"
#include "client/systems/item_client.h"
#include "client/ui/hero/detail/role_layer.h"
#include "client/ui/hero/roster/hero_list.h"
#include "client/ui/kit/roster_order.h"
#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

namespace {

class RosterTest : public OnlineTest {
protected:
    // The steps depend on each other, and the first that fails ends the chain and makes the result
    // false.
    bool OpenRoster() {
        return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame() && OpenWindow(kFuncHeroes);
    }
    static CHeroContainer& Heroes() { return GetUser()->GetHeroes(); }
    static CGameHeroList& List() { return FindWindow<CGameHeroLayer>(kFuncHeroes)->List(); }
    static std::string NameOf(uint32_t npcId) { return ResFindNpc(static_cast<int>(npcId))->name; }

    // Scrolls until the middle of the hero's card can be tapped.
    bool TapCard(uint32_t npcId) {
        // Offsets are negative below the top. From a smallest offset of -200 the loop tries -200,
        // -140, -80 and -20.
        for (float y = List().SmallestOffset().y; y <= 0; y += 60) {
            List().ScrollTo({0, y});
            Frame();
            const engine::Node* name = FindShownText(List(), NameOf(npcId));
            // A name may be found although its middle lies outside the visible part of the list,
            // where a tap would miss the card.
            if (name && List().IsHit(name->ToWorld(name->Middle()))) {
                Tap(*name);
                return true;
            }
        }
        return false;
    }
};

TEST_F(RosterTest, HeroesAreListedByWhatCanBeDoneAndByTheirPlace) {
    ASSERT_TRUE(OpenRoster());
    CGameHeroData heroes;
    heroes.reLoadData();
    EXPECT_EQ(heroes.Owned().size(), SortedRoster().size());
    EXPECT_EQ(heroes.Owned()[0].index, SortedRoster()[0]);
    // Positive while stones are missing: with 30 needed and 10 in the bags it gives 20. Zero or
    // less means that the hero can be summoned.
    const auto stonesLacked = [](const HeroItemInfo& hero) {
        const SCallHero& call = *HeroSystem()->FindCallHero(hero.npcId);
        return call.soulCount - GetUser()->GetBags().GetItemCount(call.soulId);
    };
    ASSERT_FALSE(heroes.Locked().empty() || heroes.Summonable().empty());
    for (const HeroItemInfo& hero : heroes.Locked()) EXPECT_GT(stonesLacked(hero), 0) << hero.npcId;
    for (const HeroItemInfo& hero : heroes.Summonable()) EXPECT_LE(stonesLacked(hero), 0) << hero.npcId;
    // The three lists together have as many entries as the table of heroes, so none is dropped.
    EXPECT_EQ(heroes.Owned().size() + heroes.Locked().size() + heroes.Summonable().size(), GetResAllNpc().size());

    ASSERT_TRUE(heroes.SetHeroType(kHeroBack));
    // The second call changes nothing and says so by returning false.
    EXPECT_FALSE(heroes.SetHeroType(kHeroBack));
    heroes.reLoadData();
    for (const auto* list : {&heroes.Owned(), &heroes.Locked(), &heroes.Summonable()}) {
        for (const HeroItemInfo& hero : *list) EXPECT_EQ(ResFindNpc(static_cast<int>(hero.npcId))->type, kHeroBack);
    }

    // The arrows go through the heroes of the open tab.
    ASSERT_TRUE(TapText("herolist_label_10"));
    // The lists were loaded for kHeroBack, so these two ends fit only while the tab tapped above
    // shows the same type.
    const int first = heroes.Owned().front().index;
    const int last = heroes.Owned().back().index;
    // The way forward from the last hero leads to the first, and the way back from the first to
    // the last.
    EXPECT_EQ(HeroBeside(last, true), first);
    EXPECT_EQ(HeroBeside(first, false), last);
    // Without the window there is no open tab, and the arrows go through the whole sorted roster.
    Windows()->DropFunction(kFuncHeroes);
    EXPECT_EQ(HeroBeside(SortedRoster().back(), true), SortedRoster().front());
    Heroes().ClearHero();
    // With no heroes left, the index that was passed in comes back unchanged.
    EXPECT_EQ(HeroBeside(3, true), 3);
}

TEST_F(RosterTest, AHeroIsSummonedForHisStonesAndGold) {
    ASSERT_TRUE(OpenRoster() && TapCard(118));
    KeepPicture("summon-question");
    // Leaves the client a single coin and keeps the real sum, which is put back for the second
    // attempt.
    const int money = std::exchange(GetUser()->data.money, 1);
    // Agreeing without enough gold leads to the offer to buy some. Once that is cancelled, the
    // hero must still be missing.
    ASSERT_TRUE(TapText("BUTTON_OK") && Shows("UI_BUY_GOLD") && TapText("BUTTON_CANCEL") && Settle());
    EXPECT_FALSE(Heroes().FindHeroByIndex(118));

    GetUser()->data.money = money;
    ASSERT_TRUE(TapCard(118) && TapText("BUTTON_OK") && Settle());
    ASSERT_TRUE(Heroes().FindHeroByIndex(118));
    // The price is not fixed here; the test only asks that some gold was paid.
    EXPECT_LT(GetUser()->data.money, money);
    CGameHeroData heroes;
    heroes.reLoadData();
    for (const HeroItemInfo& hero : heroes.Summonable()) EXPECT_NE(hero.npcId, 118u);
    Pass(3000);
    KeepPicture("summoned");
}

TEST_F(RosterTest, ALockedHeroShowsWhereHisStonesAreAndWhatHeCanBecome) {
    ASSERT_TRUE(OpenRoster() && TapCard(127));
    Pass(300);
    ASSERT_TRUE(FindWindow(kFuncHeroSource));
    KeepPicture("hero-source");
    ASSERT_TRUE(TapText("UI_LOOK_PRO"));
    Pass(500);
    KeepPicture("hero-preview");
    ASSERT_TRUE(FindWindow(kFuncOtherHero));
    EXPECT_TRUE(Shows(std::to_string(GetRoleMaxLevel())));

    // The hero that it shows is removed with the window that has created it.
    Windows()->DropFunction(kFuncHeroSource);
    // Both tabs are tapped after the source window has gone, so the preview has to manage without
    // anything that belonged to it.
    EXPECT_TRUE(TapText("HeroEquip_talent") && TapText("HeroEquip_skills"));
}

TEST_F(RosterTest, ATapOpensAHeroAndADragDoesNot) {
    ASSERT_TRUE(OpenRoster() && TapText("herolist_label_8"));
    const engine::Node& list = List();
    // The finger goes down on the list and moves 40 units before it lifts, which must count as
    // scrolling and open no hero.
    host.Drag(list.ToWorld(list.Middle()), list.ToWorld(list.Middle()) + engine::Vec2{0, 40});
    EXPECT_FALSE(FindWindow(kFuncHero));
    ASSERT_TRUE(TapCard(114));
    auto* detail = FindWindow<CGameRoleLayer>(kFuncHero);
    ASSERT_TRUE(detail);
    EXPECT_EQ(detail->Hero()->GetNpcId(), 114u);
    Pass(300);
    KeepPicture("hero-detail");
}

TEST_F(RosterTest, ACardFollowsItsHero) {
    ASSERT_TRUE(OpenRoster() && TapText("herolist_label_8"));
    const auto countMarks = [] {
        int marks = 0;
        // Sprites are recognised by the area of their frame in the sheet. Each match adds 1, and
        // only shown sprites are counted.
        for (const auto* picture : ShownNodes<engine::Sprite>(List())) {
            marks += picture->GetFrame().area == engine::FindFrame("decorate_35.png").area;
        }
        return marks;
    };
    // The count depends on which cards are visible, so the list is put at its top before the first
    // one.
    List().ScrollTo({0, 0});
    Frame();
    const int marks = countMarks();
    ASSERT_GT(marks, 0);
    int index = -1;
    // FindHero writes the hero's place in the container to index, and that place is what
    // SendKeyEquip takes.
    Heroes().FindHero(Heroes().FindHeroByIndex(115)->GetObjId(), &index);
    ASSERT_TRUE(ItemSystem()->SendKeyEquip(index) && Settle());
    EXPECT_LT(countMarks(), marks);

    // Nothing is marked as ready for heroes who couldn't wear it, not even items that still have to be crafted.
    for (CGameNpc* hero : Heroes().Heroes()) hero->data.level = 0;
    // The levels were changed behind the list's back, so it has to load its data again before the
    // marks are counted.
    List().ReLoadDataAndItem();
    Frame();
    EXPECT_EQ(countMarks(), 0);
}

TEST_F(RosterTest, ItLooksWellOnEveryScreen) {
    for (const engine::Size size : kDesignSizes) {
        // Language and font are chosen before OpenRoster logs in, so the whole round is drawn with
        // them.
        if (size.width == 1136) UseChinese();
        if (size.width == 960) saveFontID(1);
        UseScreen(size);
        ASSERT_TRUE(OpenRoster());
        Pass(500);
        KeepPicture("roster");
        List().ScrollTo({0, -330});
        Pass(500);
        KeepPicture("roster-below");
        ASSERT_TRUE(TapCard(127));
        Pass(500);
        KeepPicture("hero-source");
        // The next round logs in again through OpenRoster, so this session has to end first.
        ExitApp();
    }
}

}  // namespace
