// How items are made and where they are found, in the details of items and equipment.

#include "client/ui/item/detail/item_detail.h"

#include "client/ui/item/detail/equip_detail.h"
#include "client/ui/item/detail/source_panel.h"
#include "client/ui/kit/item_icon.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

constexpr uint32_t kCrown = 1037;  // made of four things; the first is its visor, which is made of shards
constexpr uint32_t kVisor = 1029;
constexpr uint32_t kVisorShard = 4105;
constexpr uint32_t kToastTime = 2500;
constexpr int kFirstMaterial = 1004;  // the tag of its icon

// On the veterans' server, with plenty of everything.
class ItemDetailTest : public HubTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    }

    static std::string NameOf(uint32_t itemId) { return ItemSystem_Shared()->GetItemBaseClass(itemId)->name; }
    static int Owned(uint32_t itemId) { return GetUser()->GetBags().GetItemCount(itemId); }
    static CGameNpc& Hero(uint32_t npcId) { return *GetUser()->GetHeroes().FindHeroByIndex(npcId); }

    void TapMaterial(int index) {
        Node* icon = RunningScene()->Find(kFirstMaterial + index);
        ASSERT_TRUE(icon);
        Tap(*icon);
        Frame();
    }
    // The rows of the list of stages or sources, from the top.
    static std::vector<std::string> Texts(int tag) {
        std::vector<std::string> texts;
        for (const Text* text : ShownNodes<Text>()) {
            if (text->Tag() == tag) texts.push_back(text->GetText());
        }
        return texts;
    }
};

TEST_F(ItemDetailTest, APieceWhosePartsAreMadeTooTellsWhatThatTakes) {
    GetUser()->GetBags().SubItemCount(kVisor, Owned(kVisor), kItemLogNone);
    ASSERT_GT(Owned(kVisorShard), 0);
    ItemCounts materials;
    int gold = 0;
    ASSERT_TRUE(ItemSystem_Shared()->GetSynthesisItem(GetUser(), kCrown, 1, materials, gold));
    ASSERT_GT(gold, ItemSystem_Shared()->GetItemSynthesis(kCrown)->needGold);

    ShowItemDetail(kCrown);
    EXPECT_TRUE(Shows(FormatText("%s: %'d", LanStringFind("SYNTHESIS_USE_MONEY"), gold)));
    ASSERT_TRUE(TapText("UI_EQUIP_SYN"));
    const std::string shards = FormatText("%s x%'d", NameOf(kVisorShard), materials[kVisorShard]);
    EXPECT_TRUE(Shows(FormatText(LanStringFind("SYNTHESIS_OF_PARTS"), gold, shards)));
    KeepPicture("item-parts");
}

TEST_F(ItemDetailTest, MaterialsAreLookedUpAndTheTrailLeadsBack) {
    ShowItemDetail(kCrown);
    EXPECT_TRUE(Shows(NameOf(kCrown)) && Shows("UI_EQUIP_HERO"));
    TapMaterial(0);
    EXPECT_TRUE(Shows(NameOf(kVisor)) && Shows("EquipSynthesis_Label_75"));
    TapMaterial(0);
    EXPECT_TRUE(Shows(NameOf(kVisorShard)) && Shows("getway_Label_74"));
    KeepPicture("item-trail");

    ASSERT_TRUE(TapText("BUTTON_BACK"));
    EXPECT_TRUE(Shows(NameOf(kVisor)) && !Shows("BUTTON_BACK"));
    const Node* first = nullptr;
    for (CGameItemIcon* icon : ShownNodes<CGameItemIcon>()) {
        if (!first || icon->ToWorld({}).x > first->ToWorld({}).x) first = icon;  // the trail stands at the right
    }
    Tap(*first);
    EXPECT_TRUE(Shows(NameOf(kCrown)));
}

