/*
 * Runs a small guide of four steps over the hub and checks which taps it lets through. SetUp
 * writes the steps as a table, starts the hub, and lays a wide button beneath the guide, so that
 * the counter tells whether a tap got past it. Finished steps are recorded in the user, and the
 * tests also add some there by hand to reach or rule out a later step. Between actions the tests
 * let time pass, because the guide reacts in later frames and ignores taps that come too soon.
 */
#include "client/ui/guide/guide_layer.h"

#include "client/ui/framework/press.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/tip_layer.h"
#include "common/model/user/user.h"
#include "tests/client/ui/hub_test.h"

namespace {

class GuideTest : public HubTest {
protected:
    void SetUp() override {
        // A modal step at the screen's left, one in a window that isn't modal, and one that nobody can skip.
        WriteFile("newguide.csv",
                  "ID,touchface,checktouch,autoFinish,touchoff,bCircle,nextid,bJump,cannotJump,JumpPos,CircleAnchor,"
                  "CirclePos,touchsize,maskOp,BackPos,TalkPos,talktext\n"
                  "1,1,1,9,IsGuideFinish(1)=0,IsFirstUser,2,1,,900;300,1,200;300,50;50,100,400;100,200;50,here\n"
                  "2,1,,9,IsGuideFinish(2)=0,IsFirstUser,,1,,900;300,1,300;300,50;50,100,400;100,200;50,there\n"
                  "3,104,1,9,IsGuideFinish(3)=0,,,,,900;300,1,200;300,50;50,,400;100,200;50,letters\n"
                  "4,1,1,9,IsGuideFinish(4)=0;IsGuideFinish(3),,,,1,900;300,1,0;0,0;0,,400;100,200;50,anywhere\n");
        // The table is written before the base class starts anything, so the hub finds these
        // steps.
        HubTest::SetUp();
        GetUser()->guide.needForced = true;
        GetUser()->guide.jump = false;
        // The button covers x from 150 to 950 and y from 250 to 350. The taps at x 200, 300, 600
        // and 850 all lie on it, so one that isn't counted was held back by the guide.
        auto& place = Hud()->Put<engine::Node>(engine::At(150, 250), engine::Size{800, 100});
        MakeButton(place, [this] { ++taps; });
        Pass(600);
    }

    // Gives the id of the current step, 0 if the guide's layer has none, and -1 if the HUD has no
    // such layer.
    static int Step() {
        for (const auto& child : Hud()->Children()) {
            const auto* guide = dynamic_cast<CGameGuideLayer*>(child.Get());
            if (guide) return guide->GetStep() ? guide->GetStep()->id : 0;
        }
        return -1;
    }
    void TapAt(float x) {
        host.Tap({x, 300});
        Pass(1100);
    }

    // A bare layer serves as the mail window, which is the panel that the third step needs.
    const RegisterWindow<CGameBaseLayer> mail{kFuncMail};
    int taps = 0;
};

TEST_F(GuideTest, AModalStepLetsOnlyItsPlaceThrough) {
    ASSERT_EQ(Step(), 1);
    TapAt(600);
    EXPECT_EQ(taps, 0);
    EXPECT_EQ(Step(), 1);
    EXPECT_TRUE(Shows("PLEASE_GUIDE"));

    // What lies before the guide comes first.
    const engine::Ref<CGameTipLayer> question(Confirm(Hud(), "Sure?"));
    ASSERT_TRUE(question);
    Pass(100);
    EXPECT_FALSE(Shows("GUIDE_JUMP"));
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(1100);
    EXPECT_FALSE(question->IsRunning());
    EXPECT_TRUE(Shows("GUIDE_JUMP"));
    EXPECT_EQ(Step(), 1);

    TapAt(200);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(Step(), 2);
    EXPECT_TRUE(GetUser()->IsGuideFinished(1));
    host.Tap({300, 300});
    host.Tap({300, 300});  // a hasty second tap is ignored
    Pass(1100);
    // One tap came from the first step, and one of the two hasty ones from the second.
    EXPECT_EQ(taps, 2);
    EXPECT_EQ(Step(), 0);
}

TEST_F(GuideTest, WhoTapsFastGetsOnToo) {
    host.Tap({200, 300});
    // The taps come 250 ms apart. A guard that began its wait anew with each ignored tap could
    // hold the step for good.
    for (int tap = 0; tap < 8; ++tap) {
        Pass(250);
        host.Tap({300, 300});
    }
    EXPECT_TRUE(GetUser()->IsGuideFinished(2));
}

TEST_F(GuideTest, ASkippedGuideKeepsOnlyWhatCannotBeSkipped) {
    ASSERT_TRUE(TapText("GUIDE_JUMP"));
    Pass(1100);
    EXPECT_EQ(Step(), 0);
    OpenWindow(kFuncMail);
    Pass(200);
    EXPECT_EQ(Step(), 0);
    FindWindow(kFuncMail)->CloseUI();
    // The fourth step has IsGuideFinish(3) among its conditions and is marked as one that can't be
    // skipped, so it comes up even after the skip.
    GetUser()->AddGuide(3);
    Pass(200);
    EXPECT_EQ(Step(), 4);
    TapAt(850);  // any place will do
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(Step(), 0);
}

// Such as a late answer that opens a window, closes one, or completes the step.
TEST_F(GuideTest, AModalStepGoesWhenItIsNotAskedForAndComesAgain) {
    ASSERT_EQ(Step(), 1);
    // With these two finished, neither can take the place of the first step, and a 0 means that no
    // step is shown.
    for (const int other : {3, 4}) GetUser()->AddGuide(other);
    OpenWindow(kFuncMail);
    Pass(200);
    EXPECT_EQ(Step(), 0);
    // Being hidden by a window doesn't count as finished, or the step couldn't return when the
    // window closes.
    EXPECT_FALSE(GetUser()->IsGuideFinished(1));
    FindWindow(kFuncMail)->CloseUI();
    Pass(200);
    EXPECT_EQ(Step(), 1);
    GetUser()->AddGuide(1);
    Pass(200);
    EXPECT_EQ(Step(), 0);
}

TEST_F(GuideTest, AStepThatIsNotModalGoesWithItsPanel) {
    // The first two steps have to be done before the mail's step gets its turn.
    TapAt(200);
    TapAt(300);
    OpenWindow(kFuncMail);
    Pass(200);
    ASSERT_EQ(Step(), 3);
    FindWindow(kFuncMail)->CloseUI();
    Pass(600);
    // The check is not for 0, because finishing the third step meets the condition of the fourth.
    EXPECT_NE(Step(), 3);
    EXPECT_TRUE(GetUser()->IsGuideFinished(3));
}

}  // namespace
