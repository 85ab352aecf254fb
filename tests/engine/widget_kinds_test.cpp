/*
 * Places each kind of widget at a known spot, presses or changes it, and reads single pixels of
 * the drawn frame to tell which picture is shown and how it is fitted. The two-coloured pictures
 * reveal flipping, cutting and stretching by the colour found at a chosen point. Clones are
 * checked through pixels too, with the original removed or never added, so that what is seen must
 * come from the copy.
 */
#include <cmath>

#include "engine/pictures/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/loading_bar.h"
#include "engine/widgets/menu_item.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/slider.h"
#include "tests/engine/swatches.h"

using namespace engine;

namespace {

using WidgetKindsTest = SwatchTest;

constexpr Vec2 kSpot{100, 100};
// With the lower left corner at (100, 100), a point such as (110, 110) lies 10 units into the
// picture.
const Placement kCorner = At(kSpot).Anchor(kBottomLeft);

TEST_F(WidgetKindsTest, APlainImageKeepsItsPictureInALargerSizeAndAFittedOneFillsIt) {
    auto& image = scene->Put<ImageView>(kCorner, "halves");
    // An unknown name is refused and leaves the old picture and its size as they were.
    EXPECT_FALSE(image.SetFrame("unknown"));
    EXPECT_FALSE(ImageView::FromFrame("unknown"));
    EXPECT_EQ(image.GetSize(), (Size{40, 20}));

    image.SetSize({200, 100});
    image.SetFlipped(true);
    // The picture stays 40 wide in its corner of the larger size: blue up to x 120 after the flip,
    // red up to 140, and nothing at 250.
    EXPECT_EQ(Seen({110, 110}), kBlue);
    EXPECT_EQ(Seen({130, 110}), kRed);
    EXPECT_EQ(Seen({250, 150}), kBlack);

    image.Stretch({200, 100});
    image.SetFrame("rimmed");
    // Stretching widens the rim with the picture, so it covers a point 10 units in. Slicing keeps
    // the rim narrow, and the same point then shows the middle.
    EXPECT_EQ(Seen({110, 150}), kRed);
    image.Slice({200, 100});
    scene->Add(image.Clone());
    image.Remove();
    EXPECT_EQ(Seen({110, 150}), kBlue);
    EXPECT_EQ(Seen({298, 150}), kRed);
}

TEST_F(WidgetKindsTest, ALoadingBarIsCutAndHoldsItsPercent) {
    auto& bar = scene->Put<LoadingBar>(kCorner, "halves", 50.0f);
    // Half of 40 units ends at x 120. A squeezed picture would already be blue at 117, so red
    // there shows that the bar is cut.
    EXPECT_EQ(Seen({117, 110}), kRed);
    EXPECT_EQ(Seen({123, 110}), kBlack);
    EXPECT_EQ(bar.Clone<LoadingBar>()->Percent(), 50);
    // Out-of-range values go to the nearer end, and a value that is not a number becomes 0.
    for (const auto& [given, kept] : {std::pair{-1.0f, 0.0f}, {250.0f, 100.0f}, {NAN, 0.0f}}) {
        bar.SetPercent(given);
        EXPECT_EQ(bar.Percent(), kept);
    }
}

TEST_F(WidgetKindsTest, APanelShowsItsFillOrBackgroundAndSoDoesItsClone) {
    const Ref<Panel> panel = create<Panel>(Size{200, 100}, kGreen);
    scene->Add(panel->Clone());
    EXPECT_EQ(Seen({2, 50}), kGreen);
    panel->SetBackground("rimmed");
    scene->Add(panel->Clone());
    EXPECT_EQ(Seen({2, 50}), kRed);
    EXPECT_EQ(Seen({10, 50}), kBlue);
}

TEST_F(WidgetKindsTest, AButtonShowsThePictureOfItsStateOrShadesTheNormalOne) {
    auto& button = scene->Put<Button>(At(kSpot), "red");
    host.Press(kSpot);
    EXPECT_EQ(Seen(kSpot), kRed * kPressedShade);
    button.SetFrame("green", Button::kPressed);
    // A picture given for the current state shows at once, in the middle of the press.
    EXPECT_EQ(Seen(kSpot), kGreen);
    host.Lift(kSpot);
    EXPECT_EQ(Seen(kSpot), kRed);

    button.SetBright(false);
    const Color grey = Seen(kSpot);
    // Without a disabled picture the red one is drawn grey, with equal red and green.
    EXPECT_TRUE(grey.r > 0 && grey.r == grey.g);
    button.SetFrame("blue", Button::kDisabled);
    EXPECT_EQ(Seen(kSpot), kBlue);

    button.Slice({160, 60});
    Button* copy = scene->Add(button.Clone<Button>());
    button.Remove();
    EXPECT_EQ(Seen({170, 120}), kBlue);
    copy->SetBright(true);
    EXPECT_EQ(Seen({170, 120}), kRed);
}

TEST_F(WidgetKindsTest, AButtonsTitleFollowsItsStateAndAKindMayPlaceIt) {
    struct LeftTitled : Button {
        using Button::Button;
        void needsLayout() override {
            Button::needsLayout();
            // Comes after the base layout so that this X is the one that stays. Half the width
            // puts the left edge of the title at 0.
            Title().SetX(Title().Width() / 2);
        }
    };
    auto& button = scene->Put<LeftTitled>(At(kSpot), "red");
    button.Slice({200, 60}).SetTitle("Up", TextStyle(30)).SetTitle("Down", TextStyle(20), Button::kPressed);
    host.Press(kSpot);
    EXPECT_EQ(button.Title().GetText(), "Down");
    EXPECT_FLOAT_EQ(button.Title().Box().x, 0);
    // Given while the pressed title is showing, this changes the normal one and keeps its size of
    // 30.
    button.SetTitle("Again");
    host.Lift(kSpot);
    EXPECT_EQ(button.Title().GetText(), "Again");
    EXPECT_EQ(button.Title().Style().size, 30);
    // The title does not count among the children.
    EXPECT_EQ(button.ChildCount(), 0u);
}

TEST_F(WidgetKindsTest, AMenuItemSwapsItsLooks) {
    int taps = 0;
    scene->Put<MenuItem>(At(kSpot), create<Sprite>("red"), create<Sprite>("green")).OnTap([&taps] { ++taps; });
    host.Press(kSpot);
    EXPECT_EQ(Seen(kSpot), kGreen);
    host.Lift(kSpot);
    EXPECT_EQ(Seen({83, 93}), kRed);
    EXPECT_EQ(taps, 1);

    // With the same picture for both looks, a press is shown by shading instead.
    scene->Put<MenuItem>(At(kSpot), "blue", "blue");
    host.Press(kSpot);
    EXPECT_EQ(Seen(kSpot), kBlue * kPressedShade);
}

TEST_F(WidgetKindsTest, ASliderTellsOnlyOfTheFingersChanges) {
    std::vector<float> told;
    auto& slider = scene->Put<Slider>(At(kSpot).Anchor(kLeft), "red", "green", "blue");
    slider.SetSize({400, 20});
    slider.OnChange([&told](float percent) { told.push_back(percent); });
    // A change made by the program is kept unrounded and is not told.
    slider.SetPercent(0.33f);
    EXPECT_EQ(slider.Percent(), 0.33f);

    // The track runs from x 100 to 500, so 200 means 25 and 300 means 50. Leaving the track
    // upwards does not end the drag.
    host.Press({200, 100});
    host.Move({300, 300});
    EXPECT_EQ(Seen({200, 100}), kGreen);
    EXPECT_EQ(Seen({300, 100}), kBlue);
    EXPECT_EQ(Seen({400, 100}), kRed);
    host.Move({700, 100});
    // Still 100, so it is not told a second time.
    host.Move({800, 100});
    host.Lift({800, 100});
    EXPECT_EQ(slider.Clone<Slider>()->Percent(), 100);

    // The value is 100 already, so this press tells nothing. The move to 400 then tells 75, and
    // after disabling nothing more comes.
    host.Press({515, 100});  // on the half of the knob beyond the track
    host.Move({400, 100});
    slider.SetEnabled(false);
    host.Move({300, 100});
    EXPECT_EQ(told, (std::vector<float>{25, 50, 100, 75}));
}

}  // namespace