TEST_F(ItemDetailTest, AWayIsFollowedAndLeadsBackToTheSameMaterial) {
    constexpr uint32_t kProduct = 4004;
    constexpr uint32_t kMaterial = 4201;  // no stage drops it
    const RegisterWindow<Blank> bag(kFuncBag);
    ASSERT_TRUE(OpenWindow(kFuncBag));
    ShowItemDetail(kProduct);
    TapMaterial(0);
    ASSERT_TRUE(Shows(NameOf(kMaterial)));

    const RegisterWindow<Blank> war(kFuncCampWar);
    const uint16_t level = std::exchange(GetUser()->data.level, uint16_t{1});
    // not open for the player yet: a message appears, and the window stays
    ASSERT_TRUE(TapText("table_item_source_war"));
    EXPECT_TRUE(TapBox() && FindWindow(kFuncItemDetail));

    GetUser()->data.level = std::max<uint16_t>(level, 60);
    ASSERT_TRUE(TapText("table_item_source_war"));
    Pass(100);
    ASSERT_TRUE(FindWindow(kFuncCampWar));
    EXPECT_FALSE(FindWindow(kFuncItemDetail) || FindWindow(kFuncBag));
    FindWindow(kFuncCampWar)->CloseUI();
    EXPECT_TRUE(FindWindow(kFuncBag) && FindWindow(kFuncItemDetail));
    EXPECT_TRUE(Shows(NameOf(kMaterial)));
    ASSERT_TRUE(TapText("BUTTON_BACK"));
    EXPECT_TRUE(Shows(NameOf(kProduct)));
}

TEST_F(ItemDetailTest, StagesThatCanBePlayedNowStandFirstAndTellWhatIsLeftOfTheDay) {
    constexpr uint32_t kSoul = 3101;
    constexpr int kStageState = 24;
    const_cast<CItemBaseClass*>(ItemSystem_Shared()->GetItemBaseClass(kSoul))->battleIds = {101, 102, 112};
    UserBattle& record = GetUser()->GetBattle();
    record.SetBattleStar(5, 1);
    record.SetBattleStar(101, 1);
    record.AddSubBattlePlayCount(101, nullptr);
    for (int play = 0; play < 3; ++play) record.AddSubBattlePlayCount(102, nullptr);

    ShowGetWay(kSoul);
    EXPECT_EQ(Texts(kStageState), (std::vector<std::string>{"(2/3)", "(0/3)", LanStringFind("NOT_OPEN_BATTLE")}));
    TapText("table_stage_112");
    EXPECT_TRUE(Picture("font_295.png") && FindWindow(kFuncGetWay));
    KeepPicture("stage-closed");

    TapText("table_stage_101");
    Pass(100);
    ASSERT_TRUE(FindWindow(kFuncCampaign) && !FindWindow(kFuncGetWay));
    FindWindow(kFuncCampaign)->CloseUI();
    EXPECT_TRUE(FindWindow(kFuncGetWay) && Shows("table_stage_101"));
}

TEST_F(ItemDetailTest, ASoulStoneTellsHowManyTheHeroNeedsNext) {
    constexpr int kNeeded = 17;
    constexpr struct {
        uint32_t soulId;
        const char* needed;
    } kCases[] = {{3126, "/30"}, {3101, "/150"}, {3105, nullptr}};  // to be summoned; at four stars; at the last one
    for (const auto& [soulId, needed] : kCases) {
        ShowGetWay(soulId);
        const std::vector<std::string> texts = Texts(kNeeded);
        EXPECT_EQ(texts, needed ? std::vector<std::string>{needed} : std::vector<std::string>{}) << soulId;
    }
}

TEST_F(ItemDetailTest, APieceIsMadeAndPutOn) {
    constexpr uint32_t kBlade = 1009;
    CGameNpc& hero = Hero(114);  // without equipment, and with everything for the weapon except the weapon
    hero.Equipment().loadCanEquipIndex();
    ASSERT_EQ(SlotState(*GetUser(), hero, 0), kSlotCanBeMade);
    ShowEquipDetail(kBlade, 0, hero, kSlotCanBeMade);
    KeepPicture("equip-to-make");
    ASSERT_TRUE(TapText("UI_EQUIP_SYN"));
    Pass(400);
    KeepPicture("equip-recipe");

    const Node* make = FindWindow(kFuncEquip)->Find(10);
    Tap(*make);
    host.Tap(make->ToWorld(make->Middle()));  // a second tap makes no second piece
    ASSERT_TRUE(Await([] { return Owned(kBlade) > 0; }) && Settle());
    EXPECT_EQ(Owned(kBlade), 1);
    KeepPicture("equip-made");
    Pass(kToastTime);

    ASSERT_TRUE(TapText("UI_BAG_EQUIP"));
    ASSERT_TRUE(Await([&hero] { return hero.Equipment().GetEquip(0) != nullptr; }));
    Pass(200);
    EXPECT_FALSE(FindWindow(kFuncEquip));
    EXPECT_EQ(Owned(kBlade), 0);
}

