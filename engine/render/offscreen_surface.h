#pragma once

#include <memory>

#include "engine/base/geometry.h"
#include "engine/render/image.h"

namespace engine {

// A GL context that needs no display and draws into memory. It is current from Open to its end.
class OffscreenSurface {
public:
    static std::unique_ptr<OffscreenSurface> Open(Size pixels);  // null, and a log line, when there is no GL
    ~OffscreenSurface();

    Image Read() const;
};

}  // namespace engine
