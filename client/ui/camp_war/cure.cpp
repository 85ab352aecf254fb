// The player's wounded heroes. The player can wait until they recover, or pay for some of them.

#include <algorithm>
#include <set>

#include "client/core/game_client.h"
#include "client/ui/camp_war/looks.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/spending.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 1, kList = 327, kHero = 328, kNobody = 329, kSelectAll = 375, kMoney = 1310, kOwnGold = 1314,
    kOwnDiamonds = 1313, kGold = 383, kDiamonds = 384, kItems = 1179, kItemPicture = 1178, kGoldCure = 148,
    kDiamondCure = 150, kItemCure = 1174,
};
enum HeroTag { kHead = 378, kMark = 379, kTime = 381, kHeroGold = 382 };
// clang-format on

constexpr uint16_t kPanelId = 182;  // for the guide
constexpr float kHeadScale = 0.7f;
constexpr float kCureSeconds = 1;

// A hero that has recovered in the meantime costs no gold or diamonds. An item is used up for any hero.
struct SCureCost {
    // Whatever is neither gold nor diamonds is taken as payment in items.
    int64_t Of(ECampCure payment) const {
        return payment == kCureForGold ? gold : payment == kCureForDiamonds ? diamonds : items;
    }

    int64_t gold = 0;
    int64_t diamonds = 0;
    int64_t items = 0;
};

uint32_t SecondsLeft(uint32_t heroId) {
    const uint32_t end = CampWarSystem()->GetRecord().GetHeroData(heroId).cureUntil;
    // Compared before subtracting, because the numbers are unsigned: an end at 100 and a time of
    // 130 would wrap round to a huge number instead of giving 0.
    return end > GetServerTime() ? end - GetServerTime() : 0;
}

// Gold goes by the seconds left, diamonds by the hero, items by the head count. With 60 and 0
// seconds left, 2 gold a second and 5 diamonds a hero, the cost is 120 gold, 5 diamonds or 2
// items.
SCureCost CostOf(const std::vector<uint32_t>& heroIds) {
    const SCampWarSettings& settings = CampWarSystem()->GetSettings();
    SCureCost cost;
    for (const uint32_t heroId : heroIds) {
        const int64_t left = SecondsLeft(heroId);
        cost.gold += left * settings.cureGold;
        cost.diamonds += left > 0 ? settings.cureDiamonds : 0;
        ++cost.items;
    }
    return cost;
}

class CGameCampWarCureUI : public CCampPanel {
public:
    CGameCampWarCureUI() : CCampPanel(100) {}

    bool init() override;
    void onEnter() override;
    void onExit() override;
    void OnNews(ECampWarNews news, int cityId) override;

private:
    void ReloadCureHero();
    void ReloadCureCost();
    void ReloadMoney();
    void SetRole(CWidgets& cell, uint32_t heroId) const;
    void Select(int index);
    std::vector<uint32_t> Chosen() const;
    void Cure(ECampCure payment, ECoin coin);
    void playtexiao();

    // In the order of the list: a cell's index is an index into this, so it has to be filled
    // before the list is.
    std::vector<uint32_t> m_heroes;
    // Ids and not indices, so the choice survives when heroes leave the list and the others move
    // up.
    std::set<uint32_t> m_chosen;
    CGridList* m_list = nullptr;
};

const RegisterCampPanel<CGameCampWarCureUI> panel(kCampPanelCure, kCampNewsOpenCure);

