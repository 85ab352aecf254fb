#include "engine/scrolling/table_view.h"

#include <algorithm>
#include <utility>

#include "engine/input/touch_dispatcher.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text.h"
#include "qo_lib/log.h"

namespace engine {

namespace {

constexpr int kMostPasses = 8;      // stops the loop of a source that reloads each time it is asked
constexpr size_t kMostSpares = 64;  // for a source that never reuses cells

template <class List, class Value>
void Erase(List& list, const Value& value) {
    list.erase(std::remove(list.begin(), list.end(), value), list.end());
}

using Nodes = std::vector<Ref<Node>>;

void Gather(const Ref<Node>& node, Nodes& nodes) {
    nodes.push_back(node);
    for (const Ref<Node>& child : node->Children()) Gather(child, nodes);
}

// All that can be read there: also numbers, which may be a price or belong to a name.
std::string WordsOn(const Nodes& part) {
    std::string words;
    for (const Ref<Node>& node : part) {
        if (const auto* label = dynamic_cast<const Label*>(node.Get())) words += label->GetText();
        if (const auto* text = dynamic_cast<const Text*>(node.Get())) words += text->GetText();
        if (const auto* button = dynamic_cast<const Button*>(node.Get())) words += button->GetTitle();
        words += '\n';
    }
    return words;
}

}  // namespace

// A tap on a row that is perhaps filled again before the finger is lifted. It goes on if the touched part still reads
// the same, and only on the button that replaces the pressed one: the finger may have moved onto another.
class TableView::Tap {
public:
    explicit Tap(TableView& table) : m_table(table), m_finger(table.m_touchingFinger), m_isOn(table.IsTap()) {
        if (!m_isOn) return;
        m_part = TouchedPart();
        m_words = WordsOn(m_part);
        m_pressed = TouchDispatcher::Get().HoldersOf(m_finger);
    }

    void GoOn() const {
        if (!m_isOn) return;
        const Nodes part = TouchedPart();
        if (part.size() != m_part.size() || WordsOn(part) != m_words) {
            m_table.m_touchedRow = -1;
            return;
        }
        Nodes successors;
        for (size_t i = 0; i < part.size(); ++i) {
            const bool wasPressed = std::find(m_pressed.begin(), m_pressed.end(), m_part[i]) != m_pressed.end();
            if (wasPressed) successors.push_back(part[i]);
        }
        TouchDispatcher::Get().AskAgain(successors, m_finger);
    }

private:
    Nodes TouchedPart() const {
        Nodes nodes;
        if (TableCell* row = m_table.FindCell(m_table.m_touchedRow)) Gather(&m_table.touchedPart(*row), nodes);
        return nodes;
    }

    TableView& m_table;
    const int m_finger;
    const bool m_isOn;
    Nodes m_part;
    std::string m_words;
    Nodes m_pressed;
};

// Protects a series of calls to the source: keeps the table, and a source that is a node, alive until the end.
class TableView::Visit {
public:
    explicit Visit(TableView& table)
        : m_table(&table), m_source(dynamic_cast<Counted*>(&table.m_source)), m_wasRunning(table.IsRunning()) {}

