// The ladder's hall: the player's rank, three opponents for a better one, and the buttons for everything else.

#include <array>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/pve_orvik_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/team_preview.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/pve_orvik/errors.h"
#include "client/ui/modes/pve_orvik/popups.h"
#include "client/ui/shop/shop_window.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kDefence = 11, kRanking = 14, kReports = 15, kRules = 16, kShop = 21,
    kRankCaption = 23, kBestCaption = 24, kPowerCaption = 25, kFightsCaption = 26,
    kRank = 27, kBestRank = 28, kPower = 29, kFights = 30, kBuy = 31,
    kSearch = 32, kSearchCaption = 33, kSearchPrice = 34,
    kCool = 51, kCoolCaption = 52, kCoolPrice = 53, kCoolPicture = 54, kCoolTime = 55,
    kFirstOpponent = 101,
};
enum OpponentTag { kFight = 45, kTheirPower = 46, kName = 48, kTheirRank = 49, kFightCaption = 50, kHead = 141, kLevel = 143 };
// clang-format on

constexpr int kInFront = 101;
// Reports, ranking and rules share this tag, so opening one of them removes whichever was open
// before.
constexpr int kPopupTag = 5001;
constexpr float kNameWidth = 172;

// Unlike the other two price functions this one has no empty case, since nothing about the user
// rules a search out here.
std::optional<int64_t> SearchPrice(const CGameUser&) {
    return CGsPveOrvikMgr::Setting("search_cost");
}
// Empty once the rest is over, because there is nothing left to pay for. A rest that ends exactly
// now counts as over, the same boundary that ReloadCoolTime uses to hide the button.
std::optional<int64_t> CoolPrice(const CGameUser& user) {
    if (user.pveOrvik.coolDownEnd <= GetServerTime()) return std::nullopt;
    return CGsPveOrvikMgr::Setting("cool_cost");
}
// Empty as soon as the purchases reach the allowance: with 3 allowed, a user who has bought 2 gets
// a price and one who has bought 3 gets none.
std::optional<int64_t> FightPrice(const CGameUser& user) {
    if (user.pveOrvik.boughtFights >= CGsPveOrvikMgr::GetPurchasesAllowed(user)) return std::nullopt;
    return CGsPveOrvikMgr::GetFightPrice(user);
}

// Empty until the server has let the player in.
class CGamePveOrvikBackUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;

    void ReloadInfo();
    void ReloadFight();
    void ReloadCoolTime();
    void ShowPopup(const Ref<CGameBaseLayer>& popup);

private:
    bool Build();
    void Search();
    void CoolDown();
    void BuyFight();
    void Fight(int opponent);

    // Filled by Build. The index is the same as in the user's list of opponents, and it travels on
    // through Fight as the target of the line-up.
    std::array<CWidgets, 3> m_opponents;
    // The Reload methods return early while this is false, because news can arrive between init
    // and the first OpenUI, when the widgets they write to have not been loaded.
    bool m_isBuilt = false;
};

const RegisterWindow<CGamePveOrvikBackUI> window(kFuncPveOrvik);

// Turns one piece of news into the smallest refresh that covers it. A new defence reloads the info
// because the power shown there belongs to it. News for other windows, such as a refused fight,
// falls through to the default.
void Show(CGamePveOrvikBackUI& hall, int news) {
    switch (news) {
        case kPveOrvikEntered:
            return hall.OpenUI();
        case kPveOrvikInfo:
        case kPveOrvikDefenceSet:
            return hall.ReloadInfo();
        case kPveOrvikOpponents:
            return hall.ReloadFight();
        case kPveOrvikCoolDown:
            return hall.ReloadCoolTime();
        case kPveOrvikReports:
            return hall.ShowPopup(CreateLadderReports());
        case kPveOrvikRanking:
            return hall.ShowPopup(CreateLadderRanking());
        default:
            return;
    }
}

const RegisterReactions reactions("pve_orvik", [](CReactions& on) {
    on.Event(CEV_PVE_ORVIK, [](int news) {
        // News that arrives while the hall is closed is dropped here. Nothing is lost by that,
        // since opening the hall asks the server again.
        if (auto* hall = FindWindow<CGamePveOrvikBackUI>(kFuncPveOrvik)) Show(*hall, news);
    });
    // A request or its answer may have been lost with the connection, and a new day brings new fights.
    for (qo_lib::QoEventDefine* event : {&CEV_USER_UPDATED, &EV_UserCrossDay}) {
        // Entering again serves as a full refresh: the answer comes back as kPveOrvikEntered and
        // runs OpenUI, which reloads all three parts. With the hall closed no request is sent.
        on.Event(*event, [] {
            if (FindWindow(kFuncPveOrvik)) PveOrvikSystem()->Send_EnterHall();
        });
    }
});

