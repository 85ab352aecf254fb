#pragma once

#include <vector>

#include "engine/scrolling/scroll_view.h"

namespace engine {

class TableView;

// A row of a table; its lower left is put at the row's. When its row leaves the view it serves another.
class TableCell : public Node {
public:
    using Node::Node;

    int Index() const { return m_index; }  // -1 while it shows no row

private:
    friend class TableView;

    int m_index = -1;
};

// Tells a table what it shows, and hears what happens to it. Any of these may reload or remove the table.
class TableSource {
public:
    virtual int numberOfCellsInTableView(TableView& table) = 0;
    // One of the two: the size of all rows, or of each.
    virtual Size cellSizeForTable(TableView&) { return {}; }
    virtual Size tableCellSizeForIndex(TableView& table, int /*index*/) { return cellSizeForTable(table); }
    // A cell from table.SpareCell, filled for this row; null leaves the row empty.
    virtual Ref<TableCell> tableCellAtIndex(TableView& table, int index) = 0;

    virtual void tableCellTouched(TableView&, TableCell&) {}  // a tap that no widget in the cell took
    virtual void scrollViewDidScroll(TableView&) {}

protected:
    ~TableSource() = default;
};

enum class TableFill { kBottomUp, kTopDown };  // row 0 is the lowest, or the highest

// A vertical, bouncing list that has cells only for the rows in view. It starts at its top, where a few rows hang too.
//
// It borrows its source, usually the window around it, and first asks it when it is reloaded or enters the scene.
class TableView : public ScrollView {
public:
    TableView(Size size, TableSource& source, TableFill fill = TableFill::kBottomUp);

    void Reload();              // asks for everything anew, and keeps its distance from the top
    void ReloadRow(int index);  // asks for its cell anew; nothing for a row that has none

    // A cell of this kind that no row needs any more, or else a new one from the arguments.
    template <class T = TableCell, class... Arguments>
    Ref<T> SpareCell(Arguments&&... arguments) {
        for (auto spare = m_spares.rbegin(); spare != m_spares.rend(); ++spare) {
            if (T* cell = dynamic_cast<T*>(spare->Get())) return cell;
        }
        return create<T>(std::forward<Arguments>(arguments)...);
    }

    // Null for a row that has no cell now, or one of another kind.
    template <class T = TableCell>
    T* CellAt(int index) const {
        return dynamic_cast<T*>(FindCell(index));
    }
    // Of the row on which the touch under way began.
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
    Ref<Widget> cloneSelf() const override { return nullptr; }  // a source serves one table

private:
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
    std::vector<float> m_depths{0};  // how far below the top each place begins, and the last one ends
    std::vector<Ref<TableCell>> m_cells;
    std::vector<Ref<TableCell>> m_spares;
    std::vector<int> m_staleRows;
    int m_touchedRow = -1;
    bool m_needsReload = true;
    bool m_needsRefresh = false;
    bool m_refreshing = false;
};

}  // namespace engine
