// The map of the camp war: the owners of the cities, the fights, and where the player can go. Its panels open over it.

#include <algorithm>
#include <vector>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/camp_war_client.h"
#include "client/ui/camp_war/city_cell.h"
#include "client/ui/camp_war/join.h"
#include "client/ui/camp_war/looks.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/chat_corner.h"
#include "client/ui/kit/user_head.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kView = 1, kMap = 4,
    kPlayer = 34, kHead = 20, kName = 24, kMerit = 11, kCapital = 33, kArms = 50, kPost = 903, kPostIcon = 904,
    kCure = 6, kDefence = 65, kCourt = 507, kGranting = 506, kShop = 508, kEvents = 264, kTop = 354, kRules = 147,
    kSkill = 1439, kSkillTime = 1440,
};
// clang-format on

// The chat's button stands beside the others at the foot, and its messages above them.
constexpr float kFootY = 8;

const CTagPath kCityCounts[kCamps] = {{12, 14}, {27, 29}, {30, 32}};

class CGameCampWarUI : public CGameBaseLayer {
public:
    CGameCampWarUI() : CGameBaseLayer(0) {}
    bool init() override;
    void onEnter() override;
    void onExit() override;

    void OnNews();
    void ReloadUserFeats();

private:
    void FitScreen();
    void SetButtons();
    void ReloadUserCamp();
    void ReloadCityNum();
    void ReloadCityWay();
    void CheckDefence();
    void CheckCureFlag();
    void CheckSkillShow();

    std::vector<CampWarCityUI> m_cities;
    // ReloadCityWay hides all of these before it lights the open ones.
    std::vector<Node*> m_roads;  // as the layout has them
};

const RegisterWindow<CGameCampWarUI> window(kFuncCampWar);

// Null while the map isn't open. The reactions below are registered for the whole program, so they
// have to ask each time.
CGameCampWarUI* Opened() {
    return FindWindow<CGameCampWarUI>(kFuncCampWar);
}

const RegisterReactions reactions("camp war map", [](CReactions& on) {
    on.Event(CEV_CAMP_WAR, [](int news) {
        // News of a fight is left to the panel that shows it; the map isn't drawn again for each
        // round.
        if (Opened() && news != kCampNewsFight) Opened()->OnNews();
    });
    on.Event(EV_UserFeatsChanged, [](CGameUser* user) {
        if (Opened() && user == GetUser()) Opened()->ReloadUserFeats();
    });
    on.Event(CEV_USER_UPDATED, [] {  // after a reconnect the servers send nothing about the war until they are asked
        if (Opened() && CampWarSystem()) CampWarSystem()->Send_OpenPanel();
    });
});

bool CGameCampWarUI::init() {
    LoadPlist({"res/plist/herowar.plist", "res/plist/herowar_map.plist"});
    if (!GetUser() || !CampWarSystem() || !LoadLayout("res/herosWarMain_back.ExportJson")) return false;
    FitScreen();
    SetReturn("button_18.png");
    ReturnBreathingLight();

    // Collected before the cities are given the same node, so that the list holds just what the
    // layout put there.
    for (const Ref<Node>& road : Get(kMap).Children()) m_roads.push_back(road.Get());
    for (const auto& city : CampWarSystem()->GetMap().Cities()) m_cities.emplace_back(Get(kMap), *city);
    constexpr float kNameWidth = 112;
    SetText({kPlayer, kName}, GetUser()->name);
    FitWidth(Get({kPlayer, kName}), kNameWidth);
    Node& head = Get({kPlayer, kHead});
    head.Put<Sprite>(At(head.Middle()).Scale(0.7f), UserHeadFrame(GetUser()->profile.headId));
    SetButtons();
    Put<CChatCorner>(At(0, 0), kFootY, Vec2{Width() - 10, Height() - 88}, Width() / 2 - 80);  // below the camps' counts

    ReloadUserFeats();
    // Shows what the client already knows. The request after it brings the current state, which
    // arrives as news and is drawn the same way.
    OnNews();
    CampWarSystem()->Send_OpenPanel();
    return HasAllWidgets();
}

// The layout is made for the smallest screen.
void CGameCampWarUI::FitScreen() {
    // Has to be read before the root is resized, or there would be no difference left to share
    // out.
    const Size small = Root()->GetSize();
    const Vec2 more{Width() - small.width, Height() - small.height};
    Root()->Place(At(0, 0).Anchor(kBottomLeft));
    Root()->SetSize(GetSize());
    for (const Ref<Node>& group : Root()->Children()) {
        group->SetPosition(group->Position() + Vec2{more.x * group->Anchor().x, more.y * group->Anchor().y});
    }
    Get(kView).SetSize(GetSize());
}

// Some buttons open a panel or window at once. The others just send a request, and what opens
// depends on the answer.
void CGameCampWarUI::SetButtons() {
    OnTap({kPlayer, kCapital}, [] { CampWarSystem()->Send_OpenMainCity(); });
    OnTap(kCure, [] { CampWarSystem()->Send_OpenCure(); });
    OnTap(kDefence, [] { CampWarSystem()->Send_OpenDefence(); });
    OnTap(kCourt, [] { CampWarSystem()->Send_OpenCourt(); });
    OnTap(kGranting, [] { OpenCampPanel(kCampPanelGranting); });
    OnTap(kShop, [] { OpenWindow(kFuncCampWarShop); });
    OnTap(kEvents, [] { CampWarSystem()->Send_OpenBigThing(); });
    OnTap(kTop, [] { OpenCampPanel(kCampPanelTop); });
    OnTap(kRules, [] { OpenCampPanel(kCampPanelRules); });
}

