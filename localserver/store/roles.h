#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "common/data/name_filter.h"
#include "localserver/store/accounts.h"

namespace qo_lib {
class QoDict;
}

class CGameUser;

namespace localserver {

uint64_t RoleId(const Account& account, int serverId);  // an account has one role on each server

// The stored roles, a file each, named by its number. A damaged file is set aside.
class Roles {
public:
    enum Result : uint8_t { kCreated, kBadName, kNameTaken, kFailed };

    bool Open(Path folder);

    bool Has(uint64_t roleId) const;
    Result Create(const Account& account, int serverId, const std::string& name);
    CGameUser* Load(uint64_t roleId);  // the world owns it; it has not entered yet
    bool Save(CGameUser& user) const;

    bool IsFreeName(const std::string& name) const { return IsValidName(name) && !IsTaken(name); }
    void Rename(CGameUser& user, const std::string& name);  // to a free one

private:
    Path FileOf(uint64_t roleId) const;
    bool ReadRecord(const Path& file, qo_lib::QoDict& record) const;
    bool IsValidName(const std::string& name) const;
    bool IsTaken(const std::string& name) const;

    Path m_folder;
    CChecker m_bannedWords;
    std::map<uint64_t, std::string> m_names;
};

}  // namespace localserver
