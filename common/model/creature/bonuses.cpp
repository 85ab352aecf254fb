/*
 * Gives a hero its named bonuses and takes them back exactly. Set applies the amounts and formulas
 * and stores the difference between attribute readings taken before and after. Clear subtracts
 * that stored difference instead of working it out again. When the difference touches a primary
 * attribute, both have the computed parts worked out anew.
 */
#include "common/model/creature/bonuses.h"

#include <algorithm>
#include <utility>

#include "common/expr/game_expression.h"
#include "common/model/creature/creature.h"

void CBonuses::Set(const std::string& name, SBonus bonus) {
    // Clearing first lets a repeated name replace its bonus, and makes an empty bonus a plain
    // removal.
    Clear(name);
    if (bonus.amounts.empty() && bonus.formulas.empty()) return;

    const Shares before = ReadShares();
    for (const auto& [code, value] : bonus.amounts) m_owner.DealNpcAttrChange(code, value);
    GameExpr()->ExecuteExprList(bonus.formulas, SExprContent(&m_owner));

    Shares given = ReadShares();
    for (int attr = 0; attr < kAttrCount; ++attr) {
        given[attr] = {WrapSub(given[attr].additions, before[attr].additions), given[attr].rate - before[attr].rate};
    }
    m_carried[name] = {std::move(bonus), given};
    RecomputeAfter(given);
}

void CBonuses::Clear(const std::string& name) {
    const auto entry = m_carried.extract(name);
    if (!entry) return;
    const auto& [bonus, given] = entry.mapped();

    // The reverse run undoes what a formula does besides the attributes. For those it may give different numbers by
    // now.
    const Shares before = ReadShares();
    GameExpr()->ExecuteExprList(bonus.formulas, SExprContent(&m_owner), true);
    // Overwrites whatever the reverse run did to the attributes: additions of 150 before it, with
    // 30 given, become 120.
    for (int attr = 0; attr < kAttrCount; ++attr) {
        SAttrValue& value = m_owner.data.attrs[attr];
        value.additions = WrapSub(before[attr].additions, given[attr].additions);
        value.rate = static_cast<int16_t>(before[attr].rate - given[attr].rate);
    }
    RecomputeAfter(given);
}

// The formulas run anew on this hero, so the stored shares are its own. Names that other lacks
// stay.
void CBonuses::CopyFrom(const CBonuses& other) {
    for (const auto& [name, carried] : other.m_carried) Set(name, carried.bonus);
}

CBonuses::Shares CBonuses::ReadShares() const {
    Shares shares;
    for (int attr = 0; attr < kAttrCount; ++attr) {
        shares[attr] = {m_owner.data.attrs[attr].additions, m_owner.data.attrs[attr].rate};
    }
    return shares;
}

// The other attributes follow from the primary ones.
void CBonuses::RecomputeAfter(const Shares& change) const {
    const auto adds = [](const Share& share) { return share.additions != 0; };
    if (std::any_of(change.begin(), change.begin() + kAttrMaxHp, adds)) m_owner.data.RecomputeAttrTemp();
}
