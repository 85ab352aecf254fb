#pragma once

#include <functional>

#include "client/ui/framework/widgets.h"
#include "engine/scrolling/table_view.h"

// A list or a grid of any length, whose cells are copies of one sample. Only the visible cells exist.
//
//     m_grid = CGridList::InPlaceOf(Get(kGrid), Get(kSampleCell), [this](CWidgets& cell, int index) {
//         cell.SetText(kName, RewardName(m_rewards[index].code));
//         cell.Replace(kIcon, CreateRewardIcon(m_rewards[index]));
//     });
//     m_grid->onCellTapped = [this](int index) { Choose(m_rewards[index].code); };
//     m_grid->Refill(m_rewards.size());                 // after every change of its content
//
// The layout defines the look: the sample's size includes its gaps, and as many columns as fit share the width. The
// function that fills a cell gets a new copy each time, and is called whenever a cell becomes visible. So a cell must
// not keep any state, and the data that the function reads must only change together with a Refill.
class CGridList : private engine::TableSource, public engine::TableView {
public:
    using Filler = std::function<void(CWidgets& cell, int index)>;

    CGridList(engine::Size size, engine::Ref<engine::Widget> sample, Filler fill);
    // Fills a layout's empty panel, and takes the sample out of the layout.
    static CGridList* InPlaceOf(engine::Node& panel, engine::Widget& sample, Filler fill);

    void Refill(size_t count);     // keeps its scroll position as far as possible; use JumpToTop for a new subject
    void ScrollToCell(int index);  // at once, and no further than it takes to show it whole
    engine::Node* CellAt(int index) const;  // null for one that is out of view; not to be kept

    // For a tap that none of the cell's own buttons took. A drag isn't a tap, and may begin anywhere.
    std::function<void(int index)> onCellTapped;

private:
    using TableView::Reload;
    using TableView::ReloadRow;

    int Columns() const;

    int numberOfCellsInTableView(TableView&) override { return (m_count + Columns() - 1) / Columns(); }
    engine::Size cellSizeForTable(TableView&) override { return {Width(), m_sample->Height()}; }
    engine::Ref<engine::TableCell> tableCellAtIndex(TableView&, int rowIndex) override;
    void tableCellTouched(TableView&, engine::TableCell& row) override;
    void onPressed(const engine::Touch& touch) override;
    void onTouchEnded(engine::Touch& touch) override;
    engine::Node& touchedPart(engine::TableCell& row) const override;
    int ColumnAt(engine::Vec2 world) const;

    const engine::Ref<engine::Widget> m_sample;
    const Filler m_fill;
    int m_count = 0;
    engine::Vec2 m_pressedAt, m_liftedAt;  // in the world
};
