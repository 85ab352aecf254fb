#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/battle/skill/effect.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user_events.h"
#include "common/protocol/amount.h"
#include "common/protocol/user_record.h"
#include "common/world/message.h"

// The messages of the game system "sync", which keeps the player's values and the creatures of a server-run fight
// alike on both ends.

// A creature's current action. Only the creature itself can read it, so it comes as a block.
struct SActionBlock {
    std::vector<char> bytes;

    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeBytes(packet, bytes);
        return !packet.IsError();
    }
};

// The additions to some of a creature's attributes.
struct SShownAttributes {
    int16_t which = 0;  // of EShownAttrib
    uint32_t creatureId = 0;
    uint8_t keepAlive = 0;
    int32_t maxHp = 0;
    int32_t moveSpeed = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << which << creatureId;
        if (which & kShownKeepAlive) packet << keepAlive;
        if (which & kShownMaxHp) packet << maxHp;
        if (which & kShownMoveSpeed) packet << moveSpeed;
        return !packet.IsError();
    }
};

// What the others see of a creature's effects. They are read into its container, or skipped without one.
inline void SerializeShownEffects(qo_lib::QoPacket& packet, CEffectContainer* effects) {
    if (effects) {
        effects->SerializeAppearance(packet);
        return;
    }
    uint8_t count = 0;
    packet << count;
    for (int i = 0; i < count; ++i) CEffectInstance().SerializeAppearance(packet);
}
using SShownEffects = Form<&SerializeShownEffects>;

struct SGainedExp {
    uint8_t isUser = 0;
    int32_t rosterIndex = 0;  // of a hero
    int32_t exp = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << isUser;
        if (!isUser) packet << rosterIndex;
        return !(packet << exp).IsError();
    }
};

// The user's daily values, which only come with kDailyCountersReset.
struct SUserOnNewDay {
    void Serialize(qo_lib::QoPacket& packet) {
        if (change == kDailyCountersReset) user.Serialize(packet, CGameUser::kDailyForm);
    }

    CGameUser& user;
    ECrossDay change;
};
using SDailyRecord = Form<&SUserOnNewDay::Serialize>;

// An empty block leaves the challenge as it is.
inline void SerializeChallenge(qo_lib::QoPacket& packet, SUserValues::Challenge& challenge) {
    packet << challenge.finished;
}
using SChallengeRecord = Form<&SerializeChallenge>;

// Where the player's device is: the id of its record at the location service, or else a text.
struct SLocation {
    bool byRecord = false;
    uint64_t recordId = 0;
    std::string text;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << byRecord;
        return !(byRecord ? packet << recordId : packet << text).IsError();
    }
};

namespace s2c_sync {
template <class... Fields>
using Message = SystemMessage<kSyncSystemName, Fields...>;

constexpr Message<int16_t, uint32_t, uint32_t> kStamina{101};  // points, their time, server time
constexpr AmountMessage kMoney{102};
constexpr AmountMessage kDiamonds{103};
constexpr Message<uint32_t, int16_t, SActionBlock> kActionBegin{104};  // creature, x, action
constexpr Message<std::string, uint8_t> kSysMsg{105};                  // text or its key, flags
constexpr Message<uint32_t, uint32_t, uint8_t> kCreatureDie{106};      // creature, killer, kind
constexpr Message<SShownAttributes> kShownAttributes{107};
constexpr Message<uint32_t, uint32_t, float, int16_t> kCreatureRevive{108};  // creature, reviver, rate of its life, x
constexpr Message<uint32_t, int16_t> kActionUpdate{109};                     // creature, x
constexpr Message<uint32_t, SShownEffects> kEffects{110};                    // creature, effects
constexpr Message<int16_t> kSpecialState{111};                               // the hero's, as bits
constexpr Message<uint32_t, int32_t> kFury{112};                             // creature, change
constexpr Message<uint8_t, uint32_t, uint8_t> kSkillPoints{113};             // points, their time, purchases
constexpr Message<SGainedExp> kExp{114};
constexpr Message<uint32_t, uint8_t> kCharm{115};  // hero, count
constexpr AmountMessage kOrvikPatch{116};
constexpr Message<uint16_t> kLevelUp{117};  // level
constexpr AmountMessage kBabelPatch{118};
constexpr Message<uint32_t> kServerTime{119};
constexpr Message<uint32_t, int32_t> kPosition{120};  // creature, x
constexpr Message<std::string> kShowImage{121};       // frame
constexpr AmountMessage kLbsFragment{122};
constexpr Message<uint8_t, SUserRecord> kUserUpdate{123};  // mode, the user
constexpr Message<uint32_t> kRewardVip{124};               // points
constexpr AmountMessage kFeats{125};
constexpr Message<ECrossDay, SDailyRecord> kCrossDay{127};
constexpr AmountMessage kPveOrvikPatch{128};
constexpr Message<std::string, std::string, uint32_t> kMapBackground{129};  // sheet, frame, ms
// creature, rate, seconds to grow, seconds to shrink, ms
constexpr Message<uint32_t, float, float, float, uint32_t> kModelRate{130};
constexpr Message<uint32_t, SChallengeRecord> kKusoData{131};  // end time, challenge
}  // namespace s2c_sync

namespace c2s_sync {
template <class... Fields>
using Request = SystemRequest<kSyncSystemName, Fields...>;

constexpr Request<int8_t, uint8_t> kMoveBegin{101};             // direction, action
constexpr Request<std::string, bool, uint8_t> kPoseBegin{102};  // pose, loop, action
constexpr Request<uint8_t> kIdleBegin{103};                     // action
constexpr Request<int16_t> kMoveUpdate{104};                    // target x
constexpr Request<> kGetServerTime{105};
constexpr Request<SLocation> kLocation{106};
constexpr Request<> kKuso{107};
}  // namespace c2s_sync
