#pragma once

#include "engine/widgets/image_view.h"

namespace engine {

// A picture of which a percentage shows, from the left. It is cut off, not squeezed; a sliced one keeps its right end.
class LoadingBar : public ImageView {
public:
    explicit LoadingBar(std::string_view frameName = {}, float percent = 100);

    float Percent() const { return m_percent; }
    void SetPercent(float percent);  // held to 0 to 100

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;
    Ref<Widget> cloneSelf() const override;

private:
    float m_percent = 0;
};

}  // namespace engine
