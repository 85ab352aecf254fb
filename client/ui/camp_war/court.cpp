// The court of a camp: homage to the holders of its high posts, the banquet, the exchequer and the decrees.

#include <map>
#include <string>

#include "client/ui/camp_war/panel.h"
#include "client/ui/camp_war/posts.h"
#include "client/ui/camp_war/skill_target.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/camp_war_tables.h"
#include "common/data/resources.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 10,
    kWorshipTab = 1154, kBanquetTab = 1155, kExchequerTab = 1156, kSkillTab = 1157,
    kResourcesPanel = 1160, kResources = 1166,
    kWorshipPanel = 1161, kWorship = 1186, kWorshipped = 1215,
    kPostNames = 1000,  // of post 0
    kBanquetPanel = 1162, kBanquetState = 1216, kBanquet = 1217, kBanquetCaption = 1218, kChosenMeal = 1228,
    kExchequerPanel = 1163, kRules = 1278, kGold = 1282, kMoreGold = 1280, kDiamonds = 1290, kMoreDiamonds = 1288,
    kDonationsLeft = 1292,
    kSkillPanel = 1168, kChosenSkill = 1334, kSkillText = 1338, kSkillCost = 1337, kUseSkill = 1339,
    kFirstSkill = 1, kCoolDown = 1,  // the first on the panel, the other on each skill
};
// clang-format on

struct SHighPost {
    // The post is a number of the game's, the holder is the tag of the text that shows who has it.
    int post;
    int holder;
};
constexpr SHighPost kHighPosts[] = {{11, 1170}, {10, 1173}, {9, 1179}, {8, 1182}, {7, 1185}};

// Two for stamina, two for the teams' strength; of either kind one costs gold, and one diamonds.
struct SMeal {
    // Apart from the coin and the kind, the fields are widget tags: the option to tap, the texts
    // for cost and reward, and the mark shown once a meal of this kind has been eaten.
    ECoin coin;
    int kind;
    int option;
    int cost;
    int reward;
    int eaten;
};
// The position in this table is also the index into the settings' mealCosts and mealRewards and
// the number sent to the server, so the rows can't be reordered on their own.
constexpr SMeal kMeals[] = {
    {ECoin::kGold, 0, 1190, 1193, 1194, 1224},
    {ECoin::kDiamonds, 0, 1200, 1203, 1204, 1225},
    {ECoin::kGold, 1, 1205, 1208, 1209, 1226},
    {ECoin::kDiamonds, 1, 1210, 1213, 1214, 1227},
};
// Indexed by the meal's kind, so the gold and the diamond meal of one kind share a text.
constexpr const char* kMealRewards[] = {"CAMP_WAR_TIP_113", "CAMP_WAR_TIP_114"};
constexpr int kMealLengths[] = {1341, 1343};  // of the strength

// As with the meals, the fields after the coin are widget tags; the amounts come from the
// settings.
struct SDonation {
    ECoin coin;
    int resources;
    int feats;
    int cost;
    int give;
};
// The row number picks the amounts in the settings and is what Send_Donate gets, so the order
// matters here too.
constexpr SDonation kDonations[] = {
    {ECoin::kGold, 1245, 1240, 1241, 1243},
    {ECoin::kGold, 1265, 1260, 1261, 1263},
    {ECoin::kDiamonds, 1275, 1270, 1271, 1273},
};

constexpr int kSkills = 5;
// Skills count from 1, so the name of skill n is at n - 1.
constexpr int kSkillNames[kSkills] = {1318, 1324, 1327, 1330, 1333};
constexpr Color kCooling{100, 100, 100};
constexpr float kNameWidth = 150;
constexpr float kCardWidth = 150;
constexpr float kCostWidth = 108;  // beside its coin

// Needs a living camp war system, as do the helpers below. The panel's init and Reload check for
// it before they get here.
const SCampWarSettings& Settings() {
    return CampWarSystem()->GetSettings();
}

bool IsHead() {
    return CampWarSystem()->GetRecord().post == kCampPostHead;
}

// The day is kept per kind, not per meal: after the gold meal of a kind, the diamond one counts as
// eaten too. Comparing days means that nothing has to be reset when a new one begins.
bool HasEaten(int kind) {
    return CampWarSystem()->GetRecord().banquetDays[kind] == GetNowDay(0);
}