void CGameCampWarUI::onEnter() {
    CGameBaseLayer::onEnter();
    auto& view = Get<ScrollView>(kView);
    // Half of the smallest offset is the middle of the map: if scrolling ends at -800, the view
    // begins at -400.
    view.ScrollTo(view.SmallestOffset() * 0.5f);
}

// Whatever the reason is, the servers don't need to send news about the war any longer.
void CGameCampWarUI::onExit() {
    CGameBaseLayer::onExit();
    if (!App()) return;
    const bool leavesForFight = FightMap();  // which has its own music by now
    // Skipped on the way into a fight, so that the music already playing there isn't replaced.
    if (!leavesForFight) App()->Sound().PlayBackMusic(App()->Config().game["BackgroundMusic"]["backmusic"].value, true);
    if (CampWarSystem()) CampWarSystem()->Send_ClosePanel();
}

// Any message may change much of the map. Showing all of it again takes no noticeable time.
void CGameCampWarUI::OnNews() {
    if (!GetUser() || !CampWarSystem()) return;
    for (CampWarCityUI& city : m_cities) city.ReloadData();
    ReloadUserCamp();
    ReloadCityNum();
    ReloadCityWay();
    CheckDefence();
    CheckCureFlag();
    CheckSkillShow();
    // A second call for an open panel adds nothing, so this can run at each piece of news. Once
    // the check succeeds, the choice of a camp goes away.
    CampWarSystem()->CheckOpenCity(*GetUser()) == kCampWarOk ? CloseJoinPanel(*this) : OpenJoinPanel(*this);
}

// Without a camp the arms and the post are hidden. A post missing from the table leaves the icon
// as it was.
void CGameCampWarUI::ReloadUserCamp() {
    const uint8_t camp = GetUser()->campWar.camp;
    Show({kPlayer, kArms}, camp != 0);
    Get<ImageView>({kPlayer, kArms}).SetFrame(GetCampTuBiao(camp));
    const SCampWarPostInfo* post = ResFindCampWarPost(CampWarSystem()->GetRecord().post);
    Show({kPlayer, kPost}, camp != 0);
    if (post) Get<ImageView>({kPlayer, kPostIcon}).SetFrame(post->nameIcon);
}

// Has its own event and isn't part of OnNews, so init calls it once for the first display.
void CGameCampWarUI::ReloadUserFeats() {
    constexpr float kMeritWidth = 98;
    SetText({kPlayer, kMerit}, FormatText(LanStringFind("CAMP_WAR_TIP_2"), GetUser()->campWar.feats));
    FitWidth(Get({kPlayer, kMerit}), kMeritWidth);
}

void CGameCampWarUI::ReloadCityNum() {
    const CampWarMap& map = CampWarSystem()->GetMap();
    for (uint8_t camp = 1; camp <= kCamps; ++camp) {
        SetText(kCityCounts[camp - 1], std::to_string(map.CountCities(camp)));
    }
}

// The player's teams can use the lit roads, up to the first city that doesn't belong to the player's camp.
void CGameCampWarUI::ReloadCityWay() {
    for (Node* road : m_roads) road->SetVisible(false);
    const CGsCampWarMgrClt& war = *CampWarSystem();
    if (GetUser()->campWar.camp == 0 || war.GetCapital() == 0) return;
    for (const int tag : war.GetMap().GetOpenRoads(war.GetCapital(), GetUser()->campWar.camp)) {
        Show({kMap, tag}, true);
    }
}

// The dot means that at least one of the player's teams stands in a city of the own camp. Teams at
// other cities, or at one the client has no data for, don't count.
void CGameCampWarUI::CheckDefence() {
    const CGsCampWarMgrClt& war = *CampWarSystem();
    const auto defends = [&war](const CampWarUserData::Team& team) {
        const CampWarCityData* city = war.GetCityData(team->cityId);
        return city && city->camp == GetUser()->campWar.camp;
    };
    const auto& teams = war.GetRecord().teams;
    SetRedDot(Get(kDefence), std::any_of(teams.begin(), teams.end(), defends));
}

// The mark disappears by itself when the player's last hero has recovered.
void CGameCampWarUI::CheckCureFlag() {
    uint32_t latest = 0;
    for (const CampWarUserData::Hero& hero : CampWarSystem()->GetRecord().heroes) {
        latest = std::max(latest, hero->cureUntil);
    }
    Node& button = Get(kCure);
    SetRedDot(button, latest > GetServerTime());
    Countdown(
        button, latest, [](uint32_t) {}, [&button] { SetRedDot(button, false); });
}

// The marker needs both a camp and an end that is still ahead, and the countdown hides it when the
// time is up.
void CGameCampWarUI::CheckSkillShow() {
    const uint32_t end = CampWarSystem()->GetCamp().skillEndTime;
    Node& marker = Get(kSkill);
    marker.SetVisible(GetUser()->campWar.camp != 0 && end > GetServerTime());
    Text& text = Get<Text>({kSkill, kSkillTime});
    // Minutes and seconds, so 125 seconds read 02:05. There are no hours: 6000 seconds read
    // 100:00.
    const auto show = [&text](uint32_t left) { text.SetText(FormatText("%02d:%02d", left / 60, left % 60)); };
    Countdown(marker, end, show, [&marker] { marker.SetVisible(false); });
}

}  // namespace
