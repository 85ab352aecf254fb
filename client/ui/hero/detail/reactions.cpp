// How the window of the player's own heroes reacts to the model's events. It shows one hero, but the events are sent
// for any creature, including copies and heroes of a roster that is being read.

#include "client/core/reactions.h"

#include "client/core/client_events.h"
#include "client/systems/hero_client.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/detail/role_layer.h"
#include "client/ui/hero/detail/skill_layer.h"
#include "client/ui/hero/detail/talent_up_data_layer.h"
#include "client/ui/hero/equip/equip_layer.h"
#include "common/battle/battle_events.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"

namespace {

// Null also when the window is open but its hero is gone, so that handlers need only one test.
CGameRoleLayer* Window() {
    auto* window = FindWindow<CGameRoleLayer>(kFuncHero);
    return window && window->Hero() ? window : nullptr;
}

// Compares the objects themselves, so an event for a copy of the shown hero is ignored.
CGameRoleLayer* WindowOf(const CGameCreature* hero) {
    CGameRoleLayer* window = Window();
    return window && window->Hero() == hero ? window : nullptr;
}

// Runs while the hero still has the old values, which the equipment page keeps until HeroEquip
// plays the change.
void BeforeHeroEquip(CGameNpc* hero) {
    if (CGameRoleLayer* window = WindowOf(hero)) window->Equipment().RecordOldCreData();
}

void HeroEquip(CGameNpc* hero, int slot) {
    CGameRoleLayer* window = WindowOf(hero);
    if (!window) return;
    window->Equipment().runEquipAction();  // first, since it works out the new values
    window->RefreshEquip(slot);
}

// The event names no hero, so it applies to whichever is shown; -1 refreshes all slots.
void EquippedFully() {
    CGameRoleLayer* window = Window();
    if (!window) return;
    window->Equipment().EndKeyEquip();
    window->RefreshEquip(-1);
}

void AddSkillLevel(CGameCreature* hero) {
    if (CGameRoleLayer* window = WindowOf(hero)) window->RefreshSkill();
}

// The window holds the id only until a timer without delay fires, so HeroAdvanced must follow
// before that to show the new skill.
void HeroAddSkill(CGameCreature* hero, uint32_t skillId) {
    if (CGameRoleLayer* window = WindowOf(hero)) window->NoteNewSkill(skillId);
}

void HeroAdvanced(CGameNpc* hero, int oldColor, int newColor) {
    CGameRoleLayer* window = WindowOf(hero);
    // Only a rise is celebrated: from 2 to 3 plays the action, from 3 to 3 or to 2 does nothing.
    if (window && oldColor < newColor) window->runAdvancedAction(oldColor, newColor);
}

void HeroEvolution(CGameNpc* hero, int oldStars, int newStars) {
    CGameRoleLayer* window = WindowOf(hero);
    if (window && oldStars < newStars) window->runEvolutionAction(oldStars, newStars);
}

void Refresh() {
    if (CGameRoleLayer* window = Window()) window->RefreshInfo(-1);
}

void ItemSmithed(CGameNpc*, int, int levelRose) {
    // A smithing that reports 0 here causes no refresh.
    if (levelRose) Refresh();
}

// Together with the window that may lie over it.
void RefreshWhole(CGameRoleLayer& window) {
    window.RefreshInfo(-1);
    // The refining layer keeps its own view of the hero, so it is loaded again if it is open.
    auto* refining = window.Child<CGameTalentUpDataLayer>(CGameTalentUpDataLayer::kTag);
    if (refining && window.Hero()) refining->OverLoad(*window.Hero());
}

void HeroTalent(CGameNpc* hero) {
    if (CGameRoleLayer* window = WindowOf(hero)) RefreshWhole(*window);
}

void GoldChanged() {
    if (CGameRoleLayer* window = Window()) window->Skills().OnGoldChanged();
}

void SendSkills() {
    if (CGameRoleLayer* window = Window()) window->Skills().SendAddSkill();
}

void SkillsAnswered() {
    CGameRoleLayer* window = Window();
    if (!window) return;
    // Settles the costs first, because RefreshSkill then draws the purse as the user's amounts
    // less what is still pending.
    window->Skills().OnAnswered();
    window->RefreshSkill();
}

// Requests and answers may have been lost, and all heroes are as the server has them.
void RosterRead() {
    // Does not use Window(), which would hide the very case handled here: a window that is open
    // while its hero has vanished from the roster, and which therefore closes.
    auto* window = FindWindow<CGameRoleLayer>(kFuncHero);
    if (!window) return;
    if (!window->Hero()) return window->CloseUI();
    // What was pending or sent no longer counts against the amounts just read, so it is cleared
    // before the refresh draws them.
    window->Skills().ClearMoneyAndSP();
    window->Equipment().EndKeyEquip();
    RefreshWhole(*window);
}

// Constructing this object at program start does the registration. Each handler's parameters have
// to fit those its event is sent with.
const RegisterReactions reactions("hero_detail", [](CReactions& on) {
    on.Event(EVENT_HERO_BEFORE_EQUIP, BeforeHeroEquip);
    on.Event(EVENT_HERO_EQUIP, HeroEquip);
    on.Event(CEV_EQUIPPED_FULLY, EquippedFully);
    on.Event(EVENT_ADD_SKILL_LEVEL, AddSkillLevel);
    on.Event(EVENT_SKILL_ADDED, HeroAddSkill);
    on.Event(EVENT_HERO_ADVANCED, HeroAdvanced);
    on.Event(EVENT_HERO_EVOLUTION, HeroEvolution);
    on.Event(EVENT_ITEM_SYNTHESIS, Refresh);
    on.Event(EVENT_ITEM_SMITHING, ItemSmithed);
    on.Event(CEV_HERO_TALENT, HeroTalent);
    on.Event(CEV_SPENDING, SendSkills);
    on.Event(CEV_HERO_SKILLS, SkillsAnswered);
    on.Event(EV_CreMoneyChanged, GoldChanged);
    on.Event(EVENT_ROSTER_READ, RosterRead);
});

}  // namespace
