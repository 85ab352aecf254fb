/*
 * Shows one frame as a node: names, files and ready frames all end in SetFrame, whose size the
 * node then takes over.
 */
#include "engine/pictures/sprite.h"

#include "engine/pictures/sheets.h"
#include "engine/pictures/textures.h"

namespace engine {
namespace {

Ref<Sprite> SpriteOrNull(Frame frame) {
    return frame ? create<Sprite>(std::move(frame)) : nullptr;
}

}  // namespace

Sprite::Sprite(Frame frame) {
    SetAnchor(kMiddle);
    SetFrame(std::move(frame));
}

Sprite::Sprite(std::string_view frameName) : Sprite(FindFrame(frameName)) {
}

Ref<Sprite> Sprite::FromFrame(std::string_view name) {
    return SpriteOrNull(FindFrame(name));
}

Ref<Sprite> Sprite::FromFile(const std::string& file) {
    return SpriteOrNull(LoadPicture(file));
}

bool Sprite::SetFrame(Frame frame) {
    if (!frame) return false;
    m_frame = std::move(frame);
    SetSize(m_frame.GetSize());
    return true;
}

bool Sprite::SetFrame(std::string_view name) {
    return SetFrame(FindFrame(name));
}

void Sprite::StretchTo(Size size) {
    const Size own = m_frame.GetSize();
    // A 50 by 20 frame stretched to 100 by 60 gets the scale 2 by 3. An empty frame would divide
    // by zero, so the scale stays as it was.
    if (own.width > 0 && own.height > 0) SetScale({size.width / own.width, size.height / own.height});
}

void Sprite::draw(Canvas& canvas, const Paint& paint) const {
    const Size size = m_frame.GetSize();
    // The mirrored rectangle starts at the right edge and runs left, so it covers the same area.
    m_frame.Draw(canvas, paint, m_flipped ? Rect{size.width, 0, -size.width, size.height} : Rect::Of(size));
}

}  // namespace engine