bool IsBanquetToday() {
    return CampWarSystem()->GetCamp().banquetDay == GetNowDay(0);
}

// The opening time plus the length in the settings: opened at 1000 with a length of 600, it ends
// at 1600.
uint32_t BanquetEnd() {
    return CampWarSystem()->GetCamp().banquetTime + Settings().banquetLength;
}

// Both tests count, so a banquet still within its length stops running when the game day changes.
bool IsBanquetRunning() {
    return IsBanquetToday() && GetServerTime() < BanquetEnd();
}

// Clamped at zero: with a limit of 5, 3 donations leave 2, and 6 leave 0 rather than -1.
// ReloadExchequer and Donate rely on this when they compare with zero.
int GoldDonationsLeft() {
    return std::max(Settings().donationsPerDay - CampWarSystem()->GetRecord().donations, 0);
}

class CGameCampWarCourtUI : public CCampPanel {
public:
    bool init() override;
    // The pages share the camp's resources and the player's record, so whatever the news is, all
    // of them are refreshed.
    void OnNews(ECampWarNews, int) override { Reload(); }

private:
    void Prepare();
    void ShowPage(int panel);
    void Reload();
    void ReloadWorship();
    void ReloadBanquet();
    void SetBanquetButton();
    void ReloadExchequer();
    void ReloadSkill();
    void ShowWhetherItCools();

    void ChooseBanquet(int meal);
    void EatBanquet();
    void Donate(int which);
    void ChooseSkill(int skill);
    void UseSkill();

    CTabs m_tabs;
    // An index into kMeals, from 0.
    int m_meal = 0;
    // A skill's number, from 1; it is 0 until ChooseSkill has found one in the tables.
    int m_skill = 0;
};

const RegisterCampPanel<CGameCampWarCourtUI> panel(kCampPanelCourt, kCampNewsOpenCourt);

// The checks come first because Prepare reads the settings without checking. The last line makes
// the panel fail when the layout lacks a widget that the code asked for.
bool CGameCampWarCourtUI::init() {
    LoadPlist({"res/plist/herowar_court.plist"});
    if (!GetUser() || !CampWarSystem() || !LoadLayout("res/herosWarMain_chaoting.ExportJson")) return false;
    SetReturn(&Get(kClose));

    struct STab {
        int tab;
        int page;
        STabPictures pictures;
    };
    constexpr STab kTabs[] = {
        {kWorshipTab, kWorshipPanel, {"button_47019_s.png", "button_47019_s1.png"}},
        {kBanquetTab, kBanquetPanel, {"button_47021_s.png", "button_47021_s1.png"}},
        {kExchequerTab, kExchequerPanel, {"button_47020_s.png", "button_47020_s1.png"}},
        {kSkillTab, kSkillPanel, {"button_47022_s.png", "button_47022_s1.png"}},
    };
    for (const STab& tab : kTabs) {
        // The page is copied into the handler, as the loop variable is gone by the time the tab is
        // tapped.
        m_tabs.Add(Get<ImageView>(tab.tab), tab.pictures, [this, page = tab.page] { ShowPage(page); });
    }
    Prepare();
    // Starts with the first meal and the first skill, so that the marks, the texts and the buttons
    // agree from the beginning.
    ChooseBanquet(0);
    ChooseSkill(kFirstSkill);
    return HasAllWidgets();
}