bool CGamePveOrvikBackUI::init() {
    LoadPlist({"res/plist/pveorvik.plist"});
    if (!GetUser() || !PveOrvikSystem()) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();
    // Nothing is built yet. The answer arrives as an event, and Show then calls OpenUI.
    PveOrvikSystem()->Send_EnterHall();
    return true;
}

// Runs for each answer to Send_EnterHall, so also after a reconnection or a new day. The widgets
// are built the first time only; later calls just reload what they show.
void CGamePveOrvikBackUI::OpenUI() {
    if (!GetUser() || (!m_isBuilt && !Build())) return;
    ReloadFight();
    ReloadInfo();
    ReloadCoolTime();
}

bool CGamePveOrvikBackUI::Build() {
    if (!LoadLayout("res/pveorvik_back.ExportJson")) return false;
    StandBelowBars();
    m_isBuilt = true;
    const std::pair<int, const char*> kCaptions[] = {
        {kRankCaption, "pve_orvik_top"},      {kBestCaption, "pve_orvik_total_top"},
        {kPowerCaption, "pve_orvik_defance"}, {kFightsCaption, "pve_orvik_fight_time"},
        {kCoolCaption, "pve_orvik_cool"},     {kSearchCaption, "pve_orvik_search"},
    };
    for (const auto& [tag, key] : kCaptions) SetText(tag, LanStringFind(key));
    const char* price = LanStringFind("pve_orvik_cost_diamond");
    SetText(kSearchPrice, FormatText(price, CGsPveOrvikMgr::Setting("search_cost")));
    SetText(kCoolPrice, FormatText(price, CGsPveOrvikMgr::Setting("cool_cost")));

    OnTap(kDefence, [] { ChooseLineUp({kLineUpPveOrvikDefence}); });
    OnTap(kReports, [] { PveOrvikSystem()->Send_GetFightList(); });
    OnTap(kRanking, [] { PveOrvikSystem()->Send_GetTop(); });
    OnTap(kRules, [this] { ShowPopup(CreateLadderRules()); });
    OnTap(kShop, [] { ShowShop(kPveOrvikShop); });
    OnTap(kSearch, [this] { Search(); });
    OnTap(kCool, [this] { CoolDown(); });
    OnTap(kBuy, [this] { BuyFight(); });
    // Each card goes into its own placeholder of the hall's layout, with tags 101, 102 and 103.
    // The tap handler captures i by value, so each button keeps its own opponent after the loop
    // has ended.
    for (int i = 0; i < static_cast<int>(m_opponents.size()); ++i) {
        const Ref<Widget> card = LoadGameLayout("res/pveorvik_choose.ExportJson");
        if (!card) return false;
        Get(kFirstOpponent + i).Add(card, At(0, 0));
        m_opponents[i] = CWidgets(card.Get());
        m_opponents[i].SetText(kFightCaption, LanStringFind("pve_orvik_fight"));
        m_opponents[i].OnTap(kFight, [this, i] { Fight(i); });
    }
    return HasAllWidgets();
}

// A player without a ranking entry sees rank 0 and power 0. The button for buying a fight appears
// only when none are left.
void CGamePveOrvikBackUI::ReloadInfo() {
    if (!m_isBuilt || !GetUser()) return;
    const SUserValues::PveOrvik& own = GetUser()->pveOrvik;
    const int fights = CGsPveOrvikMgr::GetFightsLeft(*GetUser());
    SetText(kRank, std::to_string(own.ranking ? own.ranking->rank : 0));
    SetText(kBestRank, std::to_string(own.bestRank));
    SetText(kPower, numToThreeString(own.ranking ? own.ranking->power : 0));
    SetText(kFights, FormatText("%d/%d", fights, CGsPveOrvikMgr::Setting("day_number")));
    CWidgets::Show(kBuy, fights <= 0);
}

