#pragma once

#include <string>

#include "engine/text/font.h"

// Fonts whose letters are parts of a picture. They are drawn at their own size and have no outline.
namespace engine {

// A ".fnt" file; null, and a log line, when it or its picture cannot be read. A character that it lacks takes no room.
//
//   {"picture": "font_green.png", "lineHeight": 30, "spacing": -2, "glyphs": {"0": [x, y, width, height]}}
//
// The picture lies beside the file and areas count from its top left. A glyph stands in the middle of the line's
// height and advances by its width and the spacing, which may be left out.
Ref<Font> ReadBitmapFont(const std::string& file);

// Every character takes a cell; one that the picture lacks leaves it blank.
Ref<Font> MakeStripFont(Ref<Texture> picture, const GlyphStrip& strip);

}  // namespace engine