// What doesn't change while the court is open.
void CGameCampWarCourtUI::Prepare() {
    for (const SHighPost& place : kHighPosts) ShowPostName(*this, kPostNames + place.post, place.post);
    OnTap(kWorship, [] { CampWarSystem()->Send_Worship(); });

    const SCampWarSettings& settings = Settings();
    for (size_t i = 0; i < std::size(kMeals); ++i) {
        const SMeal& meal = kMeals[i];
        const bool isGold = meal.coin == ECoin::kGold;
        // The same index picks the widgets in kMeals and the amounts in the settings.
        SetText(meal.cost,
                FormatText(LanStringFind(isGold ? "CAMP_WAR_TIP_111" : "CAMP_WAR_TIP_112"), settings.mealCosts[i]));
        SetText(meal.reward, FormatText(LanStringFind(kMealRewards[meal.kind]), settings.mealRewards[i]));
        FitWidth(Get(meal.cost), kCostWidth);
        FitWidth(Get(meal.reward), kCardWidth);
        OnTap(meal.option, [this, i] { ChooseBanquet(static_cast<int>(i)); }, {1});
    }
    for (const int length : kMealLengths) {
        // Whole hours, with the rest cut off: 7200 seconds show as 2, and 5400 as 1.
        SetText(length, FormatText(LanStringFind("CAMP_WAR_TIP_115"), settings.banquetPowerLength / 3600));
    }
    // One button both opens the banquet and buys a meal. Which of them it does is decided when it
    // is tapped, by the clock and not by the caption.
    OnTap(kBanquet, [this] { IsBanquetRunning() ? EatBanquet() : CampWarSystem()->Send_OpenBanquet(); });

    for (size_t i = 0; i < std::size(kDonations); ++i) {
        const SDonation& donation = kDonations[i];
        SetText(donation.resources, FormatText(LanStringFind("CAMP_WAR_TIP_120"), settings.donationResources[i]));
        SetText(donation.feats, FormatText(LanStringFind("CAMP_WAR_TIP_121"), settings.donationFeats[i]));
        SetText(donation.cost, FormatText(LanStringFind("CAMP_WAR_TIP_122"), settings.donationCosts[i]));
        for (const int text : {donation.resources, donation.feats}) FitWidth(Get(text), kCardWidth);
        OnTap(donation.give, [this, i] { Donate(static_cast<int>(i)); });
    }
    OnTap(kRules, [this] { ShowDescription(this, "CAMP_WAR_TIP_124"); });
    OnTap(kMoreGold, [] { Enter(kFuncGoldenHand); });
    OnTap(kMoreDiamonds, [] { Enter(kFuncRecharge); });

    for (int skill = kFirstSkill; skill <= kSkills; ++skill) {
        const SCampWarSkillInfo* info = ResFindCampWarSkill(skill);
        // A skill that is not in the tables keeps its widgets as the layout has them and can't be
        // chosen.
        if (!info) continue;
        Get<ImageView>({kSkillPanel, skill}).SetFrame(info->nameIcon);
        SetText(kSkillNames[skill - 1], info->name);
        FitWidth(Get(kSkillNames[skill - 1]), kNameWidth);
        OnTap({kSkillPanel, skill}, [this, skill] { ChooseSkill(skill); });
        OnTap(kSkillNames[skill - 1], [this, skill] { ChooseSkill(skill); });
    }
    OnTap(kUseSkill, [this] { UseSkill(); });
}

// Exactly one page is shown. The camp's resources are hidden on the banquet's page, and the reload
// makes the page current when it is opened.
void CGameCampWarCourtUI::ShowPage(int shown) {
    for (const int page : {kWorshipPanel, kBanquetPanel, kExchequerPanel, kSkillPanel}) Show(page, page == shown);
    Show(kResourcesPanel, shown != kBanquetPanel);
    Reload();
}

void CGameCampWarCourtUI::Reload() {
    // The reloads below use the user and the system without checking again, so this has to come
    // before them.
    if (!GetUser() || !CampWarSystem()) return;
    SetText(kResources, numToThreeString(CampWarSystem()->GetCamp().resources));
    ReloadWorship();
    ReloadBanquet();
    ReloadExchequer();
    ReloadSkill();
}

// The ranking may be older than the player's own post.
void CGameCampWarCourtUI::ReloadWorship() {
    std::map<int, std::string> holders;
    for (const CampWarTop10& row : CampWarSystem()->GetTop(GetUser()->campWar.camp)) {
        // Rows without an id are skipped, and so is the player's own row, which may name a former
        // post. If two rows have the same post, emplace keeps the first.
        if (row.id != 0 && row.name != GetUser()->name) holders.emplace(row.post, row.name);
    }
    // Assignment, unlike emplace, replaces another holder. If the ranking has the player at post
    // 10 but the record says 11, post 11 shows the player and post 10 is vacant unless another row
    // fills it.
    holders[CampWarSystem()->GetRecord().post] = GetUser()->name;
    for (const SHighPost& place : kHighPosts) {
        const auto holder = holders.find(place.post);
        SetText(place.holder, holder == holders.end() ? LanStringFind("CAMP_WAR_TIP_101") : holder->second);
        FitWidth(Get(place.holder), kNameWidth);
    }
    const bool hasWorshipped = CampWarSystem()->GetRecord().worshipDay == GetNowDay(0);
    Show(kWorshipped, hasWorshipped);
    // The head of the camp gets no button. For the others it is dim once they have paid homage
    // today, or while no head is known.
    Show(kWorship, !IsHead());
    Allow(kWorship, !hasWorshipped && holders.count(kCampPostHead) > 0);
}

