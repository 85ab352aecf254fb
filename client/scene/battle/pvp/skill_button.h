#pragma once

#include <cstdint>

#include "engine/tree/node.h"

class CGameNpc;
class CSkillInstance;

namespace engine {
class Armature;
class Progress;
}  // namespace engine

// A button that casts a skill of the hero that the player steers, and shows whether the skill is ready. It stores the
// skill's id, and searches for the hero each time.
class CGamePvPSkill : public engine::Node {
public:
    // How the button shows that the skill isn't ready: a shade that the cool-down sweeps away, or a shade that stays
    // until the hero has the fury. Or it burns once the hero has it, or shows nothing because the picture tells enough.
    enum class ELook { kSweeps, kShades, kBurns, kPlain };

    CGamePvPSkill(const engine::Ref<engine::Node>& face, const CSkillInstance& skill, ELook look);
    static engine::Ref<CGamePvPSkill> CreatePvPSkillIcon(const CSkillInstance& skill, ELook look);  // with its picture

    void Repeat();            // it casts while the button is held
    bool IsStriking() const;  // held, with a foe in reach

private:
    void Press(bool on);
    void ClickAtt(float seconds);
    bool CanRelease();  // or the player sees the reason why not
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
