/*
 * Drives a CTabs with a simulated finger and checks two results together: the pictures on the
 * images and the pages that were opened. PutTab lays the images out in a row, Notes makes
 * callbacks that append a letter to the shared string pages, and Show compares the visible frames.
 * The letters in pages thus tell which choices ran a callback, and in what order.
 */
#include "client/ui/framework/tabs.h"

#include "client/ui/framework/ui_constants.h"
#include "engine/pictures/sheets.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

class TabsTest : public EngineTest {
protected:
    ImageView& PutTab(const char* frame) {
        // The position is worked out before the image is appended, so the images stand at x = 100,
        // 300 and 500.
        return *images.emplace_back(&scene->Put<ImageView>(At(100 + 200 * images.size(), 100), frame));
    }
    std::function<void()> Notes(char page) {
        return [this, page] { pages += page; };
    }
    bool Show(std::vector<const char*> frames) const {
        // Frames are compared by their area in the sheet. The list may not be longer than images,
        // as std::equal checks just the first range's end.
        return std::equal(frames.begin(), frames.end(), images.begin(), [](const char* frame, const ImageView* image) {
            return image->GetFrame().area == FindFrame(frame).area;
        });
    }

    const SheetHold sheet{kCommonSheet};
    std::vector<ImageView*> images;
    CTabs tabs;
    std::string pages;
};

TEST_F(TabsTest, ARefusedTabGivesItsLookBackAndCodeChoosesWithoutAsking) {
    const char *plain = "button_51.png", *chosen = "button_52.png";
    tabs.Add(PutTab(chosen), Notes('a'));
    tabs.Add(PutTab(plain), Notes('b'));
    tabs.Add(PutTab(plain), Notes('c'));
    tabs.mayChoose = [](int index) { return index != 2; };

    host.Tap(images[1]->Position());
    // The second tap on the chosen tab runs no callback: pages holds a single b at the end.
    host.Tap(images[1]->Position());
    host.Press(images[2]->Position());
    EXPECT_TRUE(Show({plain, plain, chosen}));
    host.Lift(images[2]->Position());
    EXPECT_TRUE(Show({plain, chosen, plain}));
    EXPECT_EQ(tabs.Chosen(), 1);

    // Choose does not ask mayChoose, so it reaches the tab that refused the finger. Index 3 lies
    // past the last tab and changes nothing.
    tabs.Choose(2);
    tabs.Choose(3);
    EXPECT_TRUE(Show({plain, plain, chosen}));
    EXPECT_EQ(pages, "bc");

    // The order matters: with onlyTaps the stray finger leaves tab 2 chosen, and without it the
    // same movement then chooses tab 0.
    for (const bool onlyTaps : {true, false}) {  // a finger that strays, and comes back
        tabs.onlyTaps = onlyTaps;
        host.Press(images[0]->Position());
        host.Move(images[0]->Position() + Vec2{0, 60});
        host.Lift(images[0]->Position());
        EXPECT_EQ(tabs.Chosen(), onlyTaps ? 2 : 0);
    }
}

TEST_F(TabsTest, EachTabMayHaveItsOwnPictures) {
    // The first tab added is chosen at once and shows its second picture, but its callback does
    // not run, so pages lacks an a.
    tabs.Add(PutTab("button_47.png"), {"button_47.png", "button_47_s.png"}, Notes('a'));
    tabs.Add(PutTab("button_24.png"), {"button_24.png", "button_24_s.png"}, Notes('b'));
    EXPECT_TRUE(Show({"button_47_s.png", "button_24.png"}));
    host.Tap(images[1]->Position());
    EXPECT_TRUE(Show({"button_47.png", "button_24_s.png"}));
    EXPECT_EQ(pages, "b");
}

}  // namespace
