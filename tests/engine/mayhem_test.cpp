// No order of callbacks may crash the engine, leak, hang or leave the screen deaf. So here every kind of callback does
// random things to the tree while three fingers move. MAYHEM_SEEDS=5000 in the environment tries more than CI does.
#include <algorithm>
#include <cstdlib>
#include <limits>
#include <random>
#include <set>

#include "engine/pictures/progress.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/textures.h"
#include "engine/scrolling/list_view.h"
#include "engine/scrolling/table_view.h"
#include "engine/services/main_thread.h"
#include "engine/services/signals.h"
#include "engine/tree/clock.h"
#include "engine/widgets/button.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/slider.h"
#include "tests/engine/swatches.h"

using namespace engine;

namespace {

constexpr int kFingers = 3;
constexpr Size kRoom{300, 300};  // where nodes stand and fingers move: small, so that they meet

// What is known of a node that takes part.
struct Record {
    // True from onEnter to onExit. It differs from IsRunning on an outgoing scene, which can stop
    // running before its exit hook comes.
    bool entered = false;
    bool pressed = false;
    std::set<int> fingers;
};

// The dice, and all nodes that live.
struct Game {
    // Gives 0 to sides - 1; zero sides would divide by zero, so AnyNode first looks whether the
    // list is empty.
    int Roll(size_t sides) { return static_cast<int>(dice() % sides); }
    bool OneIn(int count) { return Roll(count) == 0; }
    Vec2 Point() { return kRoom.At({Roll(100) / 100.f, Roll(100) / 100.f}); }
    // Gives 0 to 1.98 times the usual number: for 0.05 a roll of 99 makes 0.099. In a hostile
    // round one number in four is odd instead.
    float Number(float usual) {
        using Limits = std::numeric_limits<float>;
        const float odd[] = {Limits::quiet_NaN(), Limits::infinity(), -Limits::infinity(), 3e38f, 3e9f, 1e-30f, -7, 0};
        return hostile && OneIn(4) ? odd[Roll(std::size(odd))] : usual * Roll(100) / 50;
    }

    std::mt19937 dice;
    bool hostile = false;  // numbers may be anything
    // Nested deeds share this budget. At zero the callbacks still check what they hear but change
    // nothing.
    int deedsLeft = 0;     // in this frame
    // Zero means that no deed is under way, which is how HearAnywhere knows that the game has not
    // caused a callback.
    int depth = 0;         // of deeds inside deeds
    std::vector<std::pair<Node*, Record*>> nodes;
    // Detached nodes that live on outside the tree. A deed exchanges the list for an empty one
    // before the nodes die, because dying nodes may commit deeds that push to it.
    std::vector<Ref<Node>> kept;
} game;

void Misbehave(Node* self);

const Node& RootOf(const Node& node) {
    return node.Parent() ? RootOf(*node.Parent()) : node;
}

// A scene is outgoing when it no longer runs but its exit hook has not come; a scene that was
// never shown is told apart by its record.
bool IsOutgoing(const Node& node) {
    const Node& root = RootOf(node);
    const auto isEntered = [&](const auto& known) { return known.first == &root && known.second->entered; };
    return dynamic_cast<const Scene*>(&root) && !root.IsRunning() &&
           std::any_of(game.nodes.begin(), game.nodes.end(), isEntered);
}

// A callback that only a running node may get.
void Hear(Node& node, const char* what) {
    EXPECT_TRUE(node.IsRunning()) << what;
    Misbehave(&node);
}

// One that a node off the scene may get too, but on an outgoing scene only when the game itself has caused it.
void HearAnywhere(Node& node, const char* what) {
    EXPECT_FALSE(game.depth == 0 && IsOutgoing(node)) << what;
    Misbehave(&node);
}

// Makes a node of some kind take part: it registers itself, listens to a random choice of
// callbacks, checks their order against its record and commits deeds in them.
template <class Base>
class Wild : public Base {
public:
    template <class... Arguments>
    explicit Wild(Arguments&&... arguments) : Base(std::forward<Arguments>(arguments)...) {
        game.nodes.emplace_back(this, &m_record);
        if (game.OneIn(4)) this->StartUpdates();
        if (game.OneIn(4)) this->Every(game.Number(0.05f), &Wild::update);
        if (game.OneIn(4)) this->ListenToKeys([this](Key, bool) { Hear(*this, "key"); });
        // The signal may reach a node that is not running, hence no Hear. The temporary Ref lasts
        // until Misbehave returns and keeps the node alive if a deed removes it.
        if (game.OneIn(4)) m_signal = Subscription("mayhem", [this] { Misbehave(Ref<Node>(this).Get()); });
        if (game.OneIn(4)) Follow(game.OneIn(3) ? this->ListenToTouches(game.Roll(3)) : this->ListenToTouches());
        if constexpr (std::is_base_of_v<Widget, Base>) {
            this->OnTouch([this](Widget&, TouchPhase phase, const Touch&) { Pressed(phase); });
        }
        if constexpr (std::is_base_of_v<ScrollView, Base>) {
            this->SetBounces(game.OneIn(2));
            this->SetContentSize({600, 600});
            this->OnScroll([this](ScrollEvent) { HearAnywhere(*this, "scroll"); });
        }
    }

