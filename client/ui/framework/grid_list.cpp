/*
 * Maps entry numbers to rows and columns of a table view, and back. Refill sets the count and
 * reloads, and the table then gets its rows from tableCellAtIndex. A tap goes the other way:
 * onPressed and onTouchEnded note two points, from which tableCellTouched works out the entry.
 */
#include "client/ui/framework/grid_list.h"

#include <algorithm>

#include "engine/base/callback.h"

using namespace engine;

// The table's cells are the grid's rows. A row holds a slot for each entry, and the slot holds the copy: so the filler
// may give that any tag, place or scale. A slot has no tag, or a search for the layout's own would find it.

CGridList::CGridList(Size size, Ref<Widget> sample, Filler fill)
    : TableView(size, *this, TableFill::kTopDown), m_sample(std::move(sample)), m_fill(std::move(fill)) {
}

CGridList* CGridList::InPlaceOf(Node& panel, Widget& sample, Filler fill) {
    // Held first, since the layout may have the only other reference to the sample.
    const Ref<Widget> kept(&sample);
    sample.Remove();
    return panel.Add(create<CGridList>(panel.GetSize(), kept, std::move(fill)), At(0, 0).Anchor(kBottomLeft));
}

void CGridList::Refill(size_t count) {
    m_count = static_cast<int>(count);
    Reload();
}

void CGridList::ScrollToCell(int index) {
    if (index < 0 || index >= m_count) return;
    // The offset moves just far enough to show the row whole. With content 1000 high, a view of
    // 300 and one column of cells 100 high, cell 2 has its top at 800, so the offset must lie
    // between -700 and -500.
    const float top = ContentSize().height - index / Columns() * m_sample->Height();
    const float showsItsBottom = std::max(Offset().y, m_sample->Height() - top);
    ScrollTo({0, std::min(showsItsBottom, Height() - top)});
}

Node* CGridList::CellAt(int index) const {
    const TableCell* row = index >= 0 ? TableView::CellAt(index / Columns()) : nullptr;
    const size_t column = index % Columns();
    return row && column < row->ChildCount() ? row->Children()[column].Get() : nullptr;
}

int CGridList::Columns() const {
    // A width of 500 and a sample of 120 give 4 columns. Never less than 1, because other methods
    // divide by it.
    return m_sample->Width() >= 1 ? std::max(1, static_cast<int>(Width() / m_sample->Width())) : 1;
}

Ref<TableCell> CGridList::tableCellAtIndex(TableView&, int rowIndex) {
    const Ref<TableCell> row = SpareCell();
    row->RemoveChildren();
    const int columns = Columns();
    const Size share{Width() / columns, m_sample->Height()};
    // The last row may stay short: 10 entries in 4 columns leave it with slots for 8 and 9 only.
    for (int column = 0; column < columns && rowIndex * columns + column < m_count; ++column) {
        Node& slot = row->Put<Node>(At(column * share.width, 0), share);
        if (Widget* copy = slot.Add(m_sample->Clone(), At(slot.Middle()).Anchor(kMiddle))) copy->SetVisible(true);
        CWidgets cell(&slot);
        m_fill(cell, rowIndex * columns + column);
    }
    return row;
}

void CGridList::onPressed(const Touch& touch) {
    TableView::onPressed(touch);
    m_pressedAt = touch.point;
}

void CGridList::onTouchEnded(Touch& touch) {
    // Noted before the base class acts, because tableCellTouched reads it.
    m_liftedAt = touch.point;
    TableView::onTouchEnded(touch);
}

Node& CGridList::touchedPart(TableCell& row) const {
    Node* cell = CellAt(row.Index() * Columns() + ColumnAt(m_pressedAt));
    return cell ? *cell : row;
}

int CGridList::ColumnAt(Vec2 world) const {
    // A touch right on the right edge would otherwise give one column too many.
    return std::min(static_cast<int>(ToLocal(world).x / Width() * Columns()), Columns() - 1);
}

void CGridList::tableCellTouched(TableView&, TableCell& row) {
    const int column = ColumnAt(m_pressedAt);
    const int index = row.Index() * Columns() + column;
    if (column == ColumnAt(m_liftedAt) && CellAt(index)) CallCopy(onCellTapped, index);
}
