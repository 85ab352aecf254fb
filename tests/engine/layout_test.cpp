/*
 * Checks that layout files become widget trees with the right properties, places and pictures, and
 * that bad files are refused with the place of the fault. Load writes each text to a file of its
 * own and loads it, and the tests then inspect the widgets or the pixels they give. The last two
 * tests call LoadLayout themselves with a fixed name, since they are about what is kept between
 * two loads of one file.
 */
#include "engine/layout/layout.h"

#include "engine/scrolling/list_view.h"
#include "engine/widgets/button.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/text.h"
#include "tests/engine/swatches.h"
#include "tests/qo_lib/log_capture.h"

using namespace engine;

namespace {

class LayoutTest : public SwatchTest {
protected:
    Ref<Widget> Load(const std::string& json) {
        // Counting up gives each text a new name, so that one load cannot be answered from the
        // cache of another.
        const std::string file = "res/layout" + std::to_string(++m_files) + ".ExportJson";
        WriteFile(file, json);
        return LoadLayout(file);
    }

private:
    int m_files = 0;
};

TEST_F(LayoutTest, EveryKindAndPropertyIsLoadedAndCloned) {
    const Ref<Widget> loaded = Load(R"({"size": [400, 240], "style": {"fontSize": 30, "outline": 2}, "children": [
        {"tag": 1, "name": "Image_1", "frame": "red", "at": [10, 20], "anchor": "topRight", "z": -3, "scale": [-1, 2],
         "rotation": 45, "visible": false, "enabled": false, "touchable": true, "bright": false, "clips": true,
         "color": [1, 2, 3], "opacity": 4},
        {"tag": 2, "kind": "button", "frame": "red", "pressed": "green", "size": [90, 50], "title": "OK", "children": [
            {"tag": 1, "text": "KEY", "size": [80, 0], "textColor": [5, 6, 7], "align": "right", "outline": 1},
        ]},
        {"tag": 3, "kind": "strip", "text": "/01", "file": "swatches.png", "cell": [10, 20], "first": "/"},
        {"tag": 4, "kind": "bar", "frame": "green", "percent": 12.5},
        {"tag": 5, "kind": "slider", "frame": "red", "bar": "green", "knob": "blue", "size": [300, 20], "percent": 40},
        {"tag": 6, "kind": "edit", "size": [100, 30], "text": "abc", "limit": 7, "password": true},
        {"tag": 7, "kind": "scroll", "size": [100, 100], "contentSize": [500, 0], "direction": "horizontal",
         "bounce": true, "children": [{"tag": 8, "frame": "red"}]},
        {"tag": 9, "kind": "list", "size": [100, 100], "margin": 10},
    ]})");
    ASSERT_TRUE(loaded);

    // The same checks run on the loaded tree and on a clone of it, so a property that cloning
    // forgets fails here. A new property needs a line in the JSON above and one in this loop.
    for (const Ref<Widget>& root : {loaded, loaded->Clone()}) {
        EXPECT_EQ(root->Box(), (Rect{0, 0, 400, 240}));
        const auto* image = root->Find<ImageView>("Image_1");
        ASSERT_TRUE(image && image->Tag() == 1);
        EXPECT_EQ(image->Position(), (Vec2{10, 20}));
        EXPECT_EQ(image->Anchor(), kTopRight);
        EXPECT_EQ(image->Scale(), (Vec2{-1, 2}));
        EXPECT_EQ(image->Z(), -3);
        EXPECT_EQ(image->Rotation(), 45);
        EXPECT_EQ(image->GetColor().WithOpacity(image->Opacity()), (Color{1, 2, 3, 4}));
        EXPECT_FALSE(image->IsVisible() || image->IsEnabled() || image->IsBright());
        EXPECT_TRUE(image->IsTouchable() && image->Clips());

        EXPECT_EQ(root->Child<Button>(2)->Background().GetSize(), (Size{90, 50}));
        EXPECT_EQ(root->Child<Button>(2)->Title().GetText(), "OK");
        // The list is a path of tags: child 2 of the root, then its child 1.
        const auto* text = root->Child<Text>({2, 1});
        EXPECT_EQ(text->GetText(), "KEY");
        EXPECT_EQ(text->Width(), 80);
        // The size 30 comes from the style of the root, while the text's own outline 1 wins over
        // the 2 given there.
        EXPECT_EQ(text->Style().size, 30);
        EXPECT_EQ(text->Style().outline, 1);
        EXPECT_EQ(text->Style().color, (Color{5, 6, 7}));
        EXPECT_EQ(text->Style().align, Align::kRight);

        // Three characters in cells of 10 x 20 make 30 x 20.
        EXPECT_EQ(root->Child<Text>(3)->GetSize(), (Size{30, 20}));
        EXPECT_EQ(root->Child<LoadingBar>(4)->Percent(), 12.5f);
        EXPECT_EQ(root->Child<Slider>(5)->Percent(), 40);
        EXPECT_EQ(root->Child<Slider>(5)->Width(), 300);
        EXPECT_EQ(root->Child<EditBox>(6)->GetText(), "abc");
        const auto* view = root->Child<ScrollView>(7);
        // The file gives the content no height, so it is raised to the 100 of the view.
        EXPECT_EQ(view->ContentSize(), (Size{500, 100}));
        EXPECT_TRUE(view->Bounces() && view->Direction() == ScrollDirection::kHorizontal);
        // An image without a place stands in the middle of the content, at half of 500 x 100.
        EXPECT_EQ(view->Content().Child(8)->Position(), (Vec2{250, 50}));
        EXPECT_EQ(root->Child<ListView>(9)->Margin(), 10);
    }
}

