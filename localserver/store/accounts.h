#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "localserver/store/database.h"

namespace localserver {

struct Account {
    std::string name;
    uint64_t id = 0;     // random, so that a lost account's roles never fall to a new one
    std::string secret;  // stretched
    uint32_t barredUntil = 0;
    std::string barReason;

    bool Serialize(qo_lib::QoPacket& packet);
    bool IsOfChannel() const;  // which knows its players itself
};

// The stored accounts. A pointer to one lasts until the next Load.
//
// An account's secret is the digest of its password or of its quick-login serial. One of the channel has none.
class Accounts {
public:
    static constexpr int kIdBits = 40;

    static bool IsValidName(const std::string& name);  // for a name that a player chooses
    static std::string Digest(const std::string& password);

    Accounts(Database& database, int rounds) : m_database(database), m_rounds(rounds) {}

    [[nodiscard]] Complaint Load();

    const Account* Find(const std::string& name) const;
    const Account* Add(const std::string& name, const std::string& digest);  // null if it exists or finds no room
    bool Bar(const std::string& name, uint32_t until, std::string reason);

private:
    Database& m_database;
    const int m_rounds;
    std::map<std::string, Account> m_accounts;
};

}  // namespace localserver
