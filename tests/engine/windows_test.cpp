// Two windows, written as the game writes its own. They stay short and plain, or the engine is at fault.
#include <cmath>
#include <string>
#include <vector>

#include "engine/host/screen.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/table_view.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

// A message with one button, which no touch gets past.
class TipBox : public ColorLayer {
public:
    explicit TipBox(const std::string& message) : ColorLayer({0, 0, 0, 125}) {
        // The plate is 20 narrower and 8 lower than the frame, so it stays 10 units inside at the
        // sides and 4 at top and bottom.
        Put<ColorLayer>(At(Middle()).Anchor(kMiddle), Color{50, 50, 50, 200}, Size{380, 232});
        auto& frame = Put<NineSlice>(At(Middle()), "rim", Size{400, 240});
        frame.Put<Label>(At(200, 160), message, TextStyle(26).Wrapped(308));
        frame.Put<Button>(At(200, 45), "button", "button_down").SetTitle("OK", TextStyle(26)).OnTap([this] {
            // The callback comes before Remove, which may give up the last hold on this box and
            // with it the stored function.
            if (onOk) onOk();
            Remove();
        });
        SwallowTouches(-129).ended = [this](Touch&) {
            if (closesOnOutsideTouch) Remove();
        };
    }

    bool closesOnOutsideTouch = true;
    std::function<void()> onOk;
};

// Turns while the game waits, and takes every touch.
class LoadingSign : public Layer {
public:
    LoadingSign() {
        Put<Sprite>(At(Middle()).Scale(2), "loading").Run(act::Forever(act::RotateBy(1, 360)));
        // One step ahead of the tip box's -129, so the sign gets the touch first even when a box
        // is opened after it.
        SwallowTouches(-130);
    }
};

struct Area {
    std::string name;
    std::vector<int> servers;
};

// The areas in a table, and beside it the servers of the selected one in two columns.
class ServerChoice : public Node, public TableSource {
public:
    // There must be at least one area, because the first is listed right away. Listing comes last
    // in the body, since it writes to the title and the scroll view created just before.
    ServerChoice(std::vector<Area> areas, std::function<void(int server)> onChosen)
        : Node({820, 490}), m_areas(std::move(areas)), m_onChosen(std::move(onChosen)) {
        Place(At(ScreenMiddle()).Anchor(kMiddle));
        Put<NineSlice>(At(0, 0).Anchor(kBottomLeft), "rim", Size{186, 490})
            .Put<TableView>(At(0, 10), Size{180, 420}, *this, TableFill::kTopDown);
        auto& panel = Put<NineSlice>(At(820, 0).Anchor(kBottomRight), "rim", Size{620, 415});
        m_title = &panel.Put<Label>(At(310, 385), "", TextStyle(28, {255, 228, 165}));
        m_servers = &panel.Put<ScrollView>(At(10, 1), Size{600, 355});
        m_servers->SetBounces(true);
        ListServers();
    }

    int numberOfCellsInTableView(TableView&) override { return static_cast<int>(m_areas.size()); }
    Size cellSizeForTable(TableView&) override { return {180, 60}; }

    Ref<TableCell> tableCellAtIndex(TableView& table, int index) override {
        const Ref<AreaRow> row = table.SpareCell<AreaRow>();
        // A spare row may have shown another area before, so both the highlight and the name are
        // set every time.
        row->selection.SetVisible(index == m_selected);
        row->name.SetText(m_areas[index].name);
        return row;
    }

    void tableCellTouched(TableView& table, TableCell& cell) override {
        // The selection has to change before Reload, because the rows compare their index with it
        // to place the highlight.
        m_selected = cell.Index();
        table.Reload();
        ListServers();
    }

private:
    struct AreaRow : TableCell {
        // The row owns both children, so these references hold for as long as the row does.
        NineSlice& selection = Put<NineSlice>(At(93, 30), "selection", Size{170, 55});
        Label& name = Put<Label>(At(93, 30), "", TextStyle(26, {255, 228, 165}));
    };

    void ListServers() {
        const Area& area = m_areas[m_selected];
        m_title->SetText(area.name);
        m_servers->RemoveChildren();
        // Two servers share a row of 70 units, and an odd last one needs a row too: 5 servers give
        // 3 rows and 210 units, 20 give 700. The division is in floats so that the half is there
        // to round up.
        m_servers->SetContentSize({600, std::ceil(area.servers.size() / 2.0f) * 70});
        for (size_t i = 0; i < area.servers.size(); ++i) {
            const int server = area.servers[i];
            // Heights count from the bottom, so rows are placed downwards from the content's top.
            // For i = 3 the column is 300 and the row is 1, which is 70 below the top. The half of
            // i is a whole-number division.
            const Vec2 corner{i % 2 * 300.0f, m_servers->ContentSize().height - i / 2 * 70};
            auto& cell = m_servers->Put<Panel>(At(corner).Anchor(kTopLeft), Size{300, 68});
            cell.Put<Label>(At(cell.Middle()), "Server " + std::to_string(server), TextStyle(25));
            // The number is captured by value, since the loop's variable is gone by the time of
            // the tap. The choice is reported before Remove, after which this window may no longer
            // exist.
            cell.OnTap([this, server] {
                m_onChosen(server);
                Remove();
            });
        }
    }

    const std::vector<Area> m_areas;
    const std::function<void(int server)> m_onChosen;
    int m_selected = 0;
    Label* m_title;
    ScrollView* m_servers;
};

