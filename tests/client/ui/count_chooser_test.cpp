/*
 * Checks the dialog that asks for a count, in which a slider, a number field and buttons all
 * change the same number. Open shows a new dialog in the fixture's scene and collects its answers
 * in one list, which is not emptied between two dialogs of a test.
 */
#include "client/ui/kit/count_chooser.h"

#include "client/ui/framework/ui_constants.h"
#include "client/ui/kit/hero_head.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/slider.h"
#include "tests/client/client_test.h"

using namespace engine;

namespace {

class CountChooserTest : public ClientTest {
protected:
    void Open(int chosen, int maximum) {
        if (!::App()) ASSERT_TRUE(StartApp());
        ShowScene(scene);
        chooser = scene->Add(create<CCountChooser>());
        ASSERT_TRUE(chooser);
        chooser->Ask(CStarLvHead::CreateHead("head1000.png", 4, 1, 3, 12, true), chosen, maximum,
                     [this](int count) { answers.push_back(count); });
        Frame();
    }
    std::string Number() const { return chooser->Find<EditBox>(13)->GetText(); }
    float Percent() const { return chooser->Find<Slider>(1)->Percent(); }
    void Type(const std::string& digits) {
        Tap(*chooser->Find(13));
        // One backspace is enough, as the counts in these tests have a single digit.
        host.Strike(Key::kBackspace);
        host.Type(digits);
    }

    // Members go in reverse order, so the sheets are held until the chooser and the scene have let
    // go of their pictures.
    const SheetHold common{kCommonSheet}, rims{"res/plist/rims.plist"}, heads{"res/plist/heads.plist"};
    const Ref<Scene> scene = create<Scene>();
    Ref<CCountChooser> chooser;
    std::vector<int> answers;
};

TEST_F(CountChooserTest, SliderFieldAndButtonsAgreeOnTheCount) {
    ASSERT_NO_FATAL_FAILURE(Open(1, 7));
    EXPECT_EQ(Number(), "1");
    KeepPicture("count-chooser");
    const Slider& slider = *chooser->Find<Slider>(1);
    // The count is the share of 7, rounded: 3.5 becomes 4 and 0.49 becomes 0.
    for (const auto& [share, number] :
         std::initializer_list<std::pair<float, const char*>>{{0.5f, "4"}, {0.07f, "0"}}) {
        host.Tap(slider.ToWorld(slider.GetSize().At({share, 0.5f})));
        EXPECT_EQ(Number(), number);
    }

    // More than the maximum is cut down to it, so the answer is 7.
    Type("99");
    TapText("BUTTON_OK");
    EXPECT_EQ(answers, std::vector<int>{7});
    EXPECT_FALSE(chooser->IsRunning());
}

TEST_F(CountChooserTest, OkAnswersOnceAndTheCrossNever) {
    ASSERT_NO_FATAL_FAILURE(Open(2, 5));
    TapText("BUTTON_ALL");
    EXPECT_EQ(Percent(), 100);
    TapText("BUTTON_CLEAR");
    EXPECT_EQ(Number(), "0");
    // The place is noted beforehand, since the first tap closes the dialog and the second has to
    // hit the same spot.
    const Vec2 ok = chooser->Find(4)->ToWorld(chooser->Find(4)->Middle());
    host.Tap(ok);
    host.Tap(ok);
    EXPECT_EQ(answers, std::vector<int>{0});

    ASSERT_NO_FATAL_FAILURE(Open(2, 5));
    Tap(*chooser->Find(2));
    EXPECT_FALSE(chooser->IsRunning());
    // The one answer is still that of the first dialog.
    EXPECT_EQ(answers.size(), 1u);
}

}  // namespace
