// His family, which the Hearth is: it takes everybody.

#include "common/systems/family/family.h"
#include "client/systems/family_client.h"
#include "client/systems/garrison_client.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "tests/client/life/life.h"

namespace {

bool HasFamily() {
    return Life::User().family.id != 0;
}

bool Join(Life& life) {
    if (HasFamily()) return false;
    FamilyMgrSystem()->Send_OpenFamily();
    life.Answered();
    for (const FamilyBase& family : FamilyMgrSystem()->GetJoinList()) {
        if (family.joinType != kAdmitsAtOnce) continue;
        FamilyMgrSystem()->Send_JoinFamily(family.id);
        return life.Answered() && HasFamily();
    }
    return false;
}

bool Worship(Life& life) {
    if (!HasFamily() || !Life::User().CheckCanWorship()) return false;
    const FamilyInfo::Member highest = Life::User().family.record->members.front();
    const int before = Life::User().family.worships;
    FamilyMgrSystem()->Send_Worship(highest->id);
    return life.Answered() && Life::User().family.worships > before;
}

const RegisterChores chores({
    {"family: joining one", kFuncFamily, SChore::kOnce, Join},
    {"family: worship", kFuncFamily, SChore::kAgain, Worship},
});

}  // namespace