bool CGameCampWarCureUI::init() {
    if (!GetUser() || !LoadLayout("res/herosWar_healHero.ExportJson")) return false;
    SetReturn(&Get(kClose));
    // The cell's content is looked up when it is filled, so Refill shows whatever m_heroes and
    // m_chosen hold at that moment.
    m_list =
        CGridList::InPlaceOf(Get(kList), Get(kHero), [this](CWidgets& cell, int i) { SetRole(cell, m_heroes[i]); });
    m_list->onCellTapped = [this](int index) { Select(index); };
    OnTap(kSelectAll, [this] {
        // Adds to the choice without toggling: heroes that were chosen already stay chosen.
        m_chosen = {m_heroes.begin(), m_heroes.end()};
        m_list->Refill(m_heroes.size());
        ReloadCureCost();
    });
    OnTap(kGoldCure, [this] { Cure(kCureForGold, ECoin::kGold); });
    OnTap(kDiamondCure, [this] { Cure(kCureForDiamonds, ECoin::kDiamonds); });
    // Items are no coin, so Cure itself checks whether the player has enough of them.
    OnTap(kItemCure, [this] { Cure(kCureForItems, ECoin::kOther); });
    Replace(kItemPicture, CreateRewardIcon({CampWarSystem()->GetSettings().cureItem, 0}));
    // Comes after the list has been made, since it refills it.
    ReloadCureHero();
    return HasAllWidgets();
}

void CGameCampWarCureUI::onEnter() {
    CCampPanel::onEnter();
    if (App()) App()->Panels().OpenPanel(kPanelId);
}

// The reverse of onEnter: the guide is told before the base class leaves.
void CGameCampWarCureUI::onExit() {
    if (App()) App()->Panels().ClosePanel(kPanelId);
    CCampPanel::onExit();
}

// The heroes' new state arrives before the answer to a cure. They stay visible until its effect has been shown.
void CGameCampWarCureUI::OnNews(ECampWarNews news, int) {
    if (!GetUser()) return;
    ReloadMoney();
    ReloadCureCost();
    // The costs above change at once, but the list waits. Reloading it right away would drop the
    // cured heroes before playtexiao could find their cells.
    if (news == kCampNewsHeroes) After(kCureSeconds, [this] { ReloadCureHero(); });
    if (news == kCampNewsCured) playtexiao();
}

void CGameCampWarCureUI::ReloadCureHero() {
    if (!GetUser() || !CampWarSystem()) return;
    std::vector<CampWarUserData::Hero> wounded;
    CampWarSystem()->GetRecord().GetNeedCureHero(wounded);
    m_heroes.clear();
    for (const CampWarUserData::Hero& hero : wounded) m_heroes.push_back(hero->heroId);
    // Chosen looks through the new list, so heroes that are no longer wounded fall out of the
    // choice. With 5 and 8 chosen and 5 cured, 8 stays marked.
    const std::vector<uint32_t> chosen = Chosen();
    m_chosen = {chosen.begin(), chosen.end()};

    m_list->Refill(m_heroes.size());
    Show(kNobody, m_heroes.empty());
    Allow(kSelectAll, !m_heroes.empty());
    ReloadMoney();

    // The gold falls as time passes, so one countdown, up to the last recovery, keeps the costs
    // and buttons current. With nobody wounded the end is 0, which is already past.
    uint32_t lastEnd = 0;
    for (const CampWarUserData::Hero& hero : wounded) lastEnd = std::max(lastEnd, hero->cureUntil);
    Countdown(Get(kGold), lastEnd, [this](uint32_t) { ReloadCureCost(); });
}

void CGameCampWarCureUI::SetRole(CWidgets& cell, uint32_t heroId) const {
    const CampWarHeroData hero = CampWarSystem()->GetRecord().GetHeroData(heroId);
    cell.Replace(kHead, CreateCampHead(hero))->SetScale(kHeadScale);
    cell.Show(kMark, m_chosen.count(heroId) > 0);
    Text& time = cell.Get<Text>(kTime);
    Text& gold = cell.Get<Text>(kHeroGold);
    const int64_t goldPerSecond = CampWarSystem()->GetSettings().cureGold;
    // The countdown belongs to the cell's time text and also writes the price beside it. With 90
    // seconds left at 2 gold a second it shows 180; at 0 the clock gives way to a text.
    Countdown(time, hero.cureUntil, [&time, &gold, goldPerSecond](uint32_t left) {
        time.SetText(left ? FormatDuration(kClockFormat, left) : LanStringFind("CAMP_WAR_TIP_50"));
        gold.SetText(FormatText(LanStringFind("CAMP_WAR_TIP_49"), static_cast<int>(left * goldPerSecond)));
    });
}

