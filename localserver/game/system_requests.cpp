/*
 * Finds the handler for a client's system request in a fixed table, by system name and id, and
 * lets it read the payload and act on the player. The next request stands behind the payload in
 * the same packet, so even a request without effect has to be read to its exact end. A handler's
 * result tells whether that reading worked. SendChallenge and ChallengeEndTime are shared with
 * code outside the table.
 */
#include "localserver/game/system_requests.h"

#include <tuple>

#include "common/battle/release/game_target.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/protocol/misc.h"
#include "common/protocol/skill.h"
#include "common/protocol/sync.h"
#include "common/world/game_host.h"
#include "localserver/game/misc_requests.h"

namespace localserver {
namespace {

// For a request that needs no answer here: the next one stands behind its payload.
template <class... Fields>
bool Skip(Player&, QoPacket& in) {
    // The fold reads the fields from left to right, so the template arguments must name the
    // payload's types in the order in which they were written.
    std::tuple<Fields...> payload;
    std::apply([&in](Fields&... fields) { ((in << fields), ...); }, payload);
    return !in.IsError();
}

bool OnGetServerTime(Player& player, QoPacket&) {
    player.Send(kSyncSystemName, s2c_sync::kServerTime, GetServerTime());
    return true;
}

bool OnLocation(Player& player, QoPacket& in) {
    // This flag decides the type of what follows: a 64-bit number if it is true, otherwise a
    // string.
    bool byRecord = false;
    in << byRecord;
    return byRecord ? Skip<uint64_t>(player, in) : Skip<std::string>(player, in);
}

bool OnChallenge(Player& player, QoPacket&) {
    SendChallenge(player);
    return true;
}

bool SkipSkillUse(Player& player, QoPacket& in) {
    // The target reads its own form into a temporary that is then dropped. It is not read if the
    // fields before it failed.
    return Skip<uint16_t, uint8_t>(player, in) && SGameTarget().Serialize(in);
}

struct SystemRequest {
    const char* system;
    int16_t id;
    bool (*handler)(Player& player, QoPacket& in);  // reads the whole payload, then acts on player.user
};

// The types given to Skip describe each payload, so they must change together with the client's
// message.
constexpr SystemRequest kRequests[] = {
    // Actions matter only in a fight that the server runs.
    {kSyncSystemName, c2s_sync::kMoveBegin, Skip<int8_t, uint8_t>},
    {kSyncSystemName, c2s_sync::kPoseBegin, Skip<std::string, bool, uint8_t>},
    {kSyncSystemName, c2s_sync::kIdleBegin, Skip<uint8_t>},
    {kSyncSystemName, c2s_sync::kMoveUpdate, Skip<int16_t>},
    {kSkillSystemName, c2s_skill::kUse, SkipSkillUse},
    {kSyncSystemName, c2s_sync::kGetServerTime, OnGetServerTime},
    {kSyncSystemName, c2s_sync::kLocation, OnLocation},
    {kSyncSystemName, c2s_sync::kKuso, OnChallenge},
    {kMiscSystemName, c2s_misc::kChangeName, OnChangeName},
    {kMiscSystemName, c2s_misc::kChangeHead, OnChangeHead},
    {kMiscSystemName, c2s_misc::kBuyBp, OnBuyStamina},
};

}  // namespace

bool HandleSystemRequest(Player& player, std::string_view system, int16_t id, QoPacket& in) {
    for (const SystemRequest& request : kRequests) {
        if (request.id == id && request.system == system) return request.handler(player, in);
    }
    return false;
}

void SendChallenge(Player& player) {
    player.Send(kSyncSystemName, s2c_sync::kKusoData, ChallengeEndTime(*player.user), player.user->kuso.finished);
}

uint32_t ChallengeEndTime(const CGameUser& user) {
    // Depends on the creation time alone, so asking again doesn't extend it. A role created at
    // 1000 with a KusoTime of 500 gets 1500.
    return user.account.createTime + static_cast<uint32_t>(CGsCfg::KusoTime);
}

}  // namespace localserver
