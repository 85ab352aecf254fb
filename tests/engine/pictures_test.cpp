/*
 * Writes small pictures and sheets to a folder, loads them and checks what is found by name, what
 * is drawn and what is let go. Helpers compose the property lists as nested strings, WriteSheet
 * and WriteEffect put them beside their pictures, and QuartersAt turns the drawn frame into four
 * letters, so that one string tells position, mirroring and cut at once. Loads and holds are
 * separate claims on a sheet, and a texture outlives both while a sprite uses it. One test ends an
 * engine with loads still under way and starts another.
 */
#include <algorithm>

#include "engine/pictures/animations.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/progress.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/pictures/textures.h"
#include "tests/engine/engine_test.h"
#include "tests/qo_lib/log_capture.h"

using namespace engine;

namespace {

constexpr Color kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255};

std::string Tagged(const std::string& tag, const std::string& content) {
    return "<" + tag + ">" + content + "</" + tag + ">";
}
std::string Entry(const std::string& key, const std::string& kind, const std::string& content) {
    return Tagged("key", key) + Tagged(kind, content);
}
std::string List(const std::string& entries) {
    return "<?xml version=\"1.0\"?>" + Tagged("plist", Tagged("dict", entries));
}
// A square frame at the top of its texture; what more holds goes inside the same dict and can add
// a centre.
std::string FrameEntry(const std::string& name, int x, int side, const std::string& more = {}) {
    return Entry(name, "dict",
                 Entry("x", "integer", std::to_string(x)) + Entry("y", "integer", "0") +
                     Entry("width", "integer", std::to_string(side)) +
                     Entry("height", "integer", std::to_string(side)) + more);
}

class PicturesTest : public EngineTest {
protected:
    // A sheet with one frame, which is all of a square picture.
    void WriteSheet(const std::string& stem, const std::string& frame, const Image& image) {
        // The sheet names no texture, so the picture is found by the sheet's own stem and both
        // must share it.
        WritePicture(stem + ".png", image);
        WriteFile(stem + ".plist", List(Entry("frames", "dict", FrameEntry(frame, 0, image.width))));
    }

    // 40 x 40: red and green above, blue and white below.
    void LoadQuarters() {
        Image image(40, 40);
        for (int y = 0; y < 40; ++y) {
            for (int x = 0; x < 40; ++x) image.At(x, y) = y < 20 ? (x < 20 ? kRed : kGreen) : (x < 20 ? kBlue : kWhite);
        }
        WriteSheet("quarters", "quarters", image);
        ASSERT_TRUE(LoadSheet("quarters.plist"));
    }

    // The first letters of the colours in the four quarters around a point, in reading order; "." for any other.
    std::string QuartersAt(Vec2 middle) {
        const Image picture = host.Picture();
        std::string letters;
        // With 15 across and 8 up, the points lie at about 62, 118, 242 and 298 degrees clockwise
        // from the top, not in the middle of their quarters; the round progress cases depend on
        // it.
        for (const Vec2 offset : {Vec2{-15, 8}, {15, 8}, {-15, -8}, {15, -8}}) {
            const Color c = ColorAt(picture, middle + offset);
            letters += c == kRed ? 'r' : c == kGreen ? 'g' : c == kBlue ? 'b' : c == kWhite ? 'w' : '.';
        }
        return letters;
    }

    // Two animations share the same frames and one sheet, which is named relative to the effect's
    // folder. The side tells later from which sheet a frame came, as a frame is called "frame" in
    // each of them.
    void WriteEffect(const std::string& name, int side, const std::string& secondFrame = "frame") {
        WriteSheet("effect/" + name + "_sheet", "frame", Image(side, side));
        const std::string animation =
            Entry("delay", "real", "0.25") +
            Entry("frames", "array", Tagged("string", "frame") + Tagged("string", secondFrame));
        const std::string sheets = Entry("spritesheets", "array", Tagged("string", name + "_sheet.plist"));
        WriteFile(
            "effect/" + name + ".plist",
            List(Entry("properties", "dict", sheets) +
                 Entry("animations", "dict", Entry(name, "dict", animation) + Entry(name + "2", "dict", animation))));
    }
};

TEST_F(PicturesTest, ASheetGoesWithItsLastHoldButNotFromUnderASprite) {
    LoadQuarters();
    EXPECT_TRUE(LoadSheet("quarters.plist"));
    SheetHold hold("quarters.plist");
    SheetHold copy = hold;
    scene->Put<Sprite>(At(100, 100), "quarters");
    UnloadSheet("quarters.plist");
    UnloadSheet("quarters.plist");
    // The loads are gone by now, so copy alone keeps the frame. Clearing that ends the sheet,
    // while the sprite still draws from the texture.
    hold = {};
    EXPECT_TRUE(FindFrame("quarters"));
    copy = {};
    EXPECT_FALSE(FindFrame("quarters"));
    EXPECT_EQ(QuartersAt({100, 100}), "rgbw");
}

