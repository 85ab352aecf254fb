/*
 * Tests the scrolling grid: which cell a touch counts for, and what survives when the list is
 * refilled. Cells are copies of one sample, filled by a function that sets the text and the
 * button's handler for an index. Taps on cells and on buttons are collected in two lists, and the
 * tests compare these with the expected indices. An index is the row times three plus the column,
 * counted from the first row in view when the list is at its top.
 */
#include "client/ui/framework/grid_list.h"

#include "client/ui/framework/shown_texts.h"
#include "client/ui/framework/ui_constants.h"
#include "engine/pictures/sheets.h"
#include "engine/widgets/button.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

// Three columns of cells of 200 x 50, four rows in view, the top left at (100, 400).
class GridListTest : public EngineTest {
protected:
    // The fill function reads name and used at the moment a cell is filled, so a test changes them
    // and then calls Refill to alter the texts. The handlers note the index before they run
    // afterTap, because afterTap may remove the very cell that was tapped.
    GridListTest() {
        sample->SetSize({190, 50});
        sample->Put<Text>(At(40, 25).Tag(1));
        sample->Put<Button>(At(150, 25).Tag(2), "button_47.png");
        const auto fill = [this](CWidgets& cell, int index) {
            cell.Replace(1, create<Text>((index == used ? "one less of " : name) + std::to_string(index)));
            cell.OnTap(2, [this, index] { bought.push_back(index), afterTap(); });
        };
        grid = &scene->Put<CGridList>(At(100, 400).Anchor(kTopLeft), Size{600, 200}, sample, fill);
        grid->onCellTapped = [this](int index) { tapped.push_back(index), afterTap(); };
        grid->Refill(2000);
    }

    // Gives the middle of a cell's text. The y axis points up: row 0 lies at 400 - 25 = 375, and
    // column 0 at 100 + 40 = 140. The button is 110 further right, at 250.
    static Vec2 On(int row, int column) { return {140.f + 200 * column, 375.f - 50 * row}; }
    static Vec2 OnButton(int row, int column) { return On(row, column) + Vec2{110, 0}; }

    // Declared before the sample and so destroyed after it, which keeps the sheet held while the
    // sample exists.
    const SheetHold sheet{kCommonSheet};
    const Ref<Widget> sample = create<Widget>();
    CGridList* grid = nullptr;
    std::function<void()> afterTap = [] {};
    std::string name;
    // No index is -1, so at first no cell gets the special text.
    int used = -1;
    std::vector<int> tapped, bought;
};

TEST_F(GridListTest, ATapCountsOnACellInViewAndNotAfterADrag) {
    host.Tap(On(1, 2));
    host.Tap(OnButton(3, 0));
    // This drag scrolls the list, so it buys nothing, and cell 0 is gone from view afterwards. The
    // wait lets the list come to rest.
    host.Drag(OnButton(3, 1), OnButton(0, 1));
    host.Wait(3);
    host.Drag(On(1, 0), On(1, 1));
    EXPECT_FALSE(grid->CellAt(0));

    grid->ScrollTo({0, grid->SmallestOffset().y + 25});  // half of the fifth row is cut off
    // The fifth row now reaches from 225 down to 175, and the view ends at 200. The point lies at
    // 190, on the cell but outside the view, so neither tap counts.
    host.Tap(OnButton(4, 0) + Vec2{0, 15});
    host.Tap(On(4, 0) + Vec2{0, 15});

    grid->Refill(4);
    // With four cells the second row holds just index 3; the other two taps hit empty places.
    host.Tap(On(1, 0));
    host.Tap(On(1, 1));
    host.Tap(On(2, 0));
    EXPECT_EQ(tapped, (std::vector<int>{5, 3}));
    EXPECT_EQ(bought, std::vector<int>{9});
}

// Sideways there is nothing to scroll, and neither is there in a short list.
TEST_F(GridListTest, AFingerMayDriftWhereNothingScrolls) {
    // 90 to the side stays within cell 4, so it counts. The 20 upwards in the next line scroll the
    // long list and don't.
    host.Drag(On(1, 1), On(1, 1) + Vec2{90, 5});
    host.Drag(On(1, 1), On(1, 1) + Vec2{0, 20});
    EXPECT_EQ(tapped, std::vector<int>{4});
    host.Wait(3);
    // Twelve cells fill the four rows exactly, so nothing scrolls, and 20 upwards within the row
    // are now a tap.
    grid->Refill(12);
    host.Drag(On(1, 1), On(1, 1) + Vec2{0, 20});
    host.Drag(On(1, 1), On(1, 1) + Vec2{0, 40});  // onto another row
    host.Drag(On(1, 1), On(1, 1) - Vec2{70, 0});  // onto another column
    host.Drag(OnButton(1, 1), OnButton(1, 1) + Vec2{5, 13});
    EXPECT_EQ(tapped, (std::vector<int>{4, 4}));
    EXPECT_EQ(bought, std::vector<int>{4});
}

