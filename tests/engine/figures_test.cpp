/*
 * Checks skeletal figures in two forms, Skeleton and Armature, against one small rig whose poses
 * can be worked out by hand. The fixture writes the rig, its sheet and its picture, then the tests
 * add a figure at (100, 100), play animations and step the engine. Results are read as bone
 * positions, as pixels, or as the text that hooks and callbacks gather. Many expected values
 * follow from the numbers in kDoll, so a change there moves them too.
 */
#include <algorithm>

#include "engine/figures/armature.h"
#include "engine/figures/skeleton.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/render/canvas.h"
#include "engine/tree/clock.h"
#include "tests/engine/engine_test.h"
#include "tests/qo_lib/log_capture.h"

using namespace engine;

namespace {

constexpr Color kPureRed{255, 0, 0}, kPureBlue{0, 0, 255}, kPureGreen{0, 255, 0};

// A red body of 20 x 40 on the origin, and a blue hand of 10 x 10 at its upper right corner.
const char* const kDoll = R"({
    "sheet": "doll.atlas",
    "bones": {
        "body": {"picture": "red", "pivot": [0.5, 0]},
        "hand": {"parent": "body", "at": [10, 40], "picture": "blue", "z": -1},
        "tip": {"parent": "hand", "at": [10, 0]},
        "echo": {"like": "hand", "at": [0, 0], "late": 0.5, "picture": ""}
    },
    "animations": {
        "idle": {"seconds": 1, "loops": true, "events": [[0, "first"], [1, "last"]]},
        "attack": {"seconds": 0.5, "events": [[0.25, "hit"]], "bones": {"body": {"move": ["linear", [0.5, 100, 0]]}}},
        "jump": {"seconds": 1, "blend": 0.5, "bones": {"body": {"move": [[0, 0, 100]]}}},
        "curves": {"seconds": 4, "bones": {"hand": {
            "move": [[1, 0, 32], "linear", [2, 0, 0], "step", [3, 0, 8]], "turn": ["step", [3.5, 90]],
            "scale": ["step", [3.75, 2]]}}},
        "blush": {"seconds": 1, "bones": {"body": {"picture": [[0.5, "blue"]], "color": [[0, 0, 255, 255]]}}}
    }
})";

// Builds one frame of a property list sheet, as a key and a dict of four integers. The first pair
// in the loop is spelled out because the type of the list is deduced from it.
std::string SheetEntry(const std::string& name, int x, int y, int width, int height) {
    std::string entry = "<key>" + name + "</key><dict>";
    for (const auto& [key, value] : {std::pair{"x", x}, {"y", y}, {"width", width}, {"height", height}}) {
        entry += std::string("<key>") + key + "</key><integer>" + std::to_string(value) + "</integer>";
    }
    return entry + "</dict>";
}

// Records the calls of its hook.
class Witness : public Skeleton {
public:
    Witness() : Skeleton("doll.json", "doll.atlas") {}

    // The words are picked by the numeric value of type, so their order must match the
    // enumerators. A finished first round of attack gives "attack:complete1", and an event gives
    // its own name.
    void onAnimationStateEvent(int, EventType type, const Event& event, int loopCount) override {
        const std::string words[] = {"start", "end", "complete" + std::to_string(loopCount), event.name};
        const std::string line = event.animation + ':' + words[static_cast<int>(type)];
        m_told += (m_told.empty() ? "" : " ") + line;
        // The line is stored before react runs, so whatever react sets off is told after it.
        // Nothing may follow this call, since react may remove the figure.
        if (line == cue) react();
    }
    // Empties the record too, so the next call gives just what came in between.
    std::string Told() { return std::exchange(m_told, {}); }

    // The line at which react is called. While it is empty it matches nothing, as each line holds
    // a colon; once it is set, react must be set as well.
    std::string cue;
    std::function<void()> react;

private:
    std::string m_told;
};

class FiguresTest : public EngineTest {
protected:
    FiguresTest() {
        Image image(40, 40, kPureRed);
        // Columns 20 to 39 of each row turn blue. The frame "blue" starts at column 25 and so lies
        // wholly in that half.
        for (int y = 0; y < 40; ++y) std::fill_n(&image.At(20, y), 20, kPureBlue);
        WritePicture("doll.png", image);
        WriteFile("doll.atlas", "<plist><dict><key>frames</key><dict>" + SheetEntry("red", 0, 0, 20, 40) +
                                    SheetEntry("blue", 25, 5, 10, 10) + "</dict></dict></plist>");
        WriteFile("doll.json", kDoll);
    }

