#pragma once

#include <functional>

#include "client/ui/framework/widgets.h"
#include "engine/scrolling/table_view.h"

// A list of any length whose rows are copies of one sample. Only the rows in view exist, and each is filled anew when
// it comes to show another entry: so the filler sets everything that differs, the buttons' actions too.
//
//     m_list = CRowList::InPlaceOf(Get(kList), Get(kSampleRow), [this](CWidgets& row, int index) {
//         row.SetText(kTitle, m_mails[index].title);
//     });
//     m_list->onRowTapped = [this](int index) { Read(m_mails[index].id); };
//     m_list->Refill(m_mails.size());                   // after every change of what it shows
class CRowList : private engine::TableSource, public engine::TableView {
public:
    using Filler = std::function<void(CWidgets& row, int index)>;

    CRowList(engine::Size size, engine::Ref<engine::Widget> sample, Filler fill);
    // Fills a layout's empty panel, and takes the sample out of the layout.
    static CRowList* InPlaceOf(engine::Node& panel, engine::Widget& sample, Filler fill);

    void Refill(size_t count);  // stays where it is scrolled to, as far as it can

    std::function<void(int index)> onRowTapped;  // beside the row's own buttons

private:
    int numberOfCellsInTableView(TableView&) override { return m_count; }
    engine::Size cellSizeForTable(TableView&) override { return m_sample->GetSize(); }
    engine::Ref<engine::TableCell> tableCellAtIndex(TableView&, int index) override;
    void tableCellTouched(TableView&, engine::TableCell& cell) override;

    const engine::Ref<engine::Widget> m_sample;
    const Filler m_fill;
    int m_count = 0;
};
