#include "engine/render/image.h"

#include <png.h>

#include "qo_lib/log.h"

namespace engine {
namespace {

static_assert(sizeof(Color) == 4, "libpng and GL read pixels as four bytes");

constexpr png_uint_32 kLongestSide = 4096;  // what every phone can hold as a texture

}  // namespace

Image DecodePng(std::string_view bytes) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) return {};
    if (png.width > kLongestSide || png.height > kLongestSide) {
        png_image_free(&png);
        return {};
    }
    png.format = PNG_FORMAT_RGBA;
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // or a file of 16 bits would come out paler than one of 8
    Image image(static_cast<int>(png.width), static_cast<int>(png.height));
    if (!png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr)) return {};
    return image;
}

bool SavePng(const Image& image, const std::string& path) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(image.width);
    png.height = static_cast<png_uint_32>(image.height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;  // packing them tightly would take longer than drawing them
    if (png_image_write_to_file(&png, path.c_str(), 0, image.pixels.data(), 0, nullptr)) return true;
    qo_lib::qoLog().Error("%s cannot be written: %s", path.c_str(), png.message);
    return false;
}

}  // namespace engine
