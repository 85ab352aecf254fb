/*
 * Draws quads into an off-screen surface and compares the pixels read back, the number of draw
 * calls and the GL objects left alive; PNG files are checked apart from that, in a temporary
 * folder. The canvas only records, and Draw hands the record to the renderer. The record outlasts
 * a Draw, so it can be drawn again, even with a new surface and renderer, until Begin starts
 * another one.
 */
#include <GLES2/gl2.h>

#include <algorithm>

#include "engine/render/canvas.h"
#include "engine/render/offscreen_surface.h"
#include "engine/render/renderer.h"
#include "tests/engine/engine_test.h"
#include "tests/qo_lib/log_capture.h"

using namespace engine;

namespace {

constexpr Color kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255};
constexpr Size kScreen{32, 16};

Ref<Texture> Plain(Color color) {
    return MakeRef<Texture>(Image(2, 2, color));
}

Paint Tinted(Color tint, const Material* material = nullptr) {
    return {{}, tint, material};
}

// A canvas with a surface of its own, and no tree.
class RenderTest : public testing::Test {
protected:
    void SetUp() override {
        NewSurface(kScreen);
        ASSERT_TRUE(surface);
        canvas.Begin(kScreen);
    }

    void NewSurface(Size size) {
        pixels = size;
        // Assignment alone would open the new surface while the old one still exists, as the old
        // value is destroyed last.
        surface.reset();
        surface = OffscreenSurface::Open(size);
        renderer = std::make_unique<Renderer>();
    }
    // One unit wide and as high as the screen, so on a surface of kScreen's size the pixel at (x,
    // 0) shows the result.
    void Column(int x, const Paint& paint, const Texture* texture = nullptr) {
        canvas.Quad(paint, texture, {static_cast<float>(x), 0, 1, kScreen.height});
    }
    Image Draw() {
        renderer->Draw(canvas, Rect::Of(pixels));
        EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
        return surface->Read();
    }
    // The GL query answers 1 for a living name, so the sum is the count. Names from 100 on would
    // be missed.
    static int CountNames(GLboolean (*exists)(GLuint)) {
        int count = 0;
        for (GLuint name = 1; name < 100; ++name) count += exists(name);
        return count;
    }

    Size pixels;
    std::unique_ptr<OffscreenSurface> surface;
    std::unique_ptr<Renderer> renderer;
    Canvas canvas;
};

TEST(ImageTest, APngComesBackAsItWasAndADamagedOneIsRefused) {
    TemporaryFolder folder;
    Image image(3, 2, kRed);
    // The colour is stored as it is, not multiplied by its opacity: 10 * 40 / 255 would leave
    // about 2, and the 10 could not be recovered exactly.
    image.At(2, 1) = {10, 20, 30, 40};
    ASSERT_TRUE(SavePng(image, folder.Path("a.png")));
    const std::string png = folder.Read("a.png");
    EXPECT_EQ(DecodePng({"a.png", png}).width, 3);
    EXPECT_EQ(DecodePng({"a.png", png}).pixels, image.pixels);

    // Each prefix lacks at least 21 bytes, more than the closing IEND chunk of 12, so something
    // before that chunk is missing too.
    for (size_t length = 0; length < png.size() - 20; ++length) {
        EXPECT_TRUE(DecodePng({"a.png", png.substr(0, length)}).IsEmpty());
    }
    // Saving accepts this width and decoding refuses it, so the limit belongs to the decoder.
    ASSERT_TRUE(SavePng(Image(5000, 1), folder.Path("wide.png")));
    EXPECT_TRUE(DecodePng({"wide.png", folder.Read("wide.png")}).IsEmpty());
    EXPECT_FALSE(SavePng(image, folder.Path("no/such/folder.png")));
}

