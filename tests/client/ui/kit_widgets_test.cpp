/*
 * Drives the kit's widgets and motions in a bare scene, without logging in. Input goes through the
 * host as presses, moves and lifts, and the results are read from node state or from the pixels of
 * a rendered picture. The fixture shows one shared scene and holds the common sheet, and each test
 * puts its own nodes into that scene.
 */
#include "client/ui/framework/ui_constants.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/game_button.h"
#include "client/ui/kit/scroll_view.h"
#include "client/ui/kit/shader_effect.h"
#include "engine/figures/armature.h"
#include "tests/client/client_test.h"

using namespace engine;

namespace {

class KitWidgetsTest : public ClientTest {
protected:
    KitWidgetsTest() {
        ShowScene(scene);
        Frame();
    }

    // Declared before the scene because members are destroyed in reverse order: the scene's
    // reference goes first, the sheet's hold last.
    const SheetHold sheet{kCommonSheet};
    const Ref<Scene> scene = create<Scene>();
};

TEST_F(KitWidgetsTest, AScrollViewWaitsForTheThresholdAndThenFollowsWithoutAJump) {
    for (const bool onItem : {false, true}) {
        // The old view's handler refers to the counter of the previous round, so that view must go
        // before the next touch.
        scene->RemoveChildren();
        auto& view = scene->Put<CGameScrollView>(At(0, 0), Size{400, 600});
        view.SetContentSize({400, 2000});
        int taps = 0;
        Widget& tapped = onItem ? view.Put<Panel>(At(0, 0), Size{400, 2000}) : view;
        tapped.OnTap([&] { ++taps; });
        const float top = view.Offset().y;

        // 99 units of travel stay below the threshold: the view rests and the touch still counts
        // as a tap.
        host.Drag({200, 100}, {200, 199});
        EXPECT_EQ(view.Offset().y, top);
        EXPECT_EQ(taps, 1);

        host.Press({200, 100});
        // 110 units cross the threshold, but the offset starts from here. The next 30 units move
        // it by 30, not by 140.
        host.Move({200, 210});
        EXPECT_NEAR(view.Offset().y, top, 0.01);
        host.Move({200, 240});
        EXPECT_NEAR(view.Offset().y, top + 30, 0.01);
        host.Lift({200, 240});
        // Scrolling takes the tap away from an item inside the view, while the view's own handler
        // still hears the lift.
        EXPECT_EQ(taps, onItem ? 1 : 2);
    }
}

TEST_F(KitWidgetsTest, ADescriptionScrollsBeyondItsLimitAndATapAnywhereClosesIt) {
    const std::string rule = "Each floor of the tower holds five foes, and wounds stay with your heroes until dawn.";
    const std::string rules = rule + "#A second line.|" + rule + "|" + rule + "|" + rule + "|" + rule + "|The end.";
    for (const Vec2 tap : {ScreenMiddle(), Vec2{10, 10}}) {
        const Ref<Node> panel = ShowDescription(scene.Get(), rules.c_str());
        ASSERT_TRUE(panel);
        EXPECT_EQ(panel->Find("Image_13")->GetSize(), (Size{600, 414}));
        KeepPicture("description");
        const Node& last = *FindShownText(*panel, "The end.");
        // The end of the text lies outside the visible part at first, so a hit test at its middle
        // fails until the text is scrolled.
        EXPECT_FALSE(last.IsHit(last.ToWorld(last.Middle())));
        host.Drag(ScreenMiddle() - Vec2{0, 100}, ScreenMiddle() + Vec2{0, 120});
        host.Wait(2);
        EXPECT_TRUE(last.IsHit(last.ToWorld(last.Middle())));
        // The drag ended on the screen too, but it must not have counted as the closing tap.
        ASSERT_TRUE(panel->IsRunning());
        host.Tap(tap);
        EXPECT_FALSE(panel->IsRunning());
    }
    EXPECT_LT(ShowDescription(scene.Get(), "One line.")->Find("Image_13")->Height(), 100);
}

TEST_F(KitWidgetsTest, AShaderSpriteKnowsItsFrameAndGreyIsGreyAlsoOnANewSurface) {
    // Turns the coordinate within the whole texture into one within the frame, so the edge between
    // black and red falls in the middle of the sprite.
    const std::string rightHalfRed = R"(
        uniform vec2 pos, usesize, allsize;
        void main() { gl_FragColor = vec4(step(0.5, ((v_uv * allsize - pos) / usesize).x), 0.0, 0.0, 1.0); })";
    auto& halves = scene->Put<CShaderSprite>(At(100, 320), "head1000.png");
    halves.setShaderGlslStr(rightHalfRed);
    // Holding the first material keeps its address in use, so equal pointers below really mean
    // that the same source built no second material and the missing file changed nothing.
    const Ref<Material> first = halves.GetMaterial();
    halves.setShaderGlslStr(rightHalfRed);
    halves.setShaderFile("shader/missing.fsh");
    EXPECT_EQ(halves.GetMaterial(), first.Get());
    scene->Put<Sprite>(At(300, 320), "head1000.png").SetMaterial(GreyEffect());
    EXPECT_FALSE(CShaderSprite::createWithFrameName("missing.png"));

