#include "client/systems/friend_client.h"

#include "client/core/game_client.h"
#include "common/model/user/user.h"
#include "common/protocol/friend.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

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
    if (!user || roleId == 0 || roleId == user->GetDbId() || user->profile.boundFriendId != 0) return false;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_friend::kFind), roleId));
}

void CFriendClt::SendBindFriendSure() const {
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_friend::kBind));
}

void CFriendClt::SendBindFriendName() const {
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_friend::kGetName));
}

int CFriendClt::RC_BindFriendBack(QoPacket& in) {
    SFoundFriend answer;
    if (!answer.Serialize(in) || !GetUser()) return kUnreadable;
    const SFoundFriend* found = answer.found == 1 ? &answer : nullptr;
    Broadcast(CEV_FRIEND_FOUND, found);
    return kHandled;
}

int CFriendClt::RC_BindFriendSureBack(QoPacket& in) {
    SBoundFriend answer;
    if (!answer.Serialize(in) || !GetUser()) return kUnreadable;
    if (answer.bound == 1) {
        GetUser()->profile.boundFriendId = answer.id;
        GetUser()->profile.boundFriendName = answer.name;
    }
    Broadcast(CEV_FRIEND_BOUND);
    return kHandled;
}

int CFriendClt::RC_BindFriendName(QoPacket& in) {
    std::string name;
    if (!in.ReadString(name) || !GetUser()) return kUnreadable;
    GetUser()->profile.boundFriendName = name;
    Broadcast(CEV_FRIEND_NAMED);
    return kHandled;
}
