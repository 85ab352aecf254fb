#pragma once

#include <functional>
#include <string>

#include "common/model/creature/bonuses.h"

class CGameNpc;
class CGameUser;

// A feature's bonus for the heroes of every roster, said once in its shared rules and so the same on both ends:
//
//     SBonus PostBonus(const CGameUser& user, const CGameNpc& hero) { return {{}, PostOf(user).npcValues}; }
//     const CRosterBonus g_postBonus("post", PostBonus);
//     ...
//     user.GetHeroes().RefreshBonuses();  // whenever the answer may have changed; once too often does no harm
//
// The roster asks by itself for a hero who joins, and for all after it has been read. The rule changes nothing, and
// answers {} for a hero who gets none. The help hero is not asked for.
class CRosterBonus {
public:
    using Rule = std::function<SBonus(const CGameUser& user, const CGameNpc& hero)>;

    CRosterBonus(std::string name, Rule rule);
    CRosterBonus(const CRosterBonus&) = delete;
    CRosterBonus& operator=(const CRosterBonus&) = delete;
    ~CRosterBonus();

    static void GiveAll(const CGameUser& user, CGameNpc& hero);  // the roster's own call

private:
    const std::string m_name;
};