    // In as few frames as the engine allows.
    void Step(float seconds) {
        // Cuts the time into frames of at most one second: 2.9 becomes 1, 1 and 0.9. Zero seconds
        // run no frame.
        for (; seconds > 0; seconds -= 1) host.GetEngine().Step(std::min(seconds, 1.0f));
    }
    // The scene keeps the figure alive, so the reference holds until the figure is removed.
    Witness& AddWitness() { return *scene->Add(create<Witness>(), At(100, 100)); }
    Armature& AddArmature() { return *scene->Add(Armature::FromFile("doll.json"), At(100, 100)); }
};

// Allows a distance below 0.01 for rounding. A bone that was not found fails and is printed as
// such.
testing::AssertionResult IsAt(std::optional<Vec2> point, Vec2 expected) {
    if (point && (*point - expected).Length() < 0.01f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is at " << testing::PrintToString(point);
}

TEST_F(FiguresTest, FaultyRigsAreRefusedWithThePlaceOfTheFault) {
    // Puts the given text in as animation x of a rig where bone b is like a, which lets a case
    // give keys to a bone that may not have them.
    const auto moving = [](const std::string& animation) {
        return R"({"bones": {"a": {}, "b": {"like": "a"}}, "animations": {"x": )" + animation + "}}";
    };
    const auto track = [&moving](const std::string& text) {
        return moving(R"({"seconds": 1, "bones": {"a": {)" + text + "}}}");
    };
    // Each case pairs a rig with a part of the message it must log. The text is saved as bad.json,
    // so the case whose base is bad.json builds on itself.
    const std::pair<std::string, const char*> cases[] = {
        {"{}", "/bones: needs a bone"},
        {R"({"bones": {"a": {"parent": "nobody"}}})", "/bones/a/parent"},
        {R"({"bones": {"a": {"parent": "a"}}})", "/bones/a/parent"},
        {R"({"bones": {"a": {"parent": "b"}, "b": {"parent": "a"}}})", "/bones/a/parent"},
        {R"({"base": "doll.json", "bones": {"body": {"parent": "tip"}}})", "/bones/body/parent"},
        {R"({"bones": {"a": {"pivto": [0, 0]}}})", "/bones/a/pivto"},
        {R"({"bones": {"a": {"picture": "green"}}})", "no picture green"},
        {R"({"base": "bad.json"})", "circle"},
        {R"({"base": "gone.json"})", "/base"},
        {R"({"base": "doll.json", "density": 0})", "/density"},
        {moving(R"({"seconds": 0})"), "/x/seconds"},
        {moving(R"("y")"), "/animations/x"},
        {moving(R"({"seconds": 1, "events": [[2, "late"]]})"), "/events/0/0"},
        {moving(R"({"seconds": 1, "events": [[0]]})"), "/events/0"},
        {moving(R"({"seconds": 1, "bones": {"c": {}}})"), "no such bone"},
        {moving(R"({"seconds": 1, "bones": {"b": {}}})"), "like another"},
        {track(R"("turn": [[0.5, 1], [0.2, 2]])"), "/turn/1/0"},
        {track(R"("turn": [])"), "needs a key"},
        {track(R"("turn": ["bouncy", [0, 0]])"), "/turn/0"},
        {track(R"("move": [[0, 1]])"), "[time, x, y]"},
        {track(R"("opacity": [[0, 256]])"), "0 to 255"},
        {track(R"("wobble": [[0, 1]])"), "/wobble"},
    };
    for (const auto& [text, complaint] : cases) {
        WriteFile("bad.json", text);
        // Rigs that were read are kept by name, and this name gets new content in each round.
        ForgetSkeletons();
        LogCapture log;
        const bool made = static_cast<bool>(create<Skeleton>("bad.json", "doll.atlas"));
        const std::string logged = log.Text();
        EXPECT_FALSE(made) << text;
        EXPECT_NE(logged.find(complaint), std::string::npos) << text << '\n' << logged;
    }
    EXPECT_FALSE(create<Skeleton>("doll.json", "gone.atlas"));
}

// The body covers x -10 to 10 and y 0 to 40, the hand x 5 to 15 and y 35 to 45, together 25 x 45.
// Scaled by (-2, 2) at (100, 100), that is x 70 to 120 and y 100 to 190.
TEST_F(FiguresTest, SkeletonStandsOnItsPositionAndKeepsItsPartsToItself) {
    Witness& doll = AddWitness();
    doll.SetScale({-2, 2});
    EXPECT_EQ(doll.GetSize(), (Size{25, 45}));
    EXPECT_EQ(doll.Box(), (Rect{70, 100, 50, 90}));
    // Bone positions are in the figure's own space, so the scale does not show: 10 + 10 across and
    // 40 up.
    EXPECT_TRUE(IsAt(doll.BonePosition("tip"), {20, 40}));
    EXPECT_FALSE(doll.BonePosition("tail"));
    EXPECT_EQ(doll.Duration("attack"), 0.5f);
    EXPECT_FALSE(doll.Duration("fly"));
    // The figure's frames are not offered to the general search by name.
    EXPECT_FALSE(FindFrame("red"));

    const Image picture = host.Picture();
    // Undoing the mirrored scale gives (7.5, 37.5), where both parts overlap and z -1 puts the
    // hand behind. The next point is (12.5, 42.5), which the hand alone covers.
    EXPECT_EQ(ColorAt(picture, {85, 175}), kPureRed) << "the hand is behind the body";
    EXPECT_EQ(ColorAt(picture, {75, 185}), kPureBlue);
    EXPECT_EQ(host.GetEngine().Record().DrawCalls(), 1u);

    doll.Play("blush");
    // The tint (0, 255, 255) multiplies the picture, so red turns black. From 0.5 seconds the
    // picture is the blue one, which the tint leaves as it is.
    EXPECT_EQ(ColorAt(host.Picture(), {100, 110}), kBlack);
    Step(0.5f);
    EXPECT_EQ(ColorAt(host.Picture(), {100, 110}), kPureBlue);
}

TEST_F(FiguresTest, KeysAreReachedAlongTheirCurves) {
    Witness& doll = AddWitness();
    const std::pair<float, Vec2> cases[] = {{0.25f, {20, 45}}, {1.25f, {20, 64}}, {2.9f, {20, 40}},
                                            {3, {20, 48}},     {3.5f, {10, 38}},  {9, {10, 28}}};
    for (const auto& [time, tip] : cases) {
        doll.Play("curves");
        Step(time);
        EXPECT_TRUE(IsAt(doll.BonePosition("tip"), tip)) << time;
    }
    // The echo runs 0.5 seconds behind the hand it copies, so at 1.5 it shows the key of second 1,
    // which is 32 up.
    doll.Play("curves");
    Step(1.5f);
    EXPECT_TRUE(IsAt(doll.BonePosition("echo"), {0, 32}));
}

TEST_F(FiguresTest, RigBuildsOnItsBaseAndIsReadOnce) {
    WriteFile("caped.json", R"({"base": "doll.json", "bones": {"cape": {"picture": "cape"}}})");
    // Overrides just the place of the hand, hangs a new bone on it and gives attack a second name.
    // The other bones and animations come through caped.json from doll.json.
    WriteFile("tall.json", R"({"base": "caped.json", "bones": {"hand": {"at": [0, 90]}, "hat": {"parent": "hand"}},
                               "animations": {"skill": "attack"}})");
    ASSERT_TRUE(create<Skeleton>("tall.json", "doll.atlas"));
    // The next figure can still be made because the rig is not read from disk again. After
    // ForgetSkeletons the damaged text is read, and creation fails.
    WriteFile("tall.json", "damaged");
    Skeleton* tall = scene->Add(create<Skeleton>("tall.json", "doll.atlas"));
    ASSERT_TRUE(tall);
    ForgetSkeletons();
    EXPECT_FALSE(create<Skeleton>("tall.json", "doll.atlas"));

    EXPECT_EQ(tall->Animations(), (std::vector<std::string>{"attack", "blush", "curves", "idle", "jump", "skill"}));
    tall->Play("skill");
    Step(1);
    // The skill is attack, which leaves the body at (100, 0), and the hand now sits 90 above it.
    // The figure works on although its rig was forgotten.
    EXPECT_TRUE(IsAt(tall->BonePosition("hat"), {100, 90}));
}

