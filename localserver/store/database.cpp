/*
 * Holds the records in memory by shelf and key and brings an SQLite file in line with them. Open
 * checks the file and reads all rows before it creates its table. Set changes memory at once and
 * remembers in m_before what a record was; Commit writes the present state of those places in one
 * transaction. A failed Commit leaves m_before as it is, because RollBack needs it to restore
 * memory.
 */
#include "localserver/store/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>
#include <zlib.h>

namespace localserver {
namespace {

// A statement, with the first error that it has met.
class Statement {
public:
    Statement(sqlite3* connection, const char* sql)
        : m_result(sqlite3_prepare_v2(connection, sql, -1, &m_statement, nullptr)) {}
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;
    ~Statement() { sqlite3_finalize(m_statement); }

    // Each takes the next parameter. The bytes must outlive the statement.
    Statement& Number(uint64_t number) {
        // SQLite's integers are signed, so a number from 2^63 on is stored as a negative one: 2^64
        // - 1 becomes -1. NumberAt casts it back to the same value.
        return Note(sqlite3_bind_int64(m_statement, ++m_bound, static_cast<int64_t>(number)));
    }
    Statement& Text(const std::string& text) {
        return Note(sqlite3_bind_text(m_statement, ++m_bound, text.c_str(), -1, SQLITE_STATIC));
    }
    Statement& Blob(const std::string& bytes) {
        return Note(sqlite3_bind_blob64(m_statement, ++m_bound, bytes.data(), bytes.size(), SQLITE_STATIC));
    }

    // False means either the end of the rows or an error, so a caller that must know which asks
    // Result afterwards. After a failed prepare or bind nothing is run.
    bool NextRow() {
        if (m_result != SQLITE_OK) return false;
        const int result = sqlite3_step(m_statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE) Note(result);
        return result == SQLITE_ROW;
    }
    uint64_t NumberAt(int column) const { return static_cast<uint64_t>(sqlite3_column_int64(m_statement, column)); }
    std::string BytesAt(int column) const {
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(m_statement, column));
        // SQLite gives a null pointer for a blob of length zero, so an empty record comes back as
        // an empty string.
        return bytes ? std::string(bytes, static_cast<size_t>(sqlite3_column_bytes(m_statement, column))) : "";
    }

    int Result() const { return m_result; }
    int Run() {
        NextRow();
        return m_result;
    }

private:
    Statement& Note(int result) {
        // Later errors are often consequences of the first, so only that one is kept.
        if (m_result == SQLITE_OK) m_result = result;
        return *this;
    }

    // Must stay above m_result. Members are initialized in the order of their declaration, and
    // further down this nullptr would overwrite the statement that sqlite3_prepare_v2 has just
    // stored.
    sqlite3_stmt* m_statement = nullptr;
    int m_result;
    int m_bound = 0;
};

int Execute(sqlite3* connection, const char* sql) {
    return sqlite3_exec(connection, sql, nullptr, nullptr, nullptr);
}

// SQLite sees damage to its own structure, but not to a value.
uint32_t Checksum(const std::string& shelf, uint64_t key, const std::string& bytes) {
    // Shelf and key are included, so bytes that turn up under another key don't match either.
    const std::string all = shelf + ' ' + std::to_string(key) + ' ' + bytes;
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(all.data()), all.size()));
}

}  // namespace

Database::~Database() {
    // SQLite refuses to close while statements are open; each Statement here lives only within one
    // method.
    sqlite3_close(m_connection);
}