TEST_F(PicturesTest, TheNewerSheetCoversAFrameOfTheSameName) {
    WriteSheet("old", "same", Image(2, 2));
    WriteSheet("new", "same", Image(3, 3));
    const SheetHold old("old.plist");
    LoadSheet("new.plist");
    EXPECT_EQ(FindFrame("same").area.width, 3);
    // Drops the loaded sheet; the older one is kept by its hold and shows again with its width of
    // 2.
    UnloadSheets();
    EXPECT_EQ(FindFrame("same").area.width, 2);
}

TEST_F(PicturesTest, ASheetNamesItsTextureAndTheCentresOfItsFrames) {
    WritePicture("sheets/art/all.png", Image(20, 10));
    std::string centre;
    for (const char* number : {"1", "2", "3", "4"}) centre += Tagged("integer", number);
    WriteFile("sheets/a.plist",
              List(Entry("metadata", "dict", Entry("textureFileName", "string", "art/all.png")) +
                   Entry("frames", "dict", FrameEntry("f", 10, 10, Entry("centre", "array", centre)))));
    EXPECT_EQ(SheetTextureFile("sheets/a.plist"), "sheets/art/all.png");
    EXPECT_EQ(SheetTextureFile("sheets/missing.plist"), "sheets/missing.png");
    const Frame frame = SheetHold("sheets/a.plist").Find("f");
    // The texture is 20 wide and the frame starts at 10, so it covers the right half: 10 / 20 is
    // 0.5.
    EXPECT_EQ(frame.Uv(), (Rect{0.5f, 0, 0.5f, 1}));
    EXPECT_EQ(frame.centre, (Rect{1, 2, 3, 4}));
}

TEST_F(PicturesTest, ADamagedSheetIsRefusedWholeWithItsFault) {
    WritePicture("bad.png", Image(8, 8));
    WriteFile("text.png", "no picture");
    // The good frame stands in the same sheet, so finding it later would mean that the sheet was
    // loaded in part.
    const auto frames = [](const std::string& entry) {
        return Entry("frames", "dict", FrameEntry("good", 0, 2) + entry);
    };
    // The texture is 8 wide, so a frame at 4 with a side of 5 ends at 9, one too far.
    const std::pair<std::string, const char*> cases[] = {
        {"<plist><dict>", "bad.plist: Start-end tags mismatch"},
        {List(""), "frames is missing"},
        {List(frames(FrameEntry("f", 4, 5))), "frames/f lies outside its texture"},
        {List(frames(FrameEntry("f", -1, 2))), "frames/f lies outside its texture"},
        {List(frames(FrameEntry("f", 0, 0))), "frames/f has no size"},
        {List(frames(FrameEntry("f", 0, 2, Entry("centre", "array", "")))), "frames/f/centre needs four numbers"},
        {List(frames(Entry("f", "dict", Entry("x", "integer", "1e3")))), "frames/f/x is no whole number"},
        {List(frames(Entry("f", "string", ""))), "frames/f is no dict"},
        {List(frames("") + Entry("metadata", "dict", Entry("textureFileName", "string", "text.png"))), "is no PNG"},
    };
    for (const auto& [text, fault] : cases) {
        WriteFile("bad.plist", text);
        LogCapture log;
        const bool loaded = LoadSheet("bad.plist");
        const std::string logged = log.Text();
        EXPECT_FALSE(loaded || FindFrame("good")) << fault;
        EXPECT_NE(logged.find(fault), std::string::npos) << logged;
    }
}

TEST_F(PicturesTest, ATextureIsSharedUntilItIsForgottenOrAnotherFileIsFound) {
    WritePicture("a.png", Image(2, 2));
    const Ref<Texture> first = LoadTexture("a.png");
    EXPECT_EQ(LoadTexture("a.png"), first);
    ForgetTexture("a.png");
    const Ref<Texture> second = LoadTexture("a.png");
    EXPECT_NE(second, first);

    WritePicture("update/a.png", Image(3, 3));
    // The same name now leads to another file, so the store has to go by the file that was found;
    // once that is gone, the earlier texture returns.
    PutSearchPathFirst(folder.Path("files/update"));
    EXPECT_EQ(LoadTexture("a.png")->GetSize(), (Size{3, 3}));
    std::filesystem::remove_all(folder.Path("files/update"));
    EXPECT_EQ(LoadTexture("a.png"), second);
}

TEST_F(PicturesTest, APictureComesBackOnANewSurfaceThoughItsFileIsGone) {
    LoadQuarters();
    scene->Add(Sprite::FromFile("quarters.png"), At(100, 100));
    EXPECT_EQ(QuartersAt({100, 100}), "rgbw");
    // The picture can no longer be read again from disk, so it has to come from memory.
    std::filesystem::remove(folder.Path("files/quarters.png"));
    host.LoseSurface();
    EXPECT_EQ(QuartersAt({100, 100}), "rgbw");
}

