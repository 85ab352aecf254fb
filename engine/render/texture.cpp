/*
 * Holds a picture as pixels, as a PNG file or as both, and decodes the file only when Pixels finds
 * no pixels. Write changes the pixels and records the band of rows it touched.
 */
#include "engine/render/texture.h"

#include <algorithm>

namespace engine {

Texture::Texture(Image image)
    : m_size{static_cast<float>(image.width), static_cast<float>(image.height)}, m_image(std::move(image)) {
}

Texture::Texture(PngFile file, Size size, Image pixels)
    : m_size(size), m_file(std::move(file)), m_image(std::move(pixels)) {
}

void Texture::TakePixels(Image pixels) {
    if (AwaitsPixels()) m_image = std::move(pixels);
}

void Texture::Write(int x, int y, const Image& picture) {
    Image& image = Pixels();
    const int left = std::max(x, 0);
    const int right = std::min(x + picture.width, image.width);
    const int first = std::max(y, 0);
    const int end = std::min(y + picture.height, image.height);
    if (left >= right || first >= end) return;

    // Pixels has already decoded the file above. From here on it is out of date, and decoding it
    // again would undo this write.
    m_file = {};
    for (int row = first; row < end; ++row) {
        for (int column = left; column < right; ++column) image.At(column, row) = picture.At(column - x, row - y);
    }
    // An empty band is left out of the minimum: after 0 and 0, writing rows 5 to 7 must give 5 and
    // 8, not 0 and 8.
    m_firstChanged = m_firstChanged < m_endChanged ? std::min(m_firstChanged, first) : first;
    m_endChanged = std::max(m_endChanged, end);
}

Image& Texture::Pixels() const {
    if (m_image.IsEmpty() && !m_file.bytes.empty()) m_image = DecodePng(m_file);
    return m_image;
}

}  // namespace engine
