#pragma once

#include <functional>
#include <string>

#include "common/model/creature/bonuses.h"

class CGameNpc;
class CGameUser;

// A feature's bonus for the heroes of every roster, defined once in its shared rules and therefore the same on both
// ends:
//
//     SBonus PostBonus(const CGameUser& user, const CGameNpc& hero) { return {{}, PostOf(user).npcValues}; }
//     const CRosterBonus g_postBonus("post", PostBonus);
//     ...
//     user.GetHeroes().RefreshBonuses();  // whenever the result may have changed; an extra call does no harm
//
// The roster calls the rule by itself for a new hero, and for all heroes after it has been read. The rule changes
// nothing, and returns {} for a hero without a bonus. It isn't called for the help hero.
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
