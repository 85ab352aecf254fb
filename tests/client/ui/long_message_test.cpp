/*
 * Opens message boxes with short and very long texts and checks that a player can read them to the
 * end and still reach the buttons. One shared reader takes each box through the same steps: look
 * at the start, drag to the end, press a button, and find the scene empty again. A second test
 * looks at how short messages are split into two lines.
 */
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/tip_box.h"
#include "client/ui/framework/tip_layer.h"
#include "tests/client/client_test.h"

using namespace engine;

namespace {

class LongMessageTest : public ClientTest {
protected:
    static std::string Repeated(const std::string& sentence, int times) {
        std::string text;
        while (times-- > 0) text += sentence;
        return text;
    }
    static Rect OnScreen(const Node& node) { return node.ToWorldSpace().Apply(Rect::Of(node.GetSize())); }

    // Reads the message to its end, and answers it.
    void Read(Node& box, const std::string& text, const std::string& name) {
        // The box must be the only child of the running scene, because the last check expects none
        // to be left. The last shown text is taken as the button to press.
        SCOPED_TRACE(name);
        const Node& label = *FindShownText(box, text);
        const Node& button = *ShownTexts(box).back().node;
        KeepPicture(name);
        EXPECT_LT(OnScreen(*box.Children().back()).Top(), ScreenSize().height);
        // Heights grow upwards, so a point one unit below the label's top lies in its first line.
        EXPECT_TRUE(label.IsHit(label.ToWorld({1, label.Height() - 1}))) << "the first line is in view";
        EXPECT_LT(OnScreen(label).Top(), OnScreen(*box.Children().back()).Top());

        // Each drag pulls the text up until its lower edge clears the button. A short text needs
        // no drag, and the limit of 30 ends the loop if the text doesn't move.
        for (int drag = 0; drag < 30 && OnScreen(label).y < OnScreen(button).Top(); ++drag) {
            host.Drag(ScreenMiddle() - Vec2{0, 100}, ScreenMiddle() + Vec2{0, 200});
        }
        host.Wait(1);
        EXPECT_GE(OnScreen(label).y, OnScreen(button).Top()) << "the last line is above the buttons";
        Tap(button);
        EXPECT_EQ(RunningScene()->ChildCount(), 0u);
    }
};

TEST_F(LongMessageTest, EveryBoxShowsAllOfItAndLeavesItsButtonsFree) {
    ASSERT_TRUE(StartApp());
    const std::string english = "The servers will rest on Tuesday from six to nine o'clock.  ";
    const std::string chinese = "服务器将于周二六点至九点进行停机维护。 ";
    // From a text that needs little room to ones far longer than the screen, and one in Chinese,
    // which has few spaces to break at.
    const std::string texts[] = {Repeated(english, 2), Repeated(english, 10), Repeated(english, 40),
                                 Repeated(chinese, 30)};
    for (const Size screen : kDesignSizes) {
        UseScreen(screen);
        const Ref<Scene> scene = create<Scene>();
        ShowScene(scene);
        Frame();
        for (const std::string& text : texts) {
            // Counts bytes, not characters; it only tells the pictures apart.
            const std::string length = std::to_string(text.size());
            CGameTipBox& box = *scene->Add(create<CGameTipBox>());
            box.OpenTip(text);
            Read(box, text, "tip-" + length);
            Read(*AddOutGame(scene.Get(), text.c_str()), text, "failure-" + length);
            Read(*Confirm(scene.Get(), text), text, "question-" + length);
        }
    }
}

TEST_F(LongMessageTest, NoWordStandsAloneOnTheLastLine) {
    ASSERT_TRUE(StartApp());
    const Ref<Scene> scene = create<Scene>();
    ShowScene(scene);
    for (const std::string text : {"The shop opens at level 3.", "You need to reach level 8 first.",
                                   "Incomprehensibilities are 10 here.", "这座矿洞要到三十级才会开放哦。"}) {
        SCOPED_TRACE(text);
        CGameTipBox& box = *scene->Add(create<CGameTipBox>());
        box.OpenTip(text);
        const auto& lines = FindShownText(box, text)->Children();
        ASSERT_EQ(lines.size(), 2u);
        // If the first line is 300 wide, the last must be wider than 120, so a single short word
        // left over fails.
        EXPECT_GT(lines.front()->Width(), 0.4f * lines.back()->Width()) << "the last line comes first";
        KeepPicture("balanced-" + std::to_string(text.size()));
        // The next box must not share the scene with this one.
        scene->RemoveChildren();
    }
}

}  // namespace
