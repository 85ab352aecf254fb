#pragma once

#include <map>
#include <string>

#include "platform/sdk/channel_sdk.h"

namespace platform {

// The channel behind SFGameNativeInterface. It shows nothing and contacts nobody. A test or a host sets its answers
// here and reads what the game reported. An answer uses the settings at the time when it is given.
struct ChannelStandIn {
    enum class ExitAnswer { kNoQuestion, kConfirmed, kDeclined };
    struct Role {
        std::string id;
        std::string name;
        std::string level;
        std::string zoneId;
        std::string zoneName;
    };

    SFNativeOnlineUser user{"tolvarne", "stand-in", {}, {}};  // without a user id, this installation's own is used
    int loginsToFail = 0;
    ExitAnswer exitAnswer = ExitAnswer::kNoQuestion;

    int loginsAsked = 0;
    Role role;
    std::map<std::string, std::string> data;  // the newest JSON of each kind
    bool destroyed = false;
};

ChannelStandIn& Channel();
void HoldChannelAnswers(bool held);  // like a slow channel, or a player who takes their time
void ResetChannel();                 // as when the process starts: no callbacks, and no answers on their way

}  // namespace platform
