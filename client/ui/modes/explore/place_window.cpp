// The places of an area. A tap on one leads to its stage; a place of the third tab may want a ticket first.

#include "client/ui/modes/explore/place_window.h"

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/battle_client.h"
#include "client/systems/explore_client.h"
#include "client/ui/campaign/stage_info.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/buy_stamina.h"
#include "common/data/script_config.h"
#include "common/expr/interface_state.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/recharge/recharge_table.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag { kTitle = 3, kClose = 9, kPanel = 1, kList = 104, kCountCaption = 2, kCount = 1020, kBuy = 8 };
enum CellTag { kPlace = 1, kTickets = 8, kTicketCount = 7, kPicture = 100, kRank = 101, kName = 102 };
// clang-format on

constexpr Color kClosedColor{100, 100, 100};
constexpr float kNameWidth = 200;

// The refusals that are told with a short text. Lack of stamina is not among them, because
// CheckLanding offers a purchase for it.
const SError kErrors[] = {
    {kPlaceCoolsDown, "EXPLORE_ERROR_Time", SError::kToast},
    {kPlaceLacksLevel, "EXPLORE_LV", SError::kToast},
    {kPlaceLacksTickets, "EXPLORE_ERROR_COUNT", SError::kToast},
};

// Widens the price to the type that ConfirmSpending's price function returns. No price stays no
// price and does not become 0.
std::optional<int64_t> TicketPriceNow(const CGameUser& user, uint8_t stageType) {
    const std::optional<int> price = CGameSystemExplore::TicketPrice(user, stageType);
    return price ? std::optional<int64_t>(*price) : std::nullopt;
}

// The text of the offer depends on the player's month card; the default covers a player with none
// of the three.
const char* OfferKey(const CGameUser& user) {
    switch (CGameSystemExplore::MonthCardOf(user)) {
        case kMonthCard:
            return "MSG_Prompt_Explore6";
        case kQuarterCard:
            return "MSG_Prompt_Explore8";
        case kYearCard:
            return "MSG_Prompt_Explore10";
        default:
            return "MSG_Prompt_Explore1";
    }
}

class CGameExplorePlace : public CGameBaseLayer {
public:
    bool init() override;
    void OverLoad(int areaId);
    // Fills the window again for the area shown last, so counts, levels and cooldowns are up to
    // date.
    void Refresh() { OverLoad(m_areaId); }

private:
    void AddPlace(const SExplorePlaceData& place);
    void UpdataBaseInfo();
    void BuyTickets();
    void EnterPlace(const SExplorePlaceData& place);
    void EnterSpecial(const SNodeInfo& stage);
    void OfferSpecial(int record, int kind);

    int m_areaId = 0;
    uint8_t m_type = 0;  // the stage type of its places
    // Found by AddPlace and read by OverLoad once the cells have their positions; 0 while none is
    // found.
    int m_newPlace = 0;  // one that has just opened, at the player's level
};

const RegisterWindow<CGameExplorePlace> window(kFuncExplorePlace, kBelowBars);

const RegisterReactions reactions("explore places", [](CReactions& on) {
    const auto refresh = [] {
        if (auto* places = FindWindow<CGameExplorePlace>(kFuncExplorePlace)) places->Refresh();
    };
    // The events are listed by address, so each reaction is registered with the event object
    // itself and not with a copy.
    for (qo_lib::QoEventDefine* event : {&CEV_EXPLORE_TICKETS, &CEV_USER_UPDATED, &EV_UserCrossDay}) {
        on.Event(*event, refresh);
    }
    on.Event(CEV_EXPLORE_BOUGHT, [](int error) {
        if (error) return ShowToast(LanStringFind("EXPLORE_ERROR_Time"));
        ShowTip(LanStringFind("explore_sd_buy_ok"));
    });
});

