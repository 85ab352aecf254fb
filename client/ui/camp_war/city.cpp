// Any city except the player's capital: its owner, the number of fighters, and the player's own teams there.

#include <utility>

#include "client/ui/camp_war/looks.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/line_up/line_up.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 1, kName = 89, kPicture = 86, kFlag = 87, kOwner = 330, kOwnerPlate = 331, kState = 204, kSafeTime = 97, kLockTime = 1110,
    kDefendingTeams = 85, kDefendingHeroes = 92, kAttackingTeams = 91, kAttackingHeroes = 93,
    kOwnTeams = 94, kStrengthen = 95, kListTitle = 96, kTeams = 100, kTeam = 103, kNobody = 104,
    kSend = 169, kSendCaption = 170, kWatch = 171, kCallBackAll = 101,
};
// The heads take kHeadsShown tags in a row from kFirstHead on, 210 to 214.
enum TeamTag { kNumber = 205, kFirstHead = 210, kOwnerName = 930, kCallBack = 111 };
// clang-format on

constexpr int kHeadsShown = 5;
constexpr float kHeadScale = 0.62f;
constexpr float kOwnerWidth = 128;
constexpr float kOwnerNameWidth = 116;
constexpr int kMinute = 60;

struct SStateLook {
    const char* key;
    Color color;
};

// Indexed by the state of the city, so the order must follow the state values up to kCitySafe.
constexpr SStateLook kStateLooks[] = {
    {"CAMP_WAR_TIP_30", kWhite}, {"CAMP_WAR_TIP_31", {255, 90, 70}}, {"CAMP_WAR_TIP_32", {255, 230, 90}}};

class CGameCampWarOtherCityUI : public CCampPanel {
public:
    CGameCampWarOtherCityUI() : CCampPanel(100) {}

    bool init() override;
    void OnNews(ECampWarNews news, int cityId) override;
    void CloseUI() override;

private:
    // Looks the city up anew on each call, so m_cityId must name a city that the system knows;
    // init checks this for the first one.
    const CampWarCityData& City() const { return *CampWarSystem()->GetCityData(m_cityId); }
    bool IsOwn() const { return City().camp == GetUser()->campWar.camp; }
    // The player sees his own side: the defenders in a city of his camp, the attackers elsewhere.
    // When the city changes hands, the next reload therefore switches to the other list.
    const std::vector<CampWarCityRecord::Team>& ShownTeams() const {
        return IsOwn() ? City().defenders.teams : City().attackers.teams;
    }

    void ReloadOtherCity();
    void ReloadOtherCityState();
    void ReloadFightInfo();
    void GetWay();
    void SetRole(CWidgets& row, int index) const;

    int m_cityId = 0;
    uint8_t m_owner = 0;  // the camp that held the city at the last look
    CGridList* m_teams = nullptr;
};

const RegisterCampPanel<CGameCampWarOtherCityUI> panel(kCampPanelCity, kCampNewsOpenCity);

bool CGameCampWarOtherCityUI::init() {
    LoadPlist({"res/plist/camp_war_city.plist"});
    // The panel is not told which city to show, so it takes the one that the system has open and
    // gives up if there is no data for it.
    m_cityId = CampWarSystem()->GetOpenCity();
    if (!GetUser() || !CampWarSystem()->GetCityData(m_cityId) || !LoadLayout("res/herosWar_warReady.ExportJson")) {
        return false;
    }
    SetReturn(&Get(kClose));
    m_teams = CGridList::InPlaceOf(Get(kTeams), Get(kTeam), [this](CWidgets& row, int i) { SetRole(row, i); });
    // The kind of line-up is chosen at the tap, not in init, because the city may have changed
    // owner in the meantime.
    OnTap(kSend, [this] { ChooseLineUp({IsOwn() ? kLineUpCampWarOwn : kLineUpCampWar}); });
    OnTap(kWatch, [] { CampWarSystem()->Send_WatchCity(); });
    OnTap(kCallBackAll, [this] { CampWarSystem()->Send_CallBackHero(m_cityId); });
    return HasAllWidgets();
}

