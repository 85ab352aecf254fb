/*
 * Reads a CSV file into a table and turns faults into log entries. LoadById and LoadByStr differ
 * only in the key column; both go through Load to LoadRows, which passes each row with a key to
 * the table's LoadRow. A loader refuses a row with RejectRow, which leaves the reason in g_fault
 * for LoadRows to log. The first refused row ends the load with false, after the rows before it
 * have been processed.
 */
#include "common/data/res_table.h"

#include <cstdarg>
#include <cstdio>

#include "common/data/language.h"
#include "common/data/resources.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/log.h"

using qo_lib::qoLog;

namespace {

constexpr char kNoteColumn[] = "note";  // for the authors of a table

// Each thread has its own copy, so tables loading on different threads don't mix up their reasons.
thread_local std::string g_fault;       // of the row that was rejected last
thread_local int g_mistakesBefore = 0;  // how many there were when the current table began to load

}  // namespace

ERowResult RejectRow(const char* format, ...) {
    char reason[256];
    va_list arguments;
    va_start(arguments, format);
    // Cuts a longer reason to 255 characters and the closing zero.
    std::vsnprintf(reason, sizeof reason, format, arguments);
    va_end(arguments);
    g_fault = reason;
    return kRowRejected;
}

bool CGameResTableBase::LoadById(const std::string& file, bool reload, Lookup lan, const char* lanName) {
    return Load(true, file, reload, lan, lanName);
}

bool CGameResTableBase::LoadByStr(const std::string& file, bool reload, Lookup lan, const char* lanName) {
    return Load(false, file, reload, lan, lanName);
}

bool CGameResTableBase::Load(bool byId, const std::string& file, bool reload, Lookup lan, const char* lanName) {
    m_file = file;
    // Taken before the file is opened, so that mistakes logged while it is parsed count as part of
    // this load.
    g_mistakesBefore = qo_lib::CountMistakes();
    qo_lib::QoCsv csv;
    if (!csv.LoadFile(file.c_str(), lan, lanName) || !csv.FindTitles(byId ? "ID" : "STRID")) return false;
    return LoadRows(csv, byId, reload);
}

// One mistake is one error in the log: what follows from it is a notice.
bool CGameResTableBase::LoadRows(const qo_lib::QoCsv& csv, bool byId, bool reload) {
    const char* const keyColumn = byId ? "ID" : "STRID";
    bool hasRows = false;
    for (int row = csv.TitleLine() + 1; row < csv.Size(); ++row) {
        const qo_lib::QoCsvValue& cell = csv[row][keyColumn];
        Key key = byId ? Key{cell.Dword(), std::to_string(cell.Dword())} : Key{0, cell.Str()};
        // Rows with an empty key or an ID of 0 are skipped silently. This has to come before
        // LoadStrID, because a prefix would turn an empty key into one like "ui_".
        if (byId ? key.id == 0 : key.text.empty()) continue;
        if (!byId) LoadStrID(key.text);

        // A reload only refreshes rows that the table already has; a new key is logged and left
        // out.
        if (reload && !Has(key)) {
            qoLog().Error("res '%s' id lan text %s not found.", m_file.c_str(), key.text.c_str());
            continue;
        }
        // A repeated key only causes a warning, and the row is still passed to LoadRow.
        if (!reload && Has(key)) {
            qoLog().Warning("%s: table[%s] id[%s] has Existed!", csv.PlaceOf(row).c_str(), m_file.c_str(),
                            key.text.c_str());
        }
        hasRows = true;
        // Otherwise a row that fails without calling RejectRow would be logged with the reason of
        // an earlier one.
        g_fault.clear();
        if (LoadRow(key, csv[row], reload) != kRowRejected) continue;

        // If this load has already logged a mistake for the row, the rejection is taken as its
        // result and only noted. Otherwise it is logged as the mistake, together with missing
        // columns that may explain it.
        if (!qo_lib::IsMistakeIn(csv.PlaceOf(row), g_mistakesBefore)) {
            const std::string cause = FindColumnFaults(csv, false);
            qo_lib::LogMistake(csv.PlaceOf(row), "%s%s%s", g_fault.c_str(), cause.empty() ? "" : "; ", cause.c_str());
        } else {
            qoLog().Notice("%s", g_fault.c_str());
        }
        qoLog().Notice("CGameResTable::%s error, line = %d, id = %s, file = %s", byId ? "LoadById" : "LoadByStr", row,
                       key.text.c_str(), m_file.c_str());
        return false;
    }
    // Without rows no loader has asked for its columns, so they would wrongly be reported as
    // unread.
    const std::string faults = hasRows ? FindColumnFaults(csv, true) : "";
    if (!faults.empty()) qo_lib::LogMistake(csv.PlaceOf(csv.TitleLine()), "%s", faults.c_str());
    return true;
}

// A misspelt column is both: one that is missing, and one that nobody reads.
std::string CGameResTableBase::FindColumnFaults(const qo_lib::QoCsv& csv, bool isReadWhole) const {
    std::string missing;
    for (const std::string& column : csv.MissingColumns()) {
        // Only the first name gets the introduction: "there is no column a, b".
        if (!IsOptional(column)) missing += (missing.empty() ? "there is no column " : ", ") + column;
    }
    std::string unread;
    for (const std::string& column : csv.UnreadColumns()) {
        if (column != kNoteColumn) unread += (unread.empty() ? "nobody reads the column " : ", ") + column;
    }
    if (!isReadWhole) return missing;  // the columns behind the fault may not have been read yet
    return missing + (missing.empty() || unread.empty() ? "" : ", and ") + unread;
}

bool LoadTableFile(CGameResTableBase& table, const char* file, ETexts texts, const char* error) {
    const bool translated = texts == ETexts::kTranslated;
    const CGameResTableBase::Lookup lan = LanStringFind;
    // Untranslated tables pass null for both the lookup and its name.
    if (table.LoadById(GetLocalPath() + file, false, translated ? lan : nullptr, translated ? "table" : nullptr)) {
        return true;
    }
    // The joined string is a temporary that lives until the end of the statement, so its c_str()
    // is valid during the call.
    qoLog().Notice("%s", error ? error : ("open " + std::string(file) + " error").c_str());
    return false;
}
