#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "common/model/reward.h"
#include "localserver/realm/feature.h"

namespace localserver {

// What a feature writes to a player. Rewards that one mail cannot hold follow in further mails.
struct Letter {
    std::string title;  // of at most 60 bytes; it stays as it is written, in every language
    std::string content;
    std::vector<SReward> rewards;
    std::chrono::hours kept{30 * 24};
};

// The mailboxes of all roles, in the game or not.
//
//     GetRealm().features.Get<Mail>().Post(roleId, {"Your rank", "You are among the best.", {{kRewardDiamonds, 50}}});
class Mail : public Feature {
public:
    void Post(uint64_t roleId, const Letter& letter);

private:
    bool Start() override;
};

}  // namespace localserver
