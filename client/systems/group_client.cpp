/*
 * Applies the server's news about the player's groups: the whole list, the luck of one group, or
 * the end of an attempt to raise a level. Where a level may have changed, CheckGroup runs after
 * the told values are stored, since it derives the rest from them. Each answer ends in an event,
 * even when the group is not found locally.
 */
#include "client/systems/group_client.h"

#include <algorithm>

#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsGroupMgrClt, CGsGroupMgr, 0)

qo_lib::QoEventDefine CEV_GROUPS_TOLD("GroupsTold", "");
qo_lib::QoEventDefine CEV_GROUP_LUCK("GroupLuck", "i");
qo_lib::QoEventDefine CEV_GROUP_LEVEL("GroupLevel", "ib");

namespace {

constexpr float kFullLuck = 100;

// What the server sends about a group. CheckGroup computes the rest.
void Take(const GroupUserInfo& told, GroupUserInfo& group) {
    group.level = told.level;
    // A told luck of 120 is stored as 100, while 40 stays 40.
    group.luck = std::min(told.luck, kFullLuck);
}

}  // namespace

CGsGroupMgrClt* GroupSystem() {
    return FindSystem<CGsGroupMgrClt>(kGroupSystemName);
}

bool CGsGroupMgrClt::Init(const qo_lib::QoIni& config) {
    // The shared part starts first; if it fails, no handler is registered.
    if (!CGsGroupMgr::Init(config)) return false;
    using Self = CGsGroupMgrClt;
    using namespace s2c_group;
    static const Command<Self> kCommands[] = {
        {kInfo, &Self::RC_GroupInfo, "s2c_group_info"},
        {kLuck, &Self::RC_GroupGetLuck, "s2c_group_get_luck_back"},
        {kLevelledUp, &Self::RC_GroupUpLevel, "s2c_group_uplevel_back"},
    };
    RegisterCmd(this, kCommands);
    return true;
}

void CGsGroupMgrClt::Send_GroupGetLuck(uint16_t groupId) const {
    Ask(c2s_group::kGetLuck, groupId);
}

bool CGsGroupMgrClt::Send_GroupUpLevel(uint16_t groupId, const SGroupMaterials& materials) const {
    return Ask(c2s_group::kLevelUp, groupId, materials);
}

void CGsGroupMgrClt::RC_GroupInfo(CGameUser& user, const SGroupList& groups) {
    for (const GroupUserInfo& told : groups) {
        GroupUserInfo* group = FindGroup(user, told.id);
        if (!group) {
            // An unknown group is added, a known one is updated in place, and none is removed, so
            // a group missing from the list stays.
            group = &user.GetGroups().emplace_back();
            group->id = told.id;
        }
        Take(told, *group);
    }
    CheckGroup(user);
    Broadcast(CEV_GROUPS_TOLD);
}

void CGsGroupMgrClt::RC_GroupGetLuck(CGameUser& user, uint16_t groupId, float luck) {
    if (GroupUserInfo* group = FindGroup(user, groupId)) group->luck = luck;
    Broadcast(CEV_GROUP_LUCK, int{groupId});
}

void CGsGroupMgrClt::RC_GroupUpLevel(CGameUser& user, uint8_t result, uint16_t groupId, const GroupUserInfo& told) {
    if (GroupUserInfo* group = FindGroup(user, groupId)) {
        // The told state is taken whatever the result. Only the flag in the event depends on it:
        // result 0 gives true.
        Take(told, *group);
        CheckGroup(user);
    }
    Broadcast(CEV_GROUP_LEVEL, int{groupId}, result == 0);
}
