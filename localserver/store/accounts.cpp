#include "localserver/store/accounts.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "localserver/store/secrets.h"
#include "qo_lib/digest.h"

namespace localserver {
namespace {

constexpr size_t kShortestName = 6;
constexpr size_t kLongestName = 20;
constexpr size_t kMaxAccounts = 10000;  // anybody may ask for one, and each rewrites the file
constexpr char kNoSecret[] = "-";

bool IsLetterOrDigit(char c) {
    return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

bool ParseLine(const std::string& line, Account& account) {
    std::istringstream fields(line);
    if (!(fields >> account.name >> account.id >> account.secret >> account.barredUntil)) return false;
    std::getline(fields >> std::ws, account.barReason);
    return account.id != 0 && account.id >> Accounts::kIdBits == 0;
}

}  // namespace

bool Accounts::IsValidName(const std::string& name) {
    return name.size() >= kShortestName && name.size() <= kLongestName &&
           std::all_of(name.begin(), name.end(), IsLetterOrDigit);
}

std::string Accounts::Digest(const std::string& password) {
    return qo_lib::MD5Hash(password).GetMD5_32();
}

bool Accounts::Open(Path file, int rounds) {
    m_file = std::move(file);
    m_rounds = rounds;
    if (!Exists(m_file)) return true;
    const std::optional<std::string> text = ReadFile(m_file);
    if (!text) return false;

    bool sound = true;
    std::istringstream lines(*text);
    for (std::string line; std::getline(lines, line);) {
        Account account;
        if (!ParseLine(line, account) || !m_accounts.emplace(account.name, account).second) sound = false;
    }
    return sound || (SetAside(m_file) && Write());
}

const Account* Accounts::Find(const std::string& name) const {
    const auto found = m_accounts.find(name);
    return found == m_accounts.end() ? nullptr : &found->second;
}

const Account* Accounts::Add(const std::string& name, const std::string& digest) {
    if (Find(name) || m_accounts.size() >= kMaxAccounts) return nullptr;
    Account& account = m_accounts[name];
    account.name = name;
    account.id = RandomValue<uint64_t>() >> (64 - kIdBits) | 1;
    account.secret = digest.empty() ? kNoSecret : Stretch(digest, m_rounds);
    if (Write()) return &account;
    m_accounts.erase(name);
    return nullptr;
}

bool Accounts::Bar(const std::string& name, uint32_t until, std::string reason) {
    if (!Find(name)) return false;
    Account& account = m_accounts[name];
    const Account before = account;
    std::replace(reason.begin(), reason.end(), '\n', ' ');
    account.barredUntil = until;
    account.barReason = std::move(reason);
    if (Write()) return true;
    account = before;
    return false;
}

bool Accounts::Write() const {
    std::ostringstream text;
    for (const auto& [name, account] : m_accounts) {
        text << name << ' ' << account.id << ' ' << account.secret << ' ' << account.barredUntil << ' '
             << account.barReason << '\n';
    }
    return ReplaceFile(m_file, text.str());
}

}  // namespace localserver