// The servers may tell of a change at any moment.
TEST_F(GridListTest, ATapOutlivesARefillUnlessItsCellReadsDifferently) {
    for (const Vec2 point : {On(1, 1), OnButton(1, 1)}) {
        host.Press(point);
        // The number of cells changes, but cell 4 reads the same, so the touch goes on.
        grid->Refill(1999);
        host.Move(point + Vec2{1, 1});
        host.Lift(point);
    }
    EXPECT_EQ(tapped, std::vector<int>{4});
    EXPECT_EQ(bought, std::vector<int>{4});

    for (const Vec2 point : {On(1, 1), OnButton(1, 1)}) {
        host.Press(point);
        name += "1";  // another price, or another player
        grid->Refill(1999);
        host.Lift(point);
    }
    EXPECT_EQ(tapped.size(), 1u);
    EXPECT_EQ(bought.size(), 1u);

    for (const Vec2 point : {On(1, 1), OnButton(1, 1)}) {
        host.Press(point);
        // The first round marks cell 3 and the second cell 5. Cell 4 between them keeps its text,
        // so both taps count.
        used = used == 3 ? 5 : 3;  // its neighbours
        grid->Refill(1999);
        host.Lift(point);
    }
    EXPECT_EQ(tapped.size(), 2u);
    EXPECT_EQ(bought.size(), 2u);
}

TEST_F(GridListTest, ItScrollsToACellAndKeepsItsPlaceWithFreshCellsOnly) {
    // 1000 is in row 333, column 1. Coming in at the bottom puts it in the fourth row, where the
    // tap finds it.
    grid->ScrollToCell(1000);  // comes in at the bottom
    host.Tap(On(3, 1));
    grid->ScrollToCell(995);  // is in view
    grid->Refill(1500);
    host.Tap(On(3, 1));
    // Four rows of three, so no cells from before the refill are left over.
    EXPECT_EQ(ShownTexts(*grid).size(), 12u);

    grid->ScrollToCell(30);  // comes in at the top
    // The last index is 1499, so this does nothing, and cell 30 stays at the top.
    grid->ScrollToCell(1500);
    host.Tap(On(0, 0));
    EXPECT_EQ(tapped, (std::vector<int>{1000, 1000, 30}));
    EXPECT_EQ(ShownTexts(*grid->CellAt(31)).at(0).text, "31");

    grid->Refill(0);
    EXPECT_TRUE(ShownTexts(*grid).empty());
}

TEST_F(GridListTest, AHandlerMayRefillOrRemoveItsOwnList) {
    for (const Vec2 point : {On(3, 2), OnButton(3, 2)}) {
        grid->Refill(12);
        // The handler refills the list from 12 to 3 while cell 11 is still being handled, which
        // removes that cell.
        afterTap = [this] { grid->Refill(3); };
        host.Tap(point);
        EXPECT_EQ(ShownTexts(*grid).size(), 3u);
    }
    afterTap = [this] { grid->Refill(0), grid->Remove(); };
    host.Tap(On(0, 1));
    // Further frames would show anything that still refers to the removed grid.
    host.Frames();
    EXPECT_EQ(tapped, (std::vector<int>{11, 1}));
    EXPECT_EQ(bought, std::vector<int>{11});
}

TEST_F(GridListTest, ACellIsItsSampleWithFittedTitlesAndNoOtherTags) {
    // The title is fitted on the sample before the refill, and the cells must take over the fitted
    // width and not just the words.
    FitWidth(sample->Find<Button>(2)->SetTitle("A title that is too long").Title(), 40);
    grid->Refill(3);
    EXPECT_NEAR(grid->CellAt(2)->Find<Button>(2)->Title().Box().width, 40, 0.1);
    // A search by tag from the grid must reach the first cell's button, so nothing the grid adds
    // itself may carry the tag 2 ahead of it.
    EXPECT_EQ(grid->Find(2), grid->CellAt(0)->Find(2));
}

}  // namespace
