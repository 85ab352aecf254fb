#pragma once

#include <optional>

#include "localserver/people/stand_ins.h"
#include "localserver/store/roles.h"

namespace localserver {

struct Area;

// Other players, as a feature sees them: stand-ins and real roles alike, in the game or not. A real role is shown with
// its values from the last commit. To change or inform a real player, use Players.
class People {
public:
    People(Roles& roles, const StandIns& standIns) : m_roles(roles), m_standIns(standIns) {}

    std::vector<RoleSummary> All(const Area& area) const;  // with those of the servers that were merged with it
    std::optional<RoleSummary> Find(uint64_t roleId) const;
    UserCopy Copy(uint64_t roleId) const;  // null when nobody has that id

private:
    Roles& m_roles;
    const StandIns& m_standIns;
};

}  // namespace localserver