TEST_F(RenderTest, EightTexturesAndPlainColourShareADrawCall) {
    const auto shade = [](int i) { return Color{static_cast<uint8_t>(20 * i), 7, 9}; };
    Column(20, Tinted(kGreen));
    for (int i = 0; i < 10; ++i) {
        // The texture's only Ref here ends with this statement, so the canvas has to keep the
        // texture until Draw.
        Column(i, {}, Plain(shade(i)).Get());
        // The plain green column takes up none of the eight places: textures 0 to 7 join its call,
        // and 8 and 9 share the second.
        EXPECT_EQ(canvas.DrawCalls(), i < 8 ? 1u : 2u);
    }
    const Image picture = Draw();
    for (int i = 0; i < 10; ++i) EXPECT_EQ(picture.At(i, 0), shade(i));
    EXPECT_EQ(picture.At(20, 0), kGreen);
}

TEST_F(RenderTest, OnlySmallPicturesShareADrawCall) {
    constexpr Rect kLarge{0, 0, 960, 640}, kSmall{0, 0, 40, 40};
    canvas.Begin(kLarge.GetSize());
    const Ref<Texture> first = Plain(kRed), second = Plain(kGreen);
    // Small pictures mix textures and plain colour in one call. A large one joins a call only if
    // that holds nothing but its own texture: the second row stays in call 1, the sixth leaves the
    // mixed call 2, and the small picture after it in row eight may still join call 4.
    const struct {
        const Texture* texture;
        Rect area;
        size_t drawCalls;
    } pictures[] = {{first.Get(), kLarge, 1},  {first.Get(), kLarge, 1},  {second.Get(), kSmall, 2},
                    {first.Get(), kSmall, 2},  {nullptr, kSmall, 2},      {first.Get(), kLarge, 3},
                    {second.Get(), kLarge, 4}, {second.Get(), kSmall, 4}, {nullptr, kLarge, 5}};
    for (const auto& picture : pictures) {
        canvas.Quad({}, picture.texture, picture.area);
        EXPECT_EQ(canvas.DrawCalls(), picture.drawCalls);
    }
}

TEST_F(RenderTest, OpacityGreyAndGlowBlendInOneDrawCall) {
    canvas.Quad(Tinted(kBlue), nullptr, Rect::Of(kScreen));
    Column(0, {}, Plain(kRed.WithOpacity(51)).Get());
    Column(1, Tinted(kRed.WithOpacity(51)));
    Column(2, {{}, kRed, nullptr, true, false});
    Column(3, {{}, kRed, nullptr, false, true});
    const Image picture = Draw();
    EXPECT_EQ(canvas.DrawCalls(), 1u);
    // An opacity of 51 is a fifth: 255 / 5 = 51 of red over 255 * 4 / 5 = 204 of blue, whether it
    // comes from the texture or the tint.
    EXPECT_EQ(picture.At(0, 0), (Color{51, 0, 204}));
    EXPECT_EQ(picture.At(1, 0), (Color{51, 0, 204}));
    // Grey keeps the brightness of red, about 0.3 * 255, while glow below adds red to the blue
    // behind it.
    EXPECT_EQ(picture.At(2, 0), (Color{76, 76, 76}));
    EXPECT_EQ(picture.At(3, 0), (Color{255, 0, 255}));
}

TEST_F(RenderTest, TheColourOfATransparentPixelLeavesNoFringe) {
    Image image(2, 1, kRed);
    image.At(1, 0) = kGreen.WithOpacity(0);
    canvas.Quad({}, MakeRef<Texture>(image).Get(), Rect::Of(kScreen));
    // The texel centres lie at 8 and 24, so the pixel centre 16.5 is 0.53 of the way to the
    // transparent one and keeps 0.47 * 255 = 120 of red. If colours were not weighted by opacity
    // before filtering, green would show up with about 64.
    const Color between = Draw().At(16, 0);
    EXPECT_NEAR(between.r, 120, 10);
    EXPECT_EQ(between.g, 0);
}

