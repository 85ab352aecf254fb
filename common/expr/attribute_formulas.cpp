// Formulas that read a creature's values, and formulas that add to its attributes until they run in reverse.

#include "common/battle/skill/skill_container.h"
#include "common/data/npc_table.h"
#include "common/expr/formula.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/item/item.h"
#include "common/model/item/item_tables.h"

namespace {

// The attribute is a template argument, so each entry of g_formulas gets its own handler and no
// attribute has to be passed at run time.
template <EAttr kAttr>
bool GetAttr(const CGameCreature& creature, const CFormulaCall& call) {
    return call.Answer(creature.data.Value(kAttr));
}

template <EAttr kAttr>
bool AddAttr(CGameCreature& target, const CFormulaCall& call) {
    // Change turns the sign of the argument when the formula runs in reverse, so one statement
    // serves both ways: an amount of 50 is added as 50 and later as -50. The argument must be the
    // same both times, or a remainder stays on the attribute.
    target.data[kAttr].AddATemp(call.Change(0));
    return true;
}

template <EAttr kAttr>
bool AddWithRate(CGameCreature& target, const CFormulaCall& call) {
    // The rate is the second argument and the flat amount the first. With the arguments 100 and 5,
    // the rate grows by 5 here and AddAttr then adds 100. Both parts go through Change, so a
    // reverse run takes back both.
    target.data[kAttr].AddRate(call.Change(1));
    return AddAttr<kAttr>(target, call);
}

bool AddMaxHp(CGameCreature& target, const CFormulaCall& call) {
    AddWithRate<kAttrMaxHp>(target, call);
    // Sent after both parts of the change, so that whoever reacts to it finds the new maximum. The
    // current hp is not adjusted here.
    target.OnShowAttribChanged(kShownMaxHp);
    return true;
}

bool AddMoveSpeed(CGameCreature& target, const CFormulaCall& call) {
    AddAttr<kAttrMoveSpeed>(target, call);
    // As with the maximum hp, the notice has to follow the change. Registering plain AddAttr for
    // the speed would change the value without this notice.
    target.OnShowAttribChanged(kShownMoveSpeed);
    return true;
}

// Reads a plain field of the creature's data, such as hp or fury, which is not kept as an
// attribute and so has no EAttr for GetAttr.
template <auto kField>
bool GetData(const CGameCreature& creature, const CFormulaCall& call) {
    return call.Answer(creature.data.*kField);
}

bool GetUserLevel(const CGameCreature& creature, const CFormulaCall& call) {
    // Creatures that are not users answer 0, so a formula can use Level on anyone without failing.
    return call.Answer(creature.IsUser() ? creature.data.GetEffectiveLevel() : 0);
}

bool GetNpcLevel(CGameCreature& creature, const CFormulaCall& call) {
    // The cast serves as a type test. This is the counterpart of GetUserLevel: here a creature
    // that is not an NPC answers 0.
    return call.Answer(ObjectCast<CGameNpc>(&creature) ? creature.data.GetEffectiveLevel() : 0);
}

bool GetSex(const CGameCreature& creature, const CFormulaCall& call) {
    const SNpc* row = creature.GetNpcInfo();
    // A creature without a table row gives no answer at all, since 0 could be mistaken for a real
    // value.
    return row && call.Answer(row->sex);
}

bool IsDead(const CGameCreature& creature, const CFormulaCall& call) {
    return call.Answer(creature.IsDead());
}

bool IsSummoned(CGameCreature& creature, const CFormulaCall& call) {
    const CGameNpc* npc = ObjectCast<CGameNpc>(&creature);
    // creatorId is 0 unless something created the NPC on behalf of another; the AddBattleNpc
    // formula sets it to the id of the summoner. Creatures of other kinds answer false.
    return call.Answer(npc && npc->creatorId != 0);
}

// Needs no creature, so it is registered without OnSelf or OnTarget. It reads the skill that the
// formula is run for and fails when there is none, whereas GetSkillLevel looks a skill up by its
// number.
bool GetOwnSkillLevel(const CFormulaCall& call) {
    return call.content.skill && call.Answer(call.content.skill->level);
}

bool GetSkillLevel(const CGameNpc& npc, const CFormulaCall& call) {
    const CSkillInstance* skill = npc.Skills().FindSkill(call.Int(0));
    // A skill that the NPC has not got counts as level 0, which lets conditions compare levels
    // without first asking whether the skill exists.
    return call.Answer(skill ? skill->level : 0);
}

bool GetItemLevel(const CFormulaCall& call) {
    const CItemInstance* item = call.content.item;
    if (!item) return false;
    // For equipment the level of the piece itself wins over the level of its class. A piece at
    // level 7 whose class has itemLevel 20 answers 7; an item without equipment data answers 20.
    // An item with no class either answers 0, and no item at all makes the formula fail.
    if (item->equip) return call.Answer(item->equip->level);
    return call.Answer(item->itemClass ? item->itemClass->itemLevel : 0);
}

// The names do not always tell whose value is read: GetStr asks the target and GetSelfStr the
// acting creature, but GetPhyDmg, GetMagicDmg, GetStarLevel and GetColorLevel also read from the
// acting one. The Add formulas all change the target.
CFormula g_formulas[] = {
    {"GetStr", "", OnTarget<GetAttr<kAttrStr>>},
    {"GetDex", "", OnTarget<GetAttr<kAttrDex>>},
    {"GetWit", "", OnTarget<GetAttr<kAttrWit>>},
    {"GetLucky", "", OnTarget<GetAttr<kAttrLucky>>},
    {"GetMaxHp", "", OnTarget<GetAttr<kAttrMaxHp>>},
    {"GetPhyD", "", OnTarget<GetAttr<kAttrPhyD>>},
    {"GetMagicD", "", OnTarget<GetAttr<kAttrMagicD>>},
    {"GetPhyChit", "", OnTarget<GetAttr<kAttrPhyChit>>},
    {"GetMagicChit", "", OnTarget<GetAttr<kAttrMagicChit>>},
    {"GetMoveSpeed", "", OnTarget<GetAttr<kAttrMoveSpeed>>},
    {"GetChitRate", "", OnTarget<GetAttr<kAttrChitRate>>},

    {"GetSelfStr", "", OnSelf<GetAttr<kAttrStr>>},
    {"GetSelfDex", "", OnSelf<GetAttr<kAttrDex>>},
    {"GetSelfWit", "", OnSelf<GetAttr<kAttrWit>>},
    {"GetSelfLucky", "", OnSelf<GetAttr<kAttrLucky>>},
    {"GetSelfMaxHp", "", OnSelf<GetAttr<kAttrMaxHp>>},
    {"GetPhyDmg", "", OnSelf<GetAttr<kAttrPhyA>>},
    {"GetMagicDmg", "", OnSelf<GetAttr<kAttrMagicA>>},

    {"AddStr", "amount", OnTarget<AddAttr<kAttrStr>>},
    {"AddLif", "amount", OnTarget<AddAttr<kAttrLif>>},
    {"AddDex", "amount", OnTarget<AddAttr<kAttrDex>>},
    {"AddWit", "amount", OnTarget<AddAttr<kAttrWit>>},
    {"AddLucky", "amount", OnTarget<AddAttr<kAttrLucky>>},
    {"AddMaxHp", "amount [percent]", OnTarget<AddMaxHp>},
    {"AddPhyA", "amount [percent]", OnTarget<AddWithRate<kAttrPhyA>>},
    {"AddMagicA", "amount [percent]", OnTarget<AddWithRate<kAttrMagicA>>},
    {"AddPhyD", "amount [percent]", OnTarget<AddWithRate<kAttrPhyD>>},
    {"AddMagicD", "amount [percent]", OnTarget<AddWithRate<kAttrMagicD>>},
    {"AddPhyChit", "amount", OnTarget<AddAttr<kAttrPhyChit>>},
    {"AddMagicChit", "amount", OnTarget<AddAttr<kAttrMagicChit>>},
    {"AddHit", "amount [percent]", OnTarget<AddWithRate<kAttrHit>>},
    {"AddDodge", "amount [percent]", OnTarget<AddWithRate<kAttrDodge>>},
    {"AddMoveSpeed", "amount", OnTarget<AddMoveSpeed>},
    {"AddSuckBloodRate", "amount", OnTarget<AddAttr<kAttrSuckBloodRate>>},
    {"AddChitRate", "amount", OnTarget<AddAttr<kAttrChitRate>>},
    {"AddHpRecovery", "amount", OnTarget<AddAttr<kAttrHpRecovery>>},
    {"AddMpRecovery", "amount", OnTarget<AddAttr<kAttrMpRecovery>>},
    {"AddTreatRate", "amount", OnTarget<AddAttr<kAttrTreatRate>>},
    {"AddIgnorePhy", "amount", OnTarget<AddAttr<kAttrIgnorePhy>>},
    {"AddIgnoreMagic", "amount", OnTarget<AddAttr<kAttrIgnoreMagic>>},
    {"AddPhyRate", "amount", OnTarget<AddAttr<kAttrPhyRate>>},
    {"AddMagicRate", "amount", OnTarget<AddAttr<kAttrMagicRate>>},

    {"GetHp", "", OnTarget<GetData<&SCreData::hp>>},
    {"GetSelfHp", "", OnSelf<GetData<&SCreData::hp>>},
    {"GetFury", "", OnTarget<GetData<&SCreData::fury>>},
    {"GetStarLevel", "", OnSelf<GetData<&SCreData::starLevel>>},
    {"GetColorLevel", "", OnSelf<GetData<&SCreData::colorLevel>>},
    {"Level", "", OnSelf<GetUserLevel>},
    {"HeroLevel", "", OnTarget<GetNpcLevel>},
    {"Sex", "", OnTarget<GetSex>},
    {"IsDead", "", OnTarget<IsDead>},
    {"IsCreateNpc", "", OnTarget<IsSummoned>},
    {"SkillLevel", "", GetOwnSkillLevel},
    {"GetSkillLevel", "skill", OnSelf<GetSkillLevel>},
    {"ItemEnchantLevel", "", GetItemLevel},
};

}  // namespace
