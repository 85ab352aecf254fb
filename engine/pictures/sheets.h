#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/pictures/frame.h"

// Sprite sheets: files that name the frames of one texture. All loaded sheets share one name space. When two sheets
// have a frame with the same name, the sheet that was loaded later counts.
namespace engine {

struct Sheet;

// A frame of a loaded sheet, or an empty one with a warning in the log. The name is never used as a path, so it may
// come from a server.
Frame FindFrame(std::string_view name);
Frame PeekFrame(std::string_view name);  // without the warning, for an optional frame

// Keeps a sheet loaded while this object exists. The sheet's frames are released with its last hold. A window has one
// member for each sheet it uses. A missing or damaged file is logged and holds nothing.
class SheetHold {
public:
    SheetHold() = default;
    explicit SheetHold(const std::string& file);

    explicit operator bool() const { return static_cast<bool>(m_sheet); }
    Frame Find(std::string_view name) const;  // searches only this sheet

private:
    std::shared_ptr<const Sheet> m_sheet;
};

// Adds a hold for a sheet that has no owner. Loading it twice counts once, and unloading ends only this hold.
bool LoadSheet(const std::string& file);
void UnloadSheet(const std::string& file);
void UnloadSheets();
void ReloadSheets();  // those whose files have changed

// Called by the engine when it ends. After this no frame is found any more, even while somebody still holds a sheet.
void CloseSheets();

// The frames of a sheet by name, for code that keeps them to itself. Empty for a missing or damaged file.
using FrameTable = std::map<std::string, Frame, std::less<>>;
std::optional<FrameTable> ReadSheet(const std::string& file);

// The picture file of a sheet, to load it in the background first. It also works for a sheet that can't be read.
std::string SheetTextureFile(const std::string& file);

}  // namespace engine