// Without "at" a widget stands where its anchor falls in the parent: [1, 0.25] of 400 x 240 is
// (400, 60). Pictures are anchored in their middle, panels at the bottom left. "at" alone counts
// from the bottom left, and "from" moves that origin: the top is (200, 240), and [5, -6] from
// there is (205, 234).
TEST_F(LayoutTest, APlaceIsMeasuredFromTheParent) {
    const std::pair<std::string, Vec2> cases[] = {
        {R"("frame": "red")", {200, 120}},     {R"("kind": "panel")", {0, 0}},
        {R"("anchor": [1, 0.25])", {400, 60}}, {R"("anchor": "top", "at": [5, 6])", {5, 6}},
        {R"("from": "topRight")", {400, 240}}, {R"("from": "top", "at": [5, -6])", {205, 234}},
    };
    for (const auto& [keys, position] : cases) {
        const Ref<Widget> root =
            Load(R"({"frame": "rimmed", "size": [400, 240], "children": [{"tag": 1, )" + keys + "}]}");
        ASSERT_TRUE(root) << keys;
        EXPECT_EQ(root->Anchor(), kBottomLeft);
        EXPECT_EQ(root->Child(1)->Position(), position) << keys;
    }
}

// The same point is blue when the picture is sliced and red when it is stretched as a whole. The
// second round draws over the first, so both can share one scene.
TEST_F(LayoutTest, ASizedPictureIsSlicedWhereACentreIsKnown) {
    for (const auto& [keys, seen] : {std::pair{"", kBlue}, {R"("sliced": false)", kRed}}) {
        scene->Add(Load(R"({"frame": "rimmed", "size": [400, 200], )" + std::string(keys) + "}"));
        EXPECT_EQ(Seen({20, 100}), seen);
    }
}

TEST_F(LayoutTest, AnEditBoxTakesACentreOfItsOwn) {
    const std::string box = R"({"kind": "edit", "frame": "halves", "size": [400, 20], "centre": )";
    // The middle of the box shows the part of the picture that the centre picks, here from x 5 or
    // from x 30. The clone is what gets drawn, so the centre must be copied too.
    for (const auto& [centre, seen] : {std::pair{"[5, 5, 5, 5]}", kRed}, {"[30, 5, 5, 5]}", kBlue}}) {
        scene->Add(Load(box + centre)->Clone());
        EXPECT_EQ(Seen({200, 10}), seen);
    }
}

TEST_F(LayoutTest, ATextHasOneColourWhoeverSetsIt) {
    // The square fills the middle of its text, so the pixel at its position has the colour of the
    // text. Whether the colour comes from the style, from "color" or from SetColor, it is one
    // value and the last one set counts.
    const Ref<Widget> root = Load(R"({"style": {"textColor": [255, 0, 0]}, "children": [
        {"tag": 1, "text": "■", "fontSize": 100, "at": [100, 100]}, {"tag": 2, "text": "x", "color": [0, 255, 0]}]})");
    scene->Add(root);
    EXPECT_EQ(root->Child(1)->GetColor(), kRed);
    EXPECT_EQ(root->Child<Text>(2)->Clone<Text>()->Style().color, kGreen);
    root->Child(1)->SetColor(kBlue);
    EXPECT_EQ(Seen({100, 100}), kBlue);
}