    void onEnter() override {
        EXPECT_FALSE(std::exchange(m_record.entered, true));
        EXPECT_TRUE(this->IsRunning());
        Base::onEnter();
        // Last, because the deeds may remove this very node.
        Misbehave(this);
    }
    void onExit() override {
        EXPECT_TRUE(std::exchange(m_record.entered, false));
        Base::onExit();
        Misbehave(this);
    }
    // Serves StartUpdates and Every, and also the deed with Once, whose &Node::update arrives here
    // because update is virtual.
    void update(float) override { Hear(*this, "timer"); }

protected:
    ~Wild() override {
        EXPECT_FALSE(m_record.entered);
        // Must come before Misbehave, which could otherwise pick the dying node and take a Ref to
        // it.
        game.nodes.erase(std::find(game.nodes.begin(), game.nodes.end(), std::pair<Node*, Record*>(this, &m_record)));
        // Dropped here and not with the members, since a deed below may raise the signal and would
        // call into the dying node.
        m_signal = {};
        Misbehave(nullptr);
    }

private:
    void Follow(TouchListener& listener) {
        listener.swallows = game.OneIn(4);
        listener.began = [this](Touch& touch) {
            const bool claims = game.OneIn(2);
            // Noted before Hear, because a deed in there may cancel the touch at once. The insert
            // fails if the same finger begins twice without an end.
            EXPECT_TRUE(!claims || m_record.fingers.insert(touch.finger).second);
            touch.stopped = game.OneIn(20);
            Hear(*this, "began");
            return claims;
        };
        listener.moved = [this](Touch&) { Hear(*this, "moved"); };
        listener.ended = [this](Touch& touch) {
            EXPECT_EQ(m_record.fingers.erase(touch.finger), 1u);
            Hear(*this, "ended");
        };
        listener.cancelled = [this](Touch& touch) {
            EXPECT_EQ(m_record.fingers.erase(touch.finger), 1u);
            HearAnywhere(*this, "cancelled");
        };
    }

    void Pressed(TouchPhase phase) {
        const bool goesOn = phase == TouchPhase::kBegan || phase == TouchPhase::kMoved;
        // The old value must be false at a began and true at any other phase: began, moved, ended
        // reads false, true, true, while a second began in a row reads true and fails.
        EXPECT_EQ(std::exchange(m_record.pressed, goesOn), phase != TouchPhase::kBegan);
        (phase == TouchPhase::kCancelled ? HearAnywhere : Hear)(*this, "press");
    }

