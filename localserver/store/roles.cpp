#include "localserver/store/roles.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "common/model/user/user.h"
#include "common/systems/misc/profile_rules.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "localserver/areas.h"
#include "localserver/people/new_roles.h"
#include "localserver/people/stand_ins.h"
#include "localserver/store/secrets.h"
#include "qo_lib/dict.h"
#include "qo_lib/log.h"

namespace localserver {
namespace {

using qo_lib::QoDict;
using qo_lib::QoPacket;

constexpr char kExtension[] = ".role";
constexpr char kDataKey[] = "data";
constexpr size_t kChecksumSize = 64;  // the SHA-256 of the record stands before it

bool ParseRecord(const std::string& content, QoDict& record) {
    if (content.size() <= kChecksumSize) return false;
    std::string bytes = content.substr(kChecksumSize);
    if (content.compare(0, kChecksumSize, Sha256Hex(bytes)) != 0) return false;
    QoPacket packet;
    packet.BeginRead(bytes.data(), static_cast<int>(bytes.size()));
    if ((packet << record).IsError()) return false;
    return record.SetMemBuffer(kDataKey, bytes.data() + bytes.size() - packet.GetUnreadSize(), packet.GetUnreadSize());
}

// The block "data" of a large account is longer than a dictionary's form allows, so it follows the other values.
std::optional<std::string> WriteRecord(QoDict& record) {
    const QoPacket data = *record.GetMemPacket(kDataKey);
    record.RemoveValue(kDataKey);
    QoPacket packet(QoPacket::kMaxCapacity);
    if ((packet << record).IsError() || !packet.WriteData(data.GetData(), data.GetDataSize())) return std::nullopt;
    return std::string(packet.GetData(), static_cast<size_t>(packet.GetDataSize()));
}

}  // namespace

uint64_t RoleId(const Account& account, int serverId) {
    return account.id << kServerIdBits | static_cast<uint64_t>(serverId);
}

bool Roles::Open(Path folder) {
    m_folder = std::move(folder);
    std::error_code error;
    std::filesystem::create_directories(m_folder, error);
    if (error) return false;
    m_bannedWords.AddBannedByCsv("banned_name.csv", "Banned");

    for (const Path& file : ListFiles(m_folder, kExtension)) {
        QoDict record;
        if (ReadRecord(file, record)) m_names[record.GetUint64("dbid")] = record.GetString("name");
    }
    return true;
}

// A file that cannot be read may be sound: only one that is seen to be damaged is set aside.
bool Roles::ReadRecord(const Path& file, QoDict& record) const {
    const std::optional<std::string> content = ReadFile(file);
    if (content && ParseRecord(*content, record) && file == FileOf(record.GetUint64("dbid"))) return true;
    if (content) {
        SetAside(file);
    } else {
        qo_lib::qoLog().Error("cannot read %s", file.c_str());
    }
    return false;
}

Path Roles::FileOf(uint64_t roleId) const {
    return m_folder / (std::to_string(roleId) + kExtension);
}

bool Roles::Has(uint64_t roleId) const {
    return Exists(FileOf(roleId));
}

bool Roles::IsValidName(const std::string& name) const {
    const auto isControl = [](unsigned char byte) { return byte < ' '; };
    return CheckNameForm(name) == kNameAllowed && std::none_of(name.begin(), name.end(), isControl) &&
           m_bannedWords.CheckName(name);
}

bool Roles::IsTaken(const std::string& name) const {
    if (StandIns::HasName(name)) return true;
    return std::any_of(m_names.begin(), m_names.end(), [&name](const auto& role) { return role.second == name; });
}

// Saved at once: from now on another role may take the old name, and no two files shall hold the same.
void Roles::Rename(CGameUser& user, const std::string& name) {
    user.name = m_names[user.account.dbId] = name;
    Save(user);
}

Roles::Result Roles::Create(const Account& account, int serverId, const std::string& name) {
    const uint64_t roleId = RoleId(account, serverId);
    if (!IsValidName(name)) return kBadName;
    if (IsTaken(name)) return kNameTaken;

    CGameUser* user = Has(roleId) ? nullptr : World()->CreateUser();
    if (!user) return kFailed;
    user->name = name;
    user->account.dbId = roleId;
    user->account.id = account.id;
    user->account.createTime = user->account.loginTime = GetServerTime();
    const Complaint complaint = Endow(*user, serverId);
    if (complaint) std::fprintf(stderr, "The local servers make no role: %s.\n", complaint->c_str());
    const bool saved = !complaint && Save(*user);
    World()->DestroyObject(user, true);
    if (!saved) return kFailed;
    m_names[roleId] = name;
    return kCreated;
}

CGameUser* Roles::Load(uint64_t roleId) {
    QoDict record;
    if (!ReadRecord(FileOf(roleId), record)) {
        if (!Has(roleId)) m_names.erase(roleId);
        return nullptr;
    }
    CGameUser* user = World()->CreateUser();
    if (user && user->Load(&record)) return user;
    qo_lib::qoLog().Error("%s is sound, but does not suit the tables", FileOf(roleId).c_str());
    World()->DestroyObject(user, true);
    return nullptr;
}

bool Roles::Save(CGameUser& user) const {
    QoDict record;
    if (!user.Save(&record)) return false;

    const std::optional<std::string> bytes = WriteRecord(record);
    if (!bytes) {
        qo_lib::qoLog().Error("the role %s is too large to be saved", user.name.c_str());
        return false;
    }
    return ReplaceFile(FileOf(user.account.dbId), Sha256Hex(*bytes) + *bytes);
}

}  // namespace localserver
