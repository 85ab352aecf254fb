/*
 * Builds small trees of nodes on an engine and checks how they are ordered, searched, painted, hit
 * and told of entering and leaving. Probe nodes report their hooks to a diary and their painting
 * to the fixture, which gathers the names in one string and the paints in a map. A test changes
 * the tree, then takes the diary's text or records a frame and compares. Take hands out what was
 * noted since the last Take, so entries left unread would turn up in the next comparison.
 */
#include <map>
#include <random>

#include "engine/render/canvas.h"
#include "engine/tree/parallax.h"
#include "tests/engine/engine_test.h"
#include "tests/engine/probe.h"

using namespace engine;

namespace {

// The diary comes first, so that it outlives the scene.
class NodeTest : protected Diary, public EngineTest {
protected:
    Ref<Probe> Named(const std::string& name) {
        // The cast is needed because Diary is a protected base: create could not convert a
        // NodeTest to it from outside.
        Ref<Probe> probe = create<Probe>(static_cast<Diary&>(*this), name);
        probe->drawn = [this, name](const Paint& paint) {
            order += name;
            paints[name] = paint;
        };
        return probe;
    }
    // Recording a frame calls the probes that are drawn, so hidden ones leave no name; paints
    // keeps its entries from earlier frames.
    std::string DrawingOrder() {
        order.clear();
        host.GetEngine().Record();
        return order;
    }

