/*
 * Draws an image view's picture only up to the gauge's percentage, so at 25 percent a bar 200 wide
 * covers 50 from its left.
 */
#include "engine/widgets/loading_bar.h"

namespace engine {

LoadingBar::LoadingBar(std::string_view frameName, float percent) : ImageView(frameName) {
    SetPercent(percent);
}

void LoadingBar::draw(Canvas& canvas, const Paint& paint) const {
    DrawShare(canvas, paint, Percent() / kFull);
}

Ref<Widget> LoadingBar::cloneSelf() const {
    const Ref<LoadingBar> copy = create<LoadingBar>();
    copy->CopyPictureFrom(*this);
    copy->SetPercent(Percent());
    return copy;
}

}  // namespace engine
