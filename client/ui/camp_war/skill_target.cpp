/*
 * Lists the cities that a camp war skill can be aimed at and sends the skill for the one whose
 * button is pressed. ChooseSkillTarget opens the panel, or finds it open, and then hands it the
 * skill, which is what first fills the list. Later news about cities or the camp fill it again for
 * the same skill.
 */
#include "client/ui/camp_war/skill_target.h"

#include <vector>

#include "client/ui/camp_war/looks.h"
#include "client/ui/camp_war/panel.h"
#include "common/data/camp_war_tables.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 10, kSkillName = 1345, kCities = 1356, kNoCities = 1357 };

class CGameCampWarSkillChooseUI : public CCampPanel {
public:
    bool init() override;
    void OnNews(ECampWarNews news, int) override;
    void ReloadCity(int skill);

private:
    SCityRow Describe(int index) const;

    CGridList* m_list = nullptr;
    int m_skill = 0;
    std::vector<int> m_cities;
};

const RegisterCampPanel<CGameCampWarSkillChooseUI> panel(kCampPanelSkillTarget);

bool CGameCampWarSkillChooseUI::init() {
    if (!CampWarSystem() || !LoadLayout("res/herosWarMain_miji.ExportJson")) return false;
    SetReturn(&Get(kClose));
    m_list = ListCities(Get(kCities), [this](int index) { return Describe(index); });
    return m_list && HasAllWidgets();
}

// A city may have fallen meanwhile.
void CGameCampWarSkillChooseUI::OnNews(ECampWarNews news, int) {
    // The kCampNewsMap that comes on opening is let pass, since no skill has been chosen by then.
    if (news == kCampNewsCityState || news == kCampNewsCamp) ReloadCity(m_skill);
}

void CGameCampWarSkillChooseUI::ReloadCity(int skill) {
    const SCampWarSkillInfo* info = ResFindCampWarSkill(skill);
    // An unknown skill or a missing user leaves the former skill and list in place.
    if (!info || !GetUser()) return;
    // Only another skill sends the list to its top; a reload after news doesn't.
    if (skill != m_skill) m_list->JumpToTop();
    m_skill = skill;
    SetText(kSkillName, info->name);

    const bool isForOwn = skill == kCampReinforcements || skill == kCampTruce;
    m_cities.clear();
    for (const auto& city : CampWarSystem()->GetMap().Cities()) {
        // Two skills are for the camp's own cities, the others for those outside it. A city is
        // listed when both sides agree: own with kCampTruce, or not own with another skill.
        if ((city->camp == GetUser()->campWar.camp) == isForOwn) m_cities.push_back(city->GetInfo().id);
    }
    m_list->Refill(m_cities.size());
    Show(kNoCities, m_cities.empty());
}

SCityRow CGameCampWarSkillChooseUI::Describe(int index) const {
    SCityRow row;
    row.cityId = m_cities[index];
    row.buttonKey = "CAMP_WAR_TIP_125";
    // Skill and city are copied, so the press sends what the row stood for even if the panel has
    // been reloaded since.
    row.onButton = [skill = m_skill, cityId = row.cityId] {
        CampWarSystem()->Send_UseSkill(skill, cityId);
        CloseCampPanel(kCampPanelSkillTarget);
    };
    return row;
}

}  // namespace

void ChooseSkillTarget(int skill) {
    // The cast gives null if the panel didn't open, for instance because the map is closed.
    auto* targets = dynamic_cast<CGameCampWarSkillChooseUI*>(OpenCampPanel(kCampPanelSkillTarget));
    if (targets) targets->ReloadCity(skill);
}
