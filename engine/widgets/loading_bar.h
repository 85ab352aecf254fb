#pragma once

#include "engine/tree/gauge.h"
#include "engine/widgets/image_view.h"

namespace engine {

// A picture that shows a percentage of its width, from the left. It is cut off, not squeezed. A sliced one keeps its
// right end.
class LoadingBar : public ImageView, public Gauge {
public:
    explicit LoadingBar(std::string_view frameName = {}, float percent = 100);

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;
    Ref<Widget> cloneSelf() const override;
};

}  // namespace engine