TEST_F(LayoutTest, ADamagedFileGivesNullAndNamesThePlace) {
    // Each case pairs a text with a part of its message. Unknown keys are faults too, and which
    // keys are known depends on the kind: "title" suits a button but not a bar. The place counts
    // children from 0.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"tag": )", "line 1"},
        {R"([])", "must be an object"},
        {R"({"children": [{}, 7]})", "/children/1: must be an object"},
        {R"({"children": [{"kind": "buton"}]})", "/children/0/kind: \"buton\" is none of panel, image"},
        {R"({"kind": "button", "titel": "OK"})", "/titel: is no key of this button"},
        {R"({"kind": "bar", "title": "OK"})", "/title: is no key of this bar"},
        {R"({"style": {"size": 3}})", "/style/size: is no key"},
        {R"({"tag": 1, "tag": 2})", "stands twice"},
        {R"({"tag": "1"})", "/tag: must be a whole number"},
        {R"({"anchor": "center"})", "/anchor: \"center\" is none of"},
        {R"({"opacity": 256})", "/opacity: must be 0 to 255"},
        {R"({"kind": "strip", "cell": [1, 1], "first": ""})", "/first: must be one character"},
    };
    for (const auto& [json, message] : cases) {
        LogCapture log;
        // The log is read after loading, and both are done before the checks, so that their own
        // output cannot mix in.
        const bool loaded = static_cast<bool>(Load(json));
        const std::string logged = log.Text();
        EXPECT_FALSE(loaded) << json;
        EXPECT_NE(logged.find(message), std::string::npos) << logged;
    }
    EXPECT_FALSE(LoadLayout("res/none.ExportJson"));
}

TEST_F(LayoutTest, TheCacheFollowsTheFiles) {
    // Gives 0 where no layout could be loaded, which none of the written files has as its tag.
    const auto tag = [] {
        const Ref<Widget> root = LoadLayout("a.json");
        return root ? root->Tag() : 0;
    };
    // A failed load must not be remembered, or the file written next would not be found.
    EXPECT_EQ(tag(), 0);
    const std::string path = WriteFile("a.json", R"({"tag": 1})");
    EXPECT_EQ(tag(), 1);
    const auto written = std::filesystem::last_write_time(path);
    // Both texts have the same length and may be written within one tick of the file clock. The
    // time is moved on by a second so that the change can be seen.
    std::filesystem::last_write_time(WriteFile("a.json", R"({"tag": 2})"), written + std::chrono::seconds(1));
    EXPECT_EQ(tag(), 2);

    PutSearchPathFirst(folder.Path("files/update"));
    // Same length and same time as the file before, but at another path. The cache must go by the
    // path that the name leads to now.
    std::filesystem::last_write_time(WriteFile("update/a.json", R"({"tag": 3})"), written + std::chrono::seconds(1));
    EXPECT_EQ(tag(), 3);
    std::filesystem::remove_all(folder.Path("files"));
    EXPECT_EQ(tag(), 0);
}

TEST_F(LayoutTest, TheCacheHoldsNoFrameAndNoLackOfOne) {
    WriteFile("a.json", R"({"frame": "red"})");
    // Lets go of the sheet, so that the first load finds no frame. That is logged, but the widget
    // is made all the same.
    sheet = {};
    LogCapture log;
    const Ref<Widget> bare = LoadLayout("a.json");
    EXPECT_NE(log.Text().find("no loaded sheet has \"red\""), std::string::npos);
    ASSERT_TRUE(bare);

    // The file has not changed, yet the next load must look the frame up again and get its width
    // of 40. A lack remembered from the first load would leave the widget bare.
    sheet = SheetHold("swatches.plist");
    const Frame red = FindFrame("red");
    const int users = red.texture->ReferenceCount();
    EXPECT_EQ(LoadLayout("a.json")->Width(), 40);
    // The widget of the line before is gone by now, so a higher count would mean that the cache
    // itself holds on to the texture.
    EXPECT_EQ(red.texture->ReferenceCount(), users);
}

}  // namespace
