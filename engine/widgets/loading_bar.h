#pragma once

#include "engine/tree/gauge.h"
#include "engine/widgets/image_view.h"

namespace engine {

// A picture of which a percentage shows, from the left. It is cut off, not squeezed; a sliced one keeps its right end.
class LoadingBar : public ImageView, public Gauge {
public:
    explicit LoadingBar(std::string_view frameName = {}, float percent = 100);

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;
    Ref<Widget> cloneSelf() const override;
};

}  // namespace engine
