/*
 * Tests the table view through a source that hands out cells on request and notes what it was
 * asked for. Touches come in through the host, and results are read from the places of cells in
 * the world, the source's notes or the taps its buttons report. One group of tests refills the
 * table between press and lift, when the touched button has been replaced by a new one. The last
 * test lets the source reload or remove the table from inside each of its own calls.
 */
#include "engine/scrolling/table_view.h"

#include <string>
#include <vector>

#include "engine/widgets/button.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

// Rows of 300 x 100 in a table from (100, 100) to (400, 400).
class Rows : public Node, public TableSource {
public:
    // The members declared after the table do not exist yet while it is built, so the table must
    // not ask its source for anything before its constructor is done.
    Rows(int rows, TableFill fill) : count(rows), table(Put<TableView>(At(100, 100), Size{300, 300}, *this, fill)) {}

    int numberOfCellsInTableView(TableView&) override {
        Called("count");
        return count;
    }
    Size tableCellSizeForIndex(TableView&, int index) override {
        // Compared with the count of this moment: after the source has shrunk, a table still
        // working with the old number fails here.
        EXPECT_LT(index, count);
        Called("size");
        return {300, index == tallRow ? 150.0f : 100.0f};
    }
    Ref<TableCell> tableCellAtIndex(TableView&, int index) override {
        EXPECT_LT(index, count);
        asked.push_back(index);
        const Ref<TableCell> cell = table.SpareCell();
        // A reused cell still has its tag, so one without a tag is new, and `made` counts the
        // cells that were ever created.
        if (cell->Tag() == kNoTag) cell->SetTag(made++);
        if (fill) fill(*cell, index);
        Called("cell");
        return cell;
    }
    void tableCellTouched(TableView&, TableCell& cell) override {
        Called("touched");
        touched.push_back(cell.Index());
    }
    void scrollViewDidScroll(TableView&) override { Called("scrolled"); }

    void Called(const std::string& call) {
        // Empty unless a test sets it, and no call has an empty name, so normally nothing happens.
        if (call == mischiefIn) mischief(*this);
    }

    int count;
    TableView& table;
    int tallRow = -1;
    int made = 0;
    std::vector<int> asked;
    std::vector<int> touched;
    std::function<void(TableCell&, int)> fill;
    std::string mischiefIn;
    std::function<void(Rows&)> mischief;
};

class TableViewTest : public EngineTest {
protected:
    Rows& Open(int count, TableFill fill = TableFill::kTopDown) {
        return scene->Put<Rows>(At(0, 0).Tag(1), count, fill);
    }
    // Gives the cell's lower edge. The row must have a cell at the time, as CellAt() is null for a
    // row out of view.
    static float BottomOf(const Rows& rows, int index) { return rows.table.CellAt(index)->ToWorld({}).y; }
};

TEST_F(TableViewTest, RowsHangFromTheTopInEitherOrder) {
    for (const TableFill fill : {TableFill::kTopDown, TableFill::kBottomUp}) {
        const bool down = fill == TableFill::kTopDown;
        // Rows of 150 and 100 fill 250 of the 300, and the gap stays at the bottom. From the top
        // down, row 0 takes 250 to 400 and row 1 takes 150 to 250; bottom up, row 1 takes 300 to
        // 400 and row 0 takes 150 to 300. The tap at 120 hits the gap.
        Rows& rows = Open(2, fill);
        rows.tallRow = 0;
        rows.table.Reload();
        EXPECT_EQ(BottomOf(rows, 0), 150 + (down ? 100 : 0));
        EXPECT_EQ(BottomOf(rows, 1), down ? 150 : 300);
        for (const float y : {390.0f, 160.0f, 120.0f}) host.Tap({200, y});
        EXPECT_EQ(rows.touched, (down ? std::vector{0, 1} : std::vector{1, 0}));
    }
}

