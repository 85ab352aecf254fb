#include "engine/render/image.h"

#include <png.h>

#include "qo_lib/log.h"

namespace engine {
namespace {

static_assert(sizeof(Color) == 4, "libpng and GL read pixels as four bytes");

constexpr png_uint_32 kLongestSide = 4096;  // what every phone supports as a texture

// Reads the header. False, with a log line, when the file can't become a texture. libpng remembers the address of
// "png", so it must not move.
bool Open(const PngFile& file, png_image& png) {
    png.version = PNG_IMAGE_VERSION;
    const bool isPng = png_image_begin_read_from_memory(&png, file.bytes.data(), file.bytes.size());
    if (isPng && png.width <= kLongestSide && png.height <= kLongestSide) return true;
    qo_lib::qoLog().Error("%s: is no PNG picture, or too large a one", file.name.c_str());
    png_image_free(&png);
    return false;
}

}  // namespace

Size SizeOfPng(const PngFile& file) {
    png_image png{};
    if (!Open(file, png)) return {};
    png_image_free(&png);
    return {static_cast<float>(png.width), static_cast<float>(png.height)};
}

Image DecodePng(const PngFile& file) {
    png_image png{};
    if (!Open(file, png)) return {};
    png.format = PNG_FORMAT_RGBA;
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // otherwise a file with 16 bits looks paler than one with 8
    Image image(static_cast<int>(png.width), static_cast<int>(png.height));
    if (png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr)) return image;
    qo_lib::qoLog().Error("%s: is damaged: %s", file.name.c_str(), png.message);
    return {};
}

bool SavePng(const Image& image, const std::string& path) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(image.width);
    png.height = static_cast<png_uint_32>(image.height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;  // better packing would take longer than drawing them
    if (png_image_write_to_file(&png, path.c_str(), 0, image.pixels.data(), 0, nullptr)) return true;
    qo_lib::qoLog().Error("%s cannot be written: %s", path.c_str(), png.message);
    return false;
}

}  // namespace engine
