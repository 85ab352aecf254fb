/*
 * Tests the rules for spending: one purchase at a time, a price and purse checked at the moment of
 * agreement, and a clear word to the player when the outcome is unknown. The fixture's purchase
 * sends a request for the server's time and counts it in sent, so it waits for a real reply
 * without costing anything. Other tests use real purchases, stamina and renaming, and compare the
 * diamonds through Paid. Faults and outages of the local servers delay, swallow or cut off the
 * answers.
 */
#include "client/ui/framework/spending.h"

#include "client/core/requests.h"
#include "client/systems/hero_client.h"
#include "client/systems/item_client.h"
#include "client/systems/misc_client.h"
#include "client/systems/sync/sync_system.h"
#include "client/ui/framework/tip_layer.h"
#include "client/ui/hud/buy_stamina.h"
#include "common/data/vip_table.h"
#include "common/model/user/user_events.h"
#include "common/protocol/sync.h"
#include "engine/widgets/edit_box.h"
#include "tests/client/ui/hub_test.h"

namespace {

class SpendingTest : public HubTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(HubTest::SetUp());
        ASSERT_TRUE(servers.Give(kRole, localserver::Gift::kDiamonds, 1000));
        ASSERT_TRUE(servers.Give(kRole, localserver::Gift::kVipPoints, 5000) && Settle());
        // Noted after the gifts have arrived, since Paid measures every expense against this sum.
        diamonds = Player().diamonds;
    }
    int Paid() const { return diamonds - GetUser()->data.diamonds; }
    static int FirstPrice() { return GetUser()->GetVipInfo()->buyBp[0]; }
    static bool Waits() { return !App()->Link().AwaitedReplies().IsEmpty(); }

    bool BuyStamina() {
        ShowBuyBp(Windows());
        return TapText("UI_GET_BP");
    }
    bool Rename(const std::string& name) {
        // The window is opened, and its button for renaming tapped, only if it isn't there yet. A
        // test that finds it open has to tap that button itself before a further rename.
        if (!FindWindow(kFuncUserInfo) && !(OpenWindow(kFuncUserInfo) && TapText("UserInfo_babel_17"))) return false;
        FindWindow(kFuncUserInfo)->Find<engine::EditBox>(30)->SetText(name);
        return TapText("BUTTON_OK");
    }

    int diamonds = 0;
    int sent = 0;
    // What the offer costs at present. Tests change it while a question is open, and no value
    // means that the offer is gone.
    std::optional<int64_t> price = 50;
    // Holds the price the player is shown, a function for the price at the moment of paying, and
    // the function that sends the request.
    const SPurchase purchase{{ECoin::kDiamonds, 50},
                             [this](const CGameUser&) { return price; },
                             [this] {
                                 ++sent;
                                 App()->SendPacket(
                                     WriteMessage(BeginRequest(kSyncSystemName), c2s_sync::kGetServerTime),
                                     s2c_sync::kServerTime);
                             }};
};

TEST_F(SpendingTest, APurchaseGoesOutOnceUntilItsReply) {
    EXPECT_TRUE(Spend(Hud(), purchase));
    EXPECT_FALSE(Spend(Hud(), purchase));
    EXPECT_FALSE(ConfirmSpending(Hud(), "Pay?", purchase));
    // Entering the stage again must not make the client forget that a reply is due.
    GameStage().EnterStage();
    EXPECT_FALSE(Spend(Hud(), purchase));
    ASSERT_TRUE(Await([] { return !Waits(); }));
    EXPECT_TRUE(Spend(Hud(), purchase));
    // Only the first and the last attempt got through; the three in between sent nothing.
    EXPECT_EQ(sent, 2);
}

TEST_F(SpendingTest, OfTwoOpenQuestionsOnlyOneBuys) {
    ConfirmSpending(Hud(), "Pay?", purchase);
    ConfirmSpending(Hud(), "Pay?", purchase);
    // The reply is awaited between the taps, so it isn't a pending purchase that holds back the
    // second question.
    ASSERT_TRUE(TapText("BUTTON_OK") && Await([] { return !Waits(); }) && TapText("BUTTON_OK"));
    EXPECT_FALSE(Shows("Pay?"));
    EXPECT_EQ(sent, 1);
}

