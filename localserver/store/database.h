#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "common/world/wire.h"
#include "localserver/complaint.h"
#include "localserver/store/files.h"

struct sqlite3;

namespace localserver {

// Everything that the servers store: records by shelf and key, in one SQLite file that nobody else can open at the same
// time.
//
// Open reads and checks everything, so reading never fails later. Changes are visible in memory at once. Commit stores
// all of them or none, and then they survive however the process ends. A power cut may lose the last commits, each as a
// whole.
class Database {
public:
    using Shelf = std::map<uint64_t, std::string>;

    Database() = default;
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;
    ~Database();

    [[nodiscard]] Complaint Open(const Path& file);  // a file of which it complains stays as it is
    [[nodiscard]] Complaint TryToWrite();            // names a full disk before a change needs it

    const Shelf& All(const std::string& shelf) { return m_shelves[shelf]; }
    bool Has(const std::string& shelf, uint64_t key) { return All(shelf).count(key); }

    // A record is whatever a packet's operator<< takes.
    template <class Record>
    bool Read(const std::string& shelf, uint64_t key, Record& record) {
        if (!Has(shelf, key)) return false;
        std::string bytes = All(shelf).at(key);
        qo_lib::QoPacket in;
        in.BeginRead(bytes.data(), static_cast<int>(bytes.size()));
        return !(in << record).IsError();
    }
    // Writing what is there already is no change.
    template <class Record>
    void Write(const std::string& shelf, uint64_t key, Record& record) {
        m_packet.BeginWrite();
        if ((m_packet << record).IsError()) return Spoil(shelf, key);
        Set(shelf, key, std::string_view(m_packet.GetData(), static_cast<size_t>(m_packet.GetDataSize())));
    }
    void Erase(const std::string& shelf, uint64_t key) { Set(shelf, key, std::nullopt); }
    void Spoil(const std::string& shelf, uint64_t key);  // this record cannot be written, so Commit fails

    bool HasChanges() const { return !m_before.empty() || m_spoiled; }
    [[nodiscard]] Complaint Commit();  // after a complaint, RollBack
    void RollBack();                   // to the last commit

private:
    using Place = std::pair<std::string, uint64_t>;

    void Set(const std::string& shelf, uint64_t key, std::optional<std::string_view> bytes);
    int Prepare();
    int ReadAll();
    int WriteChanges();
    std::string Describe(int result) const;

    Path m_file;
    sqlite3* m_connection = nullptr;
    std::map<std::string, Shelf> m_shelves;
    std::map<Place, std::optional<std::string>> m_before;  // what the file holds where memory differs
    Complaint m_spoiled;
    qo_lib::QoPacket m_packet{qo_lib::QoPacket::kMaxCapacity};
};

}  // namespace localserver
