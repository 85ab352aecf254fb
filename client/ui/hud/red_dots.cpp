// When the HUD tells the player that something waits for him.

#include <algorithm>

#include "client/ui/framework/marks.h"
#include "client/ui/hud/day_task.h"
#include "client/ui/hud/hud_icons.h"
#include "client/ui/hud/pull_down.h"
#include "client/ui/hud/ui_layer.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "common/systems/register/sign_in.h"
#include "common/systems/task/task_system.h"
#include "common/world/game_host.h"

namespace {

// GetSynthesisItem has to succeed first, as CheckItemSynthesis tests the materials and gold that
// it has filled in for one piece.
bool CanSynthesise(CGameUser& user, uint32_t itemId) {
    const CGsItem* items = ItemSystem_Shared();
    ItemCounts materials;
    int gold = 0;
    return items && items->GetSynthesisItem(&user, itemId, 1, materials, gold) &&
           items->CheckItemSynthesis(&user, itemId, 1, materials, gold);
}

// True at the first empty slot that could be filled now. An item found in the bags is judged by
// CheckEquip alone; synthesis is asked only when the bags have none, so an owned item that fails
// the check does not fall back on it.
bool CanFillASlot(CGameUser& user, CEquipContainer& equipment) {
    equipment.loadCanEquipIndex();
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
        if (equipment.GetEquip(slot)) continue;
        const uint32_t wanted = equipment.GetEquipIndex(slot);
        CItemInstance* item = user.GetBags().GetItemWithIndex(wanted);
        if (item ? equipment.CheckEquip(item, slot, false) : CanSynthesise(user, wanted)) return true;
    }
    return false;
}

bool CanEquipAHero(CGameUser& user) {
    const std::vector<CGameNpc*> heroes = user.GetHeroes().Heroes();
    return std::any_of(heroes.begin(), heroes.end(),
                       [&user](const CGameNpc* hero) { return CanFillASlot(user, hero->Equipment()); });
}

bool CanHandInATask(CGameUser& user) {
    const CUserTask* tasks = FindUserTask(user);
    if (!tasks || !TaskSystem_Shared()) return false;
    return std::any_of(tasks->slots.begin(), tasks->slots.end(), [&user](const SUserTaskInfo& task) {
        // The row is dereferenced, so the slot must be known to be in use first.
        return task.IsInUse() && TaskSystem_Shared()->CanFinishTask(*task.row, user);
    });
}

}  // namespace

void CGameUILayer::refreshRedPoint() {
    // Emptied first, so that an id marked earlier cannot keep the menu's button lit; the tips
    // below enter theirs anew.
    m_redDots.clear();
    PullDownTip();
    RegisterTip();
}

void CGameUILayer::PullDownTip() {
    TaskTip();
    HeroTip();
}

void CGameUILayer::HeroTip() {
    SetTip(kFuncHeroes, GetUser() && CanEquipAHero(*GetUser()));
}

void CGameUILayer::TaskTip() {
    // Without a player the dot is taken away rather than left as it was.
    SetTip(kFuncTasks, GetUser() && CanHandInATask(*GetUser()));
    m_dayTask->updateUI();
}

void CGameUILayer::RegisterTip() {
    const bool due = GetUser() && CheckCanGet(*GetUser());
    SetRedDot(m_icons->Get(kFuncSignIn), due, 5);
    m_icons->SetGlow(kFuncSignIn, due);
}

void CGameUILayer::SetTip(EFUNC_TYPE id, bool on) {
    m_redDots[id] = on;
    m_pullDown->refreshTipPoint(id, on);
    const auto isOn = [](const auto& dot) { return dot.second; };
    // Looks at the whole map and not at this id alone: if heroes are on and tasks go off, the
    // button keeps its dot.
    SetRedDot(*m_pullDownButton, std::any_of(m_redDots.begin(), m_redDots.end(), isOn));
}
