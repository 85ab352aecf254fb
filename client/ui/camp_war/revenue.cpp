// The cities of the player's camp, and what each has gathered for it today.

#include <vector>

#include "client/ui/camp_war/looks.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/camp_war_tables.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 10, kCities = 750, kNoCities = 752 };

class CGameCampWarRevenueUI : public CCampPanel {
public:
    bool init() override;
    // Reloads on whatever news arrive. The first call, right after init, is what fills the list.
    void OnNews(ECampWarNews, int) override { ReloadCity(); }

private:
    void ReloadCity();
    SCityRow Describe(int index) const;

    CGridList* m_list = nullptr;
    std::vector<int> m_cities;
};

const RegisterCampPanel<CGameCampWarRevenueUI> panel(kCampPanelRevenue);

bool CGameCampWarRevenueUI::init() {
    if (!CampWarSystem() || !LoadLayout("res/herosWar_guojiashuishou.ExportJson")) return false;
    SetReturn(&Get(kClose));
    // The list asks for rows by index into m_cities, so the vector must hold the new cities before
    // Refill is called.
    m_list = ListCities(Get(kCities), [this](int index) { return Describe(index); });
    return m_list && HasAllWidgets();
}

void CGameCampWarRevenueUI::ReloadCity() {
    // Without a user there is no camp to compare with, and the list stays as it was.
    if (!GetUser()) return;
    m_cities.clear();
    for (const auto& city : CampWarSystem()->GetMap().Cities()) {
        if (city->camp == GetUser()->campWar.camp) m_cities.push_back(city->GetInfo().id);
    }
    m_list->Refill(m_cities.size());
    Show(kNoCities, m_cities.empty());
}

SCityRow CGameCampWarRevenueUI::Describe(int index) const {
    SCityRow row;
    row.cityId = m_cities[index];
    // A city without data still gets its row and button, only without the two facts.
    if (const CampWarCityData* city = CampWarSystem()->GetCityData(row.cityId)) {
        // The income is worked out for the server's time at this moment, so a row shows the amount
        // as of when it was described.
        row.facts = {
            {GetCampRewardIcon(city->GetInfo().rewardType), numToThreeString(city->GetIncome(GetServerTime()))},
            {nullptr, LanStringFind("CAMP_WAR_TIP_77")}};
    }
    row.buttonKey = "CAMP_WAR_TIP_57";
    // Keeps the city's id and not the index, which may stand for another city after a reload.
    row.onButton = [cityId = row.cityId] { GoToCity(cityId); };
    return row;
}

}  // namespace