TEST_F(RenderTest, WhatCannotBeSeenIsNotRecorded) {
    // It ends exactly at the left edge, and touching the edge is not enough to be recorded.
    Column(-1, {});
    Column(0, Tinted(kTransparent));
    canvas.PushClip({0, 0, 4, 4});
    Column(5, {});
    EXPECT_EQ(canvas.DrawCalls(), 0u);
}

TEST_F(RenderTest, MoreVerticesThanAnIndexCanCountAreDrawnWhole) {
    // Four corners each make 68000 vertices, but a 16-bit index reaches only 65536, or 16384
    // quads. The green column comes last and so lies beyond that point.
    for (int i = 0; i < 17000; ++i) canvas.Quad(Tinted(kRed), nullptr, {0, 0, 1, 1});
    Column(9, Tinted(kGreen));
    EXPECT_EQ(canvas.DrawCalls(), 2u);
    EXPECT_EQ(Draw().At(9, 0), kGreen);
}

TEST_F(RenderTest, ClipsNestOnAScreenThatIsStretchedApart) {
    NewSurface({64, 48});
    canvas.PushClip({4, 2, 8, 8});
    canvas.PushClip({8, 0, 20, 4});
    canvas.Quad(Tinted(kRed), nullptr, Rect::Of(kScreen));
    canvas.PopClip();
    canvas.PopClip();
    Column(31, Tinted(kGreen));
    const Image picture = Draw();
    // The clips overlap in x 8 to 12 and y 2 to 4. The canvas is still 32 by 16, so its units are
    // 2 pixels wide and 3 high here, which gives 8 by 6 pixels.
    EXPECT_EQ(std::count(picture.pixels.begin(), picture.pixels.end(), kRed), 8 * 6);
    // The canvas counts y from the bottom and the picture from the top: y 2 is 6 pixels up, in row
    // 47 - 6.
    EXPECT_EQ(picture.At(16, 47 - 6), kRed);
    EXPECT_EQ(picture.At(63, 0), kGreen);
}

TEST_F(RenderTest, WrittenPixelsAreShownAndSurviveTheSurface) {
    const Ref<Texture> page = MakeRef<Texture>(Image(32, 16, kBlue));
    canvas.Quad({}, page.Get(), Rect::Of(kScreen));
    Draw();
    // Writes are cut at the edges: 2 by 2 pixels of this one land, one of the next, and none of
    // the third.
    page->Write(30, 14, Image(4, 4, kRed));
    page->Write(-1, 2, Image(2, 1, kGreen));
    page->Write(40, 40, Image(2, 2, kGreen));
    const Image picture = Draw();
    EXPECT_EQ(picture.At(31, 15), kRed);
    EXPECT_EQ(picture.At(0, 2), kGreen);
    EXPECT_EQ(picture.At(1, 2), kBlue);
    // The GL texture goes with its context, so the page must be uploaded again from pixels it
    // keeps itself, writes included.
    NewSurface(kScreen);
    EXPECT_EQ(Draw().pixels, picture.pixels);
}

TEST_F(RenderTest, MaterialsOfOneTextShareAProgramButNoValues) {
    const std::string text = R"(
        uniform int count; uniform float green; uniform vec2 pair; uniform vec4 four; uniform sampler2D other;
        void main() {
            gl_FragColor = vec4(float(count), green, pair.y + four.z, 1.0) * texture2D(other, v_uv) *
                           texture2D(u_texture, v_uv);
        })";
    const auto first = MakeRef<Material>(text), second = MakeRef<Material>(text);
    first->Set("count", 1);
    first->Set("green", 1);
    first->Set("pair", Vec2{0, 1});
    first->Set("other", Plain({255, 100, 255}));
    // A name the text does not declare must cause no GL error, which Draw checks.
    first->Set("unknown", 2.0f);
    second->Set("four", std::array<float, 4>{0, 0, 1, 0});
    Column(0, Tinted(kWhite, first.Get()), Plain({50, 255, 255}).Get());
    // Here just "four" is set: its z gives the blue, numbers left unset count as 0, and both
    // samplers read white without a texture. A value left over from the first material would show
    // in red or green.
    Column(1, Tinted(kWhite, second.Get()));

    // The second round runs in a new context, where the program is built and the values are set
    // once more.
    for (int round = 0; round < 2; ++round) {
        const Image picture = Draw();
        EXPECT_EQ(picture.At(0, 0), (Color{50, 100, 255}));
        EXPECT_EQ(picture.At(1, 0), kBlue);
        EXPECT_EQ(CountNames(glIsProgram), 1);
        NewSurface(kScreen);
    }
}

