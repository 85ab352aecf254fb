#pragma once

#include "common/model/user/user.h"
#include "common/world/message.h"

// The player's own record, as messages carry it behind its mode. It's read into the receiver's own user.

struct SUserInMode {
    void Serialize(qo_lib::QoPacket& packet) { user.Serialize(packet, mode); }

    CGameUser& user;
    int32_t mode;  // of CGameUser::Serialize
};
using SUserRecord = Form<&SUserInMode::Serialize>;