// At speed 5, half a second makes 2.5 seconds of animation: 0.5 for attack and two full rounds of
// idle. The time ends just where the third round begins, hence the closing "idle:first". However
// many frames share the time, none of the events may be lost or doubled.
TEST_F(FiguresTest, EveryEventComesOnceHoweverTheTimeIsCut) {
    for (const int frames : {1, 3, 7, 100}) {
        Witness& doll = AddWitness();
        doll.Play("attack");
        doll.Queue("idle", true);
        doll.SetSpeed(5);
        for (int i = 0; i < frames; ++i) Step(0.5f / frames);
        EXPECT_EQ(doll.Told(),
                  "attack:start attack:hit attack:complete1 attack:end idle:start idle:first idle:last idle:complete1 "
                  "idle:first idle:last idle:complete2 idle:first")
            << frames;
    }
}

TEST_F(FiguresTest, TrackTellsOfReplacingClearingAndRunningOut) {
    Witness& doll = AddWitness();
    // On an empty track this starts at once. Queuing blush then lets the looping jump finish its
    // round and end.
    doll.Queue("jump", true);
    doll.Queue("blush");
    // An unknown name returns false and leaves the track as it was.
    EXPECT_FALSE(doll.Play("fly"));
    EXPECT_FALSE(doll.Queue("fly"));
    Step(1);
    doll.Queue("idle");
    // Playing replaces blush and also drops the queued idle, which is why idle is not told. Blush
    // is cut off at its very start and so ends without completing.
    doll.Play("attack");
    Step(9);
    EXPECT_EQ(doll.Told(),
              "jump:start jump:complete1 jump:end blush:start blush:end attack:start attack:hit attack:complete1 "
              "attack:end");
    EXPECT_EQ(doll.Current(), "");
    EXPECT_TRUE(IsAt(doll.BonePosition("body"), {100, 0})) << "it stays as it ended";

    doll.Play("jump");
    doll.ClearTrack();
    // Clearing an empty track tells nothing, so "jump:end" comes once.
    doll.ClearTrack();
    EXPECT_EQ(doll.Told(), "jump:start jump:end");
}

