#pragma once

#include <memory>

#include "engine/base/geometry.h"
#include "engine/render/image.h"

namespace engine {

// A GL context that needs no display and draws into memory. It is current from Open until it is destroyed.
class OffscreenSurface {
public:
    static std::unique_ptr<OffscreenSurface> Open(Size pixels);  // null, with a log line, when there is no GL
    ~OffscreenSurface();
    OffscreenSurface(const OffscreenSurface&) = delete;
    OffscreenSurface& operator=(const OffscreenSurface&) = delete;

    Image Read() const;

private:
    explicit OffscreenSurface(Size pixels);
    bool MakeCurrent();

    const int m_width;
    const int m_height;
    void* m_surface = nullptr;  // EGL's handles, without its header
    void* m_context = nullptr;
};

}  // namespace engine