TEST_F(TableViewTest, TenThousandRowsNeedFourCells) {
    Rows& rows = Open(10000);
    EXPECT_EQ(rows.asked, (std::vector{0, 1, 2}));
    EXPECT_EQ(rows.table.CellAt(3), nullptr);
    // On the way two rows can be cut by the edges, so 300 of height touches up to four rows. At
    // rest three are enough, and the fourth cell is left spare.
    rows.table.ScrollToPercent(100, 1);
    host.Wait(1);
    EXPECT_EQ(BottomOf(rows, 9999), 100);
    EXPECT_EQ(rows.table.ChildCount(), 3u);
    EXPECT_EQ(rows.made, 4);
}

TEST_F(TableViewTest, ReloadingKeepsThePlaceAsFarAsThereAreRows) {
    Rows& rows = Open(20);
    // 20 rows are 2000 high, so the top is at 300 - 2000 = -1700. At -1200 the view is 500 further
    // down and row 5 comes first.
    rows.table.ScrollTo({0, -1200});
    rows.count = 30;
    rows.table.Reload();
    EXPECT_EQ(BottomOf(rows, 5), 300);

    rows.asked.clear();
    // Rows 5 to 7 are in view, so just row 6 needs a new cell; the others, two of which do not
    // exist, must not trouble the source.
    for (const int index : {-1, 4, 6, 99}) rows.table.ReloadRow(index);
    EXPECT_EQ(rows.asked, std::vector{6});

    // Four rows leave 100 to scroll, so the old place is out of reach and the table stops at its
    // end, with row 3 at the bottom.
    rows.count = 4;
    rows.table.Reload();
    EXPECT_EQ(BottomOf(rows, 3), 100);
    rows.count = 0;
    rows.table.Reload();
    EXPECT_EQ(rows.table.ChildCount(), 0u);
}

TEST_F(TableViewTest, ADragIsNoTouchOfACell) {
    Rows& rows = Open(20);
    host.Press({200, 250});
    EXPECT_EQ(rows.table.TouchedCell(), rows.table.CellAt(1));
    // Sideways, where rows as wide as the view cannot scroll, and still the cell loses the touch.
    host.Move({310, 250});
    host.Lift({310, 250});
    EXPECT_EQ(rows.table.TouchedCell(), nullptr);
    host.Drag({200, 150}, {200, 350});
    host.Tap({200, 250});  // stops it
    EXPECT_TRUE(rows.touched.empty());
}

TEST_F(TableViewTest, ADragByAButtonGoesOnWhenItsRowLeavesTheView) {
    Rows& rows = Open(20);
    rows.table.CellAt(0)->Put<Panel>(At(0, 0), Size{300, 100}).SetTouchable(true);
    host.Press({200, 310});
    // The finger travels 312, of which the first 12 are used up before the drag begins. Row 3
    // starts with its lower edge at 0 and so ends at 300, long after the pressed row 0 has left.
    for (const float y : {400.0f, 500.0f, 622.0f}) host.Move({200, y});
    EXPECT_NEAR(BottomOf(rows, 3), 300, 0.01f);
}

// Each row has a name and two buttons, which are new after each refill. The table may be filled again at any moment.
class RefilledTableTest : public TableViewTest {
protected:
    RefilledTableTest() {
        for (int row = 0; row < 20; ++row) names.push_back(std::to_string(row));
        rows.fill = [this](TableCell& cell, int index) {
            // Cells are reused, so the buttons of the former row have to go first. This also means
            // that a press never finds its own button again after a reload.
            cell.RemoveChildren();
            for (const std::string deed : {"refuse ", "agree "}) {
                // Each button is 150 wide, so in the world "refuse" covers x from 100 to 250 and
                // "agree" from 250 to 400.
                auto& button = cell.Put<Button>(At(deed == "agree " ? 225 : 75, 50));
                button.SetTitle(names[index]).SetSize({150, 100});
                // The text is put together now and kept by value, so a later change of the names
                // does not alter what this button reports.
                button.OnTap([this, tap = deed + names[index]] { taps.push_back(tap); });
            }
        };
        table.Reload();
    }

