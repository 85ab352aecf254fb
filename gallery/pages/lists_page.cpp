/*
 * Shows three ways to scroll: a grid whose items are placed by hand, a list that is simply
 * appended to, and a table that asks for its rows by index. The table's source keeps the chosen
 * index and hands it to the rows as they are shown, so a change of choice only needs the two
 * affected rows to be loaded again.
 */
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/list_view.h"
#include "engine/scrolling/table_view.h"
#include "gallery/look.h"
#include "gallery/pages.h"

namespace gallery {
namespace {

using namespace engine;

constexpr Size kRowSize{300, 64};

class RankRow : public TableCell {
public:
    RankRow() : TableCell(kRowSize) {}

    // A row may have shown another index before, so everything that depends on the index or the
    // choice is set here.
    void Show(int index, bool chosen) {
        m_ground.SetFrame(chosen ? "g_button_blue.png" : "g_field.png");
        m_head.SetFrame(Numbered("g_portrait_", index, 4));
        m_rank.SetText("Rank " + std::to_string(index + 1));
    }

private:
    // Members are initialized in the order of their declaration, so the ground is put in before
    // the head and the text that stand on it.
    NineSlice& m_ground = Put<NineSlice>(At(Middle()), "g_field.png", Size{kRowSize.width, kRowSize.height - 4});
    Sprite& m_head = Put<Sprite>(At(36, 32).Scale(0.6f));
    Label& m_rank = Put<Label>(At(76, 32).Anchor(kLeft), "", Outlined(22));
};

class Ranking : public Node, private TableSource {
public:
    Ranking() {
        // The base is private, so the conversion has to happen inside this class and not within
        // Put.
        TableSource& source = *this;
        Put<TableView>(At(0, 0), Size{kRowSize.width, 446}, source, TableFill::kTopDown).SetName("ranking");
    }

private:
    int numberOfCellsInTableView(TableView&) override { return 10000; }
    Size cellSizeForTable(TableView&) override { return kRowSize; }

    Ref<TableCell> tableCellAtIndex(TableView& table, int index) override {
        const Ref<RankRow> row = table.SpareCell<RankRow>();
        row->Show(index, index == m_chosen);
        return row;
    }

    void tableCellTouched(TableView& table, TableCell& cell) override {
        // The index is read before the reloads, which may give the cell to another row.
        const int former = std::exchange(m_chosen, cell.Index());
        table.ReloadRow(former);
        table.ReloadRow(m_chosen);
    }

    int m_chosen = 1;
};

Ref<Widget> MakeItem(int index) {
    const auto item = create<ImageView>(Numbered("g_icon_", index, 12));
    item->Put<Sprite>(At(item->Middle()), Numbered("g_rim_", index, 5));
    item->OnTouch([](Widget& widget, TouchPhase, const Touch&) {
        // The widget changes its highlight before it calls the handler, so the shade is right in
        // every phase.
        widget.SetColor(widget.IsHighlighted() ? kPressedShade : kWhite);
    });
    return item;
}

void PutBag(Node& card) {
    constexpr int kColumns = 5;
    constexpr int kRows = 9;
    constexpr float kPitch = 88;
    ScrollView& bag = card.Put<ScrollView>(At(12, 12), Size{kColumns * kPitch, 286});
    bag.SetBounces(true);
    bag.SetContentSize({kColumns * kPitch, kRows * kPitch});
    for (int i = 0; i < kColumns * kRows; ++i) {
        // Heights count from the bottom, so the rows are turned round: item 0 is at (44, 748), at
        // the top left, and item 44 at (396, 44), at the bottom right.
        bag.Add(MakeItem(i), At((i % kColumns + 0.5f) * kPitch, (kRows - i / kColumns - 0.5f) * kPitch));
    }
    // The reference means the scroll view itself, which stands in the same card as the button.
    PutButton(card, {508, 270}, "Top", "g_button_blue.png", {92, 46}).OnTap([&bag] { bag.ScrollToPercent(0, 0.3f); });
    PutButton(card, {508, 216}, "End", "g_button_blue.png", {92, 46}).OnTap([&bag] { bag.ScrollToPercent(100, 0.3f); });
}

void PutShelf(Node& card) {
    ListView& shelf = card.Put<ListView>(At(16, 22), Size{536, 80}, ScrollDirection::kHorizontal);
    shelf.SetBounces(true);
    shelf.SetMargin(16);
    // 7 and 12 have no common factor, so twelve items pass before an icon comes again: the first
    // are 4, 11 and 6.
    for (int i = 0; i < 16; ++i) shelf.Append(MakeItem(i * 7 + 3));
}

}  // namespace

void BuildLists(Node& page) {
    PutBag(PutCard(page, {0, 160, 568, 340}, "Scroll view"));
    PutShelf(PutCard(page, {0, 0, 568, 152}, "List view"));
    PutCard(page, {576, 0, 324, 500}, "Table of 10,000 rows").Put<Ranking>(At(12, 12));
}

}  // namespace gallery