// The hook starts jump from inside another animation's event. Whatever was under way must end
// first, and nothing more of it may be told. In the first case attack is given up before it
// starts, because jump came in while blush was ending for it.
TEST_F(FiguresTest, HookMayChangeTheTrackAtAnyPoint) {
    const std::pair<const char*, const char*> cases[] = {
        {"blush:end", "blush:start blush:end jump:start"},
        {"attack:start", "blush:start blush:end attack:start attack:end jump:start"},
        {"attack:hit", "blush:start blush:end attack:start attack:hit attack:end jump:start"},
        {"attack:complete1", "blush:start blush:end attack:start attack:hit attack:complete1 attack:end jump:start"},
        {"attack:end", "blush:start blush:end attack:start attack:hit attack:complete1 attack:end jump:start"},
    };
    for (const auto& [cue, told] : cases) {
        Witness& doll = AddWitness();
        doll.cue = cue;
        doll.react = [&doll] { doll.Play("jump"); };
        doll.Play("blush");
        doll.Play("attack");
        // Long enough for attack, which lasts 0.5, but too short for jump to complete and add to
        // the record.
        Step(0.6f);
        EXPECT_EQ(doll.Told(), told);
        EXPECT_EQ(doll.Current(), "jump") << cue;
        doll.Remove();
    }
}

// The figure may go while its own Play or the frame is still at work on it. After the cue the loop
// asks the scene alone, because doll may refer to a figure that is gone.
TEST_F(FiguresTest, HookMayRemoveItsFigureOrStartOverAtOnce) {
    for (const char* cue : {"blush:end", "attack:start", "attack:hit", "attack:complete1", "attack:end"}) {
        Witness& doll = AddWitness();
        doll.cue = cue;
        doll.react = [&doll] { doll.Remove(); };
        doll.Play("blush");
        doll.Play("attack");
        Step(1);
        EXPECT_EQ(scene->ChildCount(), 0u) << cue;
    }
    Witness& doll = AddWitness();
    doll.cue = "idle:first";
    doll.react = [&doll] { doll.Play("idle"); };
    doll.Play("idle");
    // The restarted idle gets nothing of the frame that is running. If it did, its event at 0
    // would restart it again without end.
    Step(1);
    EXPECT_EQ(doll.Told(), "idle:start idle:first idle:end idle:start");
}

