// The cities of the camp in which teams of the player's stand guard.

#include "client/ui/camp_war/looks.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 1, kList = 78, kCallBackAll = 79, kNobody = 81 };

// The sums over all the player's teams in one city, which make up one row of the list.
struct DefenceCityInfo {
    int cityId;
    int heroes = 0;
    int hitPoints = 0;
};

class CGameCampWarDefenceUI : public CCampPanel {
public:
    CGameCampWarDefenceUI() : CCampPanel(100) {}

    bool init() override;
    void OnNews(ECampWarNews news, int cityId) override;

private:
    void ReloadCity();
    DefenceCityInfo& GetDefenceCityData(int cityId);
    SCityRow Describe(int index) const;

    std::vector<DefenceCityInfo> m_cities;  // in the order of the player's record
    CGridList* m_list = nullptr;
};

const RegisterCampPanel<CGameCampWarDefenceUI> panel(kCampPanelDefence, kCampNewsOpenDefence);

bool CGameCampWarDefenceUI::init() {
    if (!LoadLayout("res/herosWarMain_zhushou.ExportJson")) return false;
    SetReturn(&Get(kClose));
    m_list = ListCities(Get(kList), [this](int index) { return Describe(index); });
    OnTap(kCallBackAll, [this] {
        // Goes through a copy, because ReloadCity clears m_cities and would pull the elements from
        // under the loop if news arrived while the requests are being sent.
        for (const DefenceCityInfo& city : std::vector(m_cities)) CampWarSystem()->Send_CallBackHero(city.cityId);
    });
    // The list is tested too, since ReloadCity uses it without checking.
    return m_list && HasAllWidgets();
}

void CGameCampWarDefenceUI::OnNews(ECampWarNews news, int) {
    if (news == kCampNewsOpenCity) return CloseUI();  // the player has gone there
    ReloadCity();
}

// Finds the city's entry or appends an empty one, which keeps the cities in the order in which the
// teams first mention them. The reference holds until the next call, as an append may move the
// elements.
DefenceCityInfo& CGameCampWarDefenceUI::GetDefenceCityData(int cityId) {
    for (DefenceCityInfo& city : m_cities) {
        if (city.cityId == cityId) return city;
    }
    m_cities.push_back({cityId});
    return m_cities.back();
}

void CGameCampWarDefenceUI::ReloadCity() {
    // The sums are built from nothing, or a second reload would count the teams twice. Two teams
    // of 3 and 5 heroes in one city become one row with 8.
    m_cities.clear();
    for (const CampWarUserData::Team& team : CampWarSystem()->GetRecord().teams) {
        const CampWarCityData* city = CampWarSystem()->GetCityData(team->cityId);
        // A team counts as a guard if the city belongs to the player's camp; teams in other cities
        // are left out.
        if (!city || !GetUser() || city->camp != GetUser()->campWar.camp) continue;
        DefenceCityInfo& sum = GetDefenceCityData(team->cityId);
        sum.heroes += static_cast<int>(team->heroes.size());
        sum.hitPoints += team->GetTotleHp();
    }
    m_list->Refill(m_cities.size());
    Show(kNobody, m_cities.empty());
    Allow(kCallBackAll, !m_cities.empty());
}

SCityRow CGameCampWarDefenceUI::Describe(int index) const {
    const DefenceCityInfo& city = m_cities[index];
    const int cityId = city.cityId;
    SCityRow row;
    row.cityId = cityId;
    row.facts = {{nullptr, std::to_string(city.heroes)}, {nullptr, numToThreeString(city.hitPoints)}};
    // The handlers copy the id rather than refer to the entry, which is gone after the next
    // ReloadCity.
    row.onGoTo = [cityId] { GoToCity(cityId); };
    row.buttonKey = "CAMP_WAR_TIP_58";
    row.onButton = [cityId] { CampWarSystem()->Send_CallBackHero(cityId); };
    return row;
}

}  // namespace
