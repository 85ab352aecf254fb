/*
 * Opens fonts on demand and remembers each result, even a failure, until ForgetFonts() clears the
 * map. Both FindFont() functions go through OpenOnce(), which runs the opener only for a new key.
 * The file's stamp is part of that key, so a file whose stamp has changed is opened again.
 */
#include "engine/text/font.h"

#include <filesystem>
#include <map>

#include "engine/base/lasting.h"
#include "engine/pictures/textures.h"
#include "engine/services/files.h"
#include "engine/text/glyph_pages.h"
#include "engine/text/outline_font.h"
#include "engine/text/picture_fonts.h"

namespace engine {
namespace {

// By name, version and variant. Null for a font that couldn't be read.
using OpenFonts = std::map<std::tuple<std::string, FileStamp, std::string>, Ref<Font>>;

template <class Open>
Ref<Font> OpenOnce(const std::string& file, const std::string& variant, Open open) {
    const auto [entry, isNew] = Lasting<OpenFonts>().try_emplace({file, StampOf(file), variant});
    if (isNew) entry->second = open();
    return entry->second;
}

}  // namespace

Ref<Font> FindFont(const std::string& file) {
    const Ref<Font> font = OpenOnce(file, {}, [&file] {
        return std::filesystem::path(file).extension() == ".fnt" ? ReadBitmapFont(file) : OpenOutlineFont(file);
    });
    if (font) return font;
    // The default font may fail too, and asking for it again would recurse without end. A strip
    // font without a picture ends the chain.
    return file != kDefaultFont ? FindFont(kDefaultFont) : MakeStripFont(nullptr, {});
}

Ref<Font> FindFont(const GlyphStrip& strip) {
    // The first character and the cell's size are in the key, so one picture can serve several
    // strips.
    const std::string cells = strip.first + std::to_string(strip.cell.width) + ' ' + std::to_string(strip.cell.height);
    return OpenOnce(strip.picture, cells, [&strip] { return MakeStripFont(LoadTexture(strip.picture), strip); });
}

void ForgetFonts() {
    Lasting<OpenFonts>().clear();
    Lasting<GlyphPages>().Clear();
}

}  // namespace engine
