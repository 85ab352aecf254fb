#pragma once

#include <cstdint>
#include <memory>

#include "common/battle/release/game_target.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/missile.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/damage_data.h"
#include "common/world/message.h"

// The messages of the game system "skill", by which the client follows a fight that the server runs. Those that name
// no creature are about the player's hero in that fight.

inline constexpr char kSkillSystemName[] = "skill";

// The sender names the effect, and the receiver gets a copy: null for an effect that its table doesn't have.
struct SSentEffect {
    SSentEffect() = default;
    explicit SSentEffect(CEffectInstance& effect) : m_sent(&effect) {}

    bool Serialize(qo_lib::QoPacket& packet) {
        if (packet.IsWritting()) return m_sent->Serialize(packet);
        copy = SkillSystem_Shared()->CreateEffectFromMemPacket(packet);
        return !packet.IsError();
    }

    std::unique_ptr<CEffectInstance> copy;

private:
    CEffectInstance* m_sent = nullptr;
};

using SSentDamages = Rows<int8_t, SDamageData>;

namespace s2c_skill {
template <class... Fields>
using Message = SystemMessage<kSkillSystemName, Fields...>;
using Phase = Message<uint8_t, uint16_t>;  // EReleaseType, skill

constexpr Message<uint16_t, uint8_t> kUseEnd{101};  // skill, EReleaseResult
constexpr Message<uint16_t> kUseBegin{102};         // skill
constexpr Phase kPreActBegin{103};
constexpr Phase kPreActEnd{104};
constexpr Phase kLoadingBegin{105};
constexpr Phase kLoadingEnd{106};
constexpr Phase kLaunchBegin{107};
constexpr Phase kLaunchEnd{108};
constexpr Message<SSentEffect, EDamageReason, uint32_t> kEffectAdded{109};  // effect, reason, a number without meaning
constexpr Message<uint16_t> kEffectRemoved{110};                            // effect
constexpr Message<uint32_t, uint8_t, SSentDamages> kDamageList{111};        // source, EReleaseType, damages
constexpr Message<uint16_t, uint32_t> kPreActPlayBack{112};                 // skill, run time
constexpr Message<uint32_t, SFlyInstance> kFlyAdded{113};                   // creature, missile
constexpr Message<uint32_t, uint8_t, uint8_t> kFlyDelete{114};              // creature, missile, delete mode
constexpr Message<uint16_t, SReleaseUltra> kBonus{115};                     // skill, bonus
constexpr Message<uint32_t, uint8_t> kFlyEnd{116};                          // creature, missile
}  // namespace s2c_skill

namespace c2s_skill {
template <class... Fields>
using Request = SystemRequest<kSkillSystemName, Fields...>;

constexpr Request<uint16_t, uint8_t, SGameTarget> kUse{101};  // skill, action, target
}  // namespace c2s_skill
