/*
 * Turns a JSON file and the chain of bases under it into one Rig that no longer changes.
 * ReadOnBases reads the base first, copies it and lets the file's bones and then its animations
 * alter the copy, because animations look their bones up by name. The readers report a fault
 * through Fail and return to their callers, and IsGood decides at the end whether the rig is kept.
 * Bones and pictures are referred to by index, so both lists only grow.
 */
#include "engine/figures/rig.h"

#include <algorithm>
#include <filesystem>
#include <initializer_list>

#include "engine/services/files.h"
#include "engine/services/json.h"

namespace engine {
namespace {

constexpr int kMostBases = 8;
constexpr float kShortestAnimation = 0.01f;

struct Property {
    std::string_view name;
    Channel first;
    size_t channels;
    const char* form;
};

// ReadTracks counts up from first, so the channels of a property must be neighbours in Channel:
// color covers kRed, kGreen and kBlue.
const Property kProperties[] = {
    {"move", kMoveX, 2, "[time, x, y]"},
    {"turn", kTurn, 1, "[time, degrees]"},
    {"scale", kScaleX, 2, "[time, both] or [time, x, y]"},
    {"opacity", kOpacity, 1, "[time, opacity]"},
    {"color", kRed, 3, "[time, r, g, b]"},
    {"picture", kPicture, 1, "[time, name]"},
};

const std::map<std::string, Curve> kCurves = {
    {"smooth", Curve::kSmooth}, {"linear", Curve::kLinear}, {"step", Curve::kStep}};

// Reports a misspelt key, which would otherwise go unnoticed.
void AllowOnly(const Json& object, std::initializer_list<std::string_view> keys) {
    for (const Json& member : object.Members()) {
        if (std::find(keys.begin(), keys.end(), member.Key()) == keys.end()) member.Fail("is not known");
    }
}

float ReadWithin(const Json& json, float fallback, float least, float most, const char* what) {
    const float value = json.Number(fallback);
    // The negated form also rejects NaN, which fails both comparisons. The value is returned even
    // after a fault.
    if (!(value >= least && value <= most)) json.Fail(std::string("must be ") + what);
    return value;
}

float ReadByte(const Json& json, float fallback = 0) {
    return ReadWithin(json, fallback, 0, 255, "0 to 255");
}

float ReadSeconds(const Json& json, float fallback) {
    return ReadWithin(json, fallback, 0, INFINITY, "0 seconds or more");
}

float ReadTime(const Json& json, float earliest, const Animation& animation) {
    return ReadWithin(json, 0, earliest, animation.seconds, "a time within the animation, not before the one before");
}

// An empty name means no picture.
float ReadPicture(const Json& json, Rig& rig) {
    const std::string name = json.Text();
    if (name.empty()) return kNoPicture;
    // For an unknown name the index is one past the end, which is where push_back puts it: with 3
    // pictures, a new name gets 3.
    const auto index = std::find(rig.pictures.begin(), rig.pictures.end(), name) - rig.pictures.begin();
    if (static_cast<size_t>(index) == rig.pictures.size()) rig.pictures.push_back(name);
    return static_cast<float>(index);
}

// A bone can only name bones above it in the file, which also rules out circles.
int ReadBoneAbove(const Json& json, const Rig& rig, int below) {
    const int found = rig.FindBone(json.Text());
    if (found != kNoBone && found < below) return found;
    json.Fail("must name a bone that stands above");
    return kNoBone;
}

// A bone of the base file keeps everything that isn't given here. A new name adds a bone.
void ReadBone(const Json& json, Rig& rig) {
    AllowOnly(json,
              {"like", "late", "parent", "at", "turn", "scale", "opacity", "color", "picture", "pivot", "z", "glows"});
    int index = rig.FindBone(json.Key());
    if (index == kNoBone) {
        index = static_cast<int>(rig.bones.size());
        rig.bones.emplace_back().leader = index;
    }
    // Taken after emplace_back, which may move the bones in memory.
    Bone& bone = rig.bones[index];
    if (json["like"]) {
        const int model = ReadBoneAbove(json["like"], rig, index);
        // Copies everything, including the parent, the delay and the leader. A model that is
        // itself like another bone passes on its leader, so TracksOf needs just one step. The name
        // has to be set after this.
        if (model != kNoBone) bone = rig.bones[model];
    }
    bone.name = json.Key();
    bone.late = ReadSeconds(json["late"], bone.late);
    if (json["parent"]) bone.parent = ReadBoneAbove(json["parent"], rig, index);
    bone.position = json["at"].Point(bone.position);
    bone.rotation = json["turn"].Number(bone.rotation);
    bone.scale = json["scale"].Point(bone.scale);
    bone.pivot = json["pivot"].Point(bone.pivot);
    bone.z = json["z"].Integer(bone.z);
    bone.glows = json["glows"].Flag(bone.glows);
    bone.rest[kOpacity] = ReadByte(json["opacity"], bone.rest[kOpacity]);
    if (json["picture"]) bone.rest[kPicture] = ReadPicture(json["picture"], rig);
    if (json["color"]) {
        const Color color = json["color"].Rgba();
        bone.rest[kRed] = color.r;
        bone.rest[kGreen] = color.g;
        bone.rest[kBlue] = color.b;
    }
}

float ReadValue(const Json& json, Channel channel, Rig& rig) {
    if (channel == kPicture) return ReadPicture(json, rig);
    // Relies on the order of Channel: opacity and the colours follow the plain numbers, and the
    // picture has been dealt with above.
    return channel >= kOpacity ? ReadByte(json) : json.Number();
}

// A list of keys, with the names of curves between them, becomes one track for each channel of the property.
void ReadTracks(const Json& json, const Animation& animation, Rig& rig, std::vector<Track>& tracks) {
    const Property* property = std::find_if(std::begin(kProperties), std::end(kProperties),
                                            [&json](const Property& each) { return each.name == json.Key(); });
    if (property == std::end(kProperties)) return json.Fail("is not known");

    // The whole list is read once for each channel, and each pass starts from smooth again.
    for (size_t i = 0; i < property->channels; ++i) {
        Track track{static_cast<Channel>(property->first + i), {}};
        Curve curve = Curve::kSmooth;
        for (const Json& item : json.Items()) {
            if (item.IsText()) {
                const auto named = kCurves.find(item.Text());
                if (named == kCurves.end()) return item.Fail("must be smooth, linear or step");
                // Holds for the keys that follow until another name comes, and is stored with the
                // key it leads to. In [[0, 10], "linear", [1, 90]] the key at 1 gets kLinear.
                curve = named->second;
                continue;
            }
            const std::vector<Json> key = item.Items();
            // For a scale of [0.5, 2], key[1] serves both channels. For a move of [0.5, 3, 4],
            // key[1 + i] gives 3 to kMoveX and 4 to kMoveY.
            const bool oneForBoth = property->first == kScaleX && key.size() == 2;
            if (key.size() != property->channels + 1 && !oneForBoth) {
                return item.Fail(std::string("must be ") + property->form);
            }
            // Two keys may share a time, but none may come before its predecessor. Pictures can't
            // be blended, so they take kStep whatever curve is named.
            track.keys.push_back({ReadTime(key[0], track.keys.empty() ? 0 : track.keys.back().time, animation),
                                  ReadValue(key[oneForBoth ? 1 : 1 + i], track.channel, rig),
                                  track.channel == kPicture ? Curve::kStep : curve});
        }
        // Keeps the promise that a track has at least one key, even for a list that holds only
        // names of curves.
        if (track.keys.empty()) return json.Fail("needs a key");
        tracks.push_back(std::move(track));
    }
}

std::shared_ptr<const Animation> ReadAnimation(const Json& json, Rig& rig) {
    if (json.IsText()) {
        const auto same = rig.animations.find(json.Text());
        // Both names then share one Animation.
        if (same != rig.animations.end()) return same->second;
        json.Fail("must name an animation that stands above");
        return nullptr;
    }

    AllowOnly(json, {"seconds", "loops", "blend", "events", "bones"});
    auto animation = std::make_shared<Animation>();
    // The fallback of 0 is below the least value, so leaving out the length is a fault. It must be
    // read before events and tracks, because ReadTime checks against it.
    animation->seconds = ReadWithin(json["seconds"], 0, kShortestAnimation, INFINITY, "0.01 seconds or more");
    animation->loops = json["loops"].Flag();
    animation->blend = ReadSeconds(json["blend"], 0);

    std::vector<NamedEvent>& events = animation->events;
    for (const Json& item : json["events"].Items()) {
        const std::vector<Json> event = item.Items();
        if (event.size() != 2) {
            item.Fail("must be [time, name]");
            break;
        }
        events.push_back({ReadTime(event[0], events.empty() ? 0 : events.back().time, *animation), event[1].Text()});
    }

    // One list for each bone known by now, which stays empty for a bone without tracks.
    animation->tracks.resize(rig.bones.size());
    for (const Json& moves : json["bones"].Members()) {
        const int bone = rig.FindBone(moves.Key());
        // TracksOf looks only under the leader, so tracks stored for a follower would never play.
        if (bone == kNoBone || rig.bones[bone].leader != bone) {
            moves.Fail(bone == kNoBone ? "there is no such bone" : "moves like another bone");
            break;
        }
        for (const Json& property : moves.Members()) ReadTracks(property, *animation, rig, animation->tracks[bone]);
    }
    return animation;
}

std::shared_ptr<const Rig> ReadOnBases(const std::string& file, RigsByFile& known, int basesLeft) {
    if (const auto found = known.find(file); found != known.end()) return found->second;

    JsonFile json(file);
    const Json root = json.Root();
    AllowOnly(root, {"base", "name", "sheet", "density", "box", "bones", "animations"});
    Rig rig;
    if (const Json baseName = root["base"]) {
        // A file enters known only when it is complete, so a circle is caught by running out of
        // basesLeft, not by the lookup above. ReadRig starts with 8 and each base gets one less,
        // so the eighth base gets 0 and may not name another.
        const auto base = basesLeft ? ReadOnBases(NameBeside(file, baseName.Text()), known, basesLeft - 1) : nullptr;
        // The copy shares the base's animations by pointer. Bones and pictures keep their places,
        // so the indices inside those animations still fit.
        if (base) rig = *base;
        if (!base) baseName.Fail(basesLeft ? "cannot be read" : "the bases go round in a circle");
        // Counted before this file adds pictures of its own. It replaces the count copied from the
        // base.
        rig.basePictures = rig.pictures.size();
    }
    // The fallback is this file's own name, so the name of a base isn't inherited.
    rig.name = root["name"].Text(std::filesystem::path(file).stem());
    if (root["sheet"]) rig.sheet = NameBeside(file, root["sheet"].Text());
    rig.density = ReadWithin(root["density"], rig.density, 0.1f, 10, "0.1 to 10");
    if (const std::optional<Rect> box = root["box"].Area()) {
        if (box->width <= 0 || box->height <= 0) root["box"].Fail("must have a size");
        rig.box = box;
    }
    for (const Json& bone : root["bones"].Members()) ReadBone(bone, rig);
    if (rig.bones.empty()) root["bones"].Fail("needs a bone");
    // The right side is evaluated before the key is added. A file can therefore say "idle": "idle"
    // and get the base's animation, while a new name can't refer to itself.
    for (const Json& each : root["animations"].Members()) rig.animations[each.Key()] = ReadAnimation(each, rig);

    if (!json.IsGood()) return nullptr;
    return known[file] = std::make_shared<const Rig>(std::move(rig));
}

}  // namespace

const std::vector<Track>& Animation::TracksOf(const Bone& bone) const {
    static const std::vector<Track> kNone;
    // With tracks for 5 bones, a bone added later as number 5 gets the empty list. The cast makes
    // kNoBone a huge number, so it ends up there too.
    return static_cast<size_t>(bone.leader) < tracks.size() ? tracks[bone.leader] : kNone;
}

int Rig::FindBone(std::string_view boneName) const {
    for (size_t i = 0; i < bones.size(); ++i) {
        if (bones[i].name == boneName) return static_cast<int>(i);
    }
    return kNoBone;
}

std::shared_ptr<const Rig> ReadRig(const std::string& file, RigsByFile& known) {
    return ReadOnBases(file, known, kMostBases);
}

}  // namespace engine
