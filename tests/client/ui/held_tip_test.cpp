/*
 * Checks a tip that shows while a finger rests on an icon and goes when the rest ends. The fixture
 * builds the hardest setting for it, an icon that is also a button inside a scrolling list, so
 * press, drag and hold compete for the same touch. OpenWindow can be called again to start afresh
 * after a test has removed parts of the scene. The tip itself is held by the fixture, so it can
 * still be examined once its icon or window is gone.
 */
#include "client/ui/framework/held_tip.h"

#include "client/ui/framework/press.h"
#include "engine/host/screen.h"
#include "engine/scrolling/scroll_view.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

constexpr Vec2 kOnIcon{300, 300};

// An icon that is a button too, in a list, in a window.
class HeldTipTest : public EngineTest {
protected:
    HeldTipTest() { OpenWindow(); }

    void OpenWindow() {
        scene->RemoveChildren();
        window = &scene->Put<Node>(At(0, 0));
        auto& list = window->Put<ScrollView>(At(0, 0).Anchor(kBottomLeft), ScreenSize());
        list.SetContentSize({ScreenSize().width, 2000});
        // At the bottom of the list, content and screen coordinates agree, so a touch at kOnIcon
        // meets the icon.
        list.JumpToBottom();
        icon = &list.Put<Widget>(At(kOnIcon));
        icon->SetSize({88, 88});
        MakeButton(*icon, [this] { ++taps; });
        ShowTipOnHold(*icon, [this] { return tip; });
    }

    Node* window = nullptr;
    Widget* icon = nullptr;
    const Ref<Node> tip = create<Node>(Size{300, 250});
    int taps = 0;
};

TEST_F(HeldTipTest, ItGoesByEveryWayInWhichTheFingersRestEnds) {
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"lift", [this] { host.Lift(kOnIcon); }},
        {"pause", [this] { host.GetEngine().Pause(), host.GetEngine().Resume(); }},
        {"slide off",
         [this] {
             // The icon reaches 44 to each side, so 60 is outside it.
             host.Move(kOnIcon + Vec2{60, 0});
         }},
        {"drag",
         [this] {
             // The finger is still on the icon here; it is the list starting to scroll that ends
             // the rest.
             host.Move(kOnIcon - Vec2{0, 20});
         }},
        {"hiding", [this] { window->SetVisible(false), host.Frames(); }},
        {"removal", [this] { icon->Remove(); }},
        {"closing", [this] { window->Remove(); }},
        {"another tip", [this] { ShowTipOnHold(*icon, [] { return nullptr; }); }},
        {"another scene", [this] { ShowScene(create<Scene>()), host.Frames(); }},
    };
    for (const auto& [name, end] : ends) {
        OpenWindow();
        host.Press(kOnIcon);
        // Neither a slight tremble nor a second finger that comes and goes may end the rest.
        host.Move(kOnIcon + Vec2{5, 5});
        host.Press(kOnIcon, 1);
        host.Lift(kOnIcon, 1);
        ASSERT_TRUE(tip->IsRunning()) << name;
        end();
        EXPECT_FALSE(tip->Parent()) << name;
        host.Lift(kOnIcon);
    }
}

TEST_F(HeldTipTest, ATapGoesThroughButALongRestIsNoneAndACoveredNodeHasNoTip) {
    host.Tap(kOnIcon);
    host.Press(kOnIcon);
    host.Wait(1);
    host.Lift(kOnIcon);
    // Just the quick tap counts; the long rest showed the tip instead of pressing the button.
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(icon->Scale().x, 1);

    scene->Put<Node>(At(0, 0)).SwallowTouches();
    host.Press(kOnIcon);
    EXPECT_FALSE(tip->IsRunning());
}

TEST_F(HeldTipTest, ItStaysOnTheScreenAndOffItsNode) {
    // The wing sticks out of the tip's own box, from 300 to 380, so the placement has to reckon
    // with the children as well.
    const Node& wing = tip->Put<Node>(At(300, 0), Size{80, 200});
    for (const Vec2 corner : {kBottomLeft, kBottomRight, kTopLeft, kTop, kTopRight}) {
        // Shrinking the screen by half the icon's 88 keeps the icon wholly visible in the corners.
        icon->SetPosition(Rect::Of(ScreenSize()).Grown(-44).At(corner));
        host.Press(icon->Position());
        const Rect whole = tip->Box().Union(tip->ToParentSpace().Apply(wing.Box()));
        EXPECT_EQ(whole.Intersection(Rect::Of(ScreenSize())), whole);
        const Rect covered = whole.Intersection(icon->Box());
        // Edges may touch: an overlap without width or without height has no area.
        EXPECT_EQ(covered.width * covered.height, 0);
        host.Lift(icon->Position());
    }
}

}  // namespace
