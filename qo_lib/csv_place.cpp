#include "qo_lib/csv_place.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <cstring>

#include "qo_lib/csv.h"
#include "qo_lib/log.h"

namespace qo_lib {
namespace {

// A cell that was asked for by its column.
struct Cell {
    const QoCsv* table = nullptr;
    const QoCsvLine* line = nullptr;
    int field = 0;
};
thread_local Cell g_cell;       // the last one
thread_local Cell g_wrongCell;  // the last one with a mistake, which is logged once however often it is read
thread_local std::vector<std::string> g_mistakes;  // their places

// Whether the cell contains the text, alone or as an item of a list.
bool Holds(const Cell& cell, const char* text) {
    const bool exists = cell.table && cell.field >= 0 && cell.field < cell.line->Size();
    return exists && std::strstr((*cell.line)[cell.field].Str(), text);
}

std::string Print(const char* format, va_list arguments) {
    char text[1024];
    std::vsnprintf(text, sizeof text, format, arguments);
    return text;
}

// A spreadsheet that sorts the whole table puts the titles, which begin with a letter, below the numbers.
bool HasNumbersAboveTitles(const QoCsv& table, int field) {
    for (int line = 0; line < table.TitleLine(); ++line) {
        if (table[line].Size() != table[table.TitleLine()].Size()) continue;  // a heading
        const std::string_view cell = table[line][field].Str();
        if (!cell.empty() && cell.find_first_not_of("0123456789") == cell.npos) return true;
    }
    return false;
}

bool HasRowsBelowTitles(const QoCsv& table, int field) {
    for (int line = table.TitleLine() + 1; line < table.Size(); ++line) {
        if (field < table[line].Size() && *table[line][field].Str()) return true;
    }
    return false;
}

}  // namespace

const QoCsvValue& QoCsvLine::operator[](std::string_view column) const {
    return m_table->Ask(*this, column);
}

const QoCsvValue& QoCsv::Ask(const QoCsvLine& line, std::string_view column) const {
    static const QoCsvValue none;
    const int field = FindColumn(column);
    g_cell = {this, &line, field};
    if (field < 0) {
        const bool isKnown = std::find(m_missing.begin(), m_missing.end(), column) != m_missing.end();
        if (!isKnown) m_missing.emplace_back(column);
        return none;
    }
    if (static_cast<size_t>(field) < m_asked.size()) m_asked[static_cast<size_t>(field)] = true;
    return field < line.Size() ? line[field] : none;
}

void QoCsv::ForgetCell() const {
    if (g_cell.table == this) g_cell = {};
    if (g_wrongCell.table == this) g_wrongCell = {};
}

bool QoCsv::HasSemicolons() const {
    return Size() > 0 && m_lines[0].Size() == 1 && std::strchr(m_lines[0][0].Str(), ';');
}

bool QoCsv::FindTitles(const char* column) {
    if (!SetTitleLine(FindLineByStr(column))) {
        LogMistake(PlaceOf(0), "there is no column %s%s", column,
                   HasSemicolons() ? "; commas must separate the cells, not semicolons" : "");
        return false;
    }
    const int key = FindColumn(column);
    if (HasNumbersAboveTitles(*this, key)) {
        LogMistake(PlaceOf(m_titleLine), "the titles of the columns must stand above all rows");
        if (!HasRowsBelowTitles(*this, key)) return false;  // otherwise it may be a line that numbers the columns
    }
    const int columns = m_lines[static_cast<size_t>(m_titleLine)].Size();
    for (int line = m_titleLine + 1; line < Size(); ++line) {
        const int cells = m_lines[static_cast<size_t>(line)].Size();
        const bool isBlank = cells == 1 && !*m_lines[static_cast<size_t>(line)][0].Str();
        if (cells == columns || isBlank) continue;
        LogMistake(PlaceOf(line), "there are %d cells for %d columns; %s", cells, columns,
                   cells < columns ? "the file may be cut" : "a cell with a comma needs quotes");
    }
    return true;
}

std::vector<std::string> QoCsv::UnreadColumns() const {
    std::vector<std::string> unread;
    for (size_t i = 0; i < m_asked.size(); ++i) {
        const char* name = m_lines[static_cast<size_t>(m_titleLine)][static_cast<int>(i)].Str();
        if (!m_asked[i] && *name) unread.emplace_back(name);
    }
    return unread;
}

std::string QoCsv::PlaceOf(int line, int field) const {
    const bool isText = m_path[0] == '+';
    std::string place = isText ? "a table" : m_path.substr(m_path.rfind('/') + 1);
    place += ", row " + std::to_string(line + 1);
    if (field < 0 || m_lines.empty()) return place;
    const QoCsvLine& titles = m_lines[static_cast<size_t>(std::max(m_titleLine, 0))];
    return place + ", column " + (field < titles.Size() ? titles[field].Str() : std::to_string(field + 1));
}

void LogMistake(const std::string& place, const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const std::string message = Print(format, arguments);
    va_end(arguments);
    g_mistakes.push_back(place);
    qoLog().Error("%s: %s", place.c_str(), message.c_str());
}

int CountMistakes() {
    return static_cast<int>(g_mistakes.size());
}

bool IsMistakeIn(const std::string& place, int since) {
    return std::any_of(g_mistakes.begin() + since, g_mistakes.end(), [&](const std::string& told) {
        return told == place || told.compare(0, place.size() + 1, place + ',') == 0;
    });
}

void LogCellMistake(const char* text, const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const std::string message = Print(format, arguments);
    va_end(arguments);
    if (Holds(g_cell, text)) {
        // In a row with too many or too few cells the columns are wrong. FindTitles has logged that already.
        if (g_cell.line->Size() != (*g_cell.table)[g_cell.table->TitleLine()].Size()) return;
        if (g_wrongCell.line == g_cell.line && g_wrongCell.field == g_cell.field) return;
        g_wrongCell = g_cell;
        const int line = static_cast<int>(g_cell.line - &(*g_cell.table)[0]);
        LogMistake(g_cell.table->PlaceOf(line, g_cell.field), "%s", message.c_str());
    } else {
        qoLog().Error("%s", message.c_str());
    }
}

void CheckNumber(const char* text, const char* end, bool fits) {
    const bool isNumber = !end[std::strspn(end, " \t")];
    if ((isNumber && fits) || !Holds(g_cell, text)) return;
    LogCellMistake(text, isNumber ? "%s is too large" : "\"%s\" is not a number", text);
}

}  // namespace qo_lib
