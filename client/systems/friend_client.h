#pragma once

#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_FRIEND_FOUND;  // const SFoundFriend*, or null when there is nobody to bind
extern qo_lib::QoEventDefine CEV_FRIEND_BOUND;  // the attempt to bind him has ended, well or not
extern qo_lib::QoEventDefine CEV_FRIEND_NAMED;  // the name of the bound friend has come

// Binds the player to one friend. Who he is lies in CGameUser::profile.
class CFriendClt : public CSystemPart {
public:
    bool SendBindFriend(uint64_t roleId) const;  // looks for him; false for himself, and for one who has a friend
    void SendBindFriendSure() const;             // binds the one who was found last
    void SendBindFriendName() const;

private:
    void RegisterCmds(CCmdChannel& channel) override;
    int RC_BindFriendBack(qo_lib::QoPacket& in);
    int RC_BindFriendSureBack(qo_lib::QoPacket& in);
    int RC_BindFriendName(qo_lib::QoPacket& in);
};

CFriendClt* FriendSystem();  // null without a world
