/*
 * Builds the dimmed pause menu as three captioned buttons in a row. Leaving and resuming are left
 * to the caller's functions, while the sound button is handled here and changes its own picture.
 */
#include "client/scene/battle/screen/pause_layer.h"

#include "client/core/game_client.h"
#include "client/ui/framework/press.h"
#include "client/ui/framework/ui_constants.h"
#include "common/data/language.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

using namespace engine;

namespace {

constexpr Color kDimming{0, 0, 0, 80};
constexpr SPress kWithCaption{0.9f, ADDWIDTH};

const char* GetSoundFrame() {
    // The picture follows the effects alone, which is enough after a switch because SwitchSound
    // gives music and effects the same state.
    return App()->Sound().IsPlayEffectMusic() ? "button_31.png" : "button_30.png";
}

Sprite& PutButton(Node& layer, float x, int tag, const char* frame, const char* captionKey) {
    auto& button = layer.Put<Sprite>(At(x, layer.Height() / 2).Tag(tag), frame);
    button.Put<Label>(At(button.Width() / 2, -18), LanStringFind(captionKey), TextStyle(26).Outlined());
    return button;
}

void SwitchSound(Sprite& button) {
    CSound& sound = App()->Sound();
    // If either of the two is on, both go off; only when both are off do they come on. Music on
    // with effects off therefore becomes silence first.
    const bool on = !sound.IsPlayBackMusic() && !sound.IsPlayEffectMusic();
    sound.SetIsPlayBackMusic(on);
    sound.SetIsPlayEffectMusic(on);
    button.SetFrame(GetSoundFrame());
}

}  // namespace

Ref<Layer> CreatePauseLayer(std::function<void()> leave, std::function<void()> resume) {
    const Ref<Layer> layer = create<ColorLayer>(kDimming);
    layer->SwallowTouches();
    const float middle = layer->Width() / 2;
    // On a layer 960 wide the buttons stand at 320, 480 and 640.
    const float step = layer->Width() / 6;
    MakeButton(PutButton(*layer, middle - step, 1, "button_29.png", "BATTLE_LEAVE"), std::move(leave), kWithCaption);
    Sprite& sound = PutButton(*layer, middle, 2, GetSoundFrame(), "BATTLE_SOUND");
    MakeButton(
        sound, [&sound] { SwitchSound(sound); }, kWithCaption);
    MakeButton(PutButton(*layer, middle + step, 3, "button_32.png", "BATTLE_RESUME"), std::move(resume), kWithCaption);
    return layer;
}
