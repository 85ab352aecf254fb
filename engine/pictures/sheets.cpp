/*
 * Loads sprite sheets and finds their frames by name. Read turns a file into a Sheet with its
 * texture and frames, and a SheetHold either shares a loaded Sheet whose files are unchanged or
 * reads a new one. The holds own the sheets, while the common search list has only weak pointers,
 * so a sheet drops out of the search with its last hold. LoadSheet and its companions keep holds
 * by file name for sheets that nobody else owns.
 */
#include "engine/pictures/sheets.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "engine/base/lasting.h"
#include "engine/pictures/property_list.h"
#include "engine/pictures/textures.h"
#include "engine/services/files.h"
#include "qo_lib/log.h"

namespace engine {

struct Sheet {
    FileStamp stamp;
    std::string pictureFile;
    FileStamp pictureStamp;  // an update may replace only the picture
    FrameTable frames;

    Frame Find(std::string_view name) const {
        const auto found = frames.find(name);
        return found != frames.end() ? found->second : Frame{};
    }
};

namespace {

struct Sheets {
    std::vector<std::weak_ptr<const Sheet>> loaded;  // the newest first
    std::map<std::string, SheetHold> unowned;
};

// The name in the metadata is taken relative to the sheet's file. Without one, "ui/hero.plist"
// belongs to "ui/hero.png".
std::string TextureFileOf(PropertyList& list, const std::string& file) {
    const Property named = list.Root()["metadata"]["textureFileName"];
    const std::string name = named ? named.Text() : "";
    return name.empty() ? std::filesystem::path(file).replace_extension(".png").string() : NameBeside(file, name);
}

float Pixels(const Property& value) {
    return static_cast<float>(value.Integer());
}

// Faults only mark the list, so the caller has to ask it before using the frame.
Frame ReadFrame(const Property& entry, const Ref<Texture>& texture) {
    Frame frame{texture, {Pixels(entry["x"]), Pixels(entry["y"]), Pixels(entry["width"]), Pixels(entry["height"])}, {}};
    if (frame.area.width <= 0 || frame.area.height <= 0) entry.Fail("has no size");
    const Rect whole = Rect::Of(texture->GetSize());
    // Cutting the area to the texture must leave it as it was. In a texture 64 wide, an area from
    // 60 with a width of 10 would be cut to 4 and fails.
    if (!(whole.Intersection(frame.area) == frame.area)) entry.Fail("lies outside its texture");

    if (const Property centre = entry["centre"]) {
        if (const std::vector<Property> numbers = centre.Items(); numbers.size() == 4) {
            frame.centre = Rect{Pixels(numbers[0]), Pixels(numbers[1]), Pixels(numbers[2]), Pixels(numbers[3])};
        } else {
            centre.Fail("needs four numbers");
        }
    }
    return frame;
}

std::optional<Sheet> Read(const std::string& file) {
    Sheet sheet;
    // Both stamps are taken before the contents are read, so a file that changes meanwhile no
    // longer matches at the next hold.
    sheet.stamp = StampOf(file);
    PropertyList list(file);
    const std::vector<Property> entries = list.Root()["frames"].Members();
    sheet.pictureFile = TextureFileOf(list, file);
    sheet.pictureStamp = StampOf(sheet.pictureFile);
    // The members were read above, so a damaged list is noticed before a texture is loaded for it.
    const Ref<Texture> texture = list.IsGood() ? LoadTexture(sheet.pictureFile) : nullptr;
    if (!texture) return {};

    for (const Property& entry : entries) sheet.frames[entry.Key()] = ReadFrame(entry, texture);
    // Asked a second time because reading the frames may have failed the list.
    if (!list.IsGood()) return {};
    return sheet;
}

}  // namespace

Frame PeekFrame(std::string_view name) {
    for (const std::weak_ptr<const Sheet>& loaded : Lasting<Sheets>().loaded) {
        // The lock keeps the sheet alive while its frame is copied. An expired sheet is passed
        // over.
        const std::shared_ptr<const Sheet> sheet = loaded.lock();
        if (Frame frame = sheet ? sheet->Find(name) : Frame{}) return frame;
    }
    return {};
}

Frame FindFrame(std::string_view name) {
    Frame frame = PeekFrame(name);
    // An empty name gives an empty frame without a warning.
    if (!frame && !name.empty()) qo_lib::qoLog().Warning("no loaded sheet has \"%s\"", std::string(name).c_str());
    return frame;
}

SheetHold::SheetHold(const std::string& file) {
    auto& loaded = Lasting<Sheets>().loaded;
    // Expired sheets must go first, because the search below uses each locked pointer without a
    // check.
    loaded.erase(std::remove_if(loaded.begin(), loaded.end(), [](const auto& sheet) { return sheet.expired(); }),
                 loaded.end());

    const FileStamp stamp = StampOf(file);
    // When either file has changed, the sheet is read anew and stands beside the old one, which
    // lives on for those who still hold it.
    const auto same = std::find_if(loaded.begin(), loaded.end(), [&](const std::weak_ptr<const Sheet>& weak) {
        const std::shared_ptr<const Sheet> sheet = weak.lock();
        return sheet->stamp == stamp && sheet->pictureStamp == StampOf(sheet->pictureFile);
    });
    if (same != loaded.end()) {
        m_sheet = same->lock();
    } else if (std::optional<Sheet> sheet = Read(file)) {
        m_sheet = std::make_shared<const Sheet>(std::move(*sheet));
        // Only a newly read sheet goes to the front. Sharing a loaded one leaves the order of the
        // search as it is.
        loaded.insert(loaded.begin(), m_sheet);
    }
}

Frame SheetHold::Find(std::string_view name) const {
    return m_sheet ? m_sheet->Find(name) : Frame{};
}

bool LoadSheet(const std::string& file) {
    SheetHold hold(file);
    if (!hold) return false;
    // A failed load returns before this, so an earlier hold for the file stays. Replacing that
    // hold after the new one exists keeps an unchanged sheet loaded throughout.
    Lasting<Sheets>().unowned[file] = std::move(hold);
    return true;
}

void UnloadSheet(const std::string& file) {
    Lasting<Sheets>().unowned.erase(file);
}

void UnloadSheets() {
    Lasting<Sheets>().unowned.clear();
}

void ReloadSheets() {
    // The new hold is made while the old one still exists, so an unchanged sheet is shared and not
    // read again.
    for (auto& [file, hold] : Lasting<Sheets>().unowned) hold = SheetHold(file);
}

void CloseSheets() {
    // Dropping the weak pointers takes sheets out of the common search even if others hold them.
    Lasting<Sheets>() = {};
}

std::optional<FrameTable> ReadSheet(const std::string& file) {
    // This goes past the list of loaded sheets, so FindFrame doesn't see these frames.
    std::optional<Sheet> sheet = Read(file);
    if (!sheet) return {};
    return std::move(sheet->frames);
}

std::string SheetTextureFile(const std::string& file) {
    // An unreadable list has no metadata, so the answer is then the sheet's own name with ".png".
    PropertyList list(file);
    return TextureFileOf(list, file);
}

}  // namespace engine
