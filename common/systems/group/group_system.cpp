/*
 * Keeps each player's group records in step with the roster, the player's level and the script,
 * and turns them into hero bonuses. Roster and level-up events lead to CheckGroup, which rewrites
 * the records and then has the hero container give its bonuses again, so that GroupBonus works
 * from fresh records. Fights take another path: GetFightTemp and GetSaveTemp pick the complete
 * groups among the fighters through HaveNpc. Requirements and values come from script functions
 * through Ask.
 */
#include "common/systems/group/group_system.h"

#include <algorithm>

#include "common/data/group_table.h"
#include "common/data/resources.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/roster_bonus.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

QO_DEFINE_CLASS(CGsGroupMgr, CGameSystemImp, 0)

namespace {

constexpr float kLastingShare = 0.1f;

// The address of the result goes last, after the inputs, so the letter behind the colon in the
// signature must fit Result: i for int, f for double. A failed call gives 0, whatever the result
// holds by then.
template <class Result, class... Arguments>
Result Ask(const char* errorText, const char* function, const char* signature, Arguments... arguments) {
    Result result = 0;
    return CallScript(errorText, function, signature, arguments..., &result) ? result : 0;
}

// Truncates toward zero, so a tenth of 25 is 2 and a tenth of 9 is 0.
int Share(int value, float share) {
    return static_cast<int>(static_cast<float>(value) * share);
}

// What most modes give of a group's value on top of the lasting share.
float FightShare() {
    return 1 - static_cast<float>(GetSpecialSetting("group", "no_fight_rate"));
}

// The help hero does not count, because FindHeroByIndex looks only through the roster itself.
bool HasAllHeroes(const CHeroContainer& heroes, const SGroupInfo& row) {
    return std::all_of(row.heroIds.begin(), row.heroIds.end(),
                       [&heroes](int npcId) { return heroes.FindHeroByIndex(npcId) != nullptr; });
}

bool IsMember(const SGroupInfo& row, const CGameNpc& hero) {
    return std::find(row.heroIds.begin(), row.heroIds.end(), static_cast<int>(hero.GetNpcId())) != row.heroIds.end();
}

SBonus GroupBonus(const CGameUser& user, const CGameNpc& hero) {
    SBonus bonus;
    for (const GroupUserInfo& group : user.GetGroups()) {
        // The row is null until CheckGroup has filled it in, since a packet does not carry it.
        if (!group.active || !group.row || !IsMember(*group.row, hero)) continue;
        bonus.amounts.push_back({group.attributeCode, Share(group.attributeValue, kLastingShare)});
    }
    return bonus;
}

const CRosterBonus g_groupBonus("group", GroupBonus);

// The group's heroes among these, or none unless all of them are there.
std::vector<CGameNpc*> HaveNpc(std::vector<CGameNpc*> heroes, const GroupUserInfo& group) {
    if (group.level == 0 || !group.row) return {};
    const auto isStranger = [&group](const CGameNpc* hero) { return !hero || !IsMember(*group.row, *hero); };
    heroes.erase(std::remove_if(heroes.begin(), heroes.end(), isStranger), heroes.end());
    // With the strangers gone, the size alone tells whether the group is complete; this relies on
    // no hero being listed twice. If a row names three heroes and two of them fight, the size is 2
    // and the result is empty.
    if (heroes.size() != group.row->heroIds.size()) heroes.clear();
    return heroes;
}

}  // namespace

CGsGroupMgr* GroupSystem_Shared() {
    return FindSystem<CGsGroupMgr>("group");
}

bool CGsGroupMgr::Init(const qo_lib::QoIni&) {
    Listen(EVENT_HERO_ADDED, this, &CGsGroupMgr::OnRosterChanged);
    // Heroes that are read in come through _AddHero, which sends no event, so this one event
    // stands for the whole roster.
    Listen(EVENT_ROSTER_READ, this, &CGsGroupMgr::OnRosterChanged);
    Listen(EV_CreLevelUp, this, &CGsGroupMgr::OnLevelUp);
    return true;
}

void CGsGroupMgr::OnRosterChanged(CGameUser* user) {
    if (user) CheckGroup(*user);
}

// A level-up can unlock the groups, as CheckGroup does nothing below the enter level. Creatures
// that are no users drop out at the cast.
void CGsGroupMgr::OnLevelUp(CGameCreature* creature) {
    if (CGameUser* user = ObjectCast<CGameUser>(creature)) CheckGroup(*user);
}

EGroupError CGsGroupMgr::CheckEnter(const CGameUser& user) const {
    const int enterLevel = GetSpecialSetting("group", "enter_level");
    return user.GetLevel() < enterLevel ? kGroupLacksLevel : kGroupOk;
}