TEST_F(SpendingTest, PriceAndPurseAreLookedAtWhenThePlayerAgrees) {
    // First the price has risen from 50 to 100, then the offer has gone. Either way the player has
    // agreed to something that no longer holds, and nothing is sent.
    for (const std::optional<int64_t> now : {std::optional<int64_t>(100), std::optional<int64_t>()}) {
        ConfirmSpending(Hud(), "Pay?", purchase);
        price = now;
        ASSERT_TRUE(TapText("BUTTON_OK"));
        EXPECT_TRUE(Shows("MSG_OFFER_CHANGED"));
        Pass(1600);
    }
    price = 50;
    const RegisterWindow<Blank> recharge(kFuncRecharge);
    ConfirmSpending(Hud(), "Pay?", purchase);
    // One diamond less than the price, so the answer is the way to recharge instead of a purchase.
    GetUser()->data.diamonds = 49;
    ASSERT_TRUE(TapText("BUTTON_OK") && Shows("UI_NOR_RMB"));
    KeepPicture("confirmation");
    ASSERT_TRUE(TapText("UI_GOTO_VIP"));
    EXPECT_TRUE(FindWindow(kFuncRecharge));
    EXPECT_EQ(sent, 0);
}

// The question's OK lies over the one that has opened it.
TEST_F(SpendingTest, ASecondTapAtTheSamePlaceAgreesOnlyWhenThePlayerCanHaveRead) {
    // The first new name is free. The second one costs diamonds, so its OK opens a question
    // instead of sending.
    ASSERT_TRUE(Rename("Brannoc") && Settle() && TapText("UserInfo_babel_17") && Rename("Corwyn"));
    const engine::Node& ok = *FindShownText(*Hud(), LanStringFind("BUTTON_OK"));
    const engine::Vec2 place = ok.ToWorld(ok.Middle());
    Pass(500);
    // Still too early, so the tap must not count as consent. The same tap after a further pause
    // has to pay.
    host.Tap(place);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Paid(), 0);

    Pass(125);
    host.Tap(place);
    ASSERT_TRUE(Settle());
    EXPECT_GT(Paid(), 0);
}

// A message takes its touches ahead of everything else.
TEST_F(SpendingTest, ADoubleTapOnAMessageDoesNotReachWhatLiesUnderIt) {
    int taps = 0;
    engine::Button& below = Hud()->Put<engine::Button>(At(Hud()->Middle()).Z(kAboveBars), "button_0002.png");
    below.OnTap([&taps] { ++taps; });
    ShowBox(Hud(), "Sold out");
    const engine::Vec2 place = below.ToWorld(below.Middle());
    // Time passes after each tap, so the second one comes when the first may already have closed
    // the message.
    for (int tap = 0; tap < 2; ++tap, Pass(150)) host.Tap(place);
    EXPECT_TRUE(Boxes().empty());
    EXPECT_EQ(taps, 0);
    // Shows that the button does work at this place, which gives the zero above its meaning.
    Tap(below);
    EXPECT_EQ(taps, 1);
}

TEST_F(SpendingTest, APurchaseGivenUpInAnOutageIsToldAndNeverSent) {
    // The server is made unreachable before the connection is dropped, so that the client can't
    // simply reconnect.
    servers.SetReachable(Server::kFirstGame, false);
    servers.Drop(kRole);
    Wait(95);
    ASSERT_TRUE(TapBox() && BuyStamina());
    // Long enough for the request to be given up while it is still unsent.
    Wait(92);
    EXPECT_EQ(BoxText(), LanStringFind("MSG_REQUEST_NOT_SENT"));
    KeepPicture("request-not-sent");
    ASSERT_TRUE(TapBox() && BuyStamina());

    servers.SetReachable(Server::kFirstGame, true);
    ASSERT_TRUE(AwaitReconnect());
    // Two purchases were asked for in the outage, but only the price of one is paid: the abandoned
    // one was not sent after all.
    EXPECT_EQ(Paid(), FirstPrice());
}

TEST_F(SpendingTest, APurchaseThatWasCutOffAllowsNoOtherUntilThePlayerIsKnownAgain) {
    ASSERT_TRUE(Spend(Hud(), purchase));
    servers.SetReachable(Server::kFirstGame, false);
    // The request has left and its answer can't arrive any more, so nobody on this side knows
    // whether it was carried out.
    App()->DisconnectServer();
    Wait(95);
    EXPECT_FALSE(Spend(Hud(), purchase));
    EXPECT_TRUE(Shows("MSG_PURCHASE_IN_DOUBT"));

    servers.SetReachable(Server::kFirstGame, true);
    ASSERT_TRUE(AwaitReconnect());
    // The message comes with the reconnection, and from then on purchases are allowed again.
    EXPECT_EQ(BoxText(), LanStringFind("MSG_PURCHASE_UNANSWERED"));
    EXPECT_TRUE(Spend(Hud(), purchase));
}

