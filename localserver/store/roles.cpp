/*
 * Keeps each role as one record in the database, and beside it two indexes in memory: the names,
 * which decide whether a new one is free, and the summaries, built on demand. Load must come
 * first, since it fills the names and sets up the filter for banned words. Create and Save write
 * through the database, whose Commit is left to the caller.
 */
#include "localserver/store/roles.h"

#include <algorithm>
#include <cstdio>

#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/misc/profile_rules.h"
#include "common/world/game_host.h"
#include "localserver/areas.h"
#include "localserver/people/new_roles.h"
#include "localserver/people/stand_ins.h"
#include "qo_lib/dict.h"
#include "qo_lib/log.h"

namespace localserver {
namespace {

using qo_lib::QoDict;
using qo_lib::QoPacket;

constexpr char kShelf[] = "roles";
constexpr char kDataKey[] = "data";

// What CGameUser::Save gives. The block "data" of a large account is longer than a dictionary's form allows, so it
// follows the other values.
struct Record {
    // Writing takes the block out of the dictionary, so a record can be written once and lacks its
    // data afterwards.
    bool Serialize(QoPacket& packet) {
        if (packet.IsWritting()) {
            const QoPacket data = *values.GetMemPacket(kDataKey);
            values.RemoveValue(kDataKey);
            return (packet << values).WriteData(data.GetData(), data.GetDataSize());
        }
        // What the dictionary leaves unread is the block, so it starts that many bytes before the
        // end: of 1000 bytes with 700 unread, it starts at 300.
        const int rest = (packet << values).GetUnreadSize();
        return values.SetMemBuffer(kDataKey, packet.GetData() + packet.GetDataSize() - rest, rest);
    }

    QoDict values;
};

}  // namespace

uint64_t RoleId(const Account& account, int serverId) {
    // The server takes the low bits and the account those above them, so ids stay distinct while
    // serverId is not negative and fits its bits. If there were 8 of them, account 3 on server 2
    // would have 3 * 256 + 2 = 770.
    return account.id << kServerIdBits | static_cast<uint64_t>(serverId);
}

Complaint Roles::Load() {
    m_bannedWords = std::make_unique<CChecker>();
    m_bannedWords->AddBannedByCsv("banned_name.csv", "Banned");
    m_names.clear();
    m_summaries.clear();
    for (const auto& [roleId, bytes] : m_database.All(kShelf)) {
        Record record;
        if (!m_database.Read(kShelf, roleId, record)) return "the role " + std::to_string(roleId) + " cannot be read";
        m_names[roleId] = record.values.GetString("name");
    }
    return std::nullopt;
}

bool Roles::Has(uint64_t roleId) const {
    return m_database.Has(kShelf, roleId);
}

// A summary is made at the first call after its role was saved. A role that Read refuses is left
// out, and tried again at the next call.
std::vector<RoleSummary> Roles::All() {
    std::vector<RoleSummary> all;
    for (const auto& [roleId, name] : m_names) {
        if (!m_summaries.count(roleId)) {
            const UserCopy user = Read(roleId);
            if (!user) continue;
            m_summaries[roleId] = Summarise(*user);
        }
        all.push_back(m_summaries[roleId]);
    }
    return all;
}

UserCopy Roles::Read(uint64_t roleId) const {
    Record record;
    if (!m_database.Read(kShelf, roleId, record)) return nullptr;
    UserCopy user = MakeBlankUser();
    // Both functions of the features must be set before a role is read or saved, since calling an
    // empty std::function throws.
    if (user && user->Load(&record.values) && loadMore(*user)) {
        user->GetHeroes().RefreshBonuses();  // they may follow from what the features keep
        return user;
    }
    qo_lib::qoLog().Error("the role %s does not suit the tables", record.values.GetString("name").c_str());
    return nullptr;
}

bool Roles::IsValidName(const std::string& name) const {
    // As a signed char, every byte of a non-ASCII UTF-8 character would be negative and count as a
    // control character.
    const auto isControl = [](unsigned char byte) { return byte < ' '; };
    return CheckNameForm(name) == kNameAllowed && std::none_of(name.begin(), name.end(), isControl) &&
           m_bannedWords->CheckName(name);
}

bool Roles::IsTaken(const std::string& name, uint64_t roleId) const {
    const std::string visible = VisiblePart(name);
    return StandIns::HasNameLike(visible) || std::any_of(m_names.begin(), m_names.end(), [&](const auto& role) {
               return role.second == name || (role.first != roleId && VisiblePart(role.second) == visible);
           });
}

void Roles::Rename(CGameUser& user, const std::string& name) {
    SetUserName(user, name);
    m_names[user.account.dbId] = name;
}

Roles::Result Roles::Create(const Account& account, int serverId, const std::string& name) {
    const uint64_t roleId = RoleId(account, serverId);
    if (!IsValidName(name)) return kBadName;
    if (IsTaken(name, roleId)) return kNameTaken;

    const UserCopy user = Has(roleId) ? nullptr : MakeBlankUser();
    if (!user) return kFailed;
    user->name = name;
    user->account.dbId = roleId;
    user->account.id = account.id;
    user->account.createTime = user->account.loginTime = GetServerTime();
    if (const Complaint complaint = Endow(*user, serverId)) {
        std::fprintf(stderr, "The local servers make no role: %s.\n", complaint->c_str());
        return kFailed;
    }
    if (!guidesNewcomers) {
        user->guide.needFightShow = user->guide.needForced = false;
        user->guide.jump = true;
    }
    Save(*user);
    // The name is entered only now, so a creation that failed on the way leaves it free.
    m_names[roleId] = name;
    return kCreated;
}

void Roles::Save(CGameUser& user) {
    const uint64_t roleId = user.GetDbId();
    Record record;
    // A role that can't be saved spoils its record, which makes the next Commit fail instead of
    // quietly keeping the old state.
    if (!user.Save(&record.values)) return m_database.Spoil(kShelf, roleId);
    m_database.Write(kShelf, roleId, record);
    saveMore(user);
    m_summaries.erase(roleId);
}

}  // namespace localserver