EGroupError CGsGroupMgr::CheckUpLevel(const CGameUser& user, const GroupUserInfo& group) const {
    const int needColor = GetGroupNeedColor(group.id, group.level);
    // A script call that fails also gives 0 here and so counts as the top level.
    if (!group.row || needColor == 0) return kGroupAtTopLevel;
    if (!HasAllHeroes(user.GetHeroes(), *group.row)) return kGroupLacksHero;
    const bool allGrown = std::all_of(group.row->heroIds.begin(), group.row->heroIds.end(), [&](int npcId) {
        // The pointer cannot be null, because HasAllHeroes has just found every id of the row.
        return user.GetHeroes().FindHeroByIndex(npcId)->data.colorLevel >= needColor;
    });
    return allGrown ? kGroupOk : kGroupLacksColor;
}

// The result points into the user's vector, so adding a group can leave it dangling.
GroupUserInfo* CGsGroupMgr::FindGroup(const CGameUser& user, uint16_t groupId) {
    std::vector<GroupUserInfo>& groups = user.GetGroups();
    const auto found = std::find_if(groups.begin(), groups.end(),
                                    [groupId](const GroupUserInfo& group) { return group.id == groupId; });
    return found == groups.end() ? nullptr : &*found;
}

void CGsGroupMgr::CheckGroup(CGameUser& user) const {
    if (CheckEnter(user) != kGroupOk) return;
    for (const SGroupInfo* row : ResGetAllGroup()) {
        if (!FindGroup(user, row->id)) user.GetGroups().emplace_back().id = row->id;
        // Looked up again rather than kept from before, since emplace_back may have moved the
        // records.
        GroupUserInfo& group = *FindGroup(user, row->id);
        group.row = row;
        group.active = HasAllHeroes(user.GetHeroes(), *row);
        // The level is raised from 0 to 1 here but not lowered: when a hero is missing later,
        // active turns false and the level stays.
        if (group.active && group.level == 0) group.level = 1;

        // These questions to the script follow the line above because the answers depend on the
        // level, which may just have become 1.
        group.needColor = static_cast<uint8_t>(GetGroupNeedColor(group.id, group.level));
        group.topLevel = group.needColor == 0;
        group.attributeCode = static_cast<uint8_t>(GetGroupAttrType(group.id));
        group.attributeValue = group.level > 0 ? GetGroupAttrAttr(group.id, group.level) : 0;
    }
    // Has to come after the loop, because GroupBonus reads the active flag, code and value set
    // there.
    user.GetHeroes().RefreshBonuses();
}

void CGsGroupMgr::GetFightTemp(const std::vector<GroupUserInfo>& groups, const std::vector<CGameNpc*>& fighters,
                               bool full) const {
    const float share = full ? 1 : FightShare();
    for (const GroupUserInfo& group : groups) {
        const int value = Share(group.attributeValue, share);
        // The fighters and the group's level decide, not the active flag. HaveNpc returns an empty
        // list for an incomplete group, so none of its heroes gets a part.
        for (CGameNpc* hero : HaveNpc(fighters, group)) hero->AddFightTemp(group.attributeCode, value);
    }
}

int CGsGroupMgr::GetValueInFight(int value) {
    // The shares are truncated one by one, as they are when GroupBonus and GetFightTemp hand them
    // out. With a value of 25 and no_fight_rate at 0.25, this is 2 + 18 = 20, whereas a single
    // share of 0.85 would give 21.
    return Share(value, kLastingShare) + Share(value, FightShare());
}

std::vector<GroupUserInfo> CGsGroupMgr::GetSaveTemp(const std::vector<GroupUserInfo>& groups,
                                                    const std::vector<CGameNpc*>& heroes) {
    std::vector<GroupUserInfo> saved;
    for (const GroupUserInfo& group : groups) {
        // ResetInfo fills the new record only in part, so its luck, flags and needColor keep their
        // defaults.
        if (!HaveNpc(heroes, group).empty()) saved.emplace_back().ResetInfo(group);
    }
    return saved;
}

int CGsGroupMgr::GetGroupNeedColor(uint16_t groupId, int level) {
    return Ask<int>("CGsGroupMgr::GetGroupNeedColor error: %s", "GetGroupNeedColor", "ii:i", int{groupId}, level);
}

double CGsGroupMgr::GetGroupSuccessRate(uint32_t itemId, int level) {
    return Ask<double>("CGsGroupMgr::GetGroupSuccessRate error: %s", "GetGroupSuccessRate", "ii:f", itemId, level);
}

double CGsGroupMgr::GetGroupSuccessRatio(double rate) {
    return Ask<double>("CGsGroupMgr::GetGroupSuccessRatio error: %s", "GetGroupSuccessRatio", "f:f", rate);
}

double CGsGroupMgr::GetGroupLucky(int level, double rate) {
    return Ask<double>("CGsGroupMgr::GetGroupLucky error: %s", "GetGroupLucky", "if:f", level, rate);
}

int CGsGroupMgr::GetGroupAttrType(uint16_t groupId) {
    return Ask<int>("CGsGroupMgr::GetGroupAttrType error: %s", "GetGroupAttrType", "i:i", int{groupId});
}

int CGsGroupMgr::GetGroupAttrAttr(uint16_t groupId, int level) {
    return Ask<int>("CGsGroupMgr::GetGroupAttrAttr error: %s", "GetGroupAttrAttr", "ii:i", int{groupId}, level);
}
