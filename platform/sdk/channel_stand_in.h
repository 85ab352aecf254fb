#pragma once

#include <map>
#include <string>

#include "platform/sdk/channel_sdk.h"

namespace platform {

// The channel behind SFGameNativeInterface. It shows nothing and asks nobody: a test or a host says here what it is
// to answer, and reads what it was told. An answer follows the choices as they stand when it is given.
struct ChannelStandIn {
    enum class ExitAnswer { kNoQuestion, kConfirmed, kDeclined };
    struct Role {
        std::string id;
        std::string name;
        std::string level;
        std::string zoneId;
        std::string zoneName;
    };

    SFNativeOnlineUser user{"tolvarne", "stand-in", "guest", {}};
    int loginsToFail = 0;
    ExitAnswer exitAnswer = ExitAnswer::kNoQuestion;

    int loginsAsked = 0;
    Role role;
    std::map<std::string, std::string> data;  // the newest JSON of each kind
    bool destroyed = false;
};

ChannelStandIn& Channel();
void HoldChannelAnswers(bool held);  // as a slow channel does, or a player who takes their time
void ResetChannel();                 // as at the start of the process: no callbacks, no answers under way

}  // namespace platform
