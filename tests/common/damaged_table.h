/*
 * Makes damaged copies of a good CSV table and compares the complaints about them with what each
 * copy should cause. CTableDamager reads the file twice, as raw text and as parsed cells: some
 * mistakes are cut or inserted in the text, the others are made in the cells and go through
 * Written. Each result is an SDamagedTable, which ExpectTold takes together with the complaints
 * that its content led to.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

#include "qo_lib/csv.h"

inline std::string ReadText(const std::string& path) {
    std::ostringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

// A table with one mistake, as they come from a hand or a spreadsheet, and what one line of the log must say of it.
struct SDamagedTable {
    std::string mistake;
    std::string content;
    std::vector<std::string> told;  // nothing for what is no mistake
};

inline void ExpectTold(const std::vector<std::string>& complaints, const SDamagedTable& damaged) {
    const std::string said = testing::PrintToString(complaints);
    // A mistake must cause exactly one complaint, and a harmless change none. All parts are then
    // looked up in that one complaint.
    EXPECT_EQ(complaints.size(), damaged.told.empty() ? 0u : 1u) << damaged.mistake << ": " << said;
    for (const std::string& part : damaged.told) {
        const bool isSaid = !complaints.empty() && complaints[0].find(part) != std::string::npos;
        EXPECT_TRUE(isSaid) << damaged.mistake << ": \"" << part << "\" is not in " << said;
    }
}

class CTableDamager {
public:
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path is the name.
    explicit CTableDamager(const std::string& path) : m_name(path.substr(path.rfind('/') + 1)) {
        m_text = ReadText(path);
        qo_lib::QoCsv csv;
        csv.LoadFile(path.c_str());
        for (int row = 0; row < csv.Size(); ++row) {
            std::vector<std::string>& cells = m_rows.emplace_back();
            for (int field = 0; field < csv[row].Size(); ++field) cells.emplace_back(csv[row][field].Str());
        }
    }

    // Every mistake that this table can have. The neediest column is the last one that no row leaves empty.
    std::vector<SDamagedTable> All() const {
        std::vector<SDamagedTable> all = {{"a byte-order mark", "\xEF\xBB\xBF" + m_text, {}}};
        if (m_rows[0].size() < 2) return all;

        const size_t column = FindColumn([](const std::string& cell) { return !cell.empty(); });
        const std::string& name = m_rows[0][column];
        all.push_back({"a missing column",
                       With([&](Rows& rows) {
                           for (auto& row : rows) row.erase(row.begin() + static_cast<ptrdiff_t>(column));
                       }),
                       {m_name + ", row ", "there is no column " + name}});
        all.push_back({"a misspelt column",
                       With([&](Rows& rows) { rows[0][column] += "s"; }),
                       {m_name + ", row ", "column " + name}});
        all.push_back({"semicolons", Written(m_rows, ';'), {m_name + ", row ", "not semicolons"}});
        // The search starts before the final newline, so it finds the one above the last row. The
        // lines ID,A and 1,2 make 9 bytes: the newline is found at 4, the comma at 6, and the text
        // ends after the 1.
        all.push_back({"a cut file",
                       m_text.substr(0, m_text.find(',', m_text.rfind('\n', m_text.size() - 2))),
                       {m_name + ", row " + std::to_string(m_rows.size()) + ": ", "the file may be cut"}});
        // Doubles the first comma below the titles, so 1,2 becomes 1,,2 and row 2 has one cell
        // more.
        const size_t firstComma = m_text.find(',', m_text.find('\n'));
        all.push_back({"a comma too many",
                       m_text.substr(0, firstComma) + ',' + m_text.substr(firstComma),
                       {m_name + ", row 2: ", "a cell with a comma needs quotes"}});
        // A column passes if its cells below the title have digits and nothing else; 12 in row 2
        // then becomes 12o.
        const size_t number = FindColumn(
            [](const std::string& cell) { return cell.find_first_not_of("0123456789") == cell.npos && !cell.empty(); });
        all.push_back({"letters in a number",
                       With([&](Rows& rows) { rows[1][number] += "o"; }),
                       {m_name + ", row 2, column " + m_rows[0][number] + ": ", "is not a number"}});
        if (m_rows[0][0] == "ID" && m_rows.size() > 2) {
            all.push_back({"titles that were sorted with the rows",
                           With([](Rows& rows) { std::rotate(rows.begin(), rows.begin() + 1, rows.end()); }),
                           {m_name + ", row " + std::to_string(m_rows.size()) + ": ", "above all rows"}});
        }
        if (const size_t key = m_text.find("$L:"); key != m_text.npos) {
            std::string typo = m_text;
            all.push_back(
                {"an unknown text", typo.insert(key + 3, "x"), {m_name + ", row ", ", column ", "no text x"}});
        }
        return all;
    }

    // A cell of the first row below the titles that has something in this column.
    SDamagedTable WithCell(const std::string& column, const std::string& content, const std::string& told) const {
        // The column must be among the titles, as nothing else ends this search. If no row has
        // something in it, the last row is used. m_rows[1] is row 2 in the complaint, since the
        // titles are row 1.
        size_t field = 0, row = 1;
        while (m_rows[0][field] != column) ++field;
        while (row + 1 < m_rows.size() && m_rows[row][field].empty()) ++row;
        return {column + " = " + content,
                With([&](Rows& rows) { rows[row][field] = content; }),
                {m_name + ", row " + std::to_string(row + 1) + ", column " + column + ": ", told}};
    }

private:
    using Rows = std::vector<std::vector<std::string>>;

    template <class Change>
    std::string With(Change change) const {
        // Changes a copy, so no mistake carries over into the next table.
        Rows rows = m_rows;
        change(rows);
        return Written(rows, ',');
    }

    static std::string Written(const Rows& rows, char separator) {
        std::string text;
        for (const auto& row : rows) {
            for (size_t i = 0; i < row.size(); ++i) {
                std::string cell = row[i];
                // Doubles each quote and steps over the pair, or the loop would find the same
                // quote again without end.
                for (size_t at = 0; (at = cell.find('"', at)) != cell.npos; at += 2) cell.insert(at, 1, '"');
                // A comma alone calls for quotes only when commas separate, so such a cell stays
                // bare in the table with semicolons.
                const bool needsQuotes = cell.find_first_of(std::string("\"\n") + separator) != cell.npos;
                text += (i ? std::string(1, separator) : "") + (needsQuotes ? '"' + cell + '"' : cell);
            }
            text += '\n';
        }
        return text;
    }

    // The last one whose cells all pass the test.
    template <class Test>
    size_t FindColumn(Test test) const {
        // Titles aren't tested. Column 0 isn't either: it is the answer when no later column
        // passes.
        for (size_t column = m_rows[0].size() - 1; column > 0; --column) {
            size_t row = 1;
            while (row < m_rows.size() && test(m_rows[row][column])) ++row;
            if (row == m_rows.size()) return column;
        }
        return 0;
    }

    std::string m_name;
    std::string m_text;
    Rows m_rows;
};
