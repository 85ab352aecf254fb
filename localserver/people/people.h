#pragma once

#include <optional>

#include "localserver/people/stand_ins.h"
#include "localserver/store/roles.h"

namespace localserver {

struct Area;

// A copy of somebody with his heroes, to look at or to fight, for as long as this lives. Changes to it are forgotten.
class UserCopy {
public:
    CGameUser* Get() const { return m_stored ? m_stored.get() : m_standIn.Get(); }  // null when there is no such role

private:
    friend class People;
    UserCopy(StandInUser standIn, Roles::Copy stored) : m_standIn(std::move(standIn)), m_stored(std::move(stored)) {}

    StandInUser m_standIn;
    Roles::Copy m_stored;
};

// Other players as a feature sees them: stand-ins and real roles alike, whether those are in the game or not. A real
// role is shown as of the last commit; to change him or to tell him something, ask Players for him.
class People {
public:
    People(Roles& roles, const StandIns& standIns) : m_roles(roles), m_standIns(standIns) {}

    std::vector<RoleSummary> All(const Area& area) const;  // with those of the servers that were merged with it
    std::optional<RoleSummary> Find(uint64_t roleId) const;
    UserCopy Copy(uint64_t roleId) const;

private:
    Roles& m_roles;
    const StandIns& m_standIns;
};

}  // namespace localserver
