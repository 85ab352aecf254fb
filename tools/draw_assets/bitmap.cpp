/*
 * Draws SVG into pixels in memory, copies such pictures into one another and writes them as PNG.
 * Cairo and librsvg draw straight into the vector of the bitmap, so nothing has to be copied back.
 * Cairo's pixels have their colours multiplied by the opacity, and this stays so until the PNG is
 * written, where the multiplication is undone.
 */
#include "tools/draw_assets/bitmap.h"

#include <cairo.h>
#include <librsvg/rsvg.h>
#include <png.h>

#include <algorithm>
#include <memory>

namespace art {
namespace {

// Ties an object of a C library to the function that frees it. A unique_ptr does not call that
// function for null, so failed creations may be passed in as well.
template <class T, class Free>
std::unique_ptr<T, Free> Own(T* object, Free free) {
    return {object, free};
}

// The surface borrows the pixels: the vector must neither be resized nor go away while the surface
// exists.
auto SurfaceOf(Bitmap& bitmap) {
    return Own(cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(bitmap.pixels.data()),
                                                   CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height, bitmap.width * 4),
               cairo_surface_destroy);
}

std::string Pack(const Bitmap& bitmap, int filters) {
    std::string bytes;
    // libpng calls this for each block of output and hands back the address of "bytes" as its io
    // pointer.
    const auto append = [](png_structp png, png_bytep data, size_t length) {
        static_cast<std::string*>(png_get_io_ptr(png))->append(reinterpret_cast<const char*>(data), length);
    };
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_set_write_fn(png, &bytes, append, nullptr);
    png_set_IHDR(png, info, bitmap.width, bitmap.height, 8, PNG_COLOR_TYPE_RGB_ALPHA, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_BASE, PNG_FILTER_TYPE_BASE);
    // If several filters are allowed, libpng chooses one for each row. The pixels read back are
    // the same whatever the choice.
    png_set_filter(png, PNG_FILTER_TYPE_BASE, filters);
    png_write_info(png, info);
    std::vector<png_byte> row(static_cast<size_t>(bitmap.width) * 4);
    for (int y = 0; y < bitmap.height; ++y) {
        png_byte* to = row.data();
        for (int x = 0; x < bitmap.width; ++x) {
            const uint32_t pixel = bitmap.pixels[static_cast<size_t>(y) * bitmap.width + x];
            const uint32_t opacity = pixel >> 24;
            // Half the opacity is added to round to the nearest: 64 at opacity 128 gives (64 * 255
            // + 64) / 128 = 128. Opacity 0 has no colour to recover and must not be divided by.
            for (const int shift : {16, 8, 0}) {  // cairo's colours are multiplied by the opacity
                *to++ = opacity ? ((pixel >> shift & 255) * 255 + opacity / 2) / opacity : 0;
            }
            *to++ = opacity;
        }
        png_write_row(png, row.data());
    }
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return bytes;
}

}  // namespace

// The picture must have at least one pixel, and the target must have room for it and its margin on
// all sides, as positions in the target are not checked.
void Bitmap::Put(const Bitmap& picture, int x, int y, int margin) {
    for (int row = -margin; row < picture.height + margin; ++row) {
        const uint32_t* from = &picture.pixels[std::clamp(row, 0, picture.height - 1) * picture.width];
        uint32_t* to = &pixels[(y + row) * width + x];
        for (int column = -margin; column < picture.width + margin; ++column) {
            // Positions outside read the nearest edge pixel: with a width of 3 and a margin of 2,
            // the columns read are 0, 0, 0, 1, 2, 2, 2.
            to[column] = from[std::clamp(column, 0, picture.width - 1)];
        }
    }
}

void Bitmap::Paint(const std::string& svg, const std::string& where) {
    const auto surface = SurfaceOf(*this);
    const auto pen = Own(cairo_create(surface.get()), cairo_destroy);
    // Otherwise the machine's own font settings would affect the pictures.
    const auto options = Own(cairo_font_options_create(), cairo_font_options_destroy);
    cairo_font_options_set_antialias(options.get(), CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options.get(), CAIRO_HINT_STYLE_NONE);
    cairo_set_font_options(pen.get(), options.get());

    GError* error = nullptr;
    const auto document =
        Own(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error), g_object_unref);
    // The drawing is scaled to fit the bitmap, whatever size the SVG itself states.
    const RsvgRectangle whole = {0, 0, static_cast<double>(width), static_cast<double>(height)};
    // Without a document nothing is rendered, so "error" is set once, by the step that failed.
    if (document && rsvg_handle_render_document(document.get(), pen.get(), &whole, &error)) return;
    Fail(where, error->message);
    g_error_free(error);
}

std::string Bitmap::Png() const {
    std::string flat = Pack(*this, PNG_FILTER_NONE);
    std::string shaded = Pack(*this, PNG_ALL_FILTERS);
    return flat.size() <= shaded.size() ? flat : shaded;
}

}  // namespace art