    std::string order;
    std::map<std::string, Paint> paints;
};

TEST_F(NodeTest, AKindWithAnInitOfOtherArgumentsCanBePut) {
    // Declaring init(int) hides the inherited init, which Put calls without arguments here, so the
    // using line has to bring it back.
    struct Badge : Node {
        using Node::init;
        void init(int tag) { SetTag(tag); }
    };
    scene->Put<Badge>(At(0, 0)).init(7);
    EXPECT_TRUE(scene->Child<Badge>(7));
}

TEST_F(NodeTest, DrawsByZThenArrivalWithPartsBehindChildren) {
    Probe* parent = scene->Add(Named("P"));
    Probe* a = parent->Add(Named("a"), 1);
    Probe* b = parent->Add(Named("b"), 1);
    parent->Add(Named("c"), -3);
    parent->AddPart(Named("x"), 5);
    parent->AddPart(Named("y"), -1);
    // Parts and children below zero come first, parts before children, then the node, then the
    // rest in the same way; a and b share z 1 and follow their arrival.
    EXPECT_EQ(DrawingOrder(), "ycPxab");

    // A z that really changes makes a the latest arrival on its level, even when it returns to 1.
    // Setting the same z again, as further down, keeps its place.
    a->SetZ(0);
    a->SetZ(1);
    EXPECT_EQ(DrawingOrder(), "ycPxba");
    b->BringToFront();
    a->SetZ(1);
    EXPECT_EQ(DrawingOrder(), "ycPxab");
    parent->SetVisible(false);
    EXPECT_EQ(DrawingOrder(), "");
    EXPECT_TRUE(a->IsVisible());
    EXPECT_FALSE(a->IsShown());
}

TEST_F(NodeTest, ChildSeesOneLevelAndFindTheNearest) {
    Node* first = scene->Add(create<Node>(), 0, 1);
    Node* deep = first->Add(create<Node>(), 0, 3);
    Node* near = scene->Add(create<ColorLayer>(), 0, 3);
    deep->Add(create<Node>(), 0, 99999999)->SetName("far");

    // Two nodes have the tag 3; the one nearer to the scene wins, although the deeper one was
    // added earlier.
    EXPECT_EQ(scene->Find(3), near);
    EXPECT_EQ(scene->Child({1, 3}), deep);
    EXPECT_EQ(scene->Child({1, 4, 3}), nullptr);
    EXPECT_EQ(scene->Child(99999999), nullptr);
    EXPECT_EQ(scene->Find("far"), deep->Child(99999999));
    EXPECT_EQ(scene->Child<ColorLayer>(1), nullptr);
}

TEST_F(NodeTest, AHolderTakesAllOperationsOnChildren) {
    Probe* list = scene->Add(create<Probe>(), 0, 1);
    const Ref<Node> holder = create<Node>();
    // The holder bears the same tag as the row, so a search that looked at it would give the wrong
    // node.
    holder->SetTag(7);
    list->HoldChildrenIn(holder);
    Node* row = list->Add(create<Node>(), 0, 7);
    list->Add(create<Node>(), 0, 8);

    EXPECT_EQ(holder, row->Parent());
    EXPECT_EQ(scene->Child({1, 7}), row);
    EXPECT_EQ(scene->Find(7), row);
    list->RemoveChild(8);
    EXPECT_EQ(list->Children().size(), 1u);
    list->RemoveChildren();
    EXPECT_EQ(list->ChildCount(), 0u);
    EXPECT_TRUE(holder->IsRunning());
}

TEST_F(NodeTest, PartsShareTheLookAndChildrenOnlyWhatCascades) {
    Probe* owner = scene->Add(Named("owner"));
    owner->AddPart(Named("part"));
    owner->HoldChildrenIn(create<Node>());
    owner->Add(Named("child"))->Add(Named("grandchild"))->SetOpacity(51);
    owner->SetColor({255, 0, 0});
    owner->SetOpacity(100);
    owner->SetGrey(true);
    owner->SetMaterial(MakeRef<Material>("void main() {}"));

    DrawingOrder();
    EXPECT_EQ(paints["part"].tint, (Color{255, 0, 0, 100}));
    EXPECT_TRUE(paints["part"].grey && paints["part"].material);
    EXPECT_EQ(paints["child"].tint, kWhite);

    owner->CascadeOpacity(true);
    DrawingOrder();
    // The grandchild's 51 times the owner's 100 over 255 makes 20, through the holder and the
    // child between them.
    EXPECT_EQ(paints["grandchild"].tint, kWhite.WithOpacity(20));

    owner->CascadeOpacity(false);
    owner->CascadeColor(true);
    DrawingOrder();
    EXPECT_EQ(paints["child"].tint, (Color{255, 0, 0}));
    EXPECT_FALSE(paints["child"].grey || paints["child"].material);
}

TEST_F(NodeTest, SpacesFollowAnchorScaleAndClockwiseTurn) {
    Node& node = scene->Put<Node>(At(100, 100).Anchor(kMiddle).Scale(-2, 1), Size{40, 20});
    // Half of 40 by 20 is 20 by 10, doubled across to 40 by 10 around (100, 100). The negative
    // scale puts the left corner on the right, at 140.
    EXPECT_EQ(node.Box(), (Rect{60, 90, 80, 20}));
    EXPECT_EQ(node.ToWorld({0, 0}), (Vec2{140, 90}));
    // Half of 60, doubled, reaches from 40 to 160 across. The height still ends at 110, so 112 is
    // outside by 2 and within a margin of 5.
    node.SetSize({60, 20});
    EXPECT_TRUE(node.IsHit({159, 100}));
    EXPECT_FALSE(node.IsHit({100, 112}));
    EXPECT_TRUE(node.IsHit({100, 112}, 5));

    node.SetScale(1);
    node.SetRotation(90);
    EXPECT_NEAR(node.ToWorld({60, 10}).y, 70, 1e-3);
    node.SetScale(0);
    EXPECT_FALSE(node.IsHit({100, 100}));
}

TEST_F(NodeTest, ClippingHidesFromEyeAndFinger) {
    Node& window = scene->Put<Node>(At(100, 100), Size{50, 50});
    window.SetClips(true);
    const Node& red = window.Put<ColorLayer>(At(0, 0), Color{255, 0, 0});
    scene->Put<ColorLayer>(At(300, 300).Anchor(kMiddle), Color{0, 255, 0}, Size{20, 20});

    EXPECT_TRUE(red.IsHit({120, 120}));
    EXPECT_FALSE(red.IsHit({160, 120}));
    const Image picture = host.Picture();
    EXPECT_EQ(ColorAt(picture, {120, 120}), (Color{255, 0, 0}));
    EXPECT_EQ(ColorAt(picture, {160, 120}), kBlack);
    EXPECT_EQ(ColorAt(picture, {292, 292}), (Color{0, 255, 0}));
}

TEST_F(NodeTest, ParallaxLayersMoveByTheirRatios) {
    Parallax& city = scene->Put<Parallax>(At(-40, 0));
    const Node* back = city.AddLayer(create<Node>(), 1, {0.25f, 0}, {0, 300});
    const Ref<Node> front = city.AddLayer(create<Node>(), 3, {1, 0});
    // -40 times 0.25 is -10, and the ratio 0 leaves y at its offset of 300.
    EXPECT_EQ(back->ToWorld({}), (Vec2{-10, 300}));
    city.SetPosition({-200, 50});
    EXPECT_EQ(back->ToWorld({}), (Vec2{-50, 300}));
    EXPECT_EQ(front->ToWorld({}), (Vec2{-200, 0}));

    scene->Add(front, At(5, 5));
    city.SetX(0);
    EXPECT_EQ(front->Position(), (Vec2{5, 5}));
}

TEST_F(NodeTest, HooksRunInsideAddAndRemove) {
    const Ref<Probe> window = Named("window");
    Probe* button = window->Add(Named("button"));
    EXPECT_EQ(Take(), "");
    scene->Add(window);
    EXPECT_EQ(Take(), "+window +button");
    scene->Add(window, 5);
    EXPECT_EQ(Take(), "");
    // A new parent means leaving and entering, whereas the same parent with another z, just above,
    // calls no hook.
    scene->Add(Ref(button));
    EXPECT_EQ(Take(), "-button +button");
    window->Add(Ref(button));
    Take();
    window->Remove();
    EXPECT_EQ(Take(), "-button -window");
}

TEST_F(NodeTest, RefusesCyclesAndTheScene) {
    const Ref<Node> parent = create<Node>();
    Node* child = parent->Add(create<Node>());
    EXPECT_EQ(child->Add(parent), nullptr);
    EXPECT_EQ(parent->Add(parent), nullptr);
    EXPECT_EQ(parent->Add(scene), nullptr);
    EXPECT_EQ(parent->Add(Ref<Node>()), nullptr);
}

TEST_F(NodeTest, ANodeThatLeavesAsItEntersCanStillBeUsedByWhoAddedIt) {
    Ref<Probe> made = Named("window");
    made->Add(Named("button"));
    made->entered = [window = made.Get()] { window->Remove(); };
    const Probe* added = scene->Add(made);
    // After this no Ref of the test is left, yet added has to stay valid. The button is not noted
    // at all, since the window left before its turn.
    made = nullptr;
    EXPECT_EQ(added->Parent(), nullptr);
    EXPECT_EQ(Take(), "-window");
}

TEST_F(NodeTest, AWindowOutlivesTheHandlerOfItsChildThatClosesIt) {
    Probe* window = scene->Add(create<Probe>());
    window->died = [this] { Note("died"); };
    window->Add(create<Node>())->After(0, [this, window] {
        window->Remove();
        Note("closed");
    });
    host.Frames();
    EXPECT_EQ(Take(), "closed died");
}

TEST_F(NodeTest, HooksThatChangeTheTreeAtRandomStillComeInPairs) {
    constexpr size_t kCount = 10;
    std::mt19937 random(7);
    std::vector<Ref<Probe>> nodes;
    std::vector<int> entries(kCount);
    int changesLeft = 0;
    const auto change = [&] {
        // Hooks call this again from inside a change, so the budget ends the recursion: eight
        // changes per round, nested ones included.
        if (--changesLeft < 0) return;
        const Ref<Probe> node = nodes[random() % kCount];
        const unsigned choice = random() % 8;
        if (choice == 0) node->Remove();
        if (choice == 1) node->RemoveChildren();
        if (choice == 2) node->SetZ(static_cast<int>(random() % 3) - 1);
        if (choice == 3) scene->Add(node);
        if (choice >= 4) nodes[random() % kCount]->Add(node);
    };
    for (size_t i = 0; i < kCount; ++i) {
        nodes.push_back(create<Probe>());
        nodes[i]->entered = [&, i] {
            EXPECT_EQ(++entries[i], 1);
            change();
        };
        nodes[i]->left = [&, i] {
            EXPECT_EQ(--entries[i], 0);
            change();
        };
    }

    for (int round = 0; round < 20000 && !HasFailure(); ++round) {
        changesLeft = 8;
        change();
        for (size_t i = 0; i < kCount; ++i) {
            const Node* root = nodes[i].Get();
            while (root->Parent()) root = root->Parent();
            EXPECT_EQ(nodes[i]->IsRunning(), root == scene.Get());
            EXPECT_EQ(entries[i], nodes[i]->IsRunning());
        }
    }
    // The hooks refer to locals of this test, so the nodes leave the scene while those still
    // exist, and without further changes.
    changesLeft = 0;
    scene->RemoveChildren();
}

}  // namespace
