#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"

// The data of armatures and skeletons. It never changes after loading, so all figures of a kind share it. README.md
// describes the file format.
namespace engine {

constexpr int kNoBone = -1;
constexpr int kNoPicture = -1;

// Everything about a bone that can be animated, as plain numbers. Opacity and colour run from 0 to 255.
enum Channel { kMoveX, kMoveY, kTurn, kScaleX, kScaleY, kOpacity, kRed, kGreen, kBlue, kPicture, kChannelCount };
using Stance = std::array<float, kChannelCount>;

struct Bone {
    std::string name;
    int parent = kNoBone;  // the parent always comes earlier in the list
    Vec2 position;         // relative to the parent; the stance moves, turns and scales the bone from there
    float rotation = 0;
    Vec2 scale{1, 1};
    Stance rest{0, 0, 0, 1, 1, 255, 255, 255, 255, kNoPicture};
    Vec2 pivot = kMiddle;  // the point of the picture that lies on the bone
    int z = 0;
    bool glows = false;
    int leader = kNoBone;  // the bone whose tracks it plays: itself, unless it is "like" another one
    float late = 0;        // seconds behind the bone that it follows
};

enum class Curve { kSmooth, kLinear, kStep };

struct Keyframe {
    float time;
    float value;
    Curve curve;  // curve from the key before to this one
};

struct Track {
    Channel channel;
    std::vector<Keyframe> keys;  // at least one key, sorted by time
};

struct NamedEvent {
    float time;
    std::string name;
};

struct Animation {
    float seconds = 0;
    bool loops = false;
    float blend = 0;
    std::vector<std::vector<Track>> tracks;  // by bone; bones added by a later file lie beyond its end
    std::vector<NamedEvent> events;          // sorted by time

    const std::vector<Track>& TracksOf(const Bone& bone) const;
};

struct Rig {
    std::string name;
    std::string sheet;
    float density = 1;  // pixels of a picture for each design unit
    std::optional<Rect> box;
    std::vector<Bone> bones;
    std::vector<std::string> pictures;
    size_t basePictures = 0;  // this many pictures come from the base file, and the sheet may lack them
    std::map<std::string, std::shared_ptr<const Animation>, std::less<>> animations;

    int FindBone(std::string_view boneName) const;
};

// The files read so far, so that rigs with the same base share its animations.
using RigsByFile = std::map<std::string, std::shared_ptr<const Rig>>;

// Null, with a log line, for a missing or faulty file.
std::shared_ptr<const Rig> ReadRig(const std::string& file, RigsByFile& known);

}  // namespace engine