TEST_F(PicturesTest, EveryBackgroundLoadCompletesOnceAndLater) {
    WritePicture("new.png", Image(2, 2));
    WritePicture("cached.png", Image(2, 2));
    WriteFile("damaged.png", "");
    const Ref<Texture> cached = LoadTexture("cached.png");
    std::multimap<std::string, Texture*> done;
    for (const char* file : {"new.png", "new.png", "cached.png", "damaged.png", "missing.png"}) {
        LoadTextureInBackground(file, [&done, file](Texture* texture) { done.emplace(file, texture); });
    }
    // Forgetting the textures while loads are under way must not swallow a callback, and none may
    // have come inside the calls themselves.
    ForgetTextures();
    EXPECT_TRUE(done.empty());
    host.Frames(2);
    Texture* const kept = LoadTexture("new.png").Get();
    ASSERT_NE(kept, nullptr);
    const decltype(done) expected{{"new.png", kept},
                                  {"new.png", kept},
                                  {"cached.png", cached.Get()},
                                  {"damaged.png", nullptr},
                                  {"missing.png", nullptr}};
    EXPECT_EQ(done, expected);
}

TEST_F(PicturesTest, OnlyWhatIsLoadedAheadIsDecodedBeforeItIsDrawn) {
    WritePicture("a.png", Image(2, 2));
    const Ref<Texture> texture = LoadTexture("a.png");
    EXPECT_TRUE(texture->AwaitsPixels());
    LoadTextureInBackground("a.png", nullptr);
    host.Frames(2);
    EXPECT_FALSE(texture->AwaitsPixels());
}

TEST_F(PicturesTest, ADamagedPictureIsLoggedByItsNameWhenItIsDrawn) {
    WritePicture("whole.png", Image(8, 8));
    // 60 bytes keep the header with the size but not the whole pixel data, so the sprite can be
    // made and the fault shows when the pixels are decoded.
    WriteFile("cut.png", ReadFile("whole.png")->substr(0, 60));
    scene->Add(Sprite::FromFile("cut.png"), At(100, 100));
    // Starts after the sprite is made, so the message must come from drawing.
    LogCapture log;
    host.Picture();
    EXPECT_NE(log.Text().find("cut.png"), std::string::npos);
}

TEST(PicturesAfterTheEngineTest, NothingReachesTheNextEngine) {
    TemporaryFolder folder;
    SavePng(Image(2, 2), folder.Path("a.png"));
    folder.Write("a.plist", List(Entry("frames", "dict", FrameEntry("frame", 0, 2))));
    SheetHold hold;
    {
        const Headless first(folder.Path(), folder.Path("writable"), {32, 32});
        hold = SheetHold("a.plist");
        // The engine ends with these loads unfinished; their callbacks must run neither then nor
        // in the second engine.
        for (const char* file : {"a.png", "b.png"}) LoadTextureInBackground(file, [](Texture*) { ADD_FAILURE(); });
    }
    Headless second(folder.Path(), folder.Path("writable"), {32, 32});
    second.Frames(2);
    // The hold still counts as held although its engine is gone, but it gives the next one no
    // frame.
    EXPECT_TRUE(hold);
    EXPECT_FALSE(FindFrame("frame"));
}

TEST_F(PicturesTest, ASpriteKeepsItsPictureThroughASizeAndAnUnknownFrame) {
    LoadQuarters();
    EXPECT_FALSE(Sprite::FromFrame("quarters.png"));  // a file, but no frame
    EXPECT_FALSE(Sprite::FromFile("missing.png"));
    Sprite& sprite = scene->Put<Sprite>(At(80, 80).Anchor(kBottomLeft), "quarters");
    // The size of the node changes but not the picture, which stays 40 wide; so StretchTo below
    // scales by 80 / 40 and 20 / 40.
    sprite.SetSize({200, 200});
    EXPECT_FALSE(sprite.SetFrame("unknown"));
    EXPECT_EQ(QuartersAt({100, 100}), "rgbw");
    sprite.SetFlipped(true);
    EXPECT_EQ(QuartersAt({100, 100}), "grwb");
    sprite.StretchTo({80, 20});
    EXPECT_EQ(sprite.Scale(), (Vec2{2, 0.5f}));
}