void CGameCampWarCureUI::Select(int index) {
    const uint32_t heroId = m_heroes[index];
    // A toggle: erase returns 0 if the hero wasn't chosen, and then it is added.
    if (m_chosen.erase(heroId) == 0) m_chosen.insert(heroId);
    m_list->Refill(m_heroes.size());
    ReloadCureCost();
}

// In the order of the list.
std::vector<uint32_t> CGameCampWarCureUI::Chosen() const {
    std::vector<uint32_t> chosen;
    std::copy_if(m_heroes.begin(), m_heroes.end(), std::back_inserter(chosen),
                 [this](uint32_t heroId) { return m_chosen.count(heroId) > 0; });
    return chosen;
}

void CGameCampWarCureUI::ReloadCureCost() {
    if (!GetUser() || !CampWarSystem()) return;
    const std::vector<uint32_t> chosen = Chosen();
    const SCureCost cost = CostOf(chosen);
    // Paying makes sense while at least one chosen hero is still wounded. With nobody chosen this
    // is false, so the buttons are dim then as well.
    const bool heals = std::any_of(chosen.begin(), chosen.end(), SecondsLeft);
    const int owned = GetUser()->GetBags().GetItemCount(CampWarSystem()->GetSettings().cureItem);
    SetText(kGold, numToThreeString(cost.gold));
    SetText(kDiamonds, numToThreeString(cost.diamonds));
    SetText(kItems, FormatText("%d/%d", static_cast<int>(cost.items), owned));
    // Red when the items don't suffice. The button itself stays usable, and Cure reports the lack.
    Get(kItems).SetColor(owned < cost.items ? Color{255, 90, 70} : kWhite);
    for (const int button : {kGoldCure, kDiamondCure, kItemCure}) Allow(button, heals);
}

void CGameCampWarCureUI::ReloadMoney() {
    SetText({kMoney, kOwnGold}, numToThreeString(GetUser()->data.money));
    SetText({kMoney, kOwnDiamonds}, numToThreeString(GetUser()->data.diamonds));
}

void CGameCampWarCureUI::Cure(ECampCure payment, ECoin coin) {
    // A copy, which the two functions below keep: tapping other heroes later changes neither the
    // price nor who is cured.
    const std::vector<uint32_t> heroes = Chosen();
    if (heroes.empty() || !GetUser()) return;
    const int64_t price = CostOf(heroes).Of(payment);
    if (payment == kCureForItems &&
        GetUser()->GetBags().GetItemCount(CampWarSystem()->GetSettings().cureItem) < price) {
        Broadcast(CEV_CAMP_WAR_ERROR, int{kCampWarLacksCureItem});
        return;
    }
    // The price is worked out again when asked for, as gold gets cheaper with time: 120 for 60
    // seconds at 2 a second has become 100 ten seconds later.
    Spend(this, {{coin, price},
                 [heroes, payment](const CGameUser&) -> std::optional<int64_t> { return CostOf(heroes).Of(payment); },
                 [heroes, payment] { CampWarSystem()->Send_CureHero(heroes, payment); }});
}

void CGameCampWarCureUI::playtexiao() {
    // Shows the new state in the cells before the effects are put on them.
    m_list->Refill(m_heroes.size());
    for (size_t i = 0; i < m_heroes.size(); ++i) {
        // The choice still includes the heroes just cured, because ReloadCureHero hasn't yet taken
        // them out. Those without a cell at the moment are passed over.
        Node* cell = m_chosen.count(m_heroes[i]) ? m_list->CellAt(static_cast<int>(i)) : nullptr;
        if (!cell) continue;
        const Vec2 head = CWidgets(cell).Get(kHead).Position();
        AddEffect(*cell, "res/texiao/css_guozhanzhiliao.ExportJson", "Animation1", At(head).Z(6));
    }
}

}  // namespace
