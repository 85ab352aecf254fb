/*
 * Sends the player's requests to bind a friend and writes the server's answers into the user's
 * profile. The search has to come first, because the bind request carries no id and relies on the
 * server knowing who was found. Each answer ends in an event, which is sent after the profile has
 * been changed.
 */
#include "client/systems/friend_client.h"

#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

qo_lib::QoEventDefine CEV_FRIEND_FOUND("FriendFound", "p");
qo_lib::QoEventDefine CEV_FRIEND_BOUND("FriendBound", "");
qo_lib::QoEventDefine CEV_FRIEND_NAMED("FriendNamed", "");

namespace {

const RegisterSystemPart<CFriendClt> part(kMiscSystemName);

}  // namespace

CFriendClt* FriendSystem() {
    return part.Find();
}

void CFriendClt::RegisterCmds(CCmdChannel& channel) {
    static const Command<CFriendClt> kCommands[] = {
        {s2c_friend::kFound, &CFriendClt::RC_BindFriendBack, "s2c_misc_bind_friend"},
        {s2c_friend::kBound, &CFriendClt::RC_BindFriendSureBack, "s2c_misc_bind_friend_sure"},
        {s2c_friend::kName, &CFriendClt::RC_BindFriendName, "s2c_misc_bind_friend_name"},
    };
    channel.AddCmds(this, kCommands);
}

bool CFriendClt::SendBindFriend(uint64_t roleId) const {
    const CGameUser* user = GetUser();
    // In boundFriendId, 0 means that there is no friend yet. A refused call sends nothing, so no
    // event follows it.
    if (!user || roleId == 0 || roleId == user->GetDbId() || user->profile.boundFriendId != 0) return false;
    return Ask(c2s_friend::kFind, roleId);
}

void CFriendClt::SendBindFriendSure() const {
    Ask(c2s_friend::kBind);
}

void CFriendClt::SendBindFriendName() const {
    Ask(c2s_friend::kGetName);
}

void CFriendClt::RC_BindFriendBack(CGameUser&, const SFoundFriend& answer) {
    const SFoundFriend* found = answer.found == 1 ? &answer : nullptr;
    Broadcast(CEV_FRIEND_FOUND, found);
}

void CFriendClt::RC_BindFriendSureBack(CGameUser& user, const SBoundFriend& answer) {
    // A failed attempt leaves the profile as it was, but the event still goes out. Listeners tell
    // the outcome from boundFriendId.
    if (answer.bound == 1) {
        user.profile.boundFriendId = answer.id;
        user.profile.boundFriendName = answer.name;
    }
    Broadcast(CEV_FRIEND_BOUND);
}

void CFriendClt::RC_BindFriendName(CGameUser& user, const std::string& name) {
    user.profile.boundFriendName = name;
    Broadcast(CEV_FRIEND_NAMED);
}