TEST_F(PicturesTest, ANineSliceStretchesItsCentreWithoutSmearing) {
    Image image(9, 9, kRed);
    image.At(2, 3) = kGreen;
    WriteSheet("box", "box", image);
    LoadSheet("box.plist");
    const auto count = [&](Size size, Rect centre, Color color) {
        scene->RemoveChildren();
        scene->Put<NineSlice>(At(10, 10).Anchor(kBottomLeft), "box", size, centre);
        const Image picture = host.Picture();
        return std::count(picture.pixels.begin(), picture.pixels.end(), color);
    };
    // The centre is one pixel, with 2 + 6 beside it and 3 + 5 above and below. These 8 keep their
    // size, so the centre grows to 108 - 8 by 58 - 8. Counting exact colours also finds smeared
    // edges.
    EXPECT_EQ(count({108, 58}, {2, 3, 1, 1}, kGreen), 100 * 50);
    EXPECT_EQ(count({108, 58}, {2, 3, 1, 1}, kRed), 108 * 58 - 100 * 50);
    EXPECT_EQ(count({100, 50}, {30, 4, 160, 160}, kRed), 100 * 50 - 1);  // the centre is beyond the frame
    EXPECT_EQ(count({4, 4}, {2, 3, 1, 1}, kBlack), 960 * 640 - 4 * 4);   // no room for the corners
}

TEST_F(PicturesTest, AProgressIsCutFromItsSideOrRoundTheClock) {
    LoadQuarters();
    using Fill = Progress::Fill;
    // On the clock, 72 percent is 259 degrees, past the lower left point at 242 but not the upper
    // left at 298. Fifteen percent is 54 degrees, short of the first point at 62. Beyond the range
    // a progress is full or empty, and NaN shows nothing.
    const std::tuple<Fill, float, const char*> cases[] = {
        {Fill::kFromLeft, 50, "r.b."},      {Fill::kFromRight, 50, ".g.w"},     {Fill::kFromBottom, 50, "..bw"},
        {Fill::kFromTop, 50, "rg.."},       {Fill::kFromLeft, 500, "rgbw"},     {Fill::kFromTop, -5, "...."},
        {Fill::kClockwise, 25, ".g.."},     {Fill::kClockwise, 72, ".gbw"},     {Fill::kClockwise, 100, "rgbw"},
        {Fill::kAnticlockwise, 15, "...."}, {Fill::kAnticlockwise, 50, "r.b."}, {Fill::kClockwise, NAN, "...."},
    };
    for (const auto& [fill, percent, quarters] : cases) {
        scene->RemoveChildren();
        scene->Put<Progress>(At(100, 100), "quarters", fill).SetPercent(percent);
        EXPECT_EQ(QuartersAt({100, 100}), quarters) << static_cast<int>(fill) << " at " << percent;
    }
}

TEST_F(PicturesTest, AProgressFillsOnFromWhereItStands) {
    Progress& bar = scene->Put<Progress>(At(0, 0), "any");
    // Read each half second: 20 to 100 gives 60 and 100, then on from 100 to 40 gives 70 and 40,
    // where it stays.
    bar.Run(act::Sequence({act::FillBetween(1, 20, 100), act::FillTo(1, 40)}));
    for (const float expected : {60, 100, 70, 40, 40}) {
        host.Wait(0.5f);
        EXPECT_NEAR(bar.Percent(), expected, 0.1f);
    }
}

TEST_F(PicturesTest, AnimationsTakeTheFramesOfTheirOwnSheets) {
    WriteEffect("fire", 2);
    WriteEffect("ice", 3);
    // With this hold the ice sheet is the newer one and its frame covers the other, so loading
    // fire must look in its own sheet and find the side of 2.
    const SheetHold earlier("effect/fire_sheet.plist");
    ASSERT_TRUE(LoadAnimationFile("effect/ice.plist") && LoadAnimationFile("effect/fire.plist"));
    const Ref<const FrameAnimation> fire = FindAnimation("fire");
    ASSERT_TRUE(fire);
    EXPECT_EQ(fire->delay, 0.25f);
    ASSERT_EQ(fire->frames.size(), 2u);
    EXPECT_EQ(fire->frames[1].area.width, 2);
    LoadAnimationFile("effect/fire.plist");
    EXPECT_EQ(FindAnimation("fire"), fire);

    WriteEffect("broken", 2, "unknown");
    EXPECT_FALSE(LoadAnimationFile("effect/broken.plist") || LoadAnimationFile("effect/missing.plist"));
    EXPECT_FALSE(FindAnimation("broken"));
}

TEST_F(PicturesTest, AnimationsAreUnloadedByFileAndComeBack) {
    WriteEffect("fire", 2);
    LoadAnimationFile("effect/fire.plist");
    UnloadAnimationFile("effect/fire.plist");
    // Both animations of the file go, and with them the sheet that it brought in.
    EXPECT_FALSE(FindAnimation("fire") || FindAnimation("fire2") || FindFrame("frame"));
    LoadAnimationFile("effect/fire.plist");
    EXPECT_TRUE(FindAnimation("fire") && FindFrame("frame"));
}

}  // namespace
