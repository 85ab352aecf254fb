#pragma once

#include <array>
#include <cstdint>
#include <functional>

#include "client/ui/framework/base_layer.h"

class CGameEquipLayer;
class CGameNpc;
class CGameSkillLayer;
class CHeroPage;

// The pages that slide out beside a hero's equipment. The guide knows their numbers.
enum ERoleInfoType { kRoleNothing = 0, kRoleAttributes = 1, kRoleSkills = 2, kRoleTalent = 3 };

// The detail of one hero: the equipment, and beside it one of the pages. It is the window of two functions: kFuncHero
// for the player's own heroes, and kFuncOtherHero to look at any other hero, without buttons that change anything.
//
//     ShowHeroDetail(heroIndex);   // from the roster
//     ShowOtherHero(npc);          // reads the hero at once, and only keeps its id
//
// It stores the place of an own hero in the roster, which survives a reconnect. Its reactions to the model's events are
// in reactions.cpp.
//
// Every page, including the equipment, is 430 x 580: the smallest screen has room for two, and for the arrows beside
// them.
class CGameRoleLayer : public CGameBaseLayer {
public:
    CGameRoleLayer() : CGameBaseLayer(150) {}
    bool init() override;
    void OnPlayerChanged() override;

    // Builds it for a hero of the roster, or for -1 to show another by the second RefreshInfo. When that fails, the
    // window closes.
    bool LoadUI(int heroIndex);
    void RefreshInfo(int heroIndex);  // shows this hero of the roster; -1 refreshes the current one
    void RefreshInfo(CGameNpc& hero);
    void SetRoleInfo(ERoleInfoType page);  // hides it when it is shown

    int ShownHero() const { return m_heroIndex; }  // in the roster; -1 without one
    CGameNpc* Hero() const;                        // null when the hero is gone
    CGameEquipLayer& Equipment() const { return *m_equipment; }
    CGameSkillLayer& Skills() const { return *m_skills; }

    void RefreshEquip(int slot);  // -1 for all
    void RefreshSkill();
    void NoteNewSkill(uint32_t skillId);  // for the advance that added it, which is reported next
    void runAdvancedAction(int oldColor, int newColor);
    void runEvolutionAction(int oldStars, int newStars);

    std::function<bool(CGameBaseLayer&)> Bookmark() const override;

private:
    bool MakePages(bool isOwn);
    void LoadBackAndNext();
    void ShowNeighbour(bool next);
    void Show(CGameNpc& hero, bool isAnother);
    void HoldTouches(std::function<void()> then);
    void ShowResult(std::function<engine::Ref<CGameBaseLayer>(CGameNpc& hero)> make);

    engine::Node* m_holder = nullptr;
    CGameEquipLayer* m_equipment = nullptr;
    CGameSkillLayer* m_skills = nullptr;
    std::array<CHeroPage*, 4> m_pages{};  // by ERoleInfoType
    ERoleInfoType m_page = kRoleNothing;
    bool m_slides = false;
    bool m_maySwitch = true;

    int m_heroIndex = -1;
    uint32_t m_otherHeroId = 0;
    uint32_t m_newSkillId = 0;
};

CGameRoleLayer* ShowHeroDetail(int heroIndex);
CGameRoleLayer* ShowOtherHero(CGameNpc& hero);