TEST_F(RenderTest, AMaskCountsPixelsAndIsDrawnEvenAtNoOpacity) {
    NewSurface({64, 48});
    const auto mask = MakeRef<Material>("void main() { gl_FragColor = vec4(step(gl_FragCoord.y, 40.0)); }");
    canvas.Quad(Tinted(kTransparent, mask.Get()), nullptr, Rect::Of(kScreen));
    const Image picture = Draw();
    // gl_FragCoord counts surface pixels from the bottom: row 7 of 48 has its centre at 40.5,
    // above the edge, and row 8 at 39.5.
    EXPECT_EQ(picture.At(0, 7), kBlack);
    EXPECT_EQ(picture.At(0, 8), kWhite);
}

TEST_F(RenderTest, AVertexTextMayBringCornersOntoTheScreen) {
    const auto shifted = MakeRef<Material>("void main() { gl_FragColor = v_color; }", R"(
        void main() {
            gl_Position = u_projection * (a_position + vec4(10.0, 0.0, 0.0, 0.0));
            v_uv = a_uv;
            v_color = a_color;
        })");
    // Without a vertex text this column would be dropped as lying off the screen; the shift by 10
    // brings it to x 5.
    Column(-5, Tinted(kRed, shifted.Get()));
    EXPECT_EQ(Draw().At(5, 0), kRed);
}

TEST_F(RenderTest, ATextThatDoesNotCompileIsLoggedOnceAndDrawsPlainly) {
    Column(0, Tinted(kWhite, MakeRef<Material>("no shader").Get()), Plain(kRed).Get());
    LogCapture log;
    Draw();
    EXPECT_EQ(Draw().At(0, 0), kRed);
    const std::string text = log.Text();
    EXPECT_NE(text.find("does not compile"), std::string::npos);
    // The first and last finds agree only if there is one message, though Draw ran twice; the
    // check before rules out that both are npos.
    EXPECT_EQ(text.find("does not compile"), text.rfind("does not compile"));
}

TEST_F(RenderTest, WhatHasEndedIsDeletedInItsOwnContextOnly) {
    Ref<Texture> former = Plain(kRed);
    Column(0, {}, former.Get());
    Draw();
    NewSurface(kScreen);
    const Ref<Texture> kept = Plain(kGreen);  // it gets the name of the previous one
    canvas.Begin(kScreen);
    Column(1, Tinted(kWhite, MakeRef<Material>("void main() { gl_FragColor = v_color; }").Get()), kept.Get());
    Column(2, {}, Plain(kBlue).Get());
    Draw();
    // The green and blue textures live on, the blue one and the material through the canvas alone.
    // The programs are the material's and the plain one.
    EXPECT_EQ(CountNames(glIsTexture), 2);
    EXPECT_EQ(CountNames(glIsProgram), 2);

    // Its name belongs to the context that is gone. Deleting that name here would take away the
    // kept texture, so the green below would be lost.
    former = nullptr;
    canvas.Begin(kScreen);
    Column(0, {}, kept.Get());
    EXPECT_EQ(Draw().At(0, 0), kGreen);
    EXPECT_EQ(CountNames(glIsTexture), 1);
    EXPECT_EQ(CountNames(glIsProgram), 1);
}

}  // namespace
