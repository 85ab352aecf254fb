#pragma once

#include <cstdint>

#include "common/systems/hero/hero_system.h"
#include "common/world/message.h"

// The messages of the game system "hero". "Hero" is a hero's object id.

inline constexpr char kHeroSystemName[] = "hero";

// A hero for the player's own roster. The receiver gets a new object, or the one that it already has of this id.
inline void SerializeRosterHero(qo_lib::QoPacket& packet, CGameNpc*& hero) {
    if (packet.IsWritting()) {
        CGameSystemHero::WriteNpc(*hero, packet);
    } else {
        hero = HeroSystem_Shared()->CreateNpcFromMemPacket(packet);
        if (!hero) packet.SetError();  // its form has no length, so what follows can't be read
    }
}
using SRosterHero = Form<&SerializeRosterHero>;

struct SHeroSkill {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << skillId << level).IsError(); }

    uint32_t skillId = 0;
    uint8_t level = 0;
};
using SHeroSkills = Rows<uint8_t, SHeroSkill>;

struct SHeroAdvance {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << heroId << colorLevel << enchantPoints << hasTalent;
        if (hasTalent) packet << talentType << talentValue;
        return !packet.IsError();
    }

    uint32_t heroId = 0;  // 0 for a refusal
    uint8_t colorLevel = 0;
    uint32_t enchantPoints = 0;
    bool hasTalent = false;
    uint8_t talentType = 0;
    int32_t talentValue = 0;
};

struct STalentLevel {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << heroId << value).IsError(); }

    uint32_t heroId = 0;
    int32_t value = 0;
};

struct STalentDraw {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << heroId << type << value).IsError(); }

    uint32_t heroId = 0;
    uint8_t type = 0;
    int32_t value = 0;
};

namespace s2c_hero {
template <class... Fields>
using Message = SystemMessage<kHeroSystemName, Fields...>;

constexpr Message<int16_t, SRosterHero> kAdded{101};        // roster position
constexpr Message<uint32_t, uint32_t> kAddSkillLevel{102};  // hero, skill
constexpr Message<SHeroAdvance> kAdvanced{103};
constexpr Message<uint32_t, uint8_t> kEvolved{104};  // hero, stars
constexpr Message<uint32_t> kCalled{105};            // npc id, 0 for a refusal
constexpr Message<Result<ETalentError, STalentLevel>> kTalentLevel{108};
constexpr Message<Result<ETalentError, STalentDraw>> kTalentRefresh{109};
constexpr Message<int32_t, SHeroSkills> kSkillLevels{110};  // roster position, the hero's levels
}  // namespace s2c_hero

namespace c2s_hero {
template <class... Fields>
using Request = SystemRequest<kHeroSystemName, Fields...>;

constexpr Request<uint32_t> kCall{101, s2c_hero::kCalled};                            // npc id
constexpr Request<uint32_t, uint32_t> kAddSkillLevel{102, s2c_hero::kAddSkillLevel};  // hero, skill
constexpr Request<uint32_t> kAdvance{103, s2c_hero::kAdvanced};                       // hero
constexpr Request<uint32_t> kEvolve{104, s2c_hero::kEvolved, ERefusal::kByMessage};   // hero
constexpr Request<uint32_t> kAddHelpHero{106};                                        // stage
constexpr Request<> kRemoveHelpHero{107};
constexpr Request<uint32_t> kTalentLevel{108, s2c_hero::kTalentLevel};                      // hero
constexpr Request<ETalentRefresh, uint32_t> kTalentRefresh{109, s2c_hero::kTalentRefresh};  // what is drawn, hero
constexpr Request<int32_t, SHeroSkills> kSkillLevels{110, s2c_hero::kSkillLevels};  // roster position, levels wanted
}  // namespace c2s_hero
