#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "common/data/columns.h"

enum ERowResult { kRowAccepted = 0, kRowRejected = 1, kRowSkipped = 2 };  // a rejected row fails the whole table

// For LoadLine: gives the reason, which the log shows after the row's place. Returns kRowRejected.
ERowResult RejectRow(const char* format, ...) __attribute__((format(printf, 1, 2)));

// The part of a table that doesn't depend on its records: it reads the file line by line and reports mistakes.
class CGameResTableBase {
public:
    using Lookup = qo_lib::QoCsv::Lookup;

    virtual ~CGameResTableBase() = default;

    // With a lookup function and a language name, "$L:key$" in a cell is replaced by its text. Reloading updates
    // existing records and adds none. OnPreReload is called before it.
    bool LoadById(const std::string& file, bool reload = false, Lookup lan = nullptr, const char* lanName = nullptr);
    bool LoadByStr(const std::string& file, bool reload = false, Lookup lan = nullptr, const char* lanName = nullptr);
    virtual void OnPreReload() = 0;

    const std::string& GetFileName() const { return m_file; }

protected:
    // A row's key is its id, or its text when the id is 0.
    struct Key {
        uint32_t id = 0;
        std::string text;
    };

    virtual void LoadStrID(std::string& /*key*/) {}  // may rewrite it
    // Whether a file may do without a column that LoadLine asks for. The log names all others that are missing.
    virtual bool IsOptional(const std::string& /*column*/) const { return false; }

private:
    virtual bool Has(const Key& key) const = 0;
    virtual ERowResult LoadRow(const Key& key, const qo_lib::QoCsvLine& line, bool reload) = 0;

    bool Load(bool byId, const std::string& file, bool reload, Lookup lan, const char* lanName);
    bool LoadRows(const qo_lib::QoCsv& csv, bool byId, bool reload);
    std::string FindColumnFaults(const qo_lib::QoCsv& csv, bool isReadWhole) const;

    std::string m_file;
};

// The rows of one CSV file as records. The table owns them and finds them by the column "ID" (or "STRID").
//
// A table that only reads its columns is a CColumnTable. A table that needs to read or check more overrides LoadLine.
// A second row with the same id is read into the same record.
template <class T>
class CGameResTable : public CGameResTableBase {
public:
    const T* Find(uint32_t id) const {
        const auto found = m_byId.find(id);
        return found == m_byId.end() ? nullptr : found->second.get();
    }
    const std::vector<const T*>& Rows() const { return m_rows; }  // one for each accepted row, in file order

    void OnPreReload() override { m_rows.clear(); }

protected:
    virtual ERowResult LoadLine(const qo_lib::QoCsvLine& line, T& record, bool reload) = 0;

private:
    bool Has(const Key& key) const final { return key.id ? m_byId.count(key.id) : m_byText.count(key.text); }

    ERowResult LoadRow(const Key& key, const qo_lib::QoCsvLine& line, bool reload) final {
        return key.id ? LoadInto(m_byId, key.id, line, reload) : LoadInto(m_byText, key.text, line, reload);
    }

    template <class Records>
    ERowResult LoadInto(Records& records, const typename Records::key_type& key, const qo_lib::QoCsvLine& line,
                        bool reload) {
        const auto [place, isNew] = records.try_emplace(key);
        if (isNew) place->second = std::make_unique<T>();
        const ERowResult result = LoadLine(line, *place->second, reload);
        if (result == kRowAccepted) {
            m_rows.push_back(place->second.get());
        } else if (isNew) {
            records.erase(place);
        }
        return result;
    }

    std::unordered_map<uint32_t, std::unique_ptr<T>> m_byId;
    std::unordered_map<std::string, std::unique_ptr<T>> m_byText;
    std::vector<const T*> m_rows;
};

// A table that reads each row with a list of columns, and accepts all rows.
template <class Row, const auto& kColumns>
class CColumnTable : public CGameResTable<Row> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, Row& row, bool) override {
        ReadColumns(line, kColumns, row);
        return kRowAccepted;
    }
};

enum class ETexts { kNone, kTranslated };  // whether "$L:key$" in a file stands for a language text

// Loads a file of the resource folder. A failure logs the text given, or "open FILE error".
bool LoadTableFile(CGameResTableBase& table, const char* file, ETexts texts, const char* error = nullptr);

// Loads a table. Afterwards the pointer holds it, or nothing when loading has failed.
template <class Table>
bool LoadTable(std::unique_ptr<Table>& place, const char* file, ETexts texts, const char* error = nullptr) {
    place = std::make_unique<Table>();
    if (!LoadTableFile(*place, file, texts, error)) place.reset();
    return place != nullptr;
}

// For search functions: a table that isn't loaded has no rows.
template <class Table>
auto FindRow(const std::unique_ptr<Table>& table, uint32_t id) {
    return table ? table->Find(id) : nullptr;
}
template <class Table>
const auto& AllRows(const std::unique_ptr<Table>& table) {
    static const std::decay_t<decltype(table->Rows())> kNone;
    return table ? table->Rows() : kNone;
}

// The first row in file order that meets the condition, or null.
template <class Table, class Test>
auto FindRowIf(const std::unique_ptr<Table>& table, Test test) -> decltype(FindRow(table, 0)) {
    for (const auto* row : AllRows(table)) {
        if (test(*row)) return row;
    }
    return nullptr;
}
