// The capital of the player's camp: the camp's income, the player's share and post, and the way to leave the camp.

#include "client/ui/camp_war/looks.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/camp_war/posts.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kTitle = 23, kClose = 1, kByCity = 438,
    // Earned is the camp's income of today, while the share further down is the player's part of
    // yesterday's income.
    kFeatsEarned = 459, kDiamondsEarned = 436, kGoldEarned = 437,
    kFeatsShare = 435, kDiamondsShare = 461, kGoldShare = 463,
    kCollect = 53, kCollected = 740,
    kFeats = 620, kContribution = 617, kFeatsEver = 618, kPart = 619, kTomorrow = 621,
    kPost = 624, kPosts = 623, kBonus = 626,
    kTreasonPrice = 632, kTreasonRules = 633, kTreason = 629,
};
enum ShareTag { kShareFeats = 920, kShareDiamonds = 916, kShareGold = 918, kShareClose = 922 };
// clang-format on

void ShowIncome(CWidgets& widgets, const SCampWarIncome& income, int feats, int diamonds, int gold) {
    // The tags are passed in because three groups of widgets use this: the camp's income, the
    // player's share and the forecast for tomorrow.
    widgets.SetText(feats, numToThreeString(income.feats));
    widgets.SetText(diamonds, numToThreeString(income.diamonds));
    widgets.SetText(gold, numToThreeString(income.gold));
}

// What the player could claim tomorrow, if nobody did anything more today.
class CampWarZhanGongDescUI : public CGameBaseLayer {
public:
    CampWarZhanGongDescUI() : CGameBaseLayer(100) {}

    bool init() override {
        if (!LoadLayout("res/herosWar_zhangong_desc.ExportJson")) return false;
        SetReturn(&Get(kShareClose));
        const CGsCampWarMgrClt& war = *CampWarSystem();
        // The same split as in ShowReward, but with today's income and contributions in place of
        // yesterday's. The figures are read once in init, so an open layer does not follow later
        // news.
        ShowIncome(
            *this,
            GetCampShare(war.GetTodaysIncome(), war.GetRecord().contributionToday, war.GetCamp().contributionToday),
            kShareFeats, kShareDiamonds, kShareGold);
        return HasAllWidgets();
    }
};

class CGameCampWarMainCityUI : public CCampPanel {
public:
    CGameCampWarMainCityUI() : CCampPanel(100) {}

    bool init() override;
    void OnNews(ECampWarNews news, int cityId) override;
    void CloseUI() override;

private:
    void ReloadMainCity();
    void ShowReward();
    void ShowPost();
    void Treason();
};

const RegisterCampPanel<CGameCampWarMainCityUI> panel(kCampPanelCapital, kCampNewsOpenCapital);