void CGameCampWarOtherCityUI::CloseUI() {
    CampWarSystem()->Send_CloseCity();
    CCampPanel::CloseUI();
}

void CGameCampWarOtherCityUI::OnNews(ECampWarNews news, int) {
    if (!GetUser()) return;
    CGsCampWarMgrClt& war = *CampWarSystem();
    // The system no longer has this city open, so it is requested again and nothing is redrawn for
    // this news.
    if (news == kCampNewsMap && war.GetOpenCity() != m_cityId) return war.Send_OpenCity(m_cityId);  // after a reconnect
    // Only the news of an opened city may switch the panel to another one. m_cityId has to change
    // before the next exchange, because City() reads it.
    const int shown = news == kCampNewsOpenCity ? war.GetOpenCity() : m_cityId;
    const bool isSame = std::exchange(m_cityId, shown) == shown;
    const uint8_t owner = std::exchange(m_owner, City().camp);
    ReloadOtherCity();
    // Lost means the same city, held by the player's camp at the last look and by another now:
    // with camp 2, a change from 2 to 3 counts. Switching to another city does not, and neither
    // does the first look, when m_owner is still 0 and the player has a camp.
    const bool isLost = isSame && owner == GetUser()->campWar.camp && owner != m_owner;
    // Whoever watches the fight is told there.
    if (isLost && !FindCampPanel(kCampPanelFight)) GetUser()->SysMsg(LanStringFind("CAMP_WAR_TIP_40"), kSysMsgTipBox);
}

void CGameCampWarOtherCityUI::ReloadOtherCity() {
    const CampWarCityData& city = City();
    SetText(kName, city.GetInfo().name);
    Get<ImageView>(kPicture).SetFrame(city.GetInfo().image);
    Get<ImageView>(kFlag).SetFrame(GetCampFlag(city.camp));
    SetText(kOwner, GetCampName(city.camp));
    FitWidth(Get(kOwner), kOwnerWidth);
    Get(kOwnerPlate).SetColor(GetCampColor(city.camp));

    const auto tell = [this](int tag, const char* key, int number) {
        SetText(tag, FormatText(LanStringFind(key), number));
    };
    tell(kDefendingTeams, "CAMP_WAR_TIP_18", city.defenders.teamCount);
    tell(kDefendingHeroes, "CAMP_WAR_TIP_19", city.defenders.heroCount);
    tell(kAttackingTeams, "CAMP_WAR_TIP_20", city.attackers.teamCount);
    tell(kAttackingHeroes, "CAMP_WAR_TIP_21", city.attackers.heroCount);
    tell(kOwnTeams, IsOwn() ? "CAMP_WAR_TIP_22" : "CAMP_WAR_TIP_23", CampWarSystem()->GetOwnTeams());
    tell(kStrengthen, "CAMP_WAR_TIP_24", city.GetInfo().strengthen);
    SetText(kListTitle, LanStringFind(IsOwn() ? "CAMP_WAR_TIP_25" : "CAMP_WAR_TIP_26"));
    SetText(kSendCaption, LanStringFind(IsOwn() ? "CAMP_WAR_TIP_28" : "CAMP_WAR_TIP_27"));
    Allow(kCallBackAll, CampWarSystem()->GetOwnTeams() > 0);
    ReloadOtherCityState();
    ReloadFightInfo();
    GetWay();
}