    Record m_record;
    Subscription m_signal;
};

struct WildSource final : TableSource {
    int numberOfCellsInTableView(TableView& table) override {
        HearAnywhere(table, "count");
        return game.Roll(12) - 1;
    }
    Size cellSizeForTable(TableView& table) override {
        if (game.OneIn(8)) HearAnywhere(table, "size");
        return {200, game.Number(80)};
    }
    Ref<TableCell> tableCellAtIndex(TableView& table, int) override {
        const Ref<TableCell> cell = table.SpareCell<Wild<TableCell>>();
        // A spare cell may bring its panel along from an earlier use, so a new one goes into a
        // bare cell alone.
        if (cell->ChildCount() == 0) cell->Put<Wild<Panel>>(At(0, 0), Size{100, 60});
        HearAnywhere(table, "cell");
        return game.OneIn(10) ? nullptr : cell;
    }
    void tableCellTouched(TableView& table, TableCell&) override { Hear(table, "row"); }
    void scrollViewDidScroll(TableView& table) override { HearAnywhere(table, "table scroll"); }
} source;

Ref<Node> NewEditBox() {
    const Ref<EditBox> box = create<Wild<EditBox>>(Size{200, 120}, TextStyle(game.Number(20)), "rimmed");
    // Holds the box by a plain pointer, as a Ref inside the box's own callbacks would keep it
    // alive for ever.
    box->editBoxEditingDidBegin = box->editBoxEditingDidEnd =
        box->editBoxReturn = [self = box.Get()] { Hear(*self, "editing"); };
    return box;
}

Ref<Node> NewSlider() {
    const Ref<Slider> slider = create<Wild<Slider>>("rimmed", "red", "green");
    slider->SetSize({200, 100});
    slider->OnChange([self = slider.Get()](float) { Hear(*self, "slider"); });
    return slider;
}

Ref<Node> NewButton() {
    const Ref<Button> button = create<Wild<Button>>("rimmed", "red");
    button->Slice({game.Number(120), 120}, Rect{game.Number(4), 4, game.Number(20), 9});
    button->SetTitle("Go on", TextStyle(game.Number(20)).Outlined(kBlack, game.Number(1)).Wrapped(game.Number(40)));
    return button;
}

Ref<Node> (*const kKinds[])() = {
    NewEditBox,
    NewSlider,
    NewButton,
    []() -> Ref<Node> { return create<Wild<Node>>(); },
    []() -> Ref<Node> { return create<Wild<Progress>>("red", static_cast<Progress::Fill>(game.Roll(6))); },
    []() -> Ref<Node> {
        return create<Wild<Panel>>(Size{150, 150}, kWhite);
    },
    []() -> Ref<Node> { return create<Wild<ScrollView>>(kRoom, static_cast<ScrollDirection>(game.Roll(4))); },
    []() -> Ref<Node> { return create<Wild<ListView>>(kRoom); },
    []() -> Ref<Node> { return create<Wild<TableView>>(kRoom, source, static_cast<TableFill>(game.Roll(2))); },
};

Ref<Node> NewNode() {
    const Ref<Node> node = kKinds[game.Roll(std::size(kKinds))]();
    node->Place(At(game.Point() * 0.4f).Anchor(kBottomLeft).Z(game.Roll(3) - 1));
    return node;
}

Ref<Scene> NewScene() {
    const Ref<Scene> scene = create<Wild<Scene>>();
    for (int i = 0; i < 3; ++i) scene->Add(NewNode())->Add(NewNode());
    return scene;
}

// All simple steps are built first, then one is returned or a composite is made of parts one level
// lower. Level 0 takes the default, so the recursion ends, and three levels branch into at most
// eight simple steps.
Action NewAction(int levels) {
    const float seconds = game.Number(0.05f);
    const auto part = [levels] { return NewAction(levels - 1); };
    const Action steps[] = {act::Call([](Node& node) { Hear(node, "action"); }),
                            act::Over(seconds, [](Node& node, float) { Hear(node, "step"); }),
                            act::MoveBy(seconds, {game.Number(2), 0}),
                            act::FillTo(seconds, game.Number(50)),
                            act::FadeIn(seconds),
                            game.OneIn(4) ? act::Remove() : act::Wait(seconds)};
    switch (levels > 0 ? game.Roll(6) : -1) {
        case 0:
            return act::Sequence({part(), part()});
        case 1:
            return act::Together({part(), part()});
        case 2:
            // The part may take no time, like a lone Call, and even then a frame has to end.
            return act::Forever(part());
        case 3:
            return act::Repeat(game.Roll(4), act::EaseOut(part()));
        default:
            return steps[game.Roll(std::size(steps))];
    }
}

// A Ref is returned because a node made here for an empty list has no other owner.
Ref<Node> AnyNode() {
    return game.nodes.empty() ? NewNode() : game.nodes[game.Roll(game.nodes.size())].first;
}

// A table owns its cells wherever they are, so it must not end up inside one.
bool IsInCell(const Node* node) {
    return node && (dynamic_cast<const TableCell*>(node) || IsInCell(node->Parent()));
}

// The drawn parent may be the node itself or lie below it; Add refuses such a cycle, so nothing
// moves then.
void MoveElsewhere(Node& node) {
    if (const Ref<Node> parent = AnyNode(); !IsInCell(parent.Get())) parent->Add(Ref<Node>(&node));
}

template <class T, class Deed>
void As(Node& node, Deed deed) {
    if (T* kind = dynamic_cast<T*>(&node)) deed(*kind);
}

const struct {
    int weight;
    // The caller holds the node by a Ref during the call, so a deed may remove it. Deeds that
    // finish later, such as a posted one, capture a Ref of their own.
    void (*commit)(Node& node);
} kDeeds[] = {
    {8, [](Node& n) { n.Add(NewNode()); }},
    {4, [](Node& n) { n.Remove(); }},
    {1, [](Node& n) { n.RemoveChildren(); }},
    {2, [](Node& n) { game.kept.push_back(n.Detach()); }},
    {1, [](Node&) { std::exchange(game.kept, {}); }},
    {6, MoveElsewhere},
    {6, [](Node& n) { RunningScene() && Ref<Node>(RunningScene())->Add(Ref<Node>(&n)); }},
    {2, [](Node& n) { n.SetZ(game.Roll(3) - 1); }},
    {2, [](Node& n) { n.SetVisible(!game.OneIn(4)); }},
    {1, [](Node&) { ShowScene(NewScene()); }},
    {3, [](Node& n) { As<Scene>(n, [](Scene& scene) { ShowScene(&scene); }); }},
    {1, [](Node& n) { SetNotificationNode(game.OneIn(3) ? nullptr : &n); }},
    {2, [](Node&) { EnableTouches(!game.OneIn(5)); }},
    {4, [](Node& n) { n.Run(NewAction(3)); }},
    {2, [](Node& n) { n.StopActions(); }},
    {1, [](Node& n) { n.StopTimers(); }},
    {2, [](Node& n) { n.Once(game.Number(0.05f), &Node::update); }},
    {1, [](Node&) { SetTimeScale(game.Number(1)); }},
    {2, [](Node& n) { PostToMainThread([held = Ref<Node>(&n)] { Misbehave(held.Get()); }); }},
    {1, [](Node& n) { LoadTextureInBackground("swatches.png", [held = Ref<Node>(&n)](Texture*) {}); }},
    {1, [](Node&) { RaiseSignal("mayhem"); }},
    {1, [](Node&) { game.OneIn(2) ? UnloadSheets() : void(LoadSheet("swatches.plist")); }},
    {2,
     [](Node& n) {
         n.SetSize({game.Number(200), game.Number(200)});
     }},
    {1, [](Node& n) { n.Place(At(game.Number(40), game.Number(40)).Scale(game.Number(1))); }},
    {1, [](Node& n) { n.SetRotation(game.Number(10)); }},
    {2, [](Node& n) { As<Widget>(n, [](Widget& w) { w.SetEnabled(!game.OneIn(3)); }); }},
    {2, [](Node& n) { As<Widget>(n, [](Widget& w) { w.SetTouchable(!game.OneIn(3)); }); }},
    {1, [](Node& n) { As<Widget>(n, [](Widget& w) { w.GiveUpTouch(); }); }},
    {1, [](Node& n) { As<Widget>(n, [](Widget& w) { w.Clone(); }); }},
    {3, [](Node& n) { As<ScrollView>(n, [](auto& v) { v.ScrollToPercent(game.Number(50), game.Number(0.1f)); }); }},
    {1, [](Node& n) { As<ScrollView>(n, [](auto& v) {
                          v.SetContentSize({500, game.Number(500)});
                      }); }},
    {1, [](Node& n) { As<ScrollView>(n, [](auto& v) { v.Content().SetY(-game.Number(100)); }); }},
    {4, [](Node& n) { As<TableView>(n, [](auto& t) { game.OneIn(2) ? t.Reload() : t.ReloadRow(game.Roll(9)); }); }},
};

// Does things to the node that owns this callback, to an ancestor or to any other.
void Misbehave(Node* self) {
    int weights = 0;
    for (const auto& deed : kDeeds) weights += deed.weight;
    // At the top the chance of a deed is one in four, inside another deed one in two. Budget and
    // depth end the loop and the recursion through the callbacks that deeds set off.
    while (game.deedsLeft > 0 && game.depth < 5 && game.OneIn(game.depth > 0 ? 2 : 4)) {
        --game.deedsLeft;
        ++game.depth;
        {
            // The owner in two cases of three. The Ref dies at the end of this block, before depth
            // drops, so a destructor that it sets off still counts as part of the deed.
            Ref<Node> victim = self && !game.OneIn(3) ? self : AnyNode();
            for (const auto& [node, record] : game.nodes) {
                // Each parent found later in the list may be climbed in turn. Letting go of the
                // former victim destroys nothing, since its parent holds it, so the list stays as
                // it is.
                if (node == victim->Parent() && game.OneIn(2)) victim = node;
            }
            const auto* deed = kDeeds;
            // Walks down the weights 8, 4, 1 and so on: a roll of 9 leaves 1 after the first deed,
            // which is less than 4, so the second is taken.
            for (int roll = game.Roll(weights); roll >= deed->weight; ++deed) roll -= deed->weight;
            deed->commit(*victim);
        }
        --game.depth;
    }
}

// One engine's life; the fixture serves as a plain object.
class Round : public SwatchTest {
public:
    void TestBody() override {
        LoadSheet("swatches.plist");
        sheet = {};
        ShowScene(NewScene());
        for (int frame = 0; frame < 120 && !HasFailure(); ++frame) {
            game.deedsLeft = game.Roll(10);
            Misbehave(nullptr);
            for (int count = game.Roll(5); count > 0; --count) GiveInput();
            host.Frames();
            for (const auto& [node, record] : game.nodes) {
                // Entered and running must agree, save on an outgoing scene, which may still be
                // entered.
                EXPECT_EQ(record->entered, node->IsRunning() || (record->entered && IsOutgoing(*node)));
            }
        }
        if (game.OneIn(8)) host.Picture();
        if (game.OneIn(2)) ExpectCalm();
        game.deedsLeft = 30;  // for the exit hooks and destructors at the engine's end
    }

private:
    void GiveInput() {
        Engine& border = host.GetEngine();
        if (game.OneIn(12)) return border.PressKey(game.OneIn(2) ? Key::kEnter : Key::kBack, game.OneIn(2));
        if (game.OneIn(30)) return border.Type("a\xff汉");
        if (game.OneIn(100)) return border.Pause(), border.Resume();
        const int finger = game.Roll(kFingers);
        auto& [down, point] = m_fingers[finger];
        TouchPhase phase = down && !game.OneIn(30) ? TouchPhase::kMoved : TouchPhase::kBegan;
        if (down && game.OneIn(3)) phase = game.OneIn(8) ? TouchPhase::kCancelled : TouchPhase::kEnded;
        point = phase == TouchPhase::kBegan ? game.Point() : Mix(point, game.Point(), game.Number(0.1f));
        down = phase == TouchPhase::kBegan || phase == TouchPhase::kMoved;
        // Points count y upwards and TouchAt counts it from the top of a screen 640 high, so 50
        // becomes 590.
        border.TouchAt(phase, finger, {point.x, 640 - point.y});
    }

