/*
 * Reads animation files and finds their animations by name. A load first takes holds on the sheets
 * that the file names, then collects the frames of each animation, and enters the result in the
 * lasting list only if the property list is still good. New entries go to the front, so a search
 * meets the file that was loaded last first.
 */
#include "engine/pictures/animations.h"

#include <algorithm>
#include <list>
#include <map>

#include "engine/base/lasting.h"
#include "engine/pictures/property_list.h"
#include "engine/pictures/sheets.h"
#include "engine/services/files.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

struct AnimationFile {
    std::string name;
    FileStamp stamp;
    std::vector<SheetHold> sheets;
    // The transparent comparison lets a search use a string_view without making a string.
    std::map<std::string, Ref<const FrameAnimation>, std::less<>> animations;
};

std::list<AnimationFile>& LoadedFiles() {  // the newest first
    return Lasting<std::list<AnimationFile>>();
}

// The file's own sheets are searched first, because the frames of two effects may have the same names.
Frame ReadFrame(const Property& entry, const std::vector<SheetHold>& sheets) {
    const std::string name = entry.Text();
    for (const SheetHold& sheet : sheets) {
        if (Frame frame = sheet.Find(name)) return frame;
    }
    // Any other loaded sheet will do as well. PeekFrame doesn't warn, since the fault below names
    // the place in the file.
    Frame frame = PeekFrame(name);
    if (!frame) entry.Fail("names the unknown frame " + name);
    return frame;
}

Ref<FrameAnimation> ReadAnimation(const Property& entry, const std::vector<SheetHold>& sheets) {
    const Ref<FrameAnimation> animation = MakeRef<FrameAnimation>();
    animation->delay = entry["delay"].Number();
    // A delay of 0 passes. A missing one has already failed the list in Number.
    if (animation->delay < 0) entry.Fail("has a negative delay");
    for (const Property& frame : entry["frames"].Items()) animation->frames.push_back(ReadFrame(frame, sheets));
    if (animation->frames.empty()) entry.Fail("has no frames");
    return animation;
}

}  // namespace

bool LoadAnimationFile(const std::string& file) {
    AnimationFile read{file, StampOf(file), {}, {}};
    // An unchanged file also keeps its place in the list, so loading it again doesn't make it the
    // newest.
    const auto isSame = [&](const AnimationFile& loaded) { return loaded.name == file && loaded.stamp == read.stamp; };
    if (std::any_of(LoadedFiles().begin(), LoadedFiles().end(), isSame)) return true;

    PropertyList list(file);
    if (const Property sheets = list.Root()["properties"]["spritesheets"]) {
        // The sheets must be held before the animations are read, because the frames are looked up
        // in them.
        for (const Property& sheet : sheets.Items()) read.sheets.emplace_back(NameBeside(file, sheet.Text()));
    }
    for (const Property& entry : list.Root()["animations"].Members()) {
        read.animations[entry.Key()] = ReadAnimation(entry, read.sheets);
    }
    if (!list.IsGood()) return false;
    // The old entry goes only after a good read, so a damaged update leaves the earlier animations
    // in use. The new entry already has its holds, so sheets that both versions use stay loaded.
    UnloadAnimationFile(file);
    LoadedFiles().push_front(std::move(read));
    return true;
}

Ref<const FrameAnimation> FindAnimation(std::string_view name) {
    for (const AnimationFile& loaded : LoadedFiles()) {
        if (const auto found = loaded.animations.find(name); found != loaded.animations.end()) return found->second;
    }
    qo_lib::qoLog().Warning("no loaded file has the animation \"%s\"", std::string(name).c_str());
    return nullptr;
}

void UnloadAnimationFile(const std::string& file) {
    LoadedFiles().remove_if([&](const AnimationFile& loaded) { return loaded.name == file; });
}

void UnloadAnimations() {
    LoadedFiles().clear();
}

}  // namespace engine