TEST_F(FiguresTest, SpeedsMultiplyAndTheTracksEndsWithItsAnimation) {
    Witness& doll = AddWitness();
    doll.Play("attack");
    doll.SetSpeed(2);
    doll.SetTrackSpeed(0.25f);
    SetTimeScale(2);
    // The speeds give 2 x 0.25 x 2 = 1, so 0.1 of attack's 0.5 seconds pass and the body has gone
    // 20 of 100.
    Step(0.1f);
    EXPECT_TRUE(IsAt(doll.BonePosition("body"), {20, 0}));
    doll.SetTrackSpeed(0);
    Step(9);
    EXPECT_TRUE(IsAt(doll.BonePosition("body"), {20, 0}));
    doll.Play("attack");
    // The new animation begins with track speed 1 again, while the figure's speed stays: 0.1 x 2 x
    // 2 = 0.4 seconds, or 80 of 100.
    Step(0.1f);
    EXPECT_TRUE(IsAt(doll.BonePosition("body"), {80, 0}));

    doll.Play("idle", true);
    // A looping animation at infinite speed would have rounds without end. The frames must still
    // return and leave a valid position.
    for (const float speed : {INFINITY, NAN, -1.0f}) {
        doll.SetSpeed(speed);
        host.Frames();
    }
    EXPECT_TRUE(IsAt(doll.BonePosition("body"), {0, 0}));
}

TEST_F(FiguresTest, AnimationsFadeIntoEachOtherWithoutAJump) {
    Witness& doll = AddWitness();
    doll.SetMix(0.8f);
    doll.Play("jump");
    EXPECT_TRUE(IsAt(doll.BonePosition("body"), {0, 100})) << "the first has nothing to fade from";
    doll.Play("idle", true);
    // Half of the 0.8 second mix is over. Idle does not move the body, so it is half way from 100
    // down to 0.
    Step(0.4f);
    EXPECT_TRUE(IsAt(doll.BonePosition("body"), {0, 50}));
    doll.SetMix(0.2f);
    // The new fade starts from the pose shown, 50, and not from where idle would have led: half
    // way to 100 is 75.
    doll.Play("jump");
    Step(0.1f);
    EXPECT_TRUE(IsAt(doll.BonePosition("body"), {0, 75}));
}

TEST_F(FiguresTest, ArmatureOutlivesItsFile) {
    EXPECT_FALSE(create<Armature>("doll"));
    EXPECT_FALSE(LoadArmatureFile("gone.json"));
    ASSERT_TRUE(LoadArmatureFile("doll.json"));
    // The armature must go on working after its file is unloaded, while new ones can no longer be
    // made by name.
    Armature& doll = AddArmature();
    UnloadArmatureFile("doll.json");
    EXPECT_FALSE(create<Armature>("doll"));

    EXPECT_EQ(doll.Box(), (Rect{90, 100, 25, 45}));
    doll.Play("attack");
    Step(1);
    EXPECT_EQ(doll.GetState(), Armature::State::kStopped);
    const Image picture = host.Picture();
    // Attack has left the body at (200, 100). This point is (7, 37) from there, in the overlap,
    // and the next is (12, 42), on the hand alone.
    EXPECT_EQ(ColorAt(picture, {207, 137}), kPureRed);
    EXPECT_EQ(ColorAt(picture, {212, 142}), kPureBlue);

    doll.Play("jump");
    // Half of the 0.5 second blend from (100, 0) to (0, 100) gives (50, 50), on top of the
    // armature's own (100, 100).
    Step(0.25f);
    EXPECT_TRUE(IsAt(doll.Display("body")->ToWorld({}), {150, 150})) << "half way through its blend";
}

TEST_F(FiguresTest, ArmatureLoopsPausesAndTellsItsProgress) {
    Armature& doll = AddArmature();
    std::string told;
    doll.OnFrameEvent([&](const std::string& name) { told += name + ' '; });
    doll.OnMilestone([&](auto progress) { told += progress == Armature::Milestone::kCompleted ? "done " : "loop "; });
    // Steps and hands over what was told meanwhile, leaving the record empty for the next check.
    const auto after = [&](float seconds) {
        Step(seconds);
        return std::exchange(told, {});
    };

    doll.Play("idle");
    EXPECT_EQ(after(1.5f), "first last loop first ");
    doll.Pause();
    // A failed Play leaves the pause in force.
    EXPECT_FALSE(doll.Play("fly"));
    EXPECT_EQ(after(9), "");
    EXPECT_EQ(doll.GetState(), Armature::State::kPaused);
    doll.Resume();
    doll.SetSpeed(0.5f);
    // The round stood at 0.5. At half speed 0.9 seconds bring it to 0.95, and the following 0.2
    // carry it over the end to 1.05.
    EXPECT_EQ(after(0.9f), "");
    EXPECT_EQ(after(0.2f), "last loop first ");
    doll.Play("idle", Armature::Loop::kOnce);
    EXPECT_EQ(after(9), "first last done ");
    // The loop argument overrules the file, where attack does not loop. Still at half speed, 2
    // seconds hold two rounds.
    doll.Play("attack", Armature::Loop::kForever);
    EXPECT_EQ(after(2), "hit loop hit loop ");
    doll.Stop();
    // Resuming continues a paused armature but does not start a stopped one.
    doll.Resume();
    EXPECT_EQ(after(9), "");
}