void CGameCampWarCourtUI::ReloadBanquet() {
    for (const SMeal& meal : kMeals) Show(meal.eaten, HasEaten(meal.kind));
    SetBanquetButton();

    Text& state = Get<Text>(kBanquetState);
    // Comes before the early return, or an old countdown could write the time over the text for a
    // banquet that is over.
    StopCountdown(state);
    if (!IsBanquetRunning()) {
        // Two reasons for not running: today's banquet has ended, or none has been opened today.
        return SetText(kBanquetState, LanStringFind(IsBanquetToday() ? "CAMP_WAR_TIP_105" : "CAMP_WAR_TIP_103"));
    }
    const auto show = [&state](uint32_t left) {
        // Minutes and seconds: 125 seconds left give 2 and 5.
        state.SetText(FormatText(LanStringFind("CAMP_WAR_TIP_104"), left / 60, left % 60));
    };
    // The reload at the end turns the button from eating back to opening.
    Countdown(state, BanquetEnd(), show, [this] { Reload(); });
}

void CGameCampWarCourtUI::SetBanquetButton() {
    // What ordinary members see while no banquet is running: a caption that differs from the
    // head's, on a button that can't be used.
    const char* caption = "CAMP_WAR_TIP_109";
    bool isAllowed = false;
    if (IsBanquetRunning()) {
        caption = "CAMP_WAR_TIP_110";
        isAllowed = !HasEaten(kMeals[m_meal].kind);
    } else if (IsHead()) {
        caption = "CAMP_WAR_TIP_108";
        // The head can open one banquet a day, and the system may have further objections.
        isAllowed = !IsBanquetToday() && CampWarSystem()->CheckCanOpenBanquet(*GetUser()) == kCampWarOk;
    }
    const std::string text = LanStringFind(caption);
    if (Get<Text>(kBanquetCaption).GetText() != text) PauseTaps(Get(kBanquet));  // who opens it mustn't pay for a meal
    // Set after the comparison, which needs the caption that was on show until now.
    SetText(kBanquetCaption, text);
    Allow(kBanquet, isAllowed);
}

void CGameCampWarCourtUI::ChooseBanquet(int meal) {
    m_meal = meal;
    Get(kChosenMeal).SetPosition(Get(kMeals[meal].option).Position());
    // The choice matters to the button: a meal of one kind may still be on offer when the other
    // kind has been eaten.
    SetBanquetButton();
}

void CGameCampWarCourtUI::EatBanquet() {
    const bool isStamina = kMeals[m_meal].kind == 0;
    // The whole reward must fit. With a maximum of 100, 90 points and a reward of 20 are refused,
    // while 80 points are accepted because they end exactly at the limit.
    if (isStamina && GetUser()->stamina.points + Settings().mealRewards[m_meal] > GetMaxBp()) {
        return ShowTip(LanStringFind("UI_BUY_BP_MAX"));
    }
    // Works out the price from the state at the time of the call. It gives none if the banquet has
    // ended or this kind has been eaten meanwhile. The meal is copied, so choosing another one
    // doesn't alter a purchase already begun.
    const auto priceNow = [meal = m_meal](const CGameUser&) -> std::optional<int64_t> {
        if (!IsBanquetRunning() || HasEaten(kMeals[meal].kind)) return std::nullopt;
        return Settings().mealCosts[meal];
    };
    Spend(this, {{kMeals[m_meal].coin, Settings().mealCosts[m_meal]}, priceNow, [meal = m_meal] {
                     CampWarSystem()->Send_EatBanquet(meal);
                 }});
}

