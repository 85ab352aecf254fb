/*
 * Keeps the accounts in memory by name, with a database record for each under its id. Find looks
 * only in memory, while Add and Bar change the account and hand its record to the database in one
 * go. That record becomes permanent with the database's next Commit.
 */
#include "localserver/store/accounts.h"

#include <algorithm>
#include <utility>

#include "localserver/store/secrets.h"
#include "qo_lib/digest.h"

namespace localserver {
namespace {

constexpr char kShelf[] = "accounts";
constexpr size_t kShortestName = 6;
constexpr size_t kLongestName = 20;
constexpr size_t kMaxAccounts = 10000;  // anybody may ask for one
constexpr char kNoSecret[] = "-";

// Compares ranges itself, so unlike isalnum it depends on no locale and takes negative chars.
bool IsLetterOrDigit(char c) {
    return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

}  // namespace

bool Account::Serialize(qo_lib::QoPacket& packet) {
    // The order of the fields is the stored format, so changing it would misread existing records.
    return !(packet << name << id << secret << barredUntil << barReason).IsError();
}

bool Account::IsOfChannel() const {
    return secret == kNoSecret;
}

bool Accounts::IsValidName(const std::string& name) {
    return name.size() >= kShortestName && name.size() <= kLongestName &&
           std::all_of(name.begin(), name.end(), IsLetterOrDigit);
}

std::string Accounts::Digest(const std::string& password) {
    return qo_lib::MD5Hash(password).GetMD5_32();
}

Complaint Accounts::Load() {
    m_accounts.clear();
    for (const auto& [id, bytes] : m_database.All(kShelf)) {
        Account account;
        // The accounts read so far stay in the map, so a complaint means that it is incomplete.
        if (!m_database.Read(kShelf, id, account)) return "the account " + std::to_string(id) + " cannot be read";
        m_accounts[account.name] = account;
    }
    return std::nullopt;
}

const Account* Accounts::Find(const std::string& name) const {
    const auto found = m_accounts.find(name);
    return found == m_accounts.end() ? nullptr : &found->second;
}

const Account* Accounts::Add(const std::string& name, const std::string& digest) {
    if (Find(name) || m_accounts.size() >= kMaxAccounts) return nullptr;
    Account& account = m_accounts[name];
    account.name = name;
    do {
        // Keeps the upper 40 of 64 random bits and sets the lowest: 4 becomes 5. An id is
        // therefore odd and never 0.
        account.id = RandomValue<uint64_t>() >> (64 - kIdBits) | 1;
    } while (m_database.Has(kShelf, account.id));
    account.secret = digest.empty() ? kNoSecret : Stretch(digest, m_rounds);
    m_database.Write(kShelf, account.id, account);
    return &account;
}

bool Accounts::Bar(const std::string& name, uint32_t until, std::string reason) {
    // Without this check, the [] below would create an empty account for an unknown name.
    if (!Find(name)) return false;
    Account& account = m_accounts[name];
    account.barredUntil = until;
    account.barReason = std::move(reason);
    m_database.Write(kShelf, account.id, account);
    return true;
}

}  // namespace localserver
