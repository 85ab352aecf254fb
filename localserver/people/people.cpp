#include "localserver/people/people.h"

#include <utility>

#include "localserver/areas.h"

namespace localserver {

std::vector<RoleSummary> People::All(const Area& area) const {
    std::vector<RoleSummary> all = m_standIns.All();
    for (RoleSummary& role : m_roles.All()) {
        // The lowest kServerIdBits bits of a role id name its server. A role whose server has no
        // Area is left out.
        const Area* home = FindArea(static_cast<int>(role.id % (1 << kServerIdBits)));
        if (home && home->listedAs == area.listedAs) all.push_back(std::move(role));
    }
    return all;
}

std::optional<RoleSummary> People::Find(uint64_t roleId) const {
    if (const RoleSummary* standIn = m_standIns.Find(roleId)) return *standIn;
    for (const RoleSummary& role : m_roles.All()) {
        if (role.id == roleId) return role;
    }
    return std::nullopt;
}

UserCopy People::Copy(uint64_t roleId) const {
    return StandIns::HasId(roleId) ? StandIns::Copy(roleId) : m_roles.Read(roleId);
}

}  // namespace localserver
