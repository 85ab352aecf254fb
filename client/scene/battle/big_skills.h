#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

class CGameCreature;
class CMapScene;
class CSkillInstance;

// The animation of the ultimates: the screen darkens, time stands still for everybody except the casters, and their
// releases begin when the last of them is ready.
class CBigSkills {
public:
    explicit CBigSkills(CMapScene& scene) : m_scene(scene) {}

    void AddBigSkill(CGameCreature& caster, CSkillInstance& skill);
    void RemoveBigSkill(uint32_t casterId);  // it is ready, or has left
    void Tick(uint32_t ms);                  // in real time
    void Cancel();                           // nobody casts any more, and time continues

    bool IsShowing() const { return !m_shown.empty(); }
    bool IsCasting(uint32_t creatureId) const { return m_shown.count(creatureId) > 0; }

private:
    struct SBigSkillInfo {
        uint32_t elapsed = 0;
        uint32_t preTime = 0;
        uint32_t skillId = 0;
    };

    void Darken(bool on) const;
    void Release(uint32_t casterId, uint32_t skillId) const;

    CMapScene& m_scene;
    std::map<uint32_t, SBigSkillInfo> m_shown;             // by the caster
    std::vector<std::pair<uint32_t, uint32_t>> m_waiting;  // casters and skills that wait for the others
    bool m_pausesTime = false;
};