Complaint Database::Open(const Path& file) {
    m_file = file;
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    // It holds the stretched passwords. SQLite gives its log the same permissions.
    if (const int made = open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR); made >= 0)
        close(made);

    // SQLITE_OPEN_CREATE is left out, so SQLite never makes the file with permissions of its own.
    // Errors in making the directory or file aren't checked above, since they show here.
    int result =
        sqlite3_open_v2(std::filesystem::absolute(file, error).c_str(), &m_connection, SQLITE_OPEN_READWRITE, nullptr);
    if (result != SQLITE_OK) return Describe(result);

    // Closing moves the log of a killed process into the file, which must not happen to a damaged one.
    sqlite3_db_config(m_connection, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    // In this locking mode the lock outlasts the COMMIT and is held until the connection closes.
    // The empty transaction takes it now, so another program's lock is noticed before anything is
    // read.
    result = Execute(m_connection, "PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE; COMMIT");
    // Reading comes before Prepare, so a damaged or foreign file is refused before its journal
    // mode or tables are changed.
    if (result == SQLITE_OK) result = ReadAll();
    if (result == SQLITE_OK) result = Prepare();
    if (result != SQLITE_OK) return Describe(result);
    sqlite3_db_config(m_connection, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
    return std::nullopt;
}

int Database::ReadAll() {
    Statement check(m_connection, "PRAGMA quick_check(1)");
    // quick_check gives a single row "ok" for a sound file, so no row at all means that the check
    // itself failed.
    if (!check.NextRow()) return check.Result();
    if (check.BytesAt(0) != "ok") return SQLITE_CORRUPT;

    Statement tables(m_connection, "SELECT 1 FROM sqlite_schema");
    if (!tables.NextRow()) return tables.Result();  // a new file

    Statement rows(m_connection, "SELECT shelf, key, bytes, checksum FROM records");
    while (rows.NextRow()) {
        const std::string shelf = rows.BytesAt(0);
        const uint64_t key = rows.NumberAt(1);
        const std::string& bytes = m_shelves[shelf][key] = rows.BytesAt(2);
        if (rows.NumberAt(3) != Checksum(shelf, key, bytes)) return SQLITE_CORRUPT;
    }
    return rows.Result() == SQLITE_ERROR ? SQLITE_NOTADB : rows.Result();  // its tables belong to another program
}

int Database::Prepare() {
    // With a write-ahead log, NORMAL doesn't sync at each commit: a power failure may lose the
    // latest commits, but the file stays consistent.
    return Execute(m_connection,
                   "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
                   "CREATE TABLE IF NOT EXISTS records (shelf TEXT, key INTEGER, bytes BLOB, checksum INTEGER,"
                   " PRIMARY KEY (shelf, key)) WITHOUT ROWID");
}

Complaint Database::TryToWrite() {
    const int result = Execute(m_connection, "PRAGMA user_version = 1");  // is written even where it is 1
    return result == SQLITE_OK ? std::nullopt : Complaint(Describe(result));
}

std::string Database::Describe(int result) const {
    switch (result) {
        case SQLITE_BUSY:
            return m_file.string() + " is locked by another program";
        case SQLITE_CORRUPT:
        case SQLITE_NOTADB:
            return m_file.string() + " is damaged; put back a copy, or move it away to begin anew";
        default:
            return m_file.string() + ": " + sqlite3_errstr(result);
    }
}

void Database::Set(const std::string& shelf, uint64_t key, std::optional<std::string_view> bytes) {
    Shelf& records = m_shelves[shelf];
    const auto found = records.find(key);
    const auto before = found == records.end() ? std::nullopt : std::optional<std::string_view>(found->second);
    // Also covers erasing a record that doesn't exist. Thus offering every record again, as
    // Stored::Save does, leaves only real changes in m_before.
    if (before == bytes) return;

    // try_emplace keeps the first value: after a, b and c in one transaction, a is what RollBack
    // restores. It has to happen before the change, since "before" only views the bytes in the
    // shelf.
    m_before.try_emplace({shelf, key}, before);
    if (bytes) {
        records[key] = *bytes;
    } else {
        // found can't be the end here: with no bytes given, a missing record has already returned
        // above.
        records.erase(found);
    }
}

void Database::Spoil(const std::string& shelf, uint64_t key) {
    // Every Commit fails from now on, until RollBack clears this.
    m_spoiled = "the record " + std::to_string(key) + " of " + shelf + " cannot be written, or is too large";
}

Complaint Database::Commit() {
    // Returns the complaint of a spoiled record, or none when there is nothing to write.
    if (m_spoiled || m_before.empty()) return m_spoiled;
    int result = Execute(m_connection, "BEGIN");
    if (result == SQLITE_OK) result = WriteChanges();
    if (result == SQLITE_OK) result = Execute(m_connection, "COMMIT");
    if (result != SQLITE_OK) return Describe(result);
    m_before.clear();
    return std::nullopt;
}

int Database::WriteChanges() {
    for (const auto& [place, before] : m_before) {
        const auto& [shelf, key] = place;
        int result = SQLITE_OK;
        // Only the latest state counts. REPLACE serves new and changed records alike, and a record
        // that was added and erased again since the last commit leads to a DELETE that finds no
        // row, which is no error.
        if (Has(shelf, key)) {
            const std::string& bytes = All(shelf).at(key);
            Statement replace(m_connection, "REPLACE INTO records VALUES (?, ?, ?, ?)");
            result = replace.Text(shelf).Number(key).Blob(bytes).Number(Checksum(shelf, key, bytes)).Run();
        } else {
            result = Statement(m_connection, "DELETE FROM records WHERE shelf = ? AND key = ?")
                         .Text(shelf)
                         .Number(key)
                         .Run();
        }
        if (result != SQLITE_OK) return result;
    }
    return SQLITE_OK;
}

void Database::RollBack() {
    // Autocommit is off while a transaction is open. SQLite ends it by itself after some errors,
    // and then there is nothing to roll back.
    if (!sqlite3_get_autocommit(m_connection)) Execute(m_connection, "ROLLBACK");
    for (auto& [place, before] : m_before) {
        // No earlier value means that the record was new, so it is removed.
        if (before) {
            m_shelves[place.first][place.second] = std::move(*before);
        } else {
            m_shelves[place.first].erase(place.second);
        }
    }
    m_before.clear();
    m_spoiled.reset();
}

}  // namespace localserver