// Skill levels and flasks, which the player has seen given before they were sent.
TEST_F(SpendingTest, WhatWasShownAsDoneIsToldWhenItIsCutOffButHoldsUpNoPurchase) {
    const std::function<bool()> kSend[] = {
        [] {
            return HeroSystem()->SendSkillsLevel({{1, uint8_t{2}}}, 0);
        },
        [] {
            return ItemSystem()->SendUseExpItem(2001, {{101, 1}});
        },
    };
    for (const auto& send : kSend) {
        ASSERT_TRUE(send());
        // The waiting request is not a purchase, so it must not hold one up.
        EXPECT_TRUE(Spend(Hud(), purchase));
        ASSERT_TRUE(Await([] { return !Waits(); }));

        ASSERT_TRUE(send());
        App()->DisconnectServer();
        ASSERT_TRUE(AwaitReconnect());
        // Though it blocks nothing, a request of this kind is reported just like a purchase when
        // the connection breaks.
        EXPECT_EQ(BoxText(), LanStringFind("MSG_PURCHASE_UNANSWERED"));
        KeepPicture("purchase-unanswered");
        ASSERT_TRUE(TapBox());
    }
}

TEST_F(SpendingTest, ANewConnectionWithoutThePlayerEndsNoDoubtAndIsMadeAgain) {
    // The server doesn't answer the attempt to join, so the new connection stands while the player
    // is still away.
    servers.AddFault({Step::kJoin, Fault::kSilence});
    ASSERT_TRUE(servers.Switch(kRole));
    App()->Link().AwaitedReplies().Purchase(
        [] { App()->Link().AwaitedReplies().Add(1, 9999, CAwaitedReplies::ERequest::kSent); });
    ASSERT_TRUE(Await([this] { return Player().away; }) && Settle());
    EXPECT_FALSE(Spend(Hud(), purchase));

    // The client has to give up the silent connection by itself and make another. Only then may
    // the player spend again.
    ASSERT_TRUE(AwaitOverTime(92, [] { return GameStage().IsReconnecting(); }) && AwaitReconnect());
    EXPECT_TRUE(Spend(Hud(), purchase));
}

TEST_F(SpendingTest, ALateAnswerToTheFreeRenameCostsNothing) {
    // The answer takes five seconds, so the second name is tried while the first is still waiting.
    // It must neither replace the first nor be paid for.
    servers.AddFault({Step::kSystemMessage, Fault::kDelay, 5000});
    ASSERT_TRUE(Rename("Brannoc") && Rename("Corwyn"));
    Wait(7);
    EXPECT_EQ(GetUser()->name, "Brannoc");
    EXPECT_EQ(Paid(), 0);
}

TEST_F(SpendingTest, APurchaseThatIsNeverAnsweredIsToldAndThePlayerIsFetchedAnew) {
    servers.AddFault({Step::kSystemMessage, Fault::kSilence});
    ASSERT_TRUE(Rename("Brannoc"));
    ASSERT_TRUE(AwaitOverTime(92, [] { return GameStage().IsReconnecting(); }) && AwaitReconnect());
    EXPECT_EQ(BoxText(), LanStringFind("MSG_PURCHASE_UNANSWERED"));
    ASSERT_TRUE(TapBox());
    EXPECT_TRUE(Shows("Brannoc") && !Shows(kRole));  // only the answer was lost
    ASSERT_TRUE(TapText("UserInfo_babel_17") && Rename("Corwyn") && Settle());
    // The free rename was used up although its answer was lost, so the client now has to ask for
    // the price. The question isn't answered, and Paid stays 0.
    EXPECT_TRUE(Shows(FormatText(LanStringFind("CHANGE_NAME"), RenamePrice(*GetUser()))));
    EXPECT_EQ(Paid(), 0);
}

TEST_F(SpendingTest, ARefusalThatIsOnlyAMessageEndsTheWaitForARename) {
    // Builds a message of the server by hand, a text with its flags, and gives it straight to the
    // sync system.
    const auto tell = [](uint8_t flags) {
        qo_lib::QoPacket message(64);
        message.BeginWrite();
        WriteFields(message, "No", flags).BeginRead();
        SystemSync()->ProcessCmd(s2c_sync::kSysMsg, message);
    };
    ASSERT_TRUE(Rename("Brannoc"));
    // A marquee is no answer to the rename and leaves it waiting, whereas the toast below ends the
    // wait.
    tell(kSysMsgMarquee);
    EXPECT_TRUE(Waits());
    tell(kSysMsgToast);
    EXPECT_FALSE(Waits());
}

}  // namespace
