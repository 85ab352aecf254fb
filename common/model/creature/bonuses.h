#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/model/creature/attributes.h"

namespace qo_lib {
class QoExpr;
}

// The bonus that one feature gives to one hero.
struct SBonus {
    struct Amount {
        uint8_t code = 0;  // flat, or in percent of the base, as in DealNpcAttrChange
        int32_t value = 0;
    };

    std::vector<Amount> amounts;
    std::vector<qo_lib::QoExpr*> formulas;  // from a table; they run on the hero when the bonus is set
};

// The bonuses that a hero keeps from fight to fight. Each has a name and exists only once.
//
// They aren't part of the hero's stored or sent forms: each end computes them. The heroes of a roster get theirs from
// CRosterBonus. Use Set for other heroes, such as those of a rival or the copies that a server sends for a fight.
class CBonuses {
public:
    explicit CBonuses(CGameCreature& owner) : m_owner(owner) {}

    void Set(const std::string& name, SBonus bonus);  // replaces the hero's bonus with that name
    // takes back exactly what was given, however the hero has changed since
    void Clear(const std::string& name);
    void CopyFrom(const CBonuses& other);

private:
    struct Share {
        int32_t additions = 0;
        int32_t rate = 0;
    };
    using Shares = std::array<Share, kAttrCount>;
    struct Carried {
        SBonus bonus;
        Shares given;
    };

    Shares ReadShares() const;
    void RecomputeAfter(const Shares& change) const;

    CGameCreature& m_owner;
    std::map<std::string, Carried> m_carried;
};
