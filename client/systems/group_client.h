#pragma once

#include "common/protocol/group.h"
#include "common/systems/group/group_system.h"

extern qo_lib::QoEventDefine CEV_GROUPS_TOLD;  // all of them: at entry, and after each whole update of the player
extern qo_lib::QoEventDefine CEV_GROUP_LUCK;   // int group id: its luck has arrived
extern qo_lib::QoEventDefine CEV_GROUP_LEVEL;  // int group id, bool success: an attempt to raise its level has ended

// The game system "group" on the client: it keeps the player's groups identical to the server's.
class CGsGroupMgrClt : public CGsGroupMgr {
    QO_CLASS(CGsGroupMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    void Send_GroupGetLuck(uint16_t groupId) const;
    // The window has called CheckUpLevel.
    bool Send_GroupUpLevel(uint16_t groupId, const SGroupMaterials& materials) const;

private:
    void RC_GroupInfo(CGameUser& user, const SGroupList& groups);
    void RC_GroupGetLuck(CGameUser& user, uint16_t groupId, float luck);
    void RC_GroupUpLevel(CGameUser& user, uint8_t result, uint16_t groupId, const GroupUserInfo& told);
};

CGsGroupMgrClt* GroupSystem();  // null without a world
