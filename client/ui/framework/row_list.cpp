/*
 * Shows a list as a table whose rows are clones of one sample widget. The list is its own table
 * source: Refill stores the count and reloads, and the table then asks for its cells, which the
 * filler completes.
 */
#include "client/ui/framework/row_list.h"

#include "engine/base/callback.h"

using namespace engine;

CRowList::CRowList(Size size, Ref<Widget> sample, Filler fill)
    : TableView(size, *this, TableFill::kTopDown), m_sample(std::move(sample)), m_fill(std::move(fill)) {
}

CRowList* CRowList::InPlaceOf(Node& panel, Widget& sample, Filler fill) {
    // Holds the sample while it leaves its parent; the list then keeps it for cloning.
    const Ref<Widget> kept(&sample);
    sample.Remove();
    return panel.Add(create<CRowList>(panel.GetSize(), kept, std::move(fill)), At(0, 0).Anchor(kBottomLeft));
}

void CRowList::Refill(size_t count) {
    m_count = static_cast<int>(count);
    Reload();
}

Ref<TableCell> CRowList::tableCellAtIndex(TableView&, int index) {
    if (index >= m_count) return nullptr;
    const Ref<TableCell> cell = SpareCell(m_sample->GetSize());
    // A reused cell still has its copy, so only a new one needs a clone.
    if (cell->ChildCount() == 0) {
        if (Widget* copy = cell->Add(m_sample->Clone(), At(0, 0).Anchor(kBottomLeft))) copy->SetVisible(true);
    }
    CWidgets row(cell.Get());
    m_fill(row, index);
    return cell;
}

void CRowList::tableCellTouched(TableView&, TableCell& cell) {
    CallCopy(onRowTapped, cell.Index());
}
