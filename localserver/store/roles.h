#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "common/data/name_filter.h"
#include "localserver/people/role_summary.h"
#include "localserver/people/user_copy.h"
#include "localserver/store/accounts.h"

namespace localserver {

uint64_t RoleId(const Account& account, int serverId);  // an account has one role on each server

// The stored roles of all players, in the game or not. Features see them through People.
class Roles {
public:
    enum Result : uint8_t { kCreated, kBadName, kNameTaken, kFailed };

    explicit Roles(Database& database) : m_database(database) {}

    bool guidesNewcomers = true;  // otherwise a new role has seen the tutorial fight, and needs no guide

    // These show a role as of the last commit, and don't change the player or the absence.
    bool Has(uint64_t roleId) const;
    std::vector<RoleSummary> All();
    UserCopy Read(uint64_t roleId) const;  // null when there is no such role, or when it doesn't match the tables

    // For a player in the game, who may choose a name that looks like the current one.
    bool IsFreeName(const std::string& name, uint64_t roleId) const {
        return IsValidName(name) && !IsTaken(name, roleId);
    }
    void Rename(CGameUser& user, const std::string& name);  // to a free one

    // The rest is for the servers themselves.
    [[nodiscard]] Complaint Load();
    Result Create(const Account& account, int serverId, const std::string& name);
    void Save(CGameUser& user);

    std::function<bool(CGameUser&)> loadMore;  // what the features keep with a role
    std::function<void(CGameUser&)> saveMore;

private:
    bool IsValidName(const std::string& name) const;
    bool IsTaken(const std::string& name, uint64_t roleId) const;

    Database& m_database;
    std::unique_ptr<CChecker> m_bannedWords;
    std::map<uint64_t, std::string> m_names;
    std::map<uint64_t, RoleSummary> m_summaries;  // each until its role is saved again
};

}  // namespace localserver
