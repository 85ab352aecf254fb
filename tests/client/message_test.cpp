/*
 * Taps on tip boxes, the loading mask and toasts, and checks whether touches stop there or reach
 * the scene below. The fixture counts the taps that the scene itself receives, so a count that
 * stays the same means that something above took the touch. Rich labels are checked by reading
 * their pieces back as lines of text.
 */
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/tip_box.h"
#include "client/ui/framework/toast.h"
#include "engine/text/label.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

constexpr Vec2 kOkButton{480, 245};
// Far from the box and its button, so a tap here is an outside touch.
constexpr Vec2 kCorner{20, 20};

class MessageTest : public EngineTest {
protected:
    MessageTest() {
        scene->SwallowTouches().ended = [this](Touch&) { ++tapsOnScene; };
    }

    // The pieces from the top down, with "/" between two lines.
    static std::string Pieces(const CGameRichLabel& label) {
        // The heights are sorted from the greatest down, since y grows upwards. Pieces at the same
        // height are joined in the order of the children.
        std::map<float, std::string, std::greater<>> lines;
        for (const Ref<Node>& piece : label.Children()) {
            lines[piece->Position().y] += static_cast<Label&>(*piece).GetText();
        }
        std::string text;
        for (const auto& [y, line] : lines) text += (text.empty() ? "" : "/") + line;
        return text;
    }

    int tapsOnScene = 0;
};

TEST_F(MessageTest, ABoxRunsItsActionOnlyByItsButtonAndLetsNoTouchPast) {
    int actions = 0;
    // The first box closes at the outside tap and the second stays, which is why the button below
    // belongs to the second. Closing the first must not run its action.
    for (const bool closesOutside : {true, false}) {
        auto& box = *scene->Add(create<CGameTipBox>());
        box.closesOnOutsideTouch = closesOutside;
        box.onOk = [&] { ++actions, scene->RemoveChildren(); };
        box.OpenTip("Hello");
        host.Tap(kCorner);
        EXPECT_EQ(scene->ChildCount(), closesOutside ? 0u : 1u);
    }
    EXPECT_EQ(actions, 0);
    host.Tap(kOkButton);
    EXPECT_EQ(actions, 1);
    EXPECT_EQ(tapsOnScene, 0);
}

TEST_F(MessageTest, TheTimeOutBoxLiftsTheMaskSoThatItCanBeAnswered) {
    // Added twice, yet a single time-out box is enough to lift the mask: after its button, the
    // next tap reaches the scene.
    AddLoadingAction(scene.Get());
    AddLoadingAction(scene.Get());
    host.Tap(kCorner);
    AddOutGame(scene.Get(), "No answer");
    host.Tap(kCorner);
    EXPECT_EQ(tapsOnScene, 0);
    host.Tap(kOkButton);
    host.Tap(kCorner);
    EXPECT_EQ(tapsOnScene, 1);

    Layer& layer = scene->Put<Layer>(At(0, 0));
    // A second call for the same parent gives back the box that is already there.
    EXPECT_EQ(AddOutGame(&layer), AddOutGame(&layer));
}

TEST_F(MessageTest, AToastTakesTouchesUntilItGoes) {
    ShowToast(scene.Get(), "Done");
    host.Tap(kCorner);
    // Long enough for the toast to remove itself, so only the second tap counts.
    host.Wait(1.5f);
    host.Tap(kCorner);
    EXPECT_EQ(tapsOnScene, 1);
    EXPECT_EQ(scene->ChildCount(), 0u);
}

TEST_F(MessageTest, ARichTextIsCutIntoLinesAndSegments) {
    // One more than six digits need, so that rounding does not push the sixth to the next line.
    const float sixDigits = MeasureText("000000", TextStyle(20)).width + 1;
    // A # ends a line, a | separates segments, and a width of 0 means no wrapping. Segments of
    // kinds 2 and 3 show nothing, while an unknown kind or a missing colour shows the raw text. In
    // the fifth case 4 + 4 characters exceed six, so the word moves down whole, and 4 + 3 do so
    // again. The last shows that broken bytes count as characters, and that a line takes one even
    // if it is too narrow.
    const std::tuple<const char*, float, const char*> cases[] = {
        {"#a##b#", 0, "a/b"},
        {"1;255;0;0;red|plain", 0, "redplain"},
        {"2;gone|3;gone|5;raw|1;;0;0;raw", 0, "5;raw1;;0;0;raw"},
        {"00000000000000", sixDigits, "000000/000000/00"},
        {"000 0000|000", sixDigits, "000 /0000/000"},
        {"王国的英雄", 61, "王国的/英雄"},
        {"a\xff\xfe", 1, "a/\xff/\xfe"},
    };
    auto& label = scene->Put<CGameRichLabel>(At(0, 0));
    for (const auto& [text, width, pieces] : cases) {
        label.setText(text, kWhite, kDefaultFont, 20, width, 0);
        EXPECT_EQ(Pieces(label), pieces);
    }

    // The fifth field sets the size, 30 instead of 20. The size 99999 must not count: the height
    // is that of the first segment plus the last argument, 4.
    label.setText("1;0;255;0;30;big|1;0;0;255;99999;huge", kWhite, kDefaultFont, 20, 0, 4);
    EXPECT_EQ(label.Children()[0]->GetColor(), (Color{0, 255, 0}));
    EXPECT_EQ(label.GetHeight(), MeasureText("big", TextStyle(30)).height + 4);
}

}  // namespace