    // The surface is lost after the first picture, so the second one shows whether both shaders
    // work again on a new surface.
    for (int surface = 0; surface < 2; ++surface, host.LoseSurface()) {
        const Image picture = host.Picture();
        if (picture.width == 0) GTEST_SKIP() << "no GL";
        EXPECT_EQ(picture.At(97, 320), kBlack);
        EXPECT_EQ(picture.At(103, 320), (Color{255, 0, 0}));
        const Color skin = picture.At(300, 330);
        EXPECT_TRUE(skin.r > 0 && skin.r == skin.g && skin.g == skin.b);
    }
}

TEST_F(KitWidgetsTest, AButtonKeepsItsSizeAndThePlacesOfItsParts) {
    auto& button = scene->Put<CGameButton>(At(200, 200), "button_47.png");
    button.setSize({200, 60});
    button.setTitlePosition({150, 20});
    button.setTitleTTFForState("Go", MyFont, 30, Button::kNormal);
    // The new picture comes last, since changing it is what could disturb the size and the places
    // set before.
    button.SetFrame("button_0002.png");
    EXPECT_EQ(button.GetSize(), (Size{200, 60}));
    EXPECT_EQ(button.Background().Position(), button.Middle());
    EXPECT_EQ(button.Title().Position(), (Vec2{150, 20}));
}

TEST_F(KitWidgetsTest, MotionsEndWhereTheyShouldAndThenCallBack) {
    int calls = 0;
    const Action count = act::Call([&] { ++calls; });
    Node& node = scene->Put<Node>(At(100, 100), Size{480, 160});
    // The node ends 30 to the left of where it stood, at 100 - 30 = 70.
    MoveByLayer(node, {30, 0}, true, count);
    ScaleByLayer(node, 0, count);
    ASSERT_TRUE(LvUpAction(&node));
    host.Wait(2);
    EXPECT_NEAR(node.Position().x, 70, 0.01);
    EXPECT_EQ(node.Scale(), Vec2());
    EXPECT_EQ(node.Opacity(), 0);
    EXPECT_EQ(calls, 2);
    // Whatever the level-up motion added to the node has removed itself by now.
    EXPECT_EQ(node.ChildCount(), 0u);

    scaleToWinSize(node);
    // On a screen of 960 by 640, 960 / 480 gives 2 and 640 / 160 gives 4. A width of 0 can't be
    // divided by, so the scale then stays as it was.
    EXPECT_EQ(node.Scale(), (Vec2{2, 4}));
    node.SetSize({0, 160});
    scaleToWinSize(node);
    EXPECT_EQ(node.Scale(), (Vec2{2, 4}));
}

}  // namespace
