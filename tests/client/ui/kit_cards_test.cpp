// Item icons, heads, their cards and the level-up popup, for a player in the game.

#include "client/ui/kit/attribute_lines.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/item_tip.h"
#include "client/ui/kit/level_up.h"
#include "client/ui/kit/rims.h"
#include "client/ui/kit/roster_order.h"
#include "client/ui/kit/team_preview.h"
#include "client/ui/kit/wearers.h"
#include "common/data/npc_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "engine/pictures/sprite.h"
#include "qo_lib/lua.h"
#include "tests/client/online_test.h"

using namespace engine;

namespace {

class KitCardsTest : public OnlineTest {
protected:
    static constexpr char kPicture[] = "head1000.png";

    static CItemBaseClass& Row(uint32_t id) {
        return const_cast<CItemBaseClass&>(*ItemSystem_Shared()->GetItemBaseClass(id));
    }
    static CItemBaseClass ItemOfType(int type) {
        CItemBaseClass item;
        item.type = type;
        item.icon = kPicture;
        item.defaultColor = 4;
        return item;
    }
    static CGameNpc& Recruit(uint32_t npcId, int level, int stars = 1, int colorLevel = 1) {
        CGameNpc& hero = *HeroSystem_Shared()->CreateNpc(npcId);
        hero.data.level = level;
        hero.data.starLevel = stars;
        hero.data.colorLevel = colorLevel;
        GetUser()->GetHeroes()._AddHero(&hero);
        return hero;
    }
    static std::string Texts(const Node& node) {
        std::string all;
        for (const SShownText& shown : ShownTexts(node)) all += (all.empty() ? "" : "|") + shown.text;
        return all;
    }
    static bool HasRim(const Node& icon, const std::string& frame) {
        return dynamic_cast<Sprite&>(*icon.Children().at(1)).GetFrame().area == FindFrame(frame).area;
    }
};

TEST_F(KitCardsTest, ATeamShowsItsPowerWithSeparators) {
    ASSERT_TRUE(EnterGame());
    const std::pair<const char*, const char*> powers[] = {
        {"1234567", "1,234,567"}, {"950", "950"}, {"unknown", "unknown"}, {"12 k", "12 k"}, {"", ""}};
    for (const auto& [sent, shown] : powers) {
        Node& name = RunningScene()->Put<Node>(At(300, 300).Z(1000), Size{80, 80});
        ShowTeamOnHold(name, {"Ferron", sent, {}});
        Pass(500);
        host.Press({300, 300});
        EXPECT_TRUE(Shows(FormatText(LanStringFind("pve_orvik_show"), shown))) << sent;
        host.Lift({300, 300});
        name.Remove();
    }
}

TEST_F(KitCardsTest, EveryQualityOfEveryCampHasItsRims) {
    ASSERT_TRUE(EnterGame());
    for (int camp = 0; camp <= 3; ++camp) {
        for (int color = 0; color <= 20; ++color) {
            for (const auto rim : {GetItemRim, GetBevelItemRim, GetHeadRim}) EXPECT_TRUE(FindFrame(rim(color, camp)));
        }
    }
}

TEST_F(KitCardsTest, AnIconIsPlainBevelledOrGreyAndNothingWithoutItsFrames) {
    ASSERT_TRUE(EnterGame());
    CItemBaseClass sword = ItemOfType(5);
    const CItemBaseClass stone = ItemOfType(250);
    EXPECT_TRUE(HasRim(*CGameItemIcon::CreateItemIcon(&sword), GetItemRim(4, 0)));
    EXPECT_TRUE(HasRim(*CGameItemIcon::CreateItemDefault(&stone), GetBevelItemRim(4, 0)));
    const Ref<CGameItemIcon> unowned = CGameItemIcon::CreateItemDefault(&sword);
    EXPECT_TRUE(HasRim(*unowned, GetItemRim(1, 0)));
    EXPECT_FALSE(unowned->Child<Widget>(CGameItemIcon::kPictureTag)->IsBright());

    EXPECT_FALSE(CGameItemIcon::CreateItemIcon(nullptr));
    sword.icon = "missing.png";
    EXPECT_FALSE(CGameItemIcon::CreateItemIcon(&sword));
    ASSERT_TRUE(GameScript()->RunString("GetBevelItemRim = nil GetHeadRim = nil"));
    EXPECT_FALSE(CGameItemIcon::CreateItemIcon(&stone));
    EXPECT_EQ(CHeroHead::CreateHead("missing.png", 1, 0, false)->GetSize(), (Size{100, 100}));
}

TEST_F(KitCardsTest, AnIconCountsWhatIsOwnedAndChosen) {
    ASSERT_TRUE(EnterGame());
    const CItemBaseClass potion = ItemOfType(11);
    const Ref<CGameItemIcon> icon = CGameItemIcon::CreateItemIcon(&potion, 3, false);
    EXPECT_EQ(Texts(*icon), "x3");
    icon->upDateIcon(&potion, 1, true);
    EXPECT_EQ(Texts(*icon), "");
    const std::tuple<int, int, const char*> steps[] = {{10, 3, "3/10"}, {2, 5, "3/10"}, {10, 0, "10"},
                                                       {1, 0, ""},      {1, 1, "1/1"},  {0, 0, ""}};
    for (const auto& [owned, chosen, shown] : steps) {
        icon->setItemCount(owned, chosen);
        EXPECT_EQ(Texts(*icon), shown);
    }
}

TEST_F(KitCardsTest, AttributeLinesLeaveOutWhatIsZero) {
    ASSERT_TRUE(EnterGame());
    CItemEquipClass adds;
    adds.bonuses[kAttrLif] = {10, GameExpr()->AnalyseExpr("3")};
    adds.bonuses[kAttrStr] = {0, GameExpr()->AnalyseExpr("3")};
    adds.bonuses[kAttrPhyChit] = {150, nullptr};
    adds.bonuses[kAttrChitRate] = {200, GameExpr()->AnalyseExpr("25")};
    const std::unique_ptr<CItemInstance> item = ItemSystem_Shared()->CreateItem(1001);
    item->equip->equipClass = &adds;

    int count = 0;
    const Ref<Node> lines = disPlayPro(item.get(), kWhite, kWhite, kWhite, 20, 5, &count);
    EXPECT_EQ(Texts(*lines), FormatText("%s: |2%%| +0.25%%|%s: |1.50%%|%s: |10| +3", LanStringFind("PRO_ChitRate"),
                                        LanStringFind("PRO_PhyChit"), LanStringFind("PRO_Lif")));
    EXPECT_EQ(count, 3);
    EXPECT_EQ(lines->Children().back()->Box().Top(), lines->Height());
    EXPECT_FALSE(disPlayPro(ItemSystem_Shared()->CreateItem(2001).get(), kWhite, kWhite, kWhite, 20, 5));
}

TEST_F(KitCardsTest, ACardTellsOfItsItemOrIsEmpty) {
    ASSERT_TRUE(EnterGame());
    CItemBaseClass& chip = Row(4101);
    chip.name = "Shard";
    chip.intro = "Worth $2*3$";
    chip.minLevel = 0;
    chip.sellValue = 70;
    ASSERT_TRUE(GetUser()->GetBags().AddItem(ItemSystem_Shared()->CreateItem(chip.id), kItemLogNone));

    const Ref<CGameItemTip> tip = create<CGameItemTip>();
    ASSERT_TRUE(tip->LoadUI(chip.id, false, true));
    EXPECT_EQ(Texts(*tip),
              FormatText("(1/%d)|Shard|Worth 6|%s: 70", ItemSystem_Shared()->GetChipSynthesis(chip.id)->itemCounts[0],
                         LanStringFind("ITEM_SELL_PRICE")));
    const Node& description = *FindShownText(*tip, "Worth 6");
    EXPECT_EQ(description.Parent()->Height(), description.Height() + 10 + 36);

    for (const bool isHero : {false, true}) {
        EXPECT_FALSE(tip->LoadUI(9999, isHero, false));
        EXPECT_EQ(tip->ChildCount(), 0u);
    }
}

TEST_F(KitCardsTest, HeroesAreRankedAndFoundByTheirEmptySlots) {
    ASSERT_TRUE(EnterGame());
    GetUser()->GetHeroes().ClearHero();
    Recruit(105, 30, 3, 4);
    Recruit(104, 30, 4, 2);
    Recruit(103, 30, 4, 2);
    Recruit(106, 30, 4, 3);
    Recruit(102, 31);
    EXPECT_EQ(SortedRoster(), (std::vector{4, 3, 2, 1, 0}));
    EXPECT_FALSE(lstHeroSort(0, 77));
    const CHeroContainer& heroes = GetUser()->GetHeroes();
    EXPECT_TRUE(change_hero_sort(*heroes.GetHero(0), *heroes.GetHero(3)));
    EXPECT_TRUE(change_hero_sort(*heroes.GetHero(2), *heroes.GetHero(1)));

    GetUser()->GetHeroes().ClearHero();
    CGameNpc& hero = Recruit(101, 4);
    hero.Equipment().loadCanEquipIndex();
    const uint32_t id = hero.Equipment().GetEquipIndex(0);
    Row(id).minLevel = 5;
    EXPECT_FALSE(isHaveHeroEquip(id));
    EXPECT_TRUE(isHaveHeroEquip1(id));
    EXPECT_TRUE(HeroCanEquip(id, 1));

    hero.data.level = 5;
    std::vector<int> wearers;
    EXPECT_TRUE(isHaveHeroEquip(id, &wearers));
    EXPECT_EQ(wearers, std::vector{0});
    ASSERT_TRUE(hero.Equipment().Equip(ItemSystem_Shared()->CreateItem(id), 0, true, false));
    EXPECT_FALSE(HeroCanEquip(id, 1));
}

TEST_F(KitCardsTest, AHeadIsRefilledInPlaceAndItsBadgeHidesNoStar) {
    ASSERT_TRUE(EnterGame());
    const Ref<CStarLvHead> head = CStarLvHead::CreateHead(kPicture, 1, 0, 5, 12, true);
    EXPECT_EQ(head->Child(CStarLvHead::kBadgeTag)->Position(), (Vec2{92, 8}));
    EXPECT_LT(head->Child(CHeroHead::kStarsTag)->Box().Right(), head->Child(CStarLvHead::kBadgeTag)->Box().x + 5);

    head->Overloaded(kPicture, 7, 2, 0, 13);
    head->setLevel(14);
    EXPECT_EQ(Texts(*head), "14");
    EXPECT_EQ(head->Child(CStarLvHead::kBadgeTag)->Position(), (Vec2{100, 0}));
    EXPECT_FALSE(head->Child(CHeroHead::kStarsTag) || head->Child(CHeroHead::kPlateTag));
    EXPECT_STREQ(GetJobIcon(7), "berserker.png");
    EXPECT_STREQ(GetRoleJobIcon(8), GetRoleJobIcon(1));
}

TEST_F(KitCardsTest, TheLevelUpPopupComparesBothLevelsAndStaysUntilItsButtonIsTapped) {
    ASSERT_TRUE(EnterGame());
    const auto popUp = [](int newLevel) {
        const Ref<CGameUserLevelUp> popup = RunningScene()->Add(create<CGameUserLevelUp>(), CGameUserLevelUp::kZ);
        popup->OverLoad(7, 33, newLevel, 53);
        return popup;
    };
    EXPECT_FALSE(popUp(7)->Parent());

    const auto fullAt = [](int level) {
        GetUser()->data.level = level;
        return std::to_string(GetUser()->GetFullBp());
    };
    const std::pair<int, std::string> numbers[] = {{8, "7"},        {9, "7"},        {16, "9"},  {17, "9"},
                                                   {10, fullAt(7)}, {18, fullAt(9)}, {11, "33"}, {19, "53"}};
    GetUser()->data.level = 20;
    const Ref<CGameUserLevelUp> popup = popUp(9);
    EXPECT_EQ(GetUser()->GetLevel(), 20);
    for (const auto& [tag, number] : numbers) EXPECT_EQ(popup->Find<Text>(tag)->GetText(), number) << tag;

    Pass(325);
    host.Tap({20, 20});
    Pass(325);
    ASSERT_TRUE(popup->IsRunning());
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(200);
    EXPECT_FALSE(popup->IsRunning());
}

// Also the pictures for the eye.
TEST_F(KitCardsTest, EveryCardHoldsItsTextsInBothLanguages) {
    for (const std::string language : {"en", "zh"}) {
        if (language == "zh") UseChinese();
        ASSERT_TRUE(EnterGame());
        const Ref<CGameItemTip> tip = create<CGameItemTip>();
        tip->SetAnchor(kBottomLeft);
        const auto expectInside = [&](uint32_t id, bool isHero) {
            ASSERT_TRUE(tip->LoadUI(id, isHero, false)) << id;
            std::vector<Rect> boxes;
            for (const SShownText& shown : ShownTexts(*tip)) {
                const Rect box = shown.node->ToWorldSpace().Apply(Rect::Of(shown.node->GetSize())).Grown(-1);
                EXPECT_TRUE(box.x > 0 && box.y > 0 && box.Right() < 295 && box.Top() < tip->Height()) << shown.text;
                for (const Rect& other : boxes) {
                    const Rect shared = box.Intersection(other);
                    EXPECT_EQ(shared.width * shared.height, 0) << shown.text;
                }
                boxes.push_back(box);
            }
        };
        for (const CItemBaseClass* item : ItemSystem_Shared()->AllItems()) expectInside(item->id, false);
        for (const SNpc* hero : GetResAllNpc()) expectInside(hero->id, true);

        Node& sheet = RunningScene()->Put<ColorLayer>(At(0, 0).Z(9000), Color{49, 61, 99});
        const auto card = [&](Vec2 place, uint32_t id, bool isHero) {
            sheet.Put<CGameItemTip>(At(place).Anchor(kTopLeft)).LoadUI(id, isHero, true);
        };
        card({5, 635}, 3101, false);
        card({5, 415}, 1015, false);
        card({315, 635}, 101, true);
        card({315, 415}, 1004, false);
        card({625, 635}, 4101, false);
        sheet.Add(CSummary::CreateSummary(ResFindNpc(102)->name, ResFindNpc(102)->description, 102), At(470, 65));
        for (int i = 0; i < 5; ++i) {
            const CItemBaseClass* item = &Row(i < 3 ? 1001 + 16 * i : 3098 + i);
            sheet
                .Add(CGameItemIcon::CreateItemIcon(item, 1 + i * i * 30, true),
                     At(50 + 94 * (i % 3), 140 - 92 * (i / 3)))
                ->showUnlook(i == 1);
            sheet.Add(CLineUpHead::CreateHead(*ResFindNpc(101 + i), ResFindNpc(101 + i)->head, 1 + 3 * i, i % 3, i + 1,
                                              1 + 25 * i, i == 0),
                      At(770 + 120 * (i % 2), 330 - 125 * (i / 2)));
        }
        sheet.Add(CGameItemIcon::CreateItemDefault(&Row(1039)), At(238, 48));
        KeepPicture("cards-" + language);
        sheet.Remove();

        RunningScene()->Add(create<CGameUserLevelUp>(), CGameUserLevelUp::kZ)->OverLoad(19, 108, 20, 128);
        KeepPicture("level-up-" + language);
        ExitApp();
    }
}

}  // namespace
