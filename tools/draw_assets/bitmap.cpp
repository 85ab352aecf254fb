#include "tools/draw_assets/bitmap.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <memory>

namespace art {
namespace {

template <class T, class Free>
std::unique_ptr<T, Free> Own(T* object, Free free) {
    return {object, free};
}

auto SurfaceOf(Bitmap& bitmap) {
    return Own(cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(bitmap.pixels.data()),
                                                   CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height, bitmap.width * 4),
               cairo_surface_destroy);
}

}  // namespace

void Bitmap::Put(const Bitmap& picture, int x, int y, int margin) {
    for (int row = -margin; row < picture.height + margin; ++row) {
        const uint32_t* from = &picture.pixels[std::clamp(row, 0, picture.height - 1) * picture.width];
        uint32_t* to = &pixels[(y + row) * width + x];
        for (int column = -margin; column < picture.width + margin; ++column) {
            to[column] = from[std::clamp(column, 0, picture.width - 1)];
        }
    }
}

void Bitmap::Paint(const std::string& svg, const std::string& where) {
    const auto surface = SurfaceOf(*this);
    const auto pen = Own(cairo_create(surface.get()), cairo_destroy);
    // Else the machine's own font settings would show in the pictures.
    const auto options = Own(cairo_font_options_create(), cairo_font_options_destroy);
    cairo_font_options_set_antialias(options.get(), CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options.get(), CAIRO_HINT_STYLE_NONE);
    cairo_set_font_options(pen.get(), options.get());

    GError* error = nullptr;
    const auto document =
        Own(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error), g_object_unref);
    const RsvgRectangle whole = {0, 0, static_cast<double>(width), static_cast<double>(height)};
    if (document && rsvg_handle_render_document(document.get(), pen.get(), &whole, &error)) return;
    Fail(where, error->message);
    g_error_free(error);
}

std::string Bitmap::Png() {
    std::string bytes;
    const auto append = [](void* to, const unsigned char* data, unsigned length) {
        static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(data), length);
        return CAIRO_STATUS_SUCCESS;
    };
    cairo_surface_write_to_png_stream(SurfaceOf(*this).get(), append, &bytes);
    return bytes;
}

}  // namespace art
