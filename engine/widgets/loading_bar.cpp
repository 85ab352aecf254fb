#include "engine/widgets/loading_bar.h"

#include <algorithm>

namespace engine {

LoadingBar::LoadingBar(std::string_view frameName, float percent) : ImageView(frameName) {
    SetPercent(percent);
}

void LoadingBar::SetPercent(float percent) {
    m_percent = percent > 0 ? std::min(percent, 100.0f) : 0;  // "0 of 0" is no number, and gives an empty bar
}

void LoadingBar::draw(Canvas& canvas, const Paint& paint) const {
    DrawShare(canvas, paint, m_percent / 100);
}

Ref<Widget> LoadingBar::cloneSelf() const {
    const Ref<LoadingBar> copy = create<LoadingBar>();
    copy->CopyPictureFrom(*this);
    copy->m_percent = m_percent;
    return copy;
}

}  // namespace engine
