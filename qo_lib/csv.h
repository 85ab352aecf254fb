#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace qo_lib {

class QoCsv;
class QoPacket;

// One field. It borrows its text from the table, or from the packet that it was read from. Converting never fails: a
// text that isn't a number gives 0.
class QoCsvValue {
public:
    QoCsvValue() = default;
    explicit QoCsvValue(const char* text) : m_text(text) {}

    const char* Str() const { return m_text; }
    int Int() const;
    uint32_t Dword() const;
    double Double() const;
    float Float() const { return static_cast<float>(Double()); }
    bool Bool() const { return Int() != 0; }

private:
    const char* m_text = "";
};

QoPacket& operator<<(QoPacket& packet, QoCsvValue& value);

// One record of a table.
class QoCsvLine {
public:
    explicit QoCsvLine(const QoCsv& table) : m_table(&table) {}

    int Size() const { return static_cast<int>(m_fields.size()); }
    const QoCsvValue& operator[](int field) const { return m_fields[static_cast<size_t>(field)]; }
    const QoCsvValue& operator[](std::string_view column) const;  // an empty value when there is none

private:
    const QoCsv* m_table;
    std::vector<QoCsvValue> m_fields;

    friend class QoCsv;
};

// A data table: records of comma-separated text fields. One of the records may name the columns.
//
// The table owns all texts. Lines and values are valid until the table is reset or destroyed, and a reference to a
// line until the next load. Loading several files appends their records.
//
// It remembers which cell was last asked for by its column, so that a mistake in it is logged with its place:
// see csv_place.h. One thread reads it at a time.
class QoCsv {
public:
    using Lookup = const char* (*)(const char* key);

    QoCsv() = default;
    ~QoCsv();
    QoCsv(const QoCsv&) = delete;
    QoCsv& operator=(const QoCsv&) = delete;

    // Loads a file, or the table itself behind a "+". The lookup function gives the text for every "$L:key$" in a
    // field. A language name is put before each key, joined by "_".
    bool LoadFile(const char* path, Lookup lookup = nullptr, const char* language = nullptr);
    void Reset();

    int Size() const { return static_cast<int>(m_lines.size()); }
    QoCsvLine& operator[](int line) { return m_lines[static_cast<size_t>(line)]; }
    const QoCsvLine& operator[](int line) const { return m_lines[static_cast<size_t>(line)]; }

    int FindLineByStr(const char* text) const;    // the first line with such a field, or -1
    bool SetTitleLine(int line);                  // its fields name the columns
    int FindColumn(std::string_view name) const;  // or -1

    // The title line is the first record with this column. False when there is none, or when all rows stand above it.
    // The log tells that, and also numbers above the titles and records below them with more or fewer fields.
    bool FindTitles(const char* column);
    int TitleLine() const { return m_titleLine; }
    // The columns that were asked for and are not there, and the named ones that nobody has asked for.
    const std::vector<std::string>& MissingColumns() const { return m_missing; }
    std::vector<std::string> UnreadColumns() const;
    bool HasSemicolons() const;                           // in place of commas
    std::string PlaceOf(int line, int field = -1) const;  // "npc.csv, row 7, column Job", as a spreadsheet counts

    friend QoPacket& operator<<(QoPacket& packet, QoCsv& table);

private:
    friend class QoCsvLine;

    const char* Keep(std::string text) { return m_texts.emplace_back(std::move(text)).c_str(); }
    const QoCsvValue& Ask(const QoCsvLine& line, std::string_view column) const;
    void ForgetCell() const;
    bool AddRecords(std::string& text, Lookup lookup);
    void Read(QoPacket& packet);
    void Write(QoPacket& packet);

    std::deque<std::string> m_texts;  // whole files, cut into fields in place, and the texts that replace markers
    std::vector<QoCsvLine> m_lines;
    std::unordered_map<std::string_view, int> m_columns;
    std::string m_path;
    std::string m_keyPrefix;
    int m_recordCount = 0;  // from the last load
    int m_titleLine = -1;
    mutable std::vector<bool> m_asked;  // by column
    mutable std::vector<std::string> m_missing;
};

}  // namespace qo_lib
