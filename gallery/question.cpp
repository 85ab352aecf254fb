/*
 * Shows a question in a dark layer over the running scene and finds it again by its tag. Opening
 * one closes the one before, so the tag stands for a single window.
 */
#include "gallery/question.h"

#include "engine/host/screen.h"
#include "engine/pictures/nine_slice.h"
#include "engine/tree/scene.h"
#include "gallery/look.h"

namespace gallery {
namespace {

using namespace engine;

constexpr int kQuestion = 1000;  // its tag and its z

}  // namespace

void Ask(const std::string& question, std::function<void()> yes) {
    CloseQuestion();
    Node& window = RunningScene()->Put<ColorLayer>(At(0, 0).Z(kQuestion).Tag(kQuestion), Color{0, 0, 0, 150});
    window.SwallowTouches();

    // Starts a little small, and the action below lets it grow to full size.
    Node& frame = window.Put<NineSlice>(At(ScreenMiddle()).Scale(0.8f), "g_panel.png", Size{420, 240});
    frame.Run(act::EaseOut(act::ScaleTo(0.15f, 1)));
    frame.Put<Label>(At(210, 150), question, Outlined(24).Wrapped(350).Aligned(Align::kCentre));
    PutButton(frame, {125, 60}, "No", "g_button_blue.png").OnTap(CloseQuestion);
    PutButton(frame, {295, 60}, "Yes", "g_button_green.png").OnTap([yes = std::move(yes)] {
        // Runs while the window, which owns this handler, is still in the scene.
        yes();
        CloseQuestion();
    });
}

bool CloseQuestion() {
    Node* window = RunningScene()->Child(kQuestion);
    if (window) window->Remove();
    return window != nullptr;
}

}  // namespace gallery