TEST_F(ItemDetailTest, TheButtonAndTheLevelFollowTheSlotsState) {
    constexpr uint32_t kSabre = 1017;  // from level 18
    constexpr uint32_t kUnmakeable = 1001;
    CGameNpc& hero = Hero(116);  // of level 1
    const struct {
        uint32_t itemId;
        EEquipState state;
        const char* caption;
        bool isUnmet;
    } kCases[] = {
        {kSabre, kSlotWorn, "BUTTON_OK", false},        {kSabre, kSlotReady, "UI_BAG_EQUIP", false},
        {kSabre, kSlotCanBeMade, "UI_EQUIP_SYN", true}, {kSabre, kSlotTooEarly, "BUTTON_OK", true},
        {kSabre, kSlotLacking, "UI_EQUIP_SYN", false},  {kUnmakeable, kSlotLacking, "UI_GET_WAY", false},
    };
    for (const auto& row : kCases) {
        ShowEquipDetail(row.itemId, 0, hero, row.state);
        Frame();
        EXPECT_TRUE(Shows(row.caption)) << row.state;
        const auto* level = FindWindow(kFuncEquip)->Find<Text>(11);
        EXPECT_EQ(level->GetColor().b < 200, row.isUnmet) << row.state;
    }
    TapText("UI_GET_WAY");
    Pass(400);
    EXPECT_TRUE(Shows("getway_Label_74"));
    TapText("BUTTON_BACK");
    Pass(200);
    EXPECT_FALSE(FindWindow(kFuncEquip));
}

TEST_F(ItemDetailTest, AReconnectLeavesThePlayerAtTheMaterialThatHeLooksUp) {
    constexpr uint32_t kBlade = 1009;
    constexpr uint32_t kSword = 1001;
    ShowEquipDetail(kBlade, 0, Hero(114), kSlotCanBeMade);
    TapText("UI_EQUIP_SYN");
    Pass(400);
    TapMaterial(0);
    ASSERT_TRUE(Shows(NameOf(kSword)));
    const int pieces = Owned(kSword);
    ASSERT_TRUE(DropConnection());
    servers.Give(kRole, localserver::Gift::kItem, 5, kSword);
    ASSERT_TRUE(AwaitReconnect());
    EXPECT_EQ(Owned(kSword), pieces + 5);
    EXPECT_TRUE(FindWindow(kFuncEquip) && Shows(NameOf(kSword)));
}

// Soul stones of one hero for those of another.
class ExchangeTest : public ItemDetailTest {
protected:
    enum Tag { kDirectedOne = 10, kDirectedFive = 12, kRandomFive = 16, kSource = 18, kTarget = 19 };

    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(ItemDetailTest::SetUp());
        ASSERT_TRUE(TapPicture("button_73.png") && FindWindow(kFuncChangeChip));
    }
    void TapTag(int tag) { Tap(*FindWindow(kFuncChangeChip)->Find(tag)); }
    void Choose(Tag slot, const char* head) {
        TapTag(slot);
        Frame();
        EXPECT_TRUE(TapPicture(head)) << head;
        Pass(200);
    }
};

TEST_F(ExchangeTest, StonesAreExchangedForThoseOfAHeroWhoIsChosenOrDrawn) {
    TapTag(kDirectedOne);
    EXPECT_TRUE(Shows("UI_SELECT_SOURCE_HERO"));
    Pass(kToastTime);
    Choose(kSource, "head101.png");
    TapTag(kDirectedOne);
    EXPECT_TRUE(Shows("UI_SELECT_TARGET_HERO"));
    Pass(kToastTime);
    TapTag(kTarget);
    Frame();
    KeepPicture("exchange-target");
    EXPECT_FALSE(Picture("head105.png"));  // comes with more stars
    TapPicture("head102.png");
    Pass(200);
    KeepPicture("exchange-chosen");

    const int given = Owned(3101);
    const int had = Owned(3102);
    TapTag(kDirectedFive);
    ASSERT_TRUE(Await([] { return FindWindow(kFuncChangeChipInfo) != nullptr; }));
    EXPECT_EQ(Owned(3101), given - 25);
    EXPECT_EQ(Owned(3102), had + 5);
    EXPECT_TRUE(Shows(FormatText(LanStringFind("UI_CHIP_NUM"), given - 25)));
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(200);
    ASSERT_FALSE(FindWindow(kFuncChangeChipInfo));

    const int diamonds = GetUser()->data.diamonds;
    TapTag(kRandomFive);
    ASSERT_TRUE(TapText("BUTTON_OK"));
    ASSERT_TRUE(Await([] { return FindWindow(kFuncChangeChipInfo) != nullptr; }) && Settle());
    KeepPicture("exchange-result");
    EXPECT_EQ(GetUser()->data.diamonds, diamonds - 80);
    EXPECT_EQ(Owned(3101), given - 40);
}

}  // namespace