    bool TableHasLeft() const { return m_wasRunning && !m_table->IsRunning(); }
    bool GoesOn() const { return !TableHasLeft() && !m_table->m_needsReload; }

private:
    const Ref<TableView> m_table;
    const Ref<Counted> m_source;
    const bool m_wasRunning;
};

TableView::TableView(Size size, TableSource& source, TableFill fill)
    : ScrollView(size), m_source(source), m_fill(fill) {
    SetBounces(true);
}

void TableView::Reload() {
    m_needsReload = true;
    Refresh();
}

void TableView::ReloadRow(int index) {
    if (!FindCell(index)) return;
    m_staleRows.push_back(index);
    Refresh();
}

void TableView::onEnter() {
    ScrollView::onEnter();
    Refresh();
}

void TableView::onTouchEnded(Touch& touch) {
    const Visit visit(*this);
    const auto placeOf = [this](Vec2 point) { return PlaceAt(Content().ToLocal(point).y); };
    const bool tapped = IsTap() && IsTouchable() && IsHit(touch.point) && placeOf(touch.start) == placeOf(touch.point);
    ScrollView::onTouchEnded(touch);
    if (!tapped || visit.TableHasLeft()) return;
    if (const Ref<TableCell> cell = FindCell(m_touchedRow)) m_source.tableCellTouched(*this, *cell);
}

void TableView::onPressed(const Touch& touch) {
    const int place = PlaceAt(Content().ToLocal(touch.point).y);
    m_touchedRow = place >= 0 && place < RowCount() ? Turned(place) : -1;
    m_touchingFinger = touch.finger;
}

void TableView::onScrolled() {
    const Visit visit(*this);
    Refresh();
    if (!visit.TableHasLeft()) m_source.scrollViewDidScroll(*this);
}

void TableView::onResized() {
    ScrollView::onResized();
    if (!m_needsReload) Reload();
}

int TableView::Turned(int rowOrPlace) const {
    return m_fill == TableFill::kTopDown ? rowOrPlace : RowCount() - 1 - rowOrPlace;
}

// -1 above all rows, and the number of rows below them.
int TableView::PlaceAt(float contentY) const {
    const auto next = std::upper_bound(m_depths.begin(), m_depths.end(), ContentSize().height - contentY);
    return static_cast<int>(next - m_depths.begin()) - 1;
}

TableCell* TableView::FindCell(int index) const {
    for (const Ref<TableCell>& cell : m_cells) {
        if (cell->m_index == index) return cell.Get();
    }
    return nullptr;
}

// A reload that the source or the cells request during a pass is only noted, and done in the next pass.
void TableView::Refresh() {
    m_needsRefresh = true;
    if (m_refreshing) return;
    const Visit visit(*this);
    const Tap tap(*this);
    m_refreshing = true;
    for (int pass = 0; m_needsRefresh && !visit.TableHasLeft(); ++pass) {
        if (pass == kMostPasses) {
            qo_lib::qoLog().Error("a table's source reloads it each time it is asked");
            break;
        }
        m_needsRefresh = false;
        if (std::exchange(m_needsReload, false)) Measure(visit);
        if (visit.GoesOn()) ShowRowsInView(visit);
    }
    if (m_spares.size() > kMostSpares) m_spares.resize(kMostSpares);
    m_refreshing = false;

    if (!visit.TableHasLeft()) tap.GoOn();
}

void TableView::Measure(const Visit& visit) {
    while (!m_cells.empty()) Retire(*m_cells.back());
    m_staleRows.clear();

    const int count = visit.GoesOn() ? m_source.numberOfCellsInTableView(*this) : 0;
    m_depths.assign(1, 0);
    for (int place = 0; place < count && visit.GoesOn(); ++place) {
        const int index = m_fill == TableFill::kTopDown ? place : count - 1 - place;
        const float height = m_source.tableCellSizeForIndex(*this, index).height;
        m_depths.push_back(m_depths.back() + std::max(0.0f, height));
    }
    if (visit.GoesOn()) {
        SetContentSizeInPlace({0, m_depths.back()});
    } else {
        m_needsReload = true;
    }
}

void TableView::ShowRowsInView(const Visit& visit) {
    const float bottom = -Offset().y;
    const int first = std::max(0, PlaceAt(bottom + Height()));
    int last = std::min(RowCount() - 1, PlaceAt(bottom));
    if (last >= 0 && m_depths[last] >= ContentSize().height - bottom) --last;  // it begins where the view ends

    for (const int index : std::exchange(m_staleRows, {})) {
        if (TableCell* cell = FindCell(index)) Retire(*cell);
    }
    for (size_t i = m_cells.size(); i-- > 0;) {
        const int place = Turned(m_cells[i]->m_index);
        // The touched cell stays, so that a widget in it keeps its touch.
        if ((place < first || place > last) && m_cells[i] != TouchedCell()) Retire(*m_cells[i]);
    }
    for (int place = first; place <= last && visit.GoesOn(); ++place) {
        const int index = Turned(place);
        if (FindCell(index) || m_depths[place] == m_depths[place + 1]) continue;
        if (const Ref<TableCell> cell = m_source.tableCellAtIndex(*this, index)) Show(cell, index);
    }
}

void TableView::Show(const Ref<TableCell>& cell, int index) {
    Erase(m_spares, cell);
    Erase(m_cells, cell);
    m_cells.push_back(cell);
    cell->m_index = index;
    Add(cell, At(0, ContentSize().height - m_depths[Turned(index) + 1]).Anchor(kBottomLeft));
}

void TableView::Retire(TableCell& cell) {
    const Ref<TableCell> spare(&cell);
    Erase(m_cells, spare);
    m_spares.push_back(spare);
    cell.m_index = -1;
    cell.Detach();
}

}  // namespace engine
