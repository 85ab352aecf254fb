/*
 * Follows marks from the server's messages to the hero's life and the windows that show them. Some
 * steps go the whole way, with a request sent and its answer awaited; others write into the user's
 * marks or feed in a message directly, to reach states such as a pending wash or a repeated
 * answer. The last test needs no server and checks only how a mark is drawn.
 */
#include "client/systems/mark_client.h"
#include "client/ui/modes/mark/mark_picture.h"
#include "common/model/creature/npc.h"
#include "common/systems/hero/hero_container.h"
#include "engine/pictures/sheets.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

class MarksTest : public OnlineTest {
protected:
    // An ASSERT only leaves this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop
    // as well.
    void Enter() {
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        OpenWindow(kFuncMarks);
        Pass(100);
    }
    // What is added to the first hero's greatest life, which shows whether a mark counts once,
    // twice or not at all.
    static int Life() { return GetUser()->GetHeroes().GetHero(0)->data[kAttrMaxHp].additions; }
    // Needs a mark in the left place, so engraving has to be settled first.
    static MarkUserInfo& Left() { return *CGsMarkMgr::FindMark(*GetUser(), kLeftMark); }
    // Delivers a message as the server would and waits until it is handled, so its effect can be
    // checked on the next line.
    void Hear(int16_t id, const std::string& payload) {
        const auto system = static_cast<int16_t>(MarkSystem()->GetIndex());
        ASSERT_TRUE(servers.Send(kRole, Bytes(kGameSystemMessage, system, id) + payload) && Settle());
    }
};

TEST_F(MarksTest, HeroesCarryAMarkOnceThroughAReconnectAndLoseItWhole) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    EXPECT_TRUE(FindWindow(kFuncMarkChange));  // the left place is empty
    const int bare = Life();
    MarkSystem()->Send_MarkKeYin(kLeftMark, 2);
    ASSERT_TRUE(Settle());
    const int marked = Life();
    EXPECT_GT(marked, bare);
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_EQ(Life(), marked);

    // Messages that are late, repeated, or for a place that doesn't exist.
    const std::string choice = Bytes(U8{kLeftMark}, U8{kKeepWash});
    // Sets up a wash worth 30 that awaits its choice. The first answer adds 30, and the repeated
    // one finds nothing pending, so the sum stays at marked + 30.
    Left().washPending = 1;
    Left().entries[0].washResult = 30;
    for (int i = 0; i < 2; ++i) Hear(s2c_mark::kSettled, choice);
    for (const int16_t id :
         {s2c_mark::kEngraved.id, s2c_mark::kCleared.id, s2c_mark::kLevelledUp.id, s2c_mark::kSettled.id}) {
        Hear(id, Bytes(U8{3}, U8{0}));
    }
    EXPECT_EQ(Life(), marked + 30);
    // With both windows closed, the clearing must still reach the heroes. It takes back the 30 as
    // well as the engraving.
    for (const EFUNC_TYPE id : {kFuncMarkChange, kFuncMarks}) FindWindow(id)->CloseUI();
    Hear(s2c_mark::kCleared, Bytes(U8{kLeftMark}, U8{0}));
    EXPECT_EQ(Life(), bare);
}

TEST_F(MarksTest, ThePanelOfAMarkClosesWhenTheMarkIsGoneAfterAReconnect) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    MarkSystem()->Send_MarkKeYin(kLeftMark, 2);
    ASSERT_TRUE(Settle());
    FindWindow(kFuncMarkChange)->CloseUI();
    Pass(100);
    Tap(*FindWindow(kFuncMarks)->Find(22));
    Pass(1000);
    const Node& send = *FindWindow(kFuncMarks)->Find(87);
    EXPECT_TRUE(send.IsShown());
    // An empty set of marks, as the server would report it if the mark had gone in the meantime.
    Hear(s2c_mark::kInfo, Bytes(SMarks{}));
    Pass(1000);
    EXPECT_FALSE(send.IsShown());
}

TEST_F(MarksTest, AnOfferIsNotSettledByTheTapThatAskedForIt) {
    constexpr int kOpenWash = 24;
    constexpr int kKeep = 190;
    ASSERT_NO_FATAL_FAILURE(Enter());
    MarkSystem()->Send_MarkKeYin(kLeftMark, 2);
    ASSERT_TRUE(Settle());
    FindWindow(kFuncMarkChange)->CloseUI();
    Left().level = 20;
    // The level was changed behind the window's back, so it has to be refreshed before the tap.
    FindWindow(kFuncMarks)->OpenUI();
    Tap(*FindWindow(kFuncMarks)->Find(kOpenWash));
    Pass(1000);
    Left().washPending = 1;
    FindWindow(kFuncMarks)->OpenUI();
    const Node& keep = *FindWindow(kFuncMarks)->Find(kKeep);
    ASSERT_TRUE(keep.IsShown());
    // Comes right after the offer appears, with no time passed, as a second tap of the same finger
    // would. Nothing may be sent for it; the later tap sends the choice once.
    host.Tap(keep.ToWorld(keep.Middle()));
    EXPECT_EQ(TakeSent(c2s_mark::kSettle), 0);
    Tap(keep);
    EXPECT_EQ(TakeSent(c2s_mark::kSettle), 1);
}

// It covers the shop, so it must close first.
TEST_F(MarksTest, WhoeverCannotPayForTheClearingIsLedToTheShop) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    MarkSystem()->Send_MarkKeYin(kLeftMark, 2);
    ASSERT_TRUE(Settle());
    Left().level = 10;
    // Without diamonds the tap leads to a question that offers the way to the shop.
    GetUser()->data.diamonds = 0;
    FindWindow(kFuncMarkChange)->OpenUI();
    Tap(*FindWindow(kFuncMarkChange)->Find(151));
    Pass(600);
    ASSERT_TRUE(TapText("UI_GOTO_VIP"));
    EXPECT_TRUE(FindWindow(kFuncRecharge));
    EXPECT_FALSE(FindWindow(kFuncMarkChange));
}

TEST_F(MarksTest, ALayerIsLitFromItsLevelOnAndBrightensOnTheWayThere) {
    ASSERT_TRUE(StartApp());
    const SheetHold sheet("res/plist/mark.plist");
    int step = -4;
    CMarkGlows glows(step);
    const Ref<Node> parent = create<Node>(Size{100, 100});
    PutMarkPicture(*parent, 1, {}, 1, glows, 15);  // its steps open at 10, 20 and 30
    // Level 15 is halfway from 10 to 20, so the layer for 20 has 175, halfway between 95 and 255.
    // The layer for 30 hasn't begun to brighten and stays at 95.
    std::vector<int> light;
    for (const Ref<Node>& layer : parent->Children()) light.push_back(layer->GetColor().r);
    EXPECT_EQ(light, (std::vector{255, 255, 175, 95}));

    // A new picture on the same parent takes the place of the old one; otherwise the layers would
    // add up.
    PutMarkPicture(*parent, 8, {}, 1, glows);
    EXPECT_EQ(parent->ChildCount(), 4u);
}

}  // namespace
