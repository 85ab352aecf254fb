/*
 * Creates an OpenGL ES 2 context on an EGL pbuffer and reads its pixels back as an Image. Open
 * constructs the object and runs MakeCurrent, which chooses a config, creates the surface and the
 * context, and binds both to the calling thread. Each object has its own surface and context on
 * one shared display. Read takes its pixels from the context that is current, so no other one may
 * have been bound since.
 */
#include "engine/render/offscreen_surface.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>

#include <algorithm>

#include "qo_lib/log.h"

namespace engine {
namespace {

EGLDisplay OpenDisplay() {
    const auto getDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    if (!getDisplay) return EGL_NO_DISPLAY;
    const EGLDisplay display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr);
    return eglInitialize(display, nullptr, nullptr) ? display : EGL_NO_DISPLAY;
}

// It stays open until the process ends. Closing it would end every surface and unload the driver.
EGLDisplay SharedDisplay() {
    // A failure is kept too: when the first attempt gives EGL_NO_DISPLAY, later calls return it
    // without trying again.
    static const EGLDisplay display = OpenDisplay();
    return display;
}

}  // namespace

std::unique_ptr<OffscreenSurface> OffscreenSurface::Open(Size pixels) {
    std::unique_ptr<OffscreenSurface> surface(new OffscreenSurface(pixels));
    if (surface->MakeCurrent()) return surface;
    // The error is read while the surface still exists, because the EGL calls in its destructor
    // would replace it.
    qo_lib::qoLog().Error("There is no offscreen GL surface: EGL error 0x%x", eglGetError());
    return nullptr;
}

OffscreenSurface::OffscreenSurface(Size pixels)
    : m_width(static_cast<int>(pixels.width)), m_height(static_cast<int>(pixels.height)) {
}

OffscreenSurface::~OffscreenSurface() {
    const EGLDisplay display = SharedDisplay();
    // EGL keeps a destroyed context alive as long as it is current, so it is unbound first.
    if (m_context && eglGetCurrentContext() == m_context) {
        eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    }
    if (m_context) eglDestroyContext(display, m_context);
    if (m_surface) eglDestroySurface(display, m_surface);
}

bool OffscreenSurface::MakeCurrent() {
    // clang-format off
    const EGLint needs[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT,
                            EGL_RED_SIZE, 8, EGL_GREEN_SIZE, 8, EGL_BLUE_SIZE, 8, EGL_ALPHA_SIZE, 8, EGL_NONE};
    // clang-format on
    const EGLint size[] = {EGL_WIDTH, m_width, EGL_HEIGHT, m_height, EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};

    const EGLDisplay display = SharedDisplay();
    EGLConfig config = nullptr;
    EGLint found = 0;
    // Finding no matching config isn't an EGL error, so the count is checked as well.
    if (!eglChooseConfig(display, needs, &config, 1, &found) || found == 0) return false;
    m_surface = eglCreatePbufferSurface(display, config, size);
    if (m_surface) m_context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    return m_context && eglMakeCurrent(display, m_surface, m_surface, m_context);
}

Image OffscreenSurface::Read() const {
    Image image(m_width, m_height);
    if (image.IsEmpty()) return image;
    // GL writes straight into the vector, so a Color must be four bytes: red, green, blue, alpha.
    // Such rows also fit GL's default alignment of 4 and get no padding.
    glReadPixels(0, 0, m_width, m_height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    // GL counts rows from the bottom.
    for (int row = 0; row < m_height / 2; ++row) {
        // Of 5 rows, 0 and 1 trade places with 4 and 3, and row 2 stays.
        std::swap_ranges(&image.At(0, row), &image.At(0, row) + m_width, &image.At(0, m_height - 1 - row));
    }
    return image;
}

}  // namespace engine
