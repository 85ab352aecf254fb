// The duel hall: a radar looks for players nearby, and up to ten of them appear around it.

#include <algorithm>
#include <list>

#include "client/core/chat/chat_client.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/lbs_client.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/user_head.h"
#include "client/ui/modes/lbs/errors.h"
#include "client/ui/modes/lbs/player_card.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/time.h"

using namespace engine;

namespace {

enum WidgetTag {
    kFightsPanel = 4,
    kFightsLeft = 30,
    kBuy = 5,
    kSearch = 7,
    kDish = 10,
    kHead = 31,
    kSweep = 63,
    kRules = 125
};

uint32_t Now() {
    return qo_lib::QoTime::nowMSecond;
}
// Gives a moment in the future on the clock of Now(). The upper bound is left out: In(2000, 5000)
// asks for a delay from 2000 to 4999 ms.
uint32_t In(int leastMs, int mostMs) {
    return Now() + static_cast<uint32_t>(RandomNumber(leastMs, mostMs - 1));
}
// The signed difference survives the overflow of the 32-bit clock. With a time of 4294967290 and a
// clock that has wrapped to 4, the difference is 10, so it is due. A plain comparison would say
// no. This holds while the two are less than 2^31 ms apart, about 24 days.
bool IsDue(uint32_t time) {
    return static_cast<int32_t>(Now() - time) >= 0;
}

// A player's card, which hops now and then.
class CDuelistCard {
public:
    CDuelistCard(Node& card, float restY) : m_card(&card), m_restY(restY) {}

    // The speed is added once a frame, but the fall is scaled by time. At 0.05 s a frame the speed
    // drops by 2 each time, from 8 to 6, 4, 2, 0, -2 and so on, and the card stands 6, 10, 12, 12,
    // 10, 6 and 0 points above its rest.
    void Update(float seconds) {
        constexpr float kFall = -40;
        if (!IsDue(m_next)) return;
        m_speed += kFall * seconds;
        float y = m_card->Position().y + m_speed;
        // Landing puts the card exactly on its resting height, so no error builds up from hop to
        // hop, and gives it the full spring for the next one.
        if (y <= m_restY) {
            y = m_restY;
            m_speed = kSpring;
            --m_hops;
        }
        // After two landings the card stays down for 2 to 5 seconds. The early return above keeps
        // it still until then.
        if (m_hops < 1) {
            m_next = In(2000, 5000);
            m_hops = kHops;
        }
        m_card->SetY(y);
    }

private:
    static constexpr float kSpring = 8;  // points a frame
    static constexpr int kHops = 2;

    Ref<Node> m_card;
    float m_restY;
    uint32_t m_next = In(1000, 5000);
    float m_speed = kSpring;
    int m_hops = kHops;
};

// The dish in the middle swings four times, and rests a while.
class CRadarDish {
public:
    void Update(Node& dish, float seconds) {
        constexpr float kFurthest = 30;
        if (!IsDue(m_next)) return;
        m_angle += m_speed * seconds;
        if (std::abs(m_angle) > kFurthest) {
            // Without the clamp, a shorter next frame could leave the angle still beyond the
            // limit, and the direction would flip again and count a swing too many.
            m_angle = std::clamp(m_angle, -kFurthest, kFurthest);
            m_speed = -m_speed;
            --m_swings;
        }
        // Each turn at a limit counts as a swing. From rest the turns come at 30, -30, 30 and -30
        // degrees, and the dish then stops on its way up through 0. Asking for a positive speed
        // makes each round begin in the same direction.
        if (m_swings < 1 && m_angle >= 0 && m_speed > 0) {
            m_angle = 0;
            m_swings = kSwings;
            m_next = In(2000, 3000);
        }
        dish.SetRotation(m_angle);
    }

private:
    static constexpr int kSwings = 4;

    uint32_t m_next = In(3000, 5000);
    float m_angle = 0;
    float m_speed = 400;  // degrees a second
    int m_swings = kSwings;
};

// A search ends when two things have happened in either order: the sweep has made a full turn, and
// m_hasList says that the list is there. Only then are the cards made. The dish and the hops run
// from update, apart from the timer of the sweep.
class CGamLBSBackUI : public CGameBaseLayer {
public:
    bool init() override;
    void update(float seconds) override;

    void GetNewRole();
    void ReloadNum();
    void ShowWhenSwept() { m_hasList = true; }  // the list of players nearby has arrived

private:
    void UpDataRadar(float seconds);
    void ReloadRole();
    void AddCard(const BaiDuUserInfo& player, Vec2 place);
    void TouchEvent_Button_Buy();

    Node* m_cardLayer = nullptr;
    // These move the nodes that lie in m_cardLayer, so both must be emptied together.
    std::list<CDuelistCard> m_cards;
    CRadarDish m_dish;
    float m_sweepAngle = 0;
    bool m_hasList = false;
};

const RegisterWindow<CGamLBSBackUI> window(kFuncDuels);

CGamLBSBackUI* FindHall() {
    return FindWindow<CGamLBSBackUI>(kFuncDuels);
}

const RegisterReactions reactions("lbs hall", [](CReactions& on) {
    on.Event(CEV_LBS_HALL, [] {
        // The entrance only sends a request, and this event opens the window. If the hall is open
        // already, only its numbers are renewed.
        if (FindHall() || OpenWindow(kFuncDuels)) FindHall()->ReloadNum();
    });
    on.Event(EV_UserCrossDay, [] {
        if (FindHall()) FindHall()->ReloadNum();
    });
    on.Event(CEV_CHAT_NEARBY, [] {
        if (FindHall()) FindHall()->ShowWhenSwept();
    });
});

// The explanation of this mode.
class CGameLBSGuide : public CGameBaseLayer {
public:
    CGameLBSGuide() : CGameBaseLayer(255) {}