    void ExpectCalm() {
        game.deedsLeft = 0;
        for (int finger = 0; finger < kFingers; ++finger) host.Lift({}, finger);
        for (const auto& [node, record] : game.nodes) {
            if (!node->IsRunning()) continue;
            EXPECT_TRUE(!record->pressed && record->fingers.empty());
            As<Widget>(*node, [](Widget& widget) { EXPECT_FALSE(widget.IsHighlighted()); });
            As<ScrollView>(*node, [](ScrollView& view) { EXPECT_FALSE(view.IsDragging()); });
        }

        // A plain button, which commits no deeds, replaces whatever notification node was left and
        // must get exactly one tap: the screen is not deaf.
        int taps = 0;
        const Ref<Panel> fresh = create<Panel>(kRoom);
        fresh->SwallowTouches(-1);
        fresh->Put<Button>(At(50, 50)).Stretch({40, 40}).OnTap([&taps] { ++taps; });
        SetNotificationNode(fresh);
        EnableTouches(true);
        host.Tap({50, 50});
        EXPECT_EQ(taps, 1);
    }

    std::pair<bool, Vec2> m_fingers[kFingers];
};

}  // namespace

TEST(MayhemTest, NoOrderOfCallbacksBreaksTheEngine) {
    const char* const wanted = std::getenv("MAYHEM_SEEDS");
    const int first = testing::GTEST_FLAG(random_seed);
    // Tries 24 seeds unless the environment says otherwise. The first failure ends the loop, and
    // its seed, given as the flag in the trace, is then the first to be tried.
    for (int seed = first; seed < first + (wanted ? std::atoi(wanted) : 24) && !HasFailure(); ++seed) {
        SCOPED_TRACE("--gtest_random_seed=" + std::to_string(seed));
        game = {};
        game.dice.seed(seed);
        // Depends on the seed alone, so a replay is hostile too: seeds 2, 5, 8 and so on.
        game.hostile = seed % 3 == 2;
        // The temporary Round dies within this statement and its engine with it, so the nodes'
        // destructors still have the 30 deeds to spend.
        Round().TestBody();
        // Comes first, because clear destroys nodes whose destructors would otherwise push to the
        // same list.
        game.deedsLeft = 0;
        game.kept.clear();
        EXPECT_EQ(game.nodes.size(), 0u) << "nodes have outlived the engine";
    }
}
