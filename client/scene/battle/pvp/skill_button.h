#pragma once

#include <cstdint>

#include "engine/tree/node.h"

class CGameNpc;
class CSkillInstance;

namespace engine {
class Armature;
class Progress;
}  // namespace engine

// A button that casts a skill of the hero whom the player steers, and shows whether that is ready. It knows the skill
// by its id, and looks the hero up each time.
class CGamePvPSkill : public engine::Node {
public:
    // How it looks while the skill is not ready: a shade that the cool-down sweeps away, or one that stays until he has
    // the fury. Or it burns once he has it, or shows nothing, since its face tells.
    enum class ELook { kSweeps, kShades, kBurns, kPlain };

    CGamePvPSkill(const engine::Ref<engine::Node>& face, const CSkillInstance& skill, ELook look);
    static engine::Ref<CGamePvPSkill> CreatePvPSkillIcon(const CSkillInstance& skill, ELook look);  // with its picture

    void Repeat();            // it casts for as long as it is held
    bool IsStriking() const;  // held, with a foe in reach

private:
    void Press(bool on);
    void ClickAtt(float seconds);
    bool CanRelease();  // or the player is told why not
    void CheckUseSkill(float seconds);
    void ShowCoolDown(CGameNpc& hero, CSkillInstance& skill);
    void Burn(bool on);

    const uint32_t m_skillId;
    const ELook m_look;
    engine::Node& m_face;
    engine::Progress& m_shade;
    engine::Armature* m_flash = nullptr;
    engine::Armature* m_flames = nullptr;
    bool m_repeats = false;
    bool m_isHeld = false;  // of one that repeats
    bool m_wasCooling = false;
};
