#pragma once

#include <array>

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
    // The item ids of the three places, 0 for an empty one. The window has called CheckUpLevel.
    bool Send_GroupUpLevel(uint16_t groupId, const std::array<int32_t, 3>& materials) const;

private:
    int RC_GroupInfo(qo_lib::QoPacket& in);
    int RC_GroupGetLuck(qo_lib::QoPacket& in);
    int RC_GroupUpLevel(qo_lib::QoPacket& in);
};

CGsGroupMgrClt* GroupSystem();  // null without a world
