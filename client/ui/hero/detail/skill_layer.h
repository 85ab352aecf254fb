#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "client/ui/hero/detail/hero_page.h"

class CGameUser;
class CSkillInstance;
struct SSkillLevel;

// A hero's skills. Each tap on a plus raises a skill on this device at once. The levels are sent together when the page
// closes, shows another hero, or can't raise anything more, and before the player spends anything else. Until the
// server has answered, the displayed gold and points are reduced by the price. The answer contains the real levels, so
// refused ones are taken back.
class CGameSkillLayer : public CHeroPage {
public:
    bool init() override;
    void onExit() override;
    bool RefreshInfo(CGameNpc& hero) override;  // sends the pending levels of the previous hero first

    void UpdateSkillView();
    void SendAddSkill();     // what is pending, if anything
    void OnGoldChanged();    // not while an answer is awaited: then the price would be taken off twice
    void OnAnswered();       // the sent levels are settled; those raised since then still have to be sent
    void ClearMoneyAndSP();  // the player's complete record has arrived; the next refresh sends the pending levels

private:
    struct SCost {
        int gold = 0;
        int points = 0;  // one for each level
    };

    void AddRows(const CGameNpc& hero);
    void ShowSkill(CWidgets& row, int index, CGameNpc& hero);
    void ShowNextLevel(CWidgets& row, CGameNpc& hero, CSkillInstance& skill, const SSkillLevel& rule);
    void updateTime(float seconds);
    void ShowPurse(CGameUser& user);

    void AddSkillLevel(uint32_t skillId);
    void BuySkillPoints();

    std::vector<engine::Widget*> m_rows;   // of the layout's tree
    std::map<uint32_t, uint8_t> m_levels;  // to be sent, by skill
    SCost m_pending;                       // of all levels that no answer has settled
    SCost m_sent;                          // the part of it for which one is awaited
};