TEST_F(FiguresTest, ArmatureCallbacksMayEndThemselvesAndTheArmature) {
    Armature& doll = AddArmature();
    std::string told;
    // The word is long enough that common string types keep it on the heap. It is read after the
    // callback has cleared itself, so the armature must keep a running callback alive until it
    // returns.
    doll.OnMilestone([&, word = std::string(40, 'x')](auto) {
        doll.OnMilestone({});
        doll.OnFrameEvent([&](const std::string& name) {
            doll.Remove();
            told += name;
        });
        told += word.back();
    });
    doll.Play("attack", Armature::Loop::kForever);
    // The first hit has no listener yet. The end of that round gives "x" and sets one, which
    // removes the armature at the second hit.
    Step(9);
    EXPECT_EQ(told, "xhit");
}

TEST_F(FiguresTest, BoneDisplaysTakeMaterialsAndStandIns) {
    const auto green = MakeRef<Material>("void main() { gl_FragColor = vec4(0.0, 1.0, 0.0, 1.0); }");
    Armature& doll = AddArmature();
    EXPECT_EQ(doll.Bones(), (std::vector<std::string>{"body", "hand", "tip", "echo"}));
    // A bone without a picture has no display, and displays do not count as children of the
    // armature.
    EXPECT_FALSE(doll.Display("tip"));
    EXPECT_EQ(doll.ChildCount(), 0u);
    doll.Display("hand")->SetMaterial(green);
    EXPECT_EQ(ColorAt(host.Picture(), {112, 142}), kPureGreen);
    EXPECT_EQ(ColorAt(host.Picture(), {100, 110}), kPureRed);

    const auto standIn = create<Sprite>(Frame{MakeRef<Texture>(Image(8, 8, kWhite)), {0, 0, 8, 8}, {}});
    EXPECT_FALSE(doll.SetDisplay("tail", standIn));
    EXPECT_TRUE(doll.SetDisplay("body", standIn));
    EXPECT_EQ(doll.Display("body"), standIn.Get());
    doll.Play("attack");
    Step(1);
    EXPECT_EQ(ColorAt(host.Picture(), {200, 100}), kWhite);
    EXPECT_NE(ColorAt(host.Picture(), {200, 110}), kPureRed);

    // Null brings back the rig's own picture. The material set on the armature then covers it as
    // well.
    doll.SetDisplay("body", nullptr);
    doll.SetMaterial(green);
    EXPECT_EQ(ColorAt(host.Picture(), {200, 110}), kPureGreen);
}

// All files in the assets must be valid, and fighters must have all animations that the game uses.
TEST_F(FiguresTest, TheGamesFiguresAreComplete) {
    namespace fs = std::filesystem;
    int figures = 0;
    for (const auto& file : fs::directory_iterator(TOLVARNE_ASSETS "/res/npc")) {
        if (file.path().extension() != ".atlas") continue;
        const std::string name = "res/npc/" + file.path().stem().string();
        const Ref<Skeleton> figure = create<Skeleton>(name + ".json", name + ".atlas");
        ASSERT_TRUE(figure) << name;
        for (const char* pose :
             {"idle", "move", "attack", "magic1", "magic2", "skill", "skill_a", "skill_b", "hit", "dead", "win"}) {
            EXPECT_TRUE(figure->Duration(pose)) << name << ' ' << pose;
        }
        ++figures;
    }
    // Without this the test would pass on a folder that holds no atlas at all.
    EXPECT_GT(figures, 0);
    for (const auto& file : fs::directory_iterator(TOLVARNE_ASSETS "/res/texiao")) {
        if (file.path().extension() != ".ExportJson") continue;
        EXPECT_TRUE(Armature::FromFile(file.path())) << file.path();
    }
}

}  // namespace
