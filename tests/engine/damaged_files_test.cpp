// Every reader of a file gets sound files with random damage, and what it still accepts is run and drawn. The test
// passes when nothing crashes or hangs. MAYHEM_SEEDS=5000 in the environment tries more than CI does.
#include <cstdlib>
#include <random>

#include "engine/figures/armature.h"
#include "engine/figures/skeleton.h"
#include "engine/layout/layout.h"
#include "engine/pictures/animations.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sprite.h"
#include "engine/services/secrets.h"
#include "engine/services/settings.h"
#include "engine/text/label.h"
#include "tests/engine/swatches.h"

using namespace engine;

namespace {

// Uses many kinds of widget with their own settings, so that damage can reach the code that reads
// each of them.
const char* const kLayout = R"({"size": [400, 240], "frame": "rimmed", "centre": [1, 2, 3, 4], "clips": true,
    "style": {"fontSize": 24, "outline": 1}, "children": [
    {"text": "Two words", "size": [50, 0], "at": [0, 30], "scale": 2, "rotation": 5, "color": [255, 228, 165]},
    {"kind": "button", "frame": "red", "size": [90, 30], "title": "OK", "anchor": [0, 1], "z": 1, "opacity": 200},
    {"kind": "strip", "text": "012", "file": "swatches.png", "cell": [10, 20]},
    {"kind": "slider", "frame": "rimmed", "bar": "red", "knob": "blue", "size": [99, 9], "percent": 5},
    {"kind": "edit", "size": [80, 30], "frame": "rimmed", "text": "abc", "limit": 4},
    {"kind": "scroll", "size": [50, 50], "contentSize": [50, 90], "bounce": true},
    {"kind": "list", "size": [50, 50], "margin": 2, "children": [{"kind": "bar", "frame": "red", "percent": 50}]}]})";

// Serves both the armature and the skeleton reader. One bone copies another, and "rest" is a
// second name for "idle", so damage can also break references within the file.
const char* const kRig = R"({"sheet": "swatches.plist", "density": 1, "box": [0, 0, 9, 9], "bones": {
    "body": {"picture": "red", "pivot": [0.5, 0], "turn": 3, "scale": 1, "opacity": 200},
    "hand": {"parent": "body", "at": [10, 40], "picture": "blue", "z": -1}, "echo": {"like": "hand", "late": 0.5}},
    "animations": {"idle": {"seconds": 0.1, "loops": true, "blend": 0.5, "events": [[0, "a"], [0.1, "b"]], "bones": {
        "hand": {"move": ["linear", [0.05, 1, 2]], "turn": [[0.05, 9]], "scale": ["step", [0.1, 2]],
                 "opacity": [[0.05, 9]], "color": [[0, 1, 2, 3]], "picture": [[0.05, "green"]]}}}, "rest": "idle"}})";

const char* const kAnimations = R"(<plist><dict><key>animations</key><dict><key>blink</key><dict>
    <key>delay</key><real>0.1</real><key>frames</key><array><string>red</string><string>blue</string></array></dict>
    </dict><key>properties</key><dict><key>spritesheets</key><array><string>swatches.plist</string></array></dict>
    </dict></plist>)";

// Has glyphs for "1" and "A" only, the characters that UseFont writes besides a space.
const char* const kBitmapFont = R"({"picture": "swatches.png", "lineHeight": 30, "spacing": -2,
    "glyphs": {"1": [0, 0, 10, 20], "A": [10, 0, 10, 20]}})";

// Most damage is to a number, because such a file is still valid JSON and so gets the furthest.
std::string Damaged(std::string bytes, std::mt19937& dice) {
    // Values at the edges of the number types: 1e-44 is so small that a float holds it with hardly
    // any precision, 2147483647 is the largest 32-bit int, 1e39 is too large for a float, and
    // "nan" is not valid JSON at all.
    const char* const numbers[] = {"0", "-1", "1e-30", "1e-44", "999999999", "-999999999", "2147483647", "1e39", "nan"};
    // One to three injuries per file.
    for (int count = 1 + dice() % 3; count > 0 && !bytes.empty(); --count) {
        const size_t at = dice() % bytes.size();
        const size_t digit = bytes.find_first_of("0123456789", at);
        // Three times in four the next number at or after the chosen place is replaced. Without
        // such a number, or in the remaining quarter, the three kinds of damage below are equally
        // likely.
        if (dice() % 4 > 0 && digit != bytes.npos) {
            // Goes back to the start of the number, so that the whole of it is replaced: a hit on
            // the 5 of "0.05" swaps all four characters. If the number opens the text, npos + 1
            // wraps round to 0.
            const size_t start = bytes.find_last_not_of("0123456789.-", digit) + 1;
            bytes.replace(start, bytes.find_first_not_of("0123456789.", digit) - start,
                          numbers[dice() % std::size(numbers)]);
        } else if (dice() % 3 == 0) {
            // Repeats up to 39 bytes of the text at another place.
            bytes.insert(at, bytes.substr(dice() % bytes.size(), dice() % 40));
        } else if (dice() % 2 == 0) {
            bytes.erase(at, dice() % 40);
        } else {
            bytes[at] = static_cast<char>(dice());
        }
    }
    return bytes;
}

