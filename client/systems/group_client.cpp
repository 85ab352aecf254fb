#include "client/systems/group_client.h"

#include <algorithm>

#include "client/core/game_client.h"
#include "common/model/user/user.h"
#include "common/protocol/group.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsGroupMgrClt, CGsGroupMgr, 0)

qo_lib::QoEventDefine CEV_GROUPS_TOLD("GroupsTold", "");
qo_lib::QoEventDefine CEV_GROUP_LUCK("GroupLuck", "i");
qo_lib::QoEventDefine CEV_GROUP_LEVEL("GroupLevel", "ib");

namespace {

constexpr float kFullLuck = 100;

// What the server sends about a group. CheckGroup computes the rest.
void Take(const GroupUserInfo& told, GroupUserInfo& group) {
    group.level = told.level;
    group.luck = std::min(told.luck, kFullLuck);
}

}  // namespace

CGsGroupMgrClt* GroupSystem() {
    return FindSystem<CGsGroupMgrClt>(kGroupSystemName);
}

bool CGsGroupMgrClt::Init(const qo_lib::QoIni& config) {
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
    if (GetUser()) App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_group::kGetLuck), groupId));
}

bool CGsGroupMgrClt::Send_GroupUpLevel(uint16_t groupId, const std::array<int32_t, 3>& materials) const {
    return GetUser() && App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_group::kLevelUp),
                                                      SGroupLevelUp{groupId, materials}),
                                          s2c_group::kLevelledUp, ERefusal::kByMessage);
}

int CGsGroupMgrClt::RC_GroupInfo(QoPacket& in) {
    SGroupList list;
    if (!list.Serialize(in) || !GetUser()) return kUnreadable;
    for (const GroupUserInfo& told : list.groups) {
        GroupUserInfo* group = FindGroup(*GetUser(), told.id);
        if (!group) {
            group = &GetUser()->GetGroups().emplace_back();
            group->id = told.id;
        }
        Take(told, *group);
    }
    CheckGroup(*GetUser());
    Broadcast(CEV_GROUPS_TOLD);
    return kHandled;
}

int CGsGroupMgrClt::RC_GroupGetLuck(QoPacket& in) {
    uint16_t groupId = 0;
    float luck = 0;
    if ((in << groupId << luck).IsError() || !GetUser()) return kUnreadable;
    if (GroupUserInfo* group = FindGroup(*GetUser(), groupId)) group->luck = luck;
    Broadcast(CEV_GROUP_LUCK, int{groupId});
    return kHandled;
}

int CGsGroupMgrClt::RC_GroupUpLevel(QoPacket& in) {
    uint8_t result = 0;
    uint16_t groupId = 0;
    GroupUserInfo told;
    in << result << groupId;
    if (!told.Serialize(in) || !GetUser()) return kUnreadable;
    if (GroupUserInfo* group = FindGroup(*GetUser(), groupId)) {
        Take(told, *group);
        CheckGroup(*GetUser());
    }
    Broadcast(CEV_GROUP_LEVEL, int{groupId}, result == 0);
    return kHandled;
}
