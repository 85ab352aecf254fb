#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/pictures/frame.h"

// Sprite sheets: files that name the frames of one texture. The frames of all loaded sheets share one name space.
namespace engine {

// A frame of a loaded sheet, or an empty one. The name is only ever a name, never a path, so it may come from a server.
Frame FindFrame(std::string_view name);

// Keeps a sheet loaded while it lives; the sheet's frames go with its last hold. A window has one as a member for
// each of its sheets. A file that is missing or damaged is logged and holds nothing.
class SheetHold {
public:
    SheetHold() = default;
    explicit SheetHold(const std::string& file);

    explicit operator bool() const;
};

// One more hold, for a sheet that has no owner: loading twice is loading once, and unloading ends only this hold.
bool LoadSheet(const std::string& file);
void UnloadSheet(const std::string& file);
void UnloadSheets();

// The frames of a sheet by name, for a user who keeps them to itself; nothing for a missing or damaged file.
using FrameTable = std::map<std::string, Frame, std::less<>>;
std::optional<FrameTable> ReadSheet(const std::string& file);

}  // namespace engine
