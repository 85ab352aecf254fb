#pragma once

#include "common/protocol/friend.h"
#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_FRIEND_FOUND;  // const SFoundFriend*, or null when nobody was found
extern qo_lib::QoEventDefine CEV_FRIEND_BOUND;  // the attempt to bind the friend has ended, successfully or not
extern qo_lib::QoEventDefine CEV_FRIEND_NAMED;  // the name of the bound friend has come

// Binds the player to one friend. The friend's identity is in CGameUser::profile.
class CFriendClt : public CSystemPart {
public:
    // searches for that player; false for the player's own id, or when the player already has a friend
    bool SendBindFriend(uint64_t roleId) const;
    void SendBindFriendSure() const;  // binds the player who was found last
    void SendBindFriendName() const;

private:
    void RegisterCmds(CCmdChannel& channel) override;
    void RC_BindFriendBack(CGameUser&, const SFoundFriend& answer);
    void RC_BindFriendSureBack(CGameUser& user, const SBoundFriend& answer);
    void RC_BindFriendName(CGameUser& user, const std::string& name);
};

CFriendClt* FriendSystem();  // null without a world
