// What the skill container asks the game's script about talents.

#include <iterator>

#include "common/battle/skill/skill_container.h"
#include "common/model/creature/creature.h"
#include "common/world/game_host.h"
#include "qo_lib/lua.h"

namespace {

// The attributes that the talent types from 1 upwards increase.
constexpr EAttr kTalentAttributes[] = {kAttrPhyA,  kAttrMagicA, kAttrPhyD, kAttrMagicD,
                                       kAttrMaxHp, kAttrHit,    kAttrDodge};

// Runs one script function and reports whether it worked; the caller's name is used only in the
// log. In the signature, the letters before the colon stand for the values passed in, those after
// it for the pointers that take the results.
template <class... Arguments>
bool Ask(const char* asker, const char* function, const char* signature, Arguments... arguments) {
    // A missing script becomes an error text too, so both failures are logged and answered alike.
    const char* error = GameScript() ? GameScript()->Call(function, signature, arguments...) : "no script";
    if (error) qo_lib::qoLog().Info("%s %s", asker, error);
    return !error;
}

// Adds the address of its own number as the last argument, so the signature must end in exactly
// one integer result. A failed call gives 0, which looks the same as a script answer of 0.
template <class... Arguments>
int AskNumber(const char* asker, const char* function, const char* signature, Arguments... arguments) {
    int number = 0;
    return Ask(asker, function, signature, arguments..., &number) ? number : 0;
}

}  // namespace

uint32_t CSkillContainer::GetTalentID(uint32_t npcId) {
    return static_cast<uint32_t>(AskNumber("GetTalentID", "GetTalent", "i:i", npcId));
}

// neededLevel may be null. It is written whenever the call succeeds, even if the answer is no, and
// stays untouched when the call fails.
bool CSkillContainer::CheckTalentLv(int ownerLevel, int talentLevel, int* neededLevel) {
    bool allowed = false;
    int needed = 0;
    if (!Ask("CheckTalentLv", "IsTalentLv", "ii:bi", ownerLevel, talentLevel, &allowed, &needed)) return false;
    if (neededLevel) *neededLevel = needed;
    return allowed;
}

// Both results keep the caller's values unless the script names a positive item and a positive
// count, so set them before the call.
void CSkillContainer::GetTalentItem(uint32_t npcId, uint8_t talentLevel, uint32_t& itemId, int& count) {
    int item = 0;
    int needed = 0;
    const bool known = Ask("GetTalentItem", "GetLvTalentNeedItem", "ii:ii", npcId, int{talentLevel}, &item, &needed);
    if (!known || item <= 0 || needed <= 0) return;
    itemId = static_cast<uint32_t>(item);
    count = needed;
}

// On failure type keeps its old value.
void CSkillContainer::GetTalentTypeIdx(uint8_t& type) {
    int drawn = 0;
    if (Ask("GetTalentTypeIdx", "GetTalentType", "i:i", 0, &drawn)) type = static_cast<uint8_t>(drawn);
}

int CSkillContainer::GetTalentBaseValue(int first, int second) {
    return AskNumber("GetTalentBase", "GetTalentBase", "ii:i", first, second);
}

int CSkillContainer::GetTalentAddCount(int talentLevel, int type, int value) {
    return AskNumber("GetTalentAttribute", "GetTalentAttribute", "iii:i", talentLevel, type, value);
}

int CSkillContainer::GetMaxTalentAttribute(int talentLevel, int type) {
    return AskNumber("GetMaxTalentAttribute", "GetMaxTalentAttribute", "ii:i", talentLevel, type);
}

// Nothing here remembers what was added, so a removal must pass the same type and value as the
// addition it undoes.
void CSkillContainer::TalentData(uint8_t type, int32_t value, bool remove) {
    // Type 0 would index before the array and type 8 past its end; type 3 reads index 2,
    // kAttrPhyD.
    if (type < 1 || type > std::size(kTalentAttributes) || value <= 0) return;
    m_owner->data[kTalentAttributes[type - 1]].AddATemp(remove ? -value : value);
}
