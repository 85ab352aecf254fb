#pragma once

#include <string>

#include "engine/text/font.h"

// Fonts whose letters are parts of a picture. They are drawn in their own size and have no outline.
namespace engine {

// A ".fnt" file. Null, with a log line, when the file or its picture can't be read. Missing characters take no room.
//
//   {"picture": "font_green.png", "lineHeight": 30, "spacing": -2, "glyphs": {"0": [x, y, width, height]}}
//
// The picture lies beside the file, and areas count from its top left. A glyph stands in the middle of the line's
// height and advances by its width plus the spacing, which is optional.
Ref<Font> ReadBitmapFont(const std::string& file);

// Every character takes one cell. The cell stays blank for characters that the picture lacks.
Ref<Font> MakeStripFont(Ref<Texture> picture, const GlyphStrip& strip);

}  // namespace engine
