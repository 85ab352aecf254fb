/*
 * Turns the numbers of the camp war into what its windows show. The flag, emblem and colour of a
 * camp come from one table through LookOf, with a neutral entry for no camp. ListCities builds a
 * list whose rows the caller describes, and FillRow puts each description into the widgets of a
 * cell.
 */
#include "client/ui/camp_war/looks.h"

#include <utility>

#include "client/ui/camp_war/panel.h"
#include "common/data/npc_table.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

struct SCampLook {
    const char* flag;
    const char* emblem;
    Color color;
};

constexpr SCampLook kNobody = {"herowar_qi_zhong.png", "decorate_804.png", {166, 166, 166}};
constexpr SCampLook kCampLooks[kCamps] = {
    {"herowar_qi_wei.png", "decorate_804.png", {180, 0, 255}},
    {"herowar_qi_shu.png", "decorate_803.png", {0, 255, 0}},
    {"herowar_qi_wu.png", "decorate_805.png", {255, 0, 0}},
};

// Camps count from 1 and the table from 0, so camp 2 is entry 1. Camp 0 and numbers above kCamps
// get the neutral look.
const SCampLook& LookOf(uint8_t camp) {
    return camp >= 1 && camp <= kCamps ? kCampLooks[camp - 1] : kNobody;
}

// clang-format off
enum RowTag {
    kPicture = 84, kGoTo = 85, kName = 86, kFirstFact = 87, kButton = 89, kCaption = 90, kFirstIcon = 91,
};
// clang-format on

constexpr int kFacts = 2;
constexpr float kNameWidth = 130;

void FillRow(CWidgets& cell, const SCityRow& row) {
    if (const CampWarCityData* city = CampWarSystem()->GetCityData(row.cityId)) {
        cell.Get<ImageView>(kPicture).SetFrame(city->GetInfo().image);
        cell.SetText(kName, city->GetInfo().name);
        FitWidth(cell.Get(kName), kNameWidth);
    }
    // Both places are gone through even if the row has fewer facts, so that an unused one is
    // emptied and its icon hidden. The texts are at 87 and 88, the icons at 91 and 92.
    for (int i = 0; i < kFacts; ++i) {
        const bool isTold = i < static_cast<int>(row.facts.size());
        const bool hasIcon = isTold && row.facts[i].icon;
        cell.SetText(kFirstFact + i, isTold ? row.facts[i].text : "");
        cell.Show(kFirstIcon + i, hasIcon);
        if (hasIcon) cell.Get<ImageView>(kFirstIcon + i).SetFrame(row.facts[i].icon);
    }
    cell.Show(kGoTo, row.onGoTo != nullptr);
    if (row.onGoTo) {
        cell.OnTap(kGoTo, row.onGoTo);
    } else {
        // Without the button below it, the name moves to the middle height of the picture.
        cell.Get(kName).SetY(cell.Get(kPicture).Position().y);
    }
    cell.Show(kButton, row.buttonKey != nullptr);
    if (row.buttonKey) cell.SetText(kCaption, LanStringFind(row.buttonKey));
    if (row.onButton) cell.OnTap(kButton, row.onButton);
}

}  // namespace

const char* GetCampFlag(uint8_t camp) {
    return LookOf(camp).flag;
}

const char* GetCampTuBiao(uint8_t camp) {
    return LookOf(camp).emblem;
}

Color GetCampColor(uint8_t camp) {
    return LookOf(camp).color;
}

std::string GetCampName(uint8_t camp) {
    // The number becomes part of the text key: camp 2 asks for CAMP_WAR_CAMP_2.
    return LanStringFind(FormatText("CAMP_WAR_CAMP_%d", int{camp}).c_str());
}

const char* GetCampRewardIcon(uint8_t rewardType) {
    if (rewardType == 2) return "decorate_03.png";
    return rewardType == 3 ? "herowar_shopicon.png" : "decorate_04.png";
}

Ref<CStarLvHead> CreateCampHead(const CampWarHeroData& hero) {
    const SNpc* npc = ResFindNpc(static_cast<int>(hero.heroId));
    return CStarLvHead::CreateHead(npc ? npc->head : "", hero.color, npc ? npc->campType : 0, hero.star, hero.level,
                                   false);
}

std::string GetTeamName(const CampWarFightData& team) {
    return team.ownerId ? team.ownerName : LanStringFind("CAMP_WAR_NPC_NAME");
}

// The list keeps the function and calls it whenever a row is filled, so what it captures must live
// as long as the list. Null means that the layout of a row couldn't be loaded.
CGridList* ListCities(Node& panel, std::function<SCityRow(int index)> describe) {
    const Ref<Widget> sample = LoadGameLayout("res/herosWarMain_chengshilan.ExportJson");
    if (!sample) return nullptr;
    const auto fill = [describe = std::move(describe)](CWidgets& cell, int index) { FillRow(cell, describe(index)); };
    return panel.Add(create<CGridList>(panel.GetSize(), sample, fill), At(0, 0).Anchor(kBottomLeft));
}

void GoToCity(int cityId) {
    for (const ECampPanel panel : {kCampPanelRevenue, kCampPanelCapital}) CloseCampPanel(panel);
    CampWarSystem()->Send_OpenCity(cityId);
}