void CGameCampWarOtherCityUI::ReloadOtherCityState() {
    const CampWarCityData& city = City();
    // A state beyond the table is shown as peace instead of being read past its end.
    const SStateLook& look = kStateLooks[city.state <= kCitySafe ? city.state : kCityPeace];
    SetText(kState, LanStringFind(look.key));
    Get(kState).SetColor(look.color);
    Allow(kWatch, city.state == kCityFight);

    // The time is checked too, since the state can still say safe after the period has run out.
    const bool isSafe = city.state == kCitySafe && city.safeUntil > GetServerTime();
    Show(kSafeTime, isSafe);
    // An earlier countdown has to be stopped, or it would go on writing to the hidden label.
    if (!isSafe) return StopCountdown(Get(kSafeTime));
    Countdown(
        Get(kSafeTime), city.safeUntil,
        [this](uint32_t left) { SetText(kSafeTime, FormatText("(%02d:%02d)", left / kMinute, left % kMinute)); },
        [this] { Show(kSafeTime, false); });
}

// The list is that of the player's side.
void CGameCampWarOtherCityUI::ReloadFightInfo() {
    // The rows read the same ShownTeams by index, so the number of rows and their contents come
    // from one list.
    m_teams->Refill(ShownTeams().size());
    Show(kNobody, ShownTeams().empty());
    SetText(kNobody, LanStringFind(IsOwn() ? "CAMP_WAR_NO_TEAMS" : "CAMP_WAR_NO_ATTACKERS"));
}

void CGameCampWarOtherCityUI::SetRole(CWidgets& row, int index) const {
    const CampWarFightData& team = *ShownTeams()[index];
    const bool isHis = team.ownerId == GetUser()->GetDbId();
    row.SetText(kNumber, std::to_string(index + 1));
    for (int i = 0; i < kHeadsShown; ++i) {
        // Hidden first, so that places beyond the team's heroes stay empty: a team of three leaves
        // tags 213 and 214 hidden. Heroes after the fifth are not shown.
        row.Show(kFirstHead + i, false);
        if (i >= static_cast<int>(team.heroes.size())) continue;
        row.Replace(kFirstHead + i, CreateCampHead(*team.heroes[i]))->Shrink(kHeadScale);
    }
    row.SetText(kOwnerName, GetTeamName(team));
    FitWidth(row.Get(kOwnerName), kOwnerNameWidth);
    // The owner's name and the button to call back exclude each other: the player's own teams have
    // the button, all others the name.
    row.Show(kOwnerName, !isHis);
    row.Show(kCallBack, isHis);
    // The serial is copied into the handler, so a tap means this very team even if its index in
    // the list has changed since.
    row.OnTap(kCallBack, [city = m_cityId, serial = team.serial] { CampWarSystem()->Send_CallBackHero(city, serial); });
}

// Whether a team can be sent.
void CGameCampWarOtherCityUI::GetWay() {
    // Only whether a way exists matters here; the cities along it are not used.
    std::vector<int> way;
    // A safe city is closed to other camps, but its owner may still send teams there.
    const bool isOpen = IsOwn() || City().state != kCitySafe;
    const uint32_t lockEnd = City().GetLockEnd(GetUser()->campWar.camp);
    const bool isLocked = lockEnd > GetServerTime();
    // All four conditions must hold: a way to the city, the time of war, a city that is open to
    // this camp, and no lock on the camp.
    Allow(kSend, CampWarSystem()->GetWay(m_cityId, way) && CampWarSystem()->IsWarTime() && isOpen && !isLocked);

    Show(kLockTime, isLocked);
    if (!isLocked) return StopCountdown(Get(kLockTime));
    // Chosen once for the whole countdown; a change of owner reaches the text through the next
    // reload, which calls this method again.
    const char* const key = IsOwn() ? "CAMP_WAR_TIP_129" : "CAMP_WAR_TIP_128";
    Countdown(
        Get(kLockTime), lockEnd,
        [this, key](uint32_t left) {
            SetText(kLockTime, FormatText(LanStringFind(key), left / kMinute, left % kMinute));
        },
        [this] {
            // When the lock ends, everything is worked out again, which hides the time and enables
            // the button if the other conditions hold. The system may be gone by then, hence the
            // check.
            if (CampWarSystem()) GetWay();
        });
}

}  // namespace