constexpr Color kButton{200, 130, 20}, kButtonDown{120, 70, 10}, kSelection{40, 90, 160};
constexpr int kWindow = 1;
// The OK button's centre: a frame 240 high about the middle (480, 320) starts at y 200, and the
// button sits 45 above that.
constexpr Vec2 kOk{480, 245}, kOutside{50, 50};

class WindowsTest : public EngineTest {
protected:
    // Makes one plain picture and a sheet with one frame covering it for every name the windows
    // use. Each has its own colour, so a single pixel tells which is drawn.
    WindowsTest() {
        const std::pair<std::string, Color> frames[] = {{"rim", {30, 40, 70}},
                                                        {"button", kButton},
                                                        {"button_down", kButtonDown},
                                                        {"selection", kSelection},
                                                        {"loading", kWhite}};
        for (const auto& [name, color] : frames) {
            WritePicture(name + ".png", Image(120, 50, color));
            WriteFile(name + ".plist", "<plist><dict><key>frames</key><dict><key>" + name + R"(</key><dict>
                <key>x</key><integer>0</integer> <key>width</key><integer>120</integer>
                <key>y</key><integer>0</integer> <key>height</key><integer>50</integer>
                </dict></dict></dict></plist>)");
            // A non-fatal check, because the fatal ones return from the function and cannot be
            // used in a constructor.
            EXPECT_TRUE(LoadSheet(name + ".plist"));
        }
    }

    TipBox& OpenTip() {
        // The tag is what IsOpen looks for, and both kinds of window carry it.
        auto& box = scene->Put<TipBox>(At(0, 0).Tag(kWindow), "The server does not answer.");
        box.onOk = [this] { ++oks; };
        return box;
    }

    // Area n has the servers from 100 n + 20 down to 100 n + 1.
    void OpenServerChoice() {
        std::vector<Area> areas;
        for (int n = 0; n < 12; ++n) {
            areas.push_back({"Area " + std::to_string(n), {}});
            for (int server = 20; server > 0; --server) areas.back().servers.push_back(100 * n + server);
        }
        scene->Add(create<ServerChoice>(areas, [this](int server) { chosen = server; }), 0, kWindow);
    }

    bool IsOpen() const { return scene->Child(kWindow); }

    int oks = 0;
    int chosen = 0;
};

TEST_F(WindowsTest, ATipBoxIsModalEvenUnderALaterWindowAndClosesFromItsButton) {
    OpenTip().closesOnOutsideTouch = false;
    int tapsBehind = 0;
    // In front of everything in the tree, but the box's fixed priority is asked before any place
    // in the tree.
    scene->Put<Panel>(At(0, 0).Z(1000), ScreenSize()).OnTap([&] { ++tapsBehind; });

    host.Tap(kOutside);
    host.Press(kOk);
    // Read 50 units left of the centre, beside the title but still on the button, which is 120
    // wide.
    EXPECT_EQ(ColorAt(host.Picture(), kOk - Vec2{50, 0}), kButtonDown);
    // A release off the button neither answers nor closes the box.
    host.Lift(kOutside);
    EXPECT_EQ(ColorAt(host.Picture(), kOk - Vec2{50, 0}), kButton);
    EXPECT_TRUE(IsOpen());

    host.Tap(kOk);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(oks, 1);
    EXPECT_EQ(tapsBehind, 0);
    // With the box gone, the same tap reaches the panel.
    host.Tap(kOk);
    EXPECT_EQ(tapsBehind, 1);
}

TEST_F(WindowsTest, TheLoadingSignComesBeforeATipBox) {
    Node& sign = scene->Put<LoadingSign>(At(0, 0));
    OpenTip();
    host.Tap(kOk);
    host.Tap(kOutside);
    EXPECT_TRUE(IsOpen());

    sign.Remove();
    host.Tap(kOutside);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(oks, 0);
}

TEST_F(WindowsTest, OfTwoTipBoxesTheNewerIsAnsweredAndMayChangeTheScene) {
    OpenTip();
    // This replaces the counting callback, so a count above 0 would mean that the older box had
    // been answered.
    OpenTip().onOk = [] { ShowScene(create<Scene>()); };
    const Scene* first = scene.Get();
    // Drops the test's own hold on the scene. Changing scenes inside the handler may then release
    // the old one while the box is still finishing its tap.
    scene = nullptr;
    host.Tap(kOk);
    EXPECT_NE(RunningScene(), first);
    host.Tap(kOk);
    EXPECT_EQ(oks, 0);
}

TEST_F(WindowsTest, ADragScrollsTheServerChoiceAndATapChooses) {
    OpenServerChoice();
    // Twelve rows of 60 need 720 units and the table shows 420, so 300 must be scrolled. This drag
    // covers 360 and the bounce settles during the wait.
    host.Drag({160, 120}, {160, 480});
    host.Drag({700, 100}, {700, 420});
    host.Wait(2);
    // Both drags started on something that answers to taps, and neither may count as one.
    EXPECT_EQ(chosen, 0);

    host.Tap({160, 110});  // the last area
    EXPECT_EQ(ColorAt(host.Picture(), {90, 110}), kSelection);
    host.Tap({700, 110});  // its last server: a list of the same length keeps its place
    // Area 11 lists its servers from 1120 down to 1101. The tap falls in the right column of the
    // bottom row, which holds the last.
    EXPECT_EQ(chosen, 1101);
    EXPECT_FALSE(IsOpen());
}

}  // namespace
