/*
 * Fills a page with samples of sprites, sliced frames, colour layers, progress fills and pictures
 * from files. Each card has its own function, which builds its content at once and leaves any
 * movement to repeating actions. One texture is loaded in the background and reaches its sprite
 * through a callback. When the shader, the animation or a file is missing, its sample stays plain
 * or empty or is left out, and the rest of the page is still built.
 */
#include "engine/pictures/animations.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/progress.h"
#include "engine/pictures/sprite.h"
#include "engine/pictures/textures.h"
#include "engine/tree/layer.h"
#include "gallery/look.h"
#include "gallery/pages.h"

namespace gallery {
namespace {

using namespace engine;

void Shine(Sprite& sprite) {
    const Ref<Material> shine = Material::FromFile("shader/gallery_shine.fsh");
    if (!shine) return;
    // A frame can be a part of a larger texture, so the shader is told which part it is.
    const Rect uv = sprite.GetFrame().Uv();
    shine->Set("frame", std::array{uv.x, uv.y, uv.width, uv.height});
    sprite.SetMaterial(shine);
    // As share goes from 0 to 1, sweep goes from -1 to 3 and passes 1 halfway. The action holds a
    // reference to the material.
    sprite.Run(act::Forever(act::Over(2.6f, [shine](Node&, float share) { shine->Set("sweep", share * 4 - 1); })));
}

void Sparkle(Sprite& sprite) {
    LoadAnimationFile("res/effect/spark.plist");
    const Ref<const FrameAnimation> spark = FindAnimation("spark_effect");
    if (!spark) return;
    std::vector<Action> steps;
    for (const Frame& frame : spark->frames) {
        // The step keeps its own copy of the frame. The sprite may be captured by reference,
        // because it runs the action itself.
        steps.push_back(act::Call([&sprite, frame] { sprite.SetFrame(frame); }));
        steps.push_back(act::Wait(spark->delay));
    }
    sprite.Run(act::Forever(act::Sequence(steps)));
}

const struct {
    const char* caption;
    // null: the sprite stays as it was put
    void (*change)(Sprite& sprite);
} kSprites[] = {
    {"plain", nullptr},
    {"flipped", [](Sprite& sprite) { sprite.SetFlipped(true); }},
    {"turned", [](Sprite& sprite) { sprite.SetRotation(15); }},
    {"scaled",
     [](Sprite& sprite) {
         sprite.SetScale({0.6f, 1});
     }},
    {"tinted",
     [](Sprite& sprite) {
         sprite.SetColor({255, 130, 130});
     }},
    {"faded", [](Sprite& sprite) { sprite.SetOpacity(110); }},
    {"shader", Shine},
    {"frames", Sparkle},
};

void PutSprites(Node& card) {
    Vec2 place{72, 84};
    for (const auto& row : kSprites) {
        Sprite& sprite = card.Put<Sprite>(At(place), "g_icon_1.png");
        if (row.change) row.change(sprite);
        PutCaption(card, {place.x, 22}, row.caption);
        // The eight samples stand from x = 72 to 72 + 7 * 108 = 828, in a card 900 wide.
        place.x += 108;
    }
}

void PutSlices(Node& card) {
    card.Put<NineSlice>(At(100, 65), "g_button.png", Size{160, 80});
    card.Put<NineSlice>(At(310, 88), "g_button_blue.png", Size{230, 44});
    card.Put<NineSlice>(At(250, 40), "g_button_green.png", Size{110, 44});
    card.Put<NineSlice>(At(370, 40), "g_field.png", Size{110, 40});
}

void PutColors(Node& card) {
    constexpr Color kFills[] = {{235, 80, 80, 200}, {250, 190, 60, 200}, {80, 200, 110, 200}, {80, 150, 250, 200}};
    Vec2 place{30, 20};
    for (const Color fill : kFills) {
        card.Put<ColorLayer>(At(place), fill, Size{120, 64});
        // A layer is 120 wide but the step is only 88, so each overlaps the one before by 32.
        place = place + Vec2{88, 9};
    }
}

void PutProgress(Node& card) {
    // One round takes 2.4 seconds, and all the samples run the same action and so fill in step.
    const Action fill = act::Forever(act::Sequence({act::FillBetween(2, 0, 100), act::Wait(0.4f)}));
    const auto putBar = [&](Vec2 place, const char* frame, Progress::Fill from) {
        // The track is put in first, so that the bar lies over it.
        card.Put<Sprite>(At(place), "g_track.png");
        card.Put<Progress>(At(place), frame, from).Run(fill);
    };
    putBar({136, 88}, "g_bar.png", Progress::Fill::kFromLeft);
    putBar({136, 48}, "g_bar_green.png", Progress::Fill::kFromRight);

    // The faint copy shows the whole icon while the full one rises over it.
    card.Put<Sprite>(At(308, 68), "g_icon_4.png").SetOpacity(60);
    card.Put<Progress>(At(308, 68), "g_icon_4.png", Progress::Fill::kFromBottom).Run(fill);
    card.Put<Sprite>(At(396, 68), "g_icon_12.png");
    card.Put<Progress>(At(396, 68), "g_disc.png", Progress::Fill::kClockwise).Run(fill);
}

void PutFiles(Node& card) {
    // The callback may come after the page has been left, and this reference keeps the sprite
    // until then.
    const Ref<Sprite> logo = &card.Put<Sprite>(At(160, 66));
    LoadTextureInBackground("res/tolvarne.png", [logo](Texture* texture) {
        // The height is that of the new frame, so it is read only after the frame is set: a
        // picture 440 high gets the scale 110 / 440 = 0.25.
        if (texture && logo->SetFrame(LoadPicture("res/tolvarne.png"))) logo->SetScale(110 / logo->Height());
    });
    if (Sprite* sign = card.Add(Sprite::FromFile("res/loading.png"), At(370, 66))) {
        sign->Run(act::Forever(act::RotateBy(1, 360)));
    }
}

}  // namespace

void BuildPictures(Node& page) {
    PutSprites(PutCard(page, {0, 332, 900, 168}, "Sprites"));
    PutSlices(PutCard(page, {0, 166, 446, 158}, "Cut in nine"));
    PutColors(PutCard(page, {454, 166, 446, 158}, "Colour layers"));
    PutProgress(PutCard(page, {0, 0, 446, 158}, "Progress"));
    PutFiles(PutCard(page, {454, 0, 446, 158}, "Files, one loaded in the background"));
}

}  // namespace gallery
