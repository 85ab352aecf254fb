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

// What one feature adds to one hero.
struct SBonus {
    struct Amount {
        uint8_t code = 0;  // as DealNpcAttrChange knows it: flat, or in percent of the base
        int32_t value = 0;
    };

    std::vector<Amount> amounts;
    std::vector<qo_lib::QoExpr*> formulas;  // of a table; they run on the hero when the bonus is set
};

// The bonuses that a hero carries from fight to fight, each under its name and each once.
//
// They are in none of his forms: each end works them out. The heroes of a roster get theirs from CRosterBonus; Set is
// for the others, such as a rival's heroes or the copies that a server sends for a fight.
class CBonuses {
public:
    explicit CBonuses(CGameCreature& owner) : m_owner(owner) {}

    void Set(const std::string& name, SBonus bonus);  // in place of what he has under that name
    void Clear(const std::string& name);              // takes back what was given, whatever he has become since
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