bool CGameCampWarMainCityUI::init() {
    // The pictures are loaded ahead of the layout that is to use them. init fills in no figures;
    // they come with the first news, through ReloadMainCity.
    LoadPlist({"res/plist/camp_war_city.plist"});
    addFontPlist({"camp_war_city.plist"});
    if (!GetUser() || !LoadLayout("res/herosWar_countryInfo.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap(kByCity, [] { OpenCampPanel(kCampPanelRevenue); });
    OnTap(kCollect, [] { CampWarSystem()->Send_GetReward(); });
    OnTap(kTomorrow, [this] { Add(create<CampWarZhanGongDescUI>(), At(0, 0).Z(kQuestionZ)); });
    OnTap(kPosts, [] { OpenCampPanel(kCampPanelPosts); });
    OnTap(kTreasonRules, [this] {
        constexpr int kHour = 60 * 60;
        const SCampWarSettings& settings = CampWarSystem()->GetSettings();
        // The settings hold seconds of the day and the text wants whole hours: 72000 becomes 20,
        // and any part of an hour is dropped.
        ShowDescription(this, "CAMP_WAR_TIP_82", settings.treasonStartTime / kHour, settings.treasonEndTime / kHour);
    });
    OnTap(kTreason, [this] { Treason(); });
    return HasAllWidgets();
}

void CGameCampWarMainCityUI::CloseUI() {
    // OnNews closes the panel through here as well, so the server is also told when the player has
    // lost his camp.
    CampWarSystem()->Send_CloseCity();
    CCampPanel::CloseUI();
}

void CGameCampWarMainCityUI::OnNews(ECampWarNews, int) {
    if (!GetUser()) return;
    // Camp 0 means no camp. There is no capital to show then, so the panel closes before
    // ReloadMainCity asks for a camp's name and figures.
    if (GetUser()->campWar.camp == 0) return CloseUI();
    ReloadMainCity();
}

void CGameCampWarMainCityUI::ReloadMainCity() {
    const CGsCampWarMgrClt& war = *CampWarSystem();
    const CampWarUserData& record = war.GetRecord();
    SetText(kTitle, GetCampName(GetUser()->campWar.camp));
    ShowIncome(*this, war.GetTodaysIncome(), kFeatsEarned, kDiamondsEarned, kGoldEarned);
    ShowReward();
    SetText(kFeats, numToThreeString(GetUser()->campWar.feats));
    SetText(kContribution, numToThreeString(record.contributionToday));
    SetText(kFeatsEver, numToThreeString(record.shownCounter));
    // Taking 100 as the amount to divide turns the share into a percentage, by the same function
    // that divides the income.
    SetText(kPart, FormatText("%d%%", GetCampShare(100, record.contributionToday, war.GetCamp().contributionToday)));
    SetText(kTreasonPrice, numToThreeString(war.GetSettings().treasonDiamonds));
    // The button is set only when news arrives, so the hours of treason can end while it is still
    // enabled; Treason therefore checks the time once more.
    Allow(kTreason, war.IsTreasonTime());
    ShowPost();
}

void CGameCampWarMainCityUI::ShowReward() {
    const CampWarCampData& camp = CampWarSystem()->GetCamp();
    const CampWarUserData& record = CampWarSystem()->GetRecord();
    ShowIncome(*this, GetCampShare(camp.yesterday, record.contributionYesterday, camp.contributionYesterday),
               kFeatsShare, kDiamondsShare, kGoldShare);
    // The day of the last collection is compared with today, so nothing needs resetting at
    // midnight: on the next day the two differ, and the next reload brings the button back.
    const bool isCollected = record.collectionDay == GetNowDay(0);
    Show(kCollected, isCollected);
    Show(kCollect, !isCollected);
    // Without a contribution from the player, or from the camp as a whole, there is nothing to
    // share, so the button stays visible but disabled.
    Allow(kCollect, !isCollected && record.contributionYesterday && camp.contributionYesterday);
}

void CGameCampWarMainCityUI::ShowPost() {
    constexpr float kFontSize = 20;
    const int post = CampWarSystem()->GetRecord().post;
    if (!ResFindCampWarPost(post)) return;
    ShowPostName(*this, kPost, post);
    Widget& place = Get(kBonus);
    // This runs on every piece of news, and without clearing the place the labels would pile up on
    // one another.
    place.RemoveChildren();
    auto& label = place.Put<CGameRichLabel>(At(0, place.Height()).Anchor(kTopLeft));
    label.setText(GetPostValueOrNone(post), kWhite, MyFont, kFontSize, place.Width(), 0);
}

void CGameCampWarMainCityUI::Treason() {
    const int price = CampWarSystem()->GetSettings().treasonDiamonds;
    // If the time has run out since the last reload, the tap only disables the button.
    if (!CampWarSystem()->IsTreasonTime()) return Allow(kTreason, false);
    if (GetUser()->data.diamonds <= price) return OfferMore(this, ECoin::kDiamonds);
    // Gives the price again from the user's current state: none once he has no camp, since there
    // is nothing left to betray, and otherwise the price read when the button was tapped.
    const auto priceNow = [price](const CGameUser& user) -> std::optional<int64_t> {
        if (user.campWar.camp == 0) return std::nullopt;
        return price;
    };
    // The request to change camps is only in the callback handed to the confirmation; the tap
    // itself sends nothing.
    ConfirmSpending(this, FormatText(LanStringFind("CAMP_WAR_TIP_81"), price),
                    {{ECoin::kDiamonds, price}, priceNow, [] { CampWarSystem()->Send_ChangeCamp(); }});
}

}  // namespace
