/*
 * Launches the whole gallery application and uses it as a person would, finding nodes by name and
 * tapping their middles. The tests look at the drawn pages, go through a recruitment and the way
 * out, and finally throw random input at it. What is checked is the visible result: pictures,
 * texts, the log, and whether the application has quit.
 */
#include "gallery/gallery.h"

#include <random>
#include <set>

#include "engine/host/screen.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/text.h"
#include "gallery/pages.h"
#include "tests/engine/engine_test.h"
#include "tests/qo_lib/log_capture.h"

using namespace engine;

namespace {

class GalleryTest : public EngineTest {
protected:
    // Launching belongs here and not in a constructor, since a fatal assertion has to be able to
    // stop the test.
    void SetUp() override {
        ASSERT_TRUE(host.GetEngine().Launch(gallery::MakeApp()));
        host.Frames();
    }

    template <class T = Node>
    static T* Named(const char* name) {
        return RunningScene()->Find<T>(name);
    }

    void Tap(const char* name) {
        const Node* node = Named(name);
        // A missing node ends this helper but not the test that called it.
        ASSERT_TRUE(node) << name;
        host.Tap(node->ToWorld(node->Middle()));
    }
};

size_t CountColors(const Image& picture) {
    std::set<int> colors;
    // Packs the three channels into one number, 8 bits each, and leaves out the alpha.
    for (const Color pixel : picture.pixels) colors.insert(pixel.r << 16 | pixel.g << 8 | pixel.b);
    return colors.size();
}

}  // namespace

TEST_F(GalleryTest, EveryPageIsDrawnWithoutComplaintAndComesBackOnANewSurface) {
    LogCapture log;
    for (const gallery::Page& page : gallery::kPages) {
        Tap(page.name);
        host.Wait(0.5f);
        const Image picture = host.Picture();
        // A blank or half-drawn page would have few colours, while text and pictures with soft
        // edges give many.
        EXPECT_GT(CountColors(picture), 1000u) << page.name;
        EXPECT_LT(host.GetEngine().Record().DrawCalls(), 16u) << page.name;
        host.LoseSurface();
        // Everything on the graphics side has to be built again to give exactly the same pixels.
        EXPECT_TRUE(host.Picture().pixels == picture.pixels) << page.name;
    }
    EXPECT_EQ(log.Text(), "");
}

TEST_F(GalleryTest, AHeroIsRecruitedWithKeysAndTouches) {
    host.Strike(Key::kEnter);
    host.Strike(Key::kEnter);
    Tap("name");
    host.Type("艾拉 the Brave");
    host.Strike(Key::kBackspace);  // of the box, not of the book
    Tap("wage");
    host.Type("0");
    Tap("Recruit");
    EXPECT_EQ(Named<Slider>("offer")->Percent(), 100);

    // The page must stay, or the "Yes" tapped next would not be found.
    Tap("Lists");  // is covered by the question
    host.Wait(0.2f);
    Tap("Yes");
    ASSERT_TRUE(Named<Text>("answer"));
    // The name is shorter than one Backspace alone would make it, so the box also limits what is
    // typed.
    EXPECT_EQ(Named<Text>("answer")->GetText(), "艾拉 the has joined.");
}

TEST_F(GalleryTest, BackAsksBeforeItLeaves) {
    host.Strike(Key::kBack);
    host.Strike(Key::kBack);
    // The first two presses lead back without a question, and the third brings it up.
    EXPECT_FALSE(Named("Yes"));
    host.Strike(Key::kBack);
    EXPECT_FALSE(host.GetEngine().HasQuit());
    Tap("Yes");
    EXPECT_TRUE(host.GetEngine().HasQuit());
}

TEST_F(GalleryTest, StandsThreeFingersThatDoAnything) {
    // A fixed seed repeats the same run each time. The remainder is used because the standard
    // distributions may give different numbers on different libraries.
    std::mt19937 random(7);
    const auto below = [&random](int limit) { return static_cast<int>(random() % limit); };
    for (int i = 0; i < 4000; ++i) {
        const Vec2 point = ScreenSize().At({below(1000) / 1000.0f, below(1000) / 1000.0f});
        const int deed = below(100);
        // The ranges overlap on purpose: 25 presses and moves, 47 moves and lifts, each with a
        // finger drawn anew. Presses without lifts and lifts without presses are part of the
        // trial.
        if (deed < 30) host.Press(point, below(3));
        if (deed >= 20 && deed < 50) host.Move(point, below(3));
        if (deed >= 45 && deed < 75) host.Lift(point, below(3));
        if (deed >= 75 && deed < 95) host.Tap(point);
        if (deed == 95) host.Type("字7");
        if (deed == 96 || deed == 97) host.Strike(Key::kEnter);
        if (deed == 98) host.GetEngine().Pause();
        // Runs in every round, so a pause lasts no longer than the round that made it.
        host.GetEngine().Resume();
    }
    for (int finger = 0; finger < 3; ++finger) host.Lift({}, finger);
    // The last deeds may have left the question open, and it would cover the tap on "Lists".
    if (Named("No")) Tap("No");
    Tap("Lists");
    EXPECT_TRUE(Named("ranking"));
}
