#include "common/systems/hero/roster_bonus.h"

#include <map>
#include <utility>

#include "common/model/creature/npc.h"

namespace {

// By name, so that both ends give them in one order.
std::map<std::string, CRosterBonus::Rule>& Rules() {
    static std::map<std::string, CRosterBonus::Rule> rules;
    return rules;
}

}  // namespace

CRosterBonus::CRosterBonus(std::string name, Rule rule) : m_name(std::move(name)) {
    Rules()[m_name] = std::move(rule);
}

CRosterBonus::~CRosterBonus() {
    Rules().erase(m_name);
}

// All go before the first comes back, or a formula that reads an attribute would give more each time.
void CRosterBonus::GiveAll(const CGameUser& user, CGameNpc& hero) {
    for (const auto& [name, rule] : Rules()) hero.Bonuses().Clear(name);
    for (const auto& [name, rule] : Rules()) hero.Bonuses().Set(name, rule(user, hero));
}