void CGameCampWarCourtUI::ReloadExchequer() {
    SetText(kGold, numToThreeString(GetUser()->data.money));
    SetText(kDiamonds, numToThreeString(GetUser()->data.diamonds));
    SetText(kDonationsLeft, FormatText("%d/%d", GoldDonationsLeft(), Settings().donationsPerDay));
    Get(kDonationsLeft).SetColor(GoldDonationsLeft() > 0 ? Color{120, 255, 120} : Color{255, 90, 70});
    for (const SDonation& donation : kDonations) {
        // The daily limit is for gold; the button for diamonds is left alone.
        if (donation.coin == ECoin::kGold) Allow(donation.give, GoldDonationsLeft() > 0);
    }
}

void CGameCampWarCourtUI::Donate(int which) {
    const SPrice price{kDonations[which].coin, Settings().donationCosts[which]};
    // Checked before the question, so the player isn't asked to confirm a price that fails the
    // check.
    if (!CheckPrice(this, price)) return;
    const auto priceNow = [which](const CGameUser&) -> std::optional<int64_t> {
        // The limit may be reached between the question and the answer, and then there is no price
        // any more.
        if (kDonations[which].coin == ECoin::kGold && GoldDonationsLeft() == 0) return std::nullopt;
        return Settings().donationCosts[which];
    };
    const char* question = price.coin == ECoin::kGold ? "CAMP_WAR_TIP_130" : "CAMP_WAR_TIP_131";
    ConfirmSpending(this, FormatText(LanStringFind(question), price.amount),
                    {price, priceNow, [which] { CampWarSystem()->Send_Donate(which); }});
}

void CGameCampWarCourtUI::ReloadSkill() {
    Show(kUseSkill, IsHead());
    for (int skill = kFirstSkill; skill <= kSkills; ++skill) {
        const uint32_t end = CampWarSystem()->GetCamp().coolDownEnds[skill];
        const bool isCooling = GetServerTime() < end;
        Get({kSkillPanel, skill}).SetColor(isCooling ? kCooling : kWhite);
        Text& left = Get<Text>({kSkillPanel, skill, kCoolDown});
        left.SetVisible(isCooling);
        // Stopped in either case: the skill may have cooled down, or may have a new end since the
        // last reload.
        StopCountdown(left);
        if (isCooling) Countdown(left, end, LanStringFind("CAMP_WAR_TIP_127"), [this] { Reload(); });
    }
    ShowWhetherItCools();
}

// A tap still tells why the button is dim.
void CGameCampWarCourtUI::ShowWhetherItCools() {
    const bool isCooling = GetServerTime() < CampWarSystem()->GetCamp().coolDownEnds[m_skill];
    Get(kUseSkill).SetColor(isCooling ? kCooling : kWhite);
}

void CGameCampWarCourtUI::ChooseSkill(int skill) {
    const SCampWarSkillInfo* info = ResFindCampWarSkill(skill);
    // For an unknown skill the former choice stays, along with its text and cost.
    if (!info) return;
    m_skill = skill;
    Get(kChosenSkill).SetPosition(Get({kSkillPanel, skill}).Position());
    SetText(kSkillText, info->description);
    SetText(kSkillCost, FormatText(LanStringFind("CAMP_WAR_TIP_126"), info->cost));
    ShowWhetherItCools();
}

void CGameCampWarCourtUI::UseSkill() {
    const SCampWarSkillInfo* info = ResFindCampWarSkill(m_skill);
    if (!info) return;
    const CampWarCampData& camp = CampWarSystem()->GetCamp();
    // The camp's resources are unsigned, so the cost is converted to compare like with like.
    // Having exactly the cost is enough.
    if (camp.resources < static_cast<uint32_t>(info->cost)) {
        return Broadcast(CEV_CAMP_WAR_ERROR, int{kCampWarLacksResources});
    }
    // The button stays tappable while it is dim, so the cooling is checked here and reported as an
    // error. Lack of resources is reported first if both apply.
    if (GetServerTime() < camp.coolDownEnds[m_skill]) return Broadcast(CEV_CAMP_WAR_ERROR, int{kCampWarSkillCools});
    // The other skills go on to the choice of a target; the call to arms needs just a
    // confirmation.
    if (m_skill != kCampCallToArms) return ChooseSkillTarget(m_skill);
    Confirm(this, LanStringFind("CAMP_WAR_TIP_132"), [] { CampWarSystem()->Send_UseSkill(kCampCallToArms); });
}

}  // namespace