bool CGameExplorePlace::init() {
    LoadPlist({"res/plist/explore.plist", "res/plist/explore_places.plist"});
    if (!GetUser() || !SysExplore_Clt() || !LoadLayout("res/Explore_3.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap({kPanel, kBuy}, [this] { BuyTickets(); });
    // init puts in no places. OverLoad has to follow with an area, as ShowExplorePlaces does.
    CloseUnlessFilled();
    return HasAllWidgets();
}

// Rebuilds the window for an area. The cells are added first and placed afterwards, because their
// positions depend on how many there are.
void CGameExplorePlace::OverLoad(int areaId) {
    constexpr uint8_t kFirstRuin = 3;
    const std::optional<SExploreData> area = CGameSystemExplore::GetExploreData(areaId);
    // An unknown area closes the window, since there would be nothing to show.
    if (!area || !GetUser()) return CloseUI();
    m_areaId = areaId;
    m_type = area->placeType;
    // Special types may also lie above kFirstRuin, so they are excluded by name.
    const bool isRuin = m_type >= kFirstRuin && !IsSpecialPlace(m_type);
    SetText(kTitle, LanStringFind(isRuin ? "expiore_label_4" : "expiore_label_5"));

    // Both marks are cleared before the cells are built, or a place that was new for another area
    // or level would still count.
    g_bExploreHaveNew = false;
    m_newPlace = 0;
    Widget& row = Get(kList);
    row.RemoveChildren();
    for (const int placeId : area->places) {
        if (const auto place = CGameSystemExplore::GetExplorePlaceData(placeId)) AddPlace(*place);
    }
    // Counted from the cells and not from the area's places, because AddPlace skips a place whose
    // stage or layout is not found.
    const auto count = static_cast<float>(row.Children().size());
    float place = -count / 2;
    for (const Ref<Node>& cell : row.Children()) {
        // Centres the cells in the row. Three cells 200 wide in a row of 1000 start from -1.5 and
        // stand at 200, 400 and 600, so the group ends at 800 with equal room on both sides.
        cell->SetX(row.Width() / 2 + cell->Width() * place++);
        if (cell->Tag() != m_newPlace) continue;
        g_bExploreHaveNew = true;
        // Taken after SetX, as the guide must point to where the cell ends up.
        g_guideEffectPos = cell->ToWorld(cell->Middle());
    }
    UpdataBaseInfo();
}

// Adds a cell without its final x, which OverLoad sets. A place above the player's level is greyed
// but can still be tapped, and the tap then tells why it is closed.
void CGameExplorePlace::AddPlace(const SExplorePlaceData& place) {
    const SNodeInfo* stage = BattleSystem() ? BattleSystem()->FindSubBattleInfo(place.stageId) : nullptr;
    const Ref<Widget> cell = stage ? LoadGameLayout("res/Explore_4.ExportJson") : nullptr;
    if (!cell) return;
    CWidgets widgets(cell.Get());
    widgets.Get<ImageView>(kPicture).SetFrame(place.picture);
    widgets.Get<ImageView>(kRank).SetFrame(place.rankPicture);
    widgets.SetText(kName, stage->name);
    FitWidth(widgets.Get(kName), kNameWidth);
    const bool isOpen = GetUser()->GetLevel() >= place.needLevel;
    for (const int part : {kPicture, kRank}) widgets.Get(part).SetColor(isOpen ? kWhite : kClosedColor);

    const int tickets =
        IsSpecialPlace(stage->type)
            ? GetUser()->GetExploreSD()[stage->type - kStageFirstSpecial].GetCount(SpecialTicketKind(*stage))
            : 0;
    widgets.Show(kTickets, tickets > 0);
    if (tickets > 0) widgets.Format(kTicketCount, tickets);
    // The place is copied into the handler, because the one passed in is gone when the loop in
    // OverLoad moves on.
    widgets.OnTap(kPlace, [this, place] { EnterPlace(place); }, {0.97f, 0});

    Get(kList).Add(cell, At(0, 0).Anchor(kBottomLeft).Tag(static_cast<int>(place.id)));
    // New means that the player's level is exactly the one needed: a place for level 30 is new at
    // 30 and no longer at 31. If several match, the last one is kept.
    if (GetUser()->GetLevel() == place.needLevel) m_newPlace = static_cast<int>(place.id);
}

// Shows the ticket count, or the time until the next visit while tickets remain but cool down. A
// type of area without such tickets hides the caption, the count and the buy button.
void CGameExplorePlace::UpdataBaseInfo() {
    const SUserValues::Tickets* tickets = FindExploreTickets(*GetUser(), m_type);
    auto& count = Get<Text>({kPanel, kCount});
    // An earlier countdown writes to the same text and would overwrite the count set below.
    StopCountdown(count);
    Show({kPanel, kCountCaption}, tickets);
    Show({kPanel, kCount}, tickets);
    Show({kPanel, kBuy}, tickets && tickets->count == 0);
    if (!tickets) return;

    // With no tickets left the cooldown does not matter: the player sees 0 and the buy button.
    const bool coolsDown = tickets->count > 0 && tickets->coolDownEnd > GetServerTime();
    SetText({kPanel, kCountCaption}, LanStringFind(coolsDown ? "expiore_label_2_1" : "expiore_label_2"));
    count.SetText(std::to_string(tickets->count));
    if (!coolsDown) return;
    Countdown(
        count, tickets->coolDownEnd,
        [&count](uint32_t left) {
            // Minutes and seconds, each with two digits: 125 seconds left are shown as 02:05.
            count.SetText(qo_lib::CA("%02d:%02d", static_cast<int>(left / 60 % 60), static_cast<int>(left % 60)));
        },
        [this] { UpdataBaseInfo(); });
}

// Each verdict but kExploreBuyOk ends here with its own answer: the way to recharge, an offer of
// more diamonds, or a short text. Only kExploreBuyOk goes on to the question below.
void CGameExplorePlace::BuyTickets() {
    CGameUser* user = GetUser();
    if (!user) return;
    const std::optional<int> price = CGameSystemExplore::TicketPrice(*user, m_type);
    switch (CGameSystemExplore::CheckExploreCanBuy(*user, m_type)) {
        case kExploreBoughtAll:
            Confirm(
                this, LanStringFind("UI_EXPLORE_BUY_VIP"), [] { Enter(kFuncRecharge); }, "UI_GOTO_VIP");
            return;
        case kExploreLacksDiamonds:
            return OfferMore(this, ECoin::kDiamonds, FormatText(LanStringFind("UI_EXPLORE_BUY_DIAMOND"), *price));
        case kExploreHasTickets:
            return ShowToast(LanStringFind("VIP_LOTTERY_UNKNOW"));
        case kExploreBuyOk:
            break;
    }
    // Copied so that the purchase is for the type that was asked about, even if the window shows
    // another area by then.
    const uint8_t type = m_type;
    ConfirmSpending(this, FormatText(LanStringFind("UI_EXPLORE_BUY_TIP"), *price, CGsCfg::ExploreBuyNum),
                    {{ECoin::kDiamonds, *price},
                     [type](const CGameUser& payer) { return TicketPriceNow(payer, type); },
                     [type] { SysExplore_Clt()->OnExploreBuy(type); }});
}

// The stage is looked up again at the tap. CheckLanding tells the player about a refusal itself,
// so nothing needs saying here.
void CGameExplorePlace::EnterPlace(const SExplorePlaceData& place) {
    const SNodeInfo* stage = BattleSystem() ? BattleSystem()->FindSubBattleInfo(place.stageId) : nullptr;
    if (!stage) return;
    if (!CheckLanding(place, stage->type)) return;
    IsSpecialPlace(stage->type) ? EnterSpecial(*stage) : ShowStageInfo(stage->id);
}

// Free tickets are used after a question, and bought ones at once.
void CGameExplorePlace::EnterSpecial(const SNodeInfo& stage) {
    const int record = stage.type - kStageFirstSpecial;
    const int kind = SpecialTicketKind(stage);
    const CExplorSD& tickets = GetUser()->GetExploreSD()[record];
    // The lock comes before the tickets, so a player who has to wait is not offered a purchase.
    if (tickets.lockTime > GetServerTime()) return ShowToast(LanStringFind("EXPLORE_ERROR_Time"));
    // Without a ticket of this kind the way leads to the offer and not to the stage.
    if (!tickets.IsCount(kind)) return OfferSpecial(record, kind);
    const int free = tickets.tickets[kind].free;
    if (free == 0) return ShowStageInfo(stage.id);
    Confirm(this, FormatText(LanStringFind("MSG_Prompt_Explore5"), free), [id = stage.id] { ShowStageInfo(id); });
}

// Either explains why nothing can be bought or asks for the purchase. A verdict of 0 from
// GetSDBuyRmb means that an offer exists; any other one picks the text and how it is filled.
void CGameExplorePlace::OfferSpecial(int record, int kind) {
    CGameUser& user = *GetUser();
    const CGameSystemExplore::SSpecialOffer offer = CGameSystemExplore::GetSDBuyRmb(&user, record, kind);
    if (offer.verdict != 0) {
        constexpr int kFirstWithPrice = 21;
        constexpr int kWithPurchases = 25;
        // The kind is used as an index, so it is checked first; an unknown one counts as no
        // purchases.
        const int bought = CExplorSD::IsKind(kind) ? user.GetExploreSD()[record].tickets[kind].purchases : 0;
        const char* text = LanStringFind(offer.textKey.c_str());
        if (offer.textKey.empty()) return ShowToast(LanStringFind("EXPLORE_ERROR_COUNT"));
        // The verdict decides which values go into the text, and these must fit its placeholders.
        // 25 takes the number of purchases; 21 to 24 take the diamonds, the price and the number
        // of the next purchase; the rest take nothing.
        if (offer.verdict == kWithPurchases) {
            Confirm(this, FormatText(text, bought));
        } else if (offer.verdict >= kFirstWithPrice && offer.verdict < kWithPurchases) {
            Confirm(this, FormatText(text, user.data.diamonds, offer.price, bought + 1));
        } else {
            Confirm(this, text);
        }
        return;
    }
    const CExplorSD& tickets = user.GetExploreSD()[record];
    const int bought = tickets.tickets[kind].purchases;
    if (!tickets.IsBuy(kind)) {
        // The text depends on whether this kind has a purchase limit above zero.
        const char* key = tickets.tickets[kind].maxPurchases > 0 ? "MSG_Prompt_Explore2" : "MSG_Prompt_Explore7";
        Confirm(this, FormatText(LanStringFind(key), bought));
        return;
    }
    // Asks for the offer afresh for whoever pays. If the verdict is no longer 0 there is no price,
    // so an offer that has lapsed is not given an old one.
    const auto priceNow = [record, kind](const CGameUser& payer) -> std::optional<int64_t> {
        const auto now = CGameSystemExplore::GetSDBuyRmb(&payer, record, kind);
        return now.verdict == 0 ? std::optional<int64_t>(now.price) : std::nullopt;
    };
    // The last value is the number of this purchase: after two earlier ones the text says 3.
    ConfirmSpending(this, FormatText(LanStringFind(OfferKey(user)), user.data.diamonds, offer.price, bought + 1),
                    {{ECoin::kDiamonds, offer.price}, priceNow, [record, kind, area = m_areaId] {
                         SysExplore_Clt()->SenderSD_Buy(record, kind, static_cast<uint32_t>(area));
                     }});
}

}  // namespace

// An open window is filled again for the new area and not opened twice. If opening fails, nothing
// is shown.
void ShowExplorePlaces(int areaId) {
    auto* places = FindWindow<CGameExplorePlace>(kFuncExplorePlace);
    if (!places) places = OpenWindow<CGameExplorePlace>(kFuncExplorePlace);
    if (places) places->OverLoad(areaId);
}

// Returns true only for kPlaceOk. In every other case the player has been answered before it
// returns, so a caller just stops.
bool CheckLanding(const SExplorePlaceData& place, uint8_t stageType) {
    const EExplorePlaceError error = CGameSystemExplore::CheckEnter(GetUser(), place, stageType);
    if (error != kPlaceLacksStamina) {
        ShowErrorOf(kErrors, error, place.needLevel);
        return error == kPlaceOk;
    }
    // Lack of stamina can be mended at once, so it gets a question that leads to buying some. The
    // answer is still false: the player has to tap the place again afterwards.
    Confirm(
        Windows(), LanStringFind("EXPLORE_ERROR_BP"), [] { ShowBuyBp(Windows()); }, "UI_GET_BP");
    return false;
}