    bool init() override {
        constexpr int kClose = 3;
        LoadPlist({"res/plist/city.plist"});
        if (!LoadLayout("res/lbsfight_guide.ExportJson")) return false;
        SetReturn(&Get(kClose));
        return HasAllWidgets();
    }
};

// The nearest first.
bool LST_ROLE_SORT(const BaiDuUserInfo& a, const BaiDuUserInfo& b) {
    return a.distance < b.distance;
}

std::vector<BaiDuUserInfo>& NearbyPlayers() {
    // This is the chat client's own list, so clearing it through the reference clears it there
    // too.
    return App()->Chat()->nearbyPlayers;
}

bool CGamLBSBackUI::init() {
    LoadPlist({"res/plist/city.plist"});
    scaleToWinSize(Put<Sprite>(At(Middle()), "lbs_map.png"));
    if (!GetUser() || !LoadLayout("res/lbsfight_back.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();

    Show(kFightsPanel, false);
    Show(kBuy, false);
    OnTap(kBuy, [this] { TouchEvent_Button_Buy(); });
    OnTap(kSearch, [this] { GetNewRole(); });
    OnTap(kRules, [] { Windows()->Add(create<CGameLBSGuide>(), kQuestionZ + 1); });
    Get<ImageView>(kHead).SetFrame(UserHeadFrame(GetUser()->profile.headId));
    // GetNewRole empties this layer, so it must exist before the first search below.
    m_cardLayer = &Put<Node>(At(Middle()));

    ReloadNum();
    GetNewRole();
    StartUpdates();
    return HasAllWidgets();
}

void CGamLBSBackUI::GetNewRole() {
    constexpr float kStep = 0.05f;
    Show(kSweep, true);
    Every(kStep, &CGamLBSBackUI::UpDataRadar);
    m_cards.clear();
    m_cardLayer->RemoveChildren();
    NearbyPlayers().clear();
    // If the request returns false, the list counts as arrived. The sweep then ends after one turn
    // with no cards, instead of waiting for an answer.
    m_hasList = !App()->GetAroundBaiDu(static_cast<uint16_t>(CGsLBSMgr::GetFindLevel()));
}

void CGamLBSBackUI::UpDataRadar(float) {
    constexpr float kPi = 3.14159265f;
    m_sweepAngle += 0.15f;
    // Here pi stands for a whole turn of 360 degrees. Steps of 0.15 pass it at the 21st step
    // (3.15), which at 0.05 s a step takes about a second. If the list is late, the sweep goes on
    // turning.
    Get(kSweep).SetRotation(m_sweepAngle / kPi * 360);
    if (m_sweepAngle <= kPi || !m_hasList) return;
    StopTimer(&CGamLBSBackUI::UpDataRadar);
    m_sweepAngle = 0;
    Show(kSweep, false);
    ReloadRole();
}

void CGamLBSBackUI::ReloadRole() {
    // A copy is sorted, which leaves the chat client's order alone. Players at equal distances
    // keep the order in which they are listed.
    std::vector<BaiDuUserInfo> players = NearbyPlayers();
    std::stable_sort(players.begin(), players.end(), LST_ROLE_SORT);
    const auto& places = LBSSystem()->GetShowPositions();
    // The nearest players get the first places. With 14 players and 10 places, the last 4 aren't
    // shown.
    const size_t count = std::min(players.size(), places.size());
    for (size_t i = 0; i < count; ++i) AddCard(players[i], places[i]);
}

void CGamLBSBackUI::AddCard(const BaiDuUserInfo& player, Vec2 place) {
    auto& card = m_cardLayer->Put<ImageView>(At(place).Anchor(kRight), "decorate_215.png");
    card.Put<Sprite>(At(41, 59).Scale(0.7f), player.headPicture);
    card.Put<Sprite>(At(0, 3).Anchor(kBottomLeft), "decorate_216.png");
    // The button keeps its own copy of the player, because the list may be cleared by a new
    // search.
    MakeButton(card, [this, player] { ShowDuelist(*this, player); });
    m_cards.emplace_back(card, place.y);
}

void CGamLBSBackUI::update(float seconds) {
    m_dish.Update(Get(kDish), seconds);
    for (CDuelistCard& card : m_cards) card.Update(seconds);
}

void CGamLBSBackUI::ReloadNum() {
    const int left = std::max(CGsLBSMgr::GetFightsLeft(*GetUser()), 0);
    SetText(kFightsLeft, FormatText("%d/%d", left, CGsLBSMgr::GetDayNumber()));
}

void CGamLBSBackUI::TouchEvent_Button_Buy() {
    const CGameUser& user = *GetUser();
    const int most = user.GetMaxLBSBuyNum();
    // A limit of 0 means that this player can't buy at all, which has a different text from a
    // limit that is used up.
    if (user.lbs.boughtFights >= most) return ShowLbsError(most == 0 ? kLbsNoPurchases : kLbsNoMorePurchases);
    const int price = CGsLBSMgr::GetPrice(user);
    // Works out the price again for the user as they are then, since it may differ from the one in
    // the text. A price of 0 becomes no price.
    const auto priceNow = [](const CGameUser& buyer) -> std::optional<int64_t> {
        const int next = CGsLBSMgr::GetPrice(buyer);
        return next == 0 ? std::nullopt : std::optional<int64_t>(next);
    };
    ConfirmSpending(Windows(), FormatText(LanStringFind("UI_LBS_COST"), price, int{user.lbs.boughtFights}, most),
                    {{ECoin::kDiamonds, price}, priceNow, [] { LBSSystem()->Send_BuyNum(); }});
}

}  // namespace