// A missing opponent hides its card instead of moving the others up, so that a card's index still
// names the same opponent when its button is tapped.
void CGamePveOrvikBackUI::ReloadFight() {
    if (!m_isBuilt || !GetUser()) return;
    for (size_t i = 0; i < m_opponents.size(); ++i) {
        const PveOrvikTopInfo* opponent = GetUser()->pveOrvik.opponents[i].get();
        CWidgets& card = m_opponents[i];
        card.Root()->SetVisible(opponent != nullptr);
        if (!opponent) continue;
        card.SetText(kName, opponent->name);
        FitWidth(card.Get(kName), kNameWidth);
        card.SetText(kTheirRank, FormatText(LanStringFind("pve_orvik_top_1"), opponent->rank));
        card.SetText(kTheirPower, FormatText(LanStringFind("pve_orvik_power"), opponent->power));
        card.SetText(kLevel, std::to_string(opponent->level));
        card.Get<ImageView>(kHead).SetFrame(opponent->head);
        ShowTeamOnHold(card.Get(kHead), {opponent->name, opponent->powerText, opponent->team});
    }
}

// Shows the button, its price and the remaining time only during the rest. It also serves as the
// countdown's final callback: by then the end has been reached, so the call hides these widgets
// and stops the countdown.
void CGamePveOrvikBackUI::ReloadCoolTime() {
    if (!m_isBuilt || !GetUser()) return;
    const uint32_t end = GetUser()->pveOrvik.coolDownEnd;
    const bool isResting = GetServerTime() < end;
    for (const int tag : {kCool, kCoolPrice, kCoolPicture, kCoolTime}) CWidgets::Show(tag, isResting);
    Text& time = Get<Text>(kCoolTime);
    // An earlier call may have left a countdown running on this text, for instance when the player
    // has since paid to end the rest.
    if (!isResting) return StopCountdown(time);
    const auto show = [&time](uint32_t left) {
        // Minutes and seconds are passed separately: 125 seconds left become 2 and 5.
        time.SetText(FormatText(LanStringFind("pve_orvik_cool_time"), left / 60, left % 60));
    };
    Countdown(time, end, show, [this] { ReloadCoolTime(); });
}

// A second answer takes the place of the first.
void CGamePveOrvikBackUI::ShowPopup(const Ref<CGameBaseLayer>& popup) {
    RemoveChild(kPopupTag);
    Add(popup, kInFront, kPopupTag);
}

// The check runs before any diamonds are mentioned, and an error value of zero means that the
// search may go ahead. The request is sent from the callback given to Spend, not from here.
void CGamePveOrvikBackUI::Search() {
    const int price = CGsPveOrvikMgr::Setting("search_cost");
    if (const PveOrvikError error = CGsPveOrvikMgr::CheckSearch(*GetUser())) return ShowPveOrvikError(error);
    Spend(this, {{ECoin::kDiamonds, price}, SearchPrice, [] { PveOrvikSystem()->Send_Search(); }});
}

// Follows the same steps as Search, but its price function can turn empty, since the rest may run
// out while the player is still deciding.
void CGamePveOrvikBackUI::CoolDown() {
    const int price = CGsPveOrvikMgr::Setting("cool_cost");
    if (const PveOrvikError error = CGsPveOrvikMgr::CheckCanCool(*GetUser())) return ShowPveOrvikError(error);
    Spend(this, {{ECoin::kDiamonds, price}, CoolPrice, [] { PveOrvikSystem()->Send_CoolTime(); }});
}

// Reached from its own button and from Fight when no fight is left. The question names the price,
// the fights bought so far and the number allowed, so the player sees how many purchases remain.
void CGamePveOrvikBackUI::BuyFight() {
    const CGameUser& user = *GetUser();
    if (const PveOrvikError error = CGsPveOrvikMgr::CheckBuyNum(user)) return ShowPveOrvikError(error);
    const int price = CGsPveOrvikMgr::GetFightPrice(user);
    const std::string question = FormatText(LanStringFind("pve_orvik_buy_notify"), price,
                                            int{user.pveOrvik.boughtFights}, CGsPveOrvikMgr::GetPurchasesAllowed(user));
    ConfirmSpending(this, question, {{ECoin::kDiamonds, price}, FightPrice, [] { PveOrvikSystem()->Send_BuyNum(); }});
}

// Having no fight left is not reported as an error but leads to the offer to buy one. Buying does
// not go on to the fight: the player has to tap the opponent again. Otherwise the index goes to
// the line-up window, whose start handler sends it with the team.
void CGamePveOrvikBackUI::Fight(int opponent) {
    const PveOrvikError error = CGsPveOrvikMgr::CheckCanFight(*GetUser());
    if (error == kPveOrvikNoFightLeft) return BuyFight();
    if (error) return ShowPveOrvikError(error);
    ChooseLineUp({kLineUpPveOrvik, opponent});
}

}  // namespace
