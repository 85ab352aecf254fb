/*
 * Fits the layout to the screen by picking a design size from its height over its width.
 */
#include "client/core/screen_fit.h"

#include "engine/host/screen.h"

float g_scale = 1;
engine::Vec2 g_buchang;

namespace {

constexpr engine::Size kTall{1024, 768};
constexpr engine::Size kWide{1136, 640};
constexpr engine::Size kUsual{960, 640};

engine::Size DesignSizeFor(engine::Size pixels) {
    const double ratio = static_cast<double>(pixels.height) / pixels.width;
    // 2048 x 1536 gives 0.75 and the tall size, 1920 x 1080 gives 0.5625 and the wide one, and 960
    // x 640 gives 0.667 and the usual one.
    return ratio > 0.74 ? kTall : ratio < 0.5725 ? kWide : kUsual;
}

}  // namespace

void ViewAutoScale() {
    const engine::Size design = DesignSizeFor(engine::ScreenPixels());
    engine::SetDesignSize(design);
    g_buchang = design.Middle() - kUsual.Middle();
    g_scale = design.height / kTall.height;
}
