#pragma once

#include <vector>

#include "engine/scrolling/scroll_view.h"

namespace engine {

class TableView;

// A row of a table. Its lower left is placed at the lower left of the row. When its row leaves the view, it is reused
// for another one.
class TableCell : public Node {
public:
    using Node::Node;

    int Index() const { return m_index; }  // -1 while it shows no row

private:
    friend class TableView;

    int m_index = -1;
};

// Tells a table what to show, and hears what happens to it. Any of these functions may reload or remove the table.
class TableSource {
public:
    virtual int numberOfCellsInTableView(TableView& table) = 0;
    // Override one of the two: the size of all rows, or of each row.
    virtual Size cellSizeForTable(TableView&) { return {}; }
    virtual Size tableCellSizeForIndex(TableView& table, int /*index*/) { return cellSizeForTable(table); }
    // A cell from table.SpareCell, filled for this row. Null leaves the row empty.
    virtual Ref<TableCell> tableCellAtIndex(TableView& table, int index) = 0;

    virtual void tableCellTouched(TableView&, TableCell&) {}  // a tap that no widget in the cell took
    virtual void scrollViewDidScroll(TableView&) {}

protected:
    ~TableSource() = default;
};

enum class TableFill { kBottomUp, kTopDown };  // row 0 is the lowest or the highest

// A vertical, bouncing list that only has cells for the visible rows. It starts at its top; a short list also hangs
// there.
//
// It borrows its source, usually the window around it, and first calls it when it is reloaded or enters the scene.
class TableView : public ScrollView {
public:
    TableView(Size size, TableSource& source, TableFill fill = TableFill::kBottomUp);

    void Reload();              // asks for everything again, and keeps its distance from the top
    void ReloadRow(int index);  // asks for the row's cell again; does nothing for a row without a cell

    // A cell of this kind that no row needs any more, or else a new one made from the arguments.
    template <class T = TableCell, class... Arguments>
    Ref<T> SpareCell(Arguments&&... arguments) {
        for (auto spare = m_spares.rbegin(); spare != m_spares.rend(); ++spare) {
            if (T* cell = dynamic_cast<T*>(spare->Get())) return cell;
        }
        return create<T>(std::forward<Arguments>(arguments)...);
    }

    // Null for a row that currently has no cell, or a cell of another kind.
    template <class T = TableCell>
    T* CellAt(int index) const {
        return dynamic_cast<T*>(FindCell(index));
    }
    // The row on which the current touch began.
    template <class T = TableCell>
    T* TouchedCell() const {
        return IsPressed() ? CellAt<T>(m_touchedRow) : nullptr;
    }

    void onEnter() override;
    void onTouchEnded(Touch& touch) override;

protected:
    void onPressed(const Touch& touch) override;
    void onScrolled() override;
    void onResized() override;
    Ref<Widget> cloneSelf() const override { return nullptr; }  // a source serves only one table
    // What the current touch is meant for. When it reads differently after a reload, the touch is no longer a tap.
    virtual Node& touchedPart(TableCell& row) const { return row; }

private:
    class Tap;
    class Visit;

    // Places count the rows from the top, whichever way they are filled.
    int RowCount() const { return static_cast<int>(m_depths.size()) - 1; }
    int Turned(int rowOrPlace) const;
    int PlaceAt(float contentY) const;
    TableCell* FindCell(int index) const;

    void Refresh();
    void Measure(const Visit& visit);
    void ShowRowsInView(const Visit& visit);
    void Show(const Ref<TableCell>& cell, int index);
    void Retire(TableCell& cell);

    TableSource& m_source;
    const TableFill m_fill;
    // the distance from the top to the start of each place, and to the end of the last one
    std::vector<float> m_depths{0};
    std::vector<Ref<TableCell>> m_cells;
    std::vector<Ref<TableCell>> m_spares;
    std::vector<int> m_staleRows;
    int m_touchedRow = -1;
    int m_touchingFinger = 0;
    bool m_needsReload = true;
    bool m_needsRefresh = false;
    bool m_refreshing = false;
};

}  // namespace engine
