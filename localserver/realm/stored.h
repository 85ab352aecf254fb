#pragma once

#include <map>
#include <vector>

#include "localserver/realm/feature.h"
#include "localserver/store/database.h"

namespace localserver {

// Records of a feature that survive a restart of the servers: a member that is a plain map, filled before the feature's
// Start.
//
//     Stored<SMailbox> m_boxes{*this, "boxes"};
//     m_boxes[roleId].mails.push_back(mail);
//
// The key is a role's id (in the game or not), an area's "listedAs", an id of the feature's own, or 0 for
// the whole realm. A record has "bool Serialize(QoPacket&)" and must fit into one packet.
//
// Nothing has to be marked or saved: before answers are sent, every record is compared with the stored one.
template <class Record>
class Stored : public std::map<uint64_t, Record>, private Feature::Records {
public:
    Stored(Feature& owner, const char* name) : Feature::Records(owner, name) {}

private:
    bool Load(Database& database, const std::string& shelf) override {
        for (const auto& [key, bytes] : database.All(shelf)) {
            if (!database.Read(shelf, key, (*this)[key])) return false;
        }
        return true;
    }

    void Save(Database& database, const std::string& shelf) override {
        std::vector<uint64_t> gone;
        for (const auto& [key, bytes] : database.All(shelf)) {
            if (!this->count(key)) gone.push_back(key);
        }
        for (const uint64_t key : gone) database.Erase(shelf, key);
        for (auto& [key, record] : *this) database.Write(shelf, key, record);
    }
};

}  // namespace localserver
