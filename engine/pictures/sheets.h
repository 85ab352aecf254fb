#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/pictures/frame.h"

// Sprite sheets: files that name the frames of one texture. The frames of all loaded sheets share one name space;
// where two have the same name, the sheet that was loaded later covers the other.
namespace engine {

struct Sheet;

// A frame of a loaded sheet, or an empty one and a warning in the log. The name is only ever a name, never a path, so
// it may come from a server.
Frame FindFrame(std::string_view name);
Frame PeekFrame(std::string_view name);  // without the warning, for a frame that need not be there

// Keeps a sheet loaded while it lives; the sheet's frames go with its last hold. A window has one as a member for
// each of its sheets. A file that is missing or damaged is logged and holds nothing.
class SheetHold {
public:
    SheetHold() = default;
    explicit SheetHold(const std::string& file);

    explicit operator bool() const { return static_cast<bool>(m_sheet); }
    Frame Find(std::string_view name) const;  // in this sheet alone

private:
    std::shared_ptr<const Sheet> m_sheet;
};

// One more hold, for a sheet that has no owner: loading twice is loading once, and unloading ends only this hold.
bool LoadSheet(const std::string& file);
void UnloadSheet(const std::string& file);
void UnloadSheets();
void ReloadSheets();  // those of them whose files have changed

// The engine's own call when it ends: no frame is found any more, whoever still has a hold.
void CloseSheets();

// The frames of a sheet by name, for a user who keeps them to itself; nothing for a missing or damaged file.
using FrameTable = std::map<std::string, Frame, std::less<>>;
std::optional<FrameTable> ReadSheet(const std::string& file);

// The picture file of a sheet, to be loaded in the background first. A sheet that cannot be read has one all the same.
std::string SheetTextureFile(const std::string& file);

}  // namespace engine