    std::vector<std::string> names;
    std::vector<std::string> taps;
    Rows& rows = Open(20);
    TableView& table = rows.table;
};

TEST_F(RefilledTableTest, ATapGoesOnOnlyOnTheSameButtonOfTheSameRow) {
    const auto same = [] {};
    const auto swapRows = [this] { std::swap(names[17], names[18]); };
    const auto shorten = [this] { --rows.count; };
    // At the bottom, rows 17 to 19 are in view and y = 250 lies in row 18. The changes stay for
    // later cases, so the order matters: "refuse 18" is expected before the names are swapped, and
    // the row is taken away last.
    const struct {
        const char* what;
        Vec2 from, to;
        std::function<void()> change;
        std::vector<std::string> taps;
    } cases[] = {{"nothing has changed", {240, 250}, {230, 255}, same, {"refuse 18"}},
                 {"the finger has moved onto the neighbour", {240, 250}, {260, 250}, same, {}},
                 {"another row stands there", {150, 250}, {150, 250}, swapRows, {}},
                 {"the row has moved away", {150, 250}, {150, 250}, shorten, {}}};
    for (const auto& [what, from, to, change, expected] : cases) {
        SCOPED_TRACE(what);
        table.JumpToBottom();
        taps.clear();
        host.Press(from);
        table.Reload();
        host.Move(to);
        change();
        table.Reload();
        host.Lift(to);
        EXPECT_EQ(taps, expected);
    }
}

TEST_F(RefilledTableTest, ADragGoesOnThroughRefills) {
    for (const bool changes : {false, true}) {
        table.JumpToTop();
        host.Press({150, 150});
        for (const float y : {155.0f, 250.0f, 350.0f, 450.0f}) {
            // Row 2 is the one under the finger at the press, so its button gets another title
            // with each refill.
            if (changes) names[2] += '!';
            table.Reload();
            host.Move({150, y});  // at last outside the table
        }
        // Row 3 started at 0; of the 300 the finger moved, 12 went before the drag began.
        EXPECT_NEAR(BottomOf(rows, 3), 288, 0.01f);
        // Holding still takes the speed out of the drag, so the table does not glide on after the
        // lift and row 3 is still at 350 for the tap below.
        host.Wait(0.3f);
        host.Lift({150, 450});
        EXPECT_FALSE(table.IsDragging());
        EXPECT_TRUE(taps.empty());
    }
    host.Tap({150, 350});
    EXPECT_EQ(taps, std::vector<std::string>{"refuse 3"});
}

TEST_F(TableViewTest, TheSourceMayReloadOrCloseFromAnyCall) {
    const std::function<void(Rows&)> mischiefs[] = {[](Rows& rows) { rows.Remove(); },
                                                    [](Rows& rows) { rows.table.Reload(); },  // each time it is called
                                                    [](Rows& rows) {
                                                        // Cleared first, because Reload() calls the source
                                                        // again and this one is meant to strike once.
                                                        rows.mischiefIn.clear();
                                                        rows.count = 1;
                                                        rows.table.Reload();
                                                    }};
    for (const char* call : {"count", "size", "cell", "touched", "scrolled"}) {
        for (const auto& mischief : mischiefs) {
            SCOPED_TRACE(call);
            Rows& rows = Open(20);
            rows.mischiefIn = call;
            rows.mischief = mischief;
            rows.table.Reload();
            host.Tap({200, 350});
            host.Drag({200, 150}, {200, 350});
            host.Wait(1);
            // Told apart by address, so the order in the array counts. After the first kind `rows`
            // may no longer exist, and just the scene is asked. The second kind has merely to get
            // this far.
            if (&mischief == &mischiefs[0]) {
                EXPECT_EQ(scene->Child(1), nullptr);
            } else if (&mischief == &mischiefs[2]) {
                EXPECT_EQ(rows.table.ChildCount(), 1u);
                EXPECT_EQ(BottomOf(rows, 0), 300);
            }
            scene->RemoveChildren();
        }
    }
}

}  // namespace