// Like the other functions of this kind, gives a node to draw, or null when the reader has refused
// the file.
Ref<Node> UseSheet(const std::string& file) {
    const SheetHold hold(file);
    return hold ? create<NineSlice>("rimmed", Size{90, 90}) : nullptr;
}

Ref<Node> UseAnimations(const std::string& file) {
    // The same file name comes back in each round, so what was read before has to go, or the new
    // damage would not be read.
    UnloadAnimations();
    LoadAnimationFile(file);
    const auto animation = FindAnimation("blink");
    return animation ? create<Sprite>(animation->frames.front()) : nullptr;
}

Ref<Node> UseFont(const std::string& file) {
    // The wrapping at 40 and the outline take the damaged sizes of glyphs and lines through the
    // layout of text as well.
    TextStyle style = TextStyle(30).Outlined().Wrapped(40);
    style.font = file;
    ForgetFonts();
    return create<Label>("1A A1", style);
}

Ref<Node> UseArmature(const std::string& file) {
    UnloadArmatureFile(file);
    const Ref<Armature> armature = Armature::FromFile(file);
    if (armature) armature->Play("idle");
    return armature;
}

Ref<Node> UseSkeleton(const std::string& file) {
    ForgetSkeletons();
    const Ref<Skeleton> skeleton = create<Skeleton>(file, "swatches.plist");
    // Queues only behind an animation that was accepted; damage may have taken "idle" out of the
    // file.
    if (skeleton && skeleton->Play("idle", true)) skeleton->Queue("rest", true);
    return skeleton;
}

Ref<Node> UseSecrets(const std::string& file) {
    // The same damaged bytes are tried twice, first as settings and then as the store of secrets.
    Settings().Open(FullPath(file));
    // Copying onto an existing file is an error by default, so the old one has to go first.
    std::filesystem::remove(WritableFolder() + "secrets.json");
    if (FileExists(file)) std::filesystem::copy(FullPath(file), WritableFolder() + "secrets.json");
    OpenSecrets(WritableFolder() + "private");
    // The empty node stands for success: the word could be read back.
    return Secret("word") ? create<Node>() : nullptr;
}

using DamagedFilesTest = SwatchTest;

}  // namespace

TEST_F(DamagedFilesTest, NoneCrashesItsReader) {
    // Must come before the table of readers, which takes its sound secrets.json from the writable
    // folder.
    ASSERT_TRUE(SetSecret("word", "sesame"));
    const struct {
        std::string file;
        std::string sound;
        Ref<Node> (*use)(const std::string& file);
    } readers[] = {
        {"sheet.plist", *ReadFile("swatches.plist"), UseSheet},
        {"animations.plist", kAnimations, UseAnimations},
        {"picture.png", *ReadFile("swatches.png"), [](const auto& f) -> Ref<Node> { return Sprite::FromFile(f); }},
        {"layout.json", kLayout, [](const auto& f) -> Ref<Node> { return ForgetLayouts(), LoadLayout(f); }},
        {"font.fnt", kBitmapFont, UseFont},
        {"armature.json", kRig, UseArmature},
        {"skeleton.json", kRig, UseSkeleton},
        {"secrets.json", *ReadFile(WritableFolder() + "secrets.json"), UseSecrets},
    };
    // Gives sheet.plist a picture of the same name beside it.
    WriteFile("sheet.png", *ReadFile("swatches.png"));

    const char* const wanted = std::getenv("MAYHEM_SEEDS");
    // The numbers depend only on the seed of the test run, so a crash can be repeated with the
    // same seed and number of rounds.
    std::mt19937 dice(testing::GTEST_FLAG(random_seed));
    for (int round = 0; round < (wanted ? std::atoi(wanted) : 40); ++round) {
        for (const auto& reader : readers) {
            // The first round uses the files undamaged. It proves that each reader works on its
            // sample, without which a refusal later on would mean nothing.
            WriteFile(reader.file, round == 0 ? reader.sound : Damaged(reader.sound, dice));
            const Node* const shown = scene->Add(reader.use(reader.file), At(100, 100));
            // From the second round on, a refused file is as good as an accepted one.
            EXPECT_TRUE(shown || round > 0) << reader.file;
        }
        // Lets a few frames pass while touching what stands around (100, 100), so that accepted
        // files are also animated and operated.
        host.Drag({110, 110}, {120, 140}, 3);
        // Draws in every eighth round only, which makes 5 pictures in the usual 40 rounds.
        if (round % 8 == 0) host.Picture();
        scene->RemoveChildren();
    }
}
