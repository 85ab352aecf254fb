/*
 * Types, taps and strikes keys on an edit box as a player would, then compares its text, the
 * keyboard shown and the order of its callbacks. The callbacks add words to one string, and so
 * does a listener for keys on the scene, so a key that the box lets through shows up there too.
 * Taps and the Tab key move the focus between boxes, and the tests follow it to see who gets the
 * next letter.
 */
#include "engine/widgets/edit_box.h"

#include "engine/tree/layer.h"
#include "tests/engine/engine_test.h"

namespace engine {
namespace {

constexpr Vec2 kOnBox{300, 300}, kOnOther{300, 100};

class EditBoxTest : public EngineTest {
protected:
    EditBoxTest() {
        box->editBoxEditingDidBegin = [this] { events += "begin "; };
        box->editBoxEditingDidEnd = [this] { events += "end "; };
        box->editBoxReturn = [this] { events += "return "; };
        scene->ListenToKeys([this](Key, bool) { events += "key "; });
    }

    // A reference of its own, so that the window can still be used after a test has removed it
    // from the scene.
    Ref<Node> window = &scene->Put<Node>(At(0, 0));
    EditBox* box = &window->Put<EditBox>(At(kOnBox), Size{160, 40}, TextStyle(20));
    std::string events;
};

TEST_F(EditBoxTest, TakesSoundCharactersUpToItsLimit) {
    box->SetLimit(4);
    // Nothing is being edited yet, so this must be lost.
    host.Type("unheard");
    host.Tap(kOnBox);
    // Only the two characters are kept. The line break, a UTF-8 sequence that lacks its third
    // byte, a control character and the mark that reverses the direction of writing are left out.
    host.Type("英\n\xE6\xB1\x01\u202E雄");
    host.Type("é之路");
    // The limit counts characters, not bytes, so the fifth one is refused.
    EXPECT_EQ(box->GetText(), "英雄é之");
    host.Strike(Key::kBackspace);
    EXPECT_EQ(box->GetText(), "英雄é");

    box->SetText("from code");
    // Code may go beyond the limit: the text now has 9 characters instead of 4, and only typing is
    // refused.
    host.Type("x");
    EXPECT_EQ(box->GetText(), "from code");
    // One more than there are characters, to strike the key on an empty box as well.
    for (int i = 0; i < 10; ++i) host.Strike(Key::kBackspace);
    EXPECT_EQ(box->GetText(), "");
    EXPECT_EQ(events, "begin ");
}

TEST_F(EditBoxTest, TheFirstLetterReplacesAProposalUnlessThePlayerChangesIt) {
    box->SetLimit(7);
    for (const bool changes : {false, true}) {
        box->Propose("Wynlyn");
        host.Tap(kOnBox);
        host.Type("\n");
        if (changes) host.Strike(Key::kBackspace);
        host.Type("A");
        host.Type("nna");
        // Untouched, the proposal gives way to the "A". After the backspace, "Wynly" stays and
        // takes "A" and "n", which makes 7 characters, so the rest is refused.
        EXPECT_EQ(box->GetText(), changes ? "WynlyAn" : "Anna");
    }
}

TEST_F(EditBoxTest, TabGoesRoundTheUsableBoxesOfOneLayerInTheOrderOfReading) {
    Node& dialog = scene->Put<Layer>(At(0, 0));
    const auto put = [&dialog](float x, float y) { return &dialog.Put<EditBox>(At(x, y), Size{160, 40}); };
    // Created in the reverse order, so that going by the order of children would fail. Reading
    // goes from the upper row to the lower and from left to right; the hidden and the disabled box
    // in between are skipped.
    EditBox *third = put(600, 400), *second = put(800, 500), *first = put(600, 500);
    put(600, 450)->SetVisible(false);
    put(800, 450)->SetEnabled(false);

    first->BeginEditing();
    // Starting from the first box, Tab leads to the second, the third and round to the first
    // again.
    for (const char* text : {"b", "c", "a"}) host.Strike(Key::kTab), host.Type(text);
    host.Strike(Key::kShiftTab);
    host.Type("d");
    EXPECT_EQ(first->GetText() + "," + second->GetText() + "," + third->GetText(), "a,b,cd");
    EXPECT_TRUE(third->IsEditing() && !first->IsEditing() && host.ShownKeyboard());

    box->BeginEditing();
    host.Strike(Key::kTab);
    EXPECT_TRUE(box->IsEditing()) << "it is alone in its layer";
}

TEST_F(EditBoxTest, ANumericBoxTakesDigitsOnly) {
    box->SetNumeric(true);
    host.Tap(kOnBox);
    EXPECT_TRUE(host.ShownKeyboard().value_or(Keyboard{}).numeric);
    // The full-width digit is dropped along with the signs and the letter.
    host.Type("-1e2.５3");
    EXPECT_EQ(box->GetText(), "123");
}

TEST_F(EditBoxTest, APasswordShowsOnlyItsLength) {
    box->SetPassword(true);
    box->SetText("Wii");
    const Image first = host.Picture();
    box->SetText("密码1");
    // Both texts have three characters but very different shapes, so equal pictures mean that only
    // the length shows.
    EXPECT_TRUE(host.Picture().pixels == first.pixels);
    box->SetText("Wi");
    EXPECT_FALSE(host.Picture().pixels == first.pixels);
    host.Tap(kOnBox);
    EXPECT_TRUE(host.ShownKeyboard().value_or(Keyboard{}).secret);
}

TEST_F(EditBoxTest, EveryWayToEndPutsTheKeyboardAway) {
    window->Put<Widget>(At(kOnOther).Tag(1)).SetSize({50, 50});
    window->Child<Widget>(1)->OnTap([this] { events += "button "; });
    const std::pair<std::function<void()>, const char*> ways[] = {
        {[&] { host.Strike(Key::kEnter); }, "begin end return "}, {[&] { host.Strike(Key::kBack); }, "begin end "},
        {[&] { host.Tap(kOnOther); }, "begin end button "},       {[&] { window->SetVisible(false); }, "begin end "},
        {[&] { box->SetEnabled(false); }, "begin end "},          {[&] { window->Remove(); }, "begin "},
    };
    for (const auto& [end, expected] : ways) {
        events.clear();
        window->SetVisible(true);
        box->SetEnabled(true);
        host.Tap(kOnBox);
        // A second tap on a box that is being edited must not begin again, so "begin" is expected
        // once.
        host.Tap(kOnBox);
        ASSERT_TRUE(box->IsEditing() && host.ShownKeyboard());
        end();
        host.Frames();
        host.Type("late");
        EXPECT_EQ(events, expected);
        EXPECT_FALSE(box->IsEditing() || host.ShownKeyboard());
        EXPECT_EQ(box->GetText(), "");
    }
}

TEST_F(EditBoxTest, OnlyATapBeginsAndItMovesTheFocus) {
    auto& other = window->Put<EditBox>(At(kOnOther), Size{160, 40});
    host.Drag(kOnBox, {600, 600});
    EXPECT_EQ(events, "");
    host.Tap(kOnBox);
    host.Tap(kOnOther);
    host.Type("a");
    // The old box ends, but the keyboard stays up for the new one.
    EXPECT_EQ(events, "begin end ");
    EXPECT_EQ(other.GetText(), "a");
    EXPECT_TRUE(host.ShownKeyboard());
}

TEST_F(EditBoxTest, AnyCallbackMayDestroyTheBox) {
    box->Remove();
    for (const auto callback :
         {&EditBox::editBoxEditingDidBegin, &EditBox::editBoxEditingDidEnd, &EditBox::editBoxReturn}) {
        for (const bool byKey : {true, false}) {
            window->RemoveChildren();
            window->Put<EditBox>(At(kOnBox), Size{160, 40}).*callback = [this] { window->RemoveChildren(); };
            host.Tap(kOnBox);
            byKey ? host.Strike(Key::kEnter) : host.Tap(kOnOther);
            // A tap elsewhere does not count as Return, so in that one pairing the callback is not
            // made and the box is still there.
            EXPECT_EQ(window->ChildCount(), callback == &EditBox::editBoxReturn && !byKey ? 1u : 0u);
            EXPECT_FALSE(host.ShownKeyboard());
        }
    }
}

TEST_F(EditBoxTest, ALongTextStaysInsideAndShowsItsEndWhileItIsTyped) {
    // Counts the pixels along the middle line of the box that differ from the corner of the
    // screen. The box is 160 wide around x = 300 and so reaches from 220 to 380.
    const auto inkBetween = [this](float left, float right) {
        const Image picture = host.Picture();
        int count = 0;
        for (float x = left; x < right; ++x) count += ColorAt(picture, {x, kOnBox.y}) != picture.At(0, 0);
        return count;
    };
    box->SetPlaceholder(std::string(40, 'H'), TextStyle(20));
    EXPECT_GT(inkBetween(220, 380), 0);
    EXPECT_EQ(inkBetween(380, 960), 0);

    host.Tap(kOnBox);
    host.Type(std::string(80, ' ') + "HH");
    // The two letters come after 80 spaces, so they can only be seen near the right edge if the
    // text has moved along with the typing.
    EXPECT_GT(inkBetween(330, 368), 0);
    host.Strike(Key::kEnter);
    // Once editing ends, the start of the text shows again, which is nothing but spaces. The
    // placeholder stays away because the box is not empty.
    EXPECT_EQ(inkBetween(0, 960), 0);
}

}  // namespace
}  // namespace engine
