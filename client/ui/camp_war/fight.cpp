// A look at the fight for a city: its front teams march at each other, scuffle, and step back at each piece of news.
// The server decides it, with numbers.

#include <cmath>
#include <vector>

#include "client/core/game_client.h"
#include "client/ui/camp_war/looks.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/framework/marks.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/tree/action.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kStage = 120, kLeave = 209, kAttackerFlag = 122, kAttackerPlate = 314, kAttackerName = 124, kAttackerHp = 207,
    kAttackers = 127, kDefenderFlag = 123, kDefenderPlate = 316, kDefenderName = 125, kDefenderHp = 208,
    kDefenders = 128,
};
// clang-format on

constexpr int kTeamsShown = CampWarCityRecord::kWatchedTeams;
constexpr float kMoment = 1;      // of waiting, of the march and of the way back
constexpr float kScuffle = 0.5f;  // between two blows
constexpr Vec2 kMeetingPoint = {430, 280};
constexpr float kFrontDistance = 120;  // of a side's first team from the middle
constexpr float kColumnWidth = 80;
constexpr float kHeadScale = 0.6f;
constexpr float kHeadGap = 8;
constexpr float randommove = 50;

// The heads of one team, in a column around its place.
class CampWarRealFightUI : public Node {
public:
    void SetRole(const CampWarFightData* team);
    void MoveToEnd() { MoveAll(ToLocal(Parent()->ToWorld(kMeetingPoint))); }
    void MoveToStart();
    void MoveRandom();

private:
    Vec2 StartOf(size_t index) const;
    void MoveAll(Vec2 target);

    std::vector<Node*> m_heads;
};

void CampWarRealFightUI::SetRole(const CampWarFightData* team) {
    RemoveChildren();
    m_heads.clear();
    if (!team) return;
    for (const auto& hero : team->heroes) m_heads.push_back(Add(CreateCampHead(*hero), At(0, 0).Scale(kHeadScale)));
    for (size_t i = 0; i < m_heads.size(); ++i) m_heads[i]->SetPosition(StartOf(i));
}

Vec2 CampWarRealFightUI::StartOf(size_t index) const {
    const float step = kHeadGap + m_heads[index]->Height() * kHeadScale;
    return {0, step * (static_cast<float>(m_heads.size() - 1) / 2 - static_cast<float>(index))};
}

void CampWarRealFightUI::MoveAll(Vec2 target) {
    constexpr float kSeconds = 0.6f;
    for (Node* head : m_heads) head->Run(act::MoveTo(kSeconds, target));
}

void CampWarRealFightUI::MoveToStart() {
    for (size_t i = 0; i < m_heads.size(); ++i) {
        m_heads[i]->StopActions();
        m_heads[i]->Run(act::MoveTo(kMoment / 2, StartOf(i)));
    }
}

// Each third head is thrown somewhere else in the turmoil.
void CampWarRealFightUI::MoveRandom() {
    constexpr float kPi = 3.14159265f;
    const Vec2 target = ToLocal(Parent()->ToWorld(kMeetingPoint));
    for (Node* head : m_heads) {
        if (qo_lib::qoRandom() % 3 != 0) continue;
        const float angle = static_cast<float>(qo_lib::qoRandom() % 360) * kPi / 180;
        const Vec2 thrown = {std::cos(angle) * randommove * 1.5f, std::sin(angle) * randommove};
        head->Run(act::MoveTo(0.1f, target + thrown));
    }
}

class CGameCampWarFightUI : public CCampPanel {
public:
    CGameCampWarFightUI() : CCampPanel(255) {}

    bool init() override;
    void OnNews(ECampWarNews news, int cityId) override;
    void CloseUI() override;

private:
    struct SSide {
        const CampWarCityRecord::Side& teams;
        const std::vector<CampWarRealFightUI*>& figures;
        int flag;
        int plate;
        int name;
        int hitPoints;
        int count;
        const char* hitPointsKey;
    };

    void ReloadFight();
    void ShowSide(const SSide& side);
    void Wait();
    void March();
    void StateChange();
    void TellEnd() const;

    uint8_t m_owner = 0;         // when he began to watch
    int32_t m_meritBefore = 0;   // his own, then
    bool m_standsStill = false;  // one side has gone
    std::vector<CampWarRealFightUI*> m_attackers;
    std::vector<CampWarRealFightUI*> m_defenders;
    Node* m_clash = nullptr;
};

const RegisterCampPanel<CGameCampWarFightUI> panel(kCampPanelFight, kCampNewsWatch);

bool CGameCampWarFightUI::init() {
    LoadPlist({"res/plist/camp_war_city.plist", "res/map/meadow.plist"});
    auto& field = Put<Sprite>(At(Middle()), "battle_meadow.png");
    field.SetColor({150, 140, 165});
    if (!GetUser() || !LoadLayout("res/herosWar_warring.ExportJson")) return false;
    SetReturn(&Get(kLeave));
    Node& stage = Get(kStage);
    for (int i = 0; i < kTeamsShown; ++i) {
        const float away = kFrontDistance + kColumnWidth * static_cast<float>(i);
        m_attackers.push_back(&stage.Put<CampWarRealFightUI>(At(kMeetingPoint.x - away, kMeetingPoint.y)));
        m_defenders.push_back(&stage.Put<CampWarRealFightUI>(At(kMeetingPoint.x + away, kMeetingPoint.y)));
    }
    AddEffect(stage, "res/texiao/css_VSranshao.ExportJson", "Animation1", At(kMeetingPoint.x, 470));
    m_clash = AddEffect(stage, "res/texiao/css_guozhandadou.ExportJson", "Animation1", At(kMeetingPoint).Z(100));
    if (!m_clash) return false;
    m_clash->SetVisible(false);
    App()->Sound().StopEffectMusic();
    m_owner = CampWarSystem()->GetWatchedFight().camp;
    m_meritBefore = GetUser()->campWar.feats;
    ReloadFight();
    Wait();
    return HasAllWidgets();
}

void CGameCampWarFightUI::CloseUI() {
    CampWarSystem()->Send_UnWatchCity();
    App()->Sound().StopEffectMusic();
    CCampPanel::CloseUI();
}

void CGameCampWarFightUI::OnNews(ECampWarNews news, int) {
    if (news == kCampNewsFight) StateChange();
    if (news == kCampNewsMap) CloseUI();  // after a reconnect nobody tells of the fight any more
}

void CGameCampWarFightUI::ReloadFight() {
    const CampWarCityRecord& city = CampWarSystem()->GetWatchedFight();
    ShowSide({city.attackers, m_attackers, kAttackerFlag, kAttackerPlate, kAttackerName, kAttackerHp, kAttackers,
              "CAMP_WAR_TIP_37"});
    ShowSide({city.defenders, m_defenders, kDefenderFlag, kDefenderPlate, kDefenderName, kDefenderHp, kDefenders,
              "CAMP_WAR_TIP_38"});
}

void CGameCampWarFightUI::ShowSide(const SSide& side) {
    const auto& teams = side.teams.teams;
    for (const int tag : {side.flag, side.plate, side.name}) Show(tag, !teams.empty());
    if (!teams.empty()) {
        Get<ImageView>(side.flag).SetFrame(GetCampFlag(teams[0]->camp));
        SetText(side.name, GetTeamName(*teams[0]));
    }
    const int hitPoints = teams.empty() ? 0 : teams[0]->GetTotleHp();
    SetText(side.hitPoints, FormatText(LanStringFind(side.hitPointsKey), hitPoints));
    SetText(side.count, FormatText(LanStringFind("CAMP_WAR_TIP_39"), side.teams.teamCount, side.teams.heroCount));
    for (size_t i = 0; i < side.figures.size(); ++i) {
        side.figures[i]->SetRole(i < teams.size() ? teams[i].get() : nullptr);
    }
}

void CGameCampWarFightUI::Wait() {
    Root()->Run(act::Sequence({act::Wait(kMoment), act::Call([this] { March(); })}));
}

void CGameCampWarFightUI::March() {
    if (!CampWarSystem()) return;
    const CampWarCityRecord& city = CampWarSystem()->GetWatchedFight();
    m_standsStill = city.attackers.teams.empty() || city.defenders.teams.empty();
    if (m_standsStill) return;
    m_clash->SetVisible(true);
    const auto fronts = {m_attackers[0], m_defenders[0]};
    for (CampWarRealFightUI* front : fronts) front->MoveToEnd();
    const Action blow = act::Call([fronts = std::vector(fronts)] {
        for (CampWarRealFightUI* front : fronts) front->MoveRandom();
    });
    Root()->Run(act::Sequence({act::Wait(kMoment), act::Forever(act::Sequence({blow, act::Wait(kScuffle)}))}));
}

void CGameCampWarFightUI::StateChange() {
    if (m_standsStill) return;
    Root()->StopActions();
    m_clash->SetVisible(false);
    App()->Sound().StopEffectMusic();
    for (CampWarRealFightUI* front : {m_attackers[0], m_defenders[0]}) front->MoveToStart();
    Root()->Run(act::Sequence({act::Wait(kMoment), act::Call([this] {
                                   if (!CampWarSystem()) return;
                                   ReloadFight();
                                   if (CampWarSystem()->GetWatchedFight().camp == m_owner) return Wait();
                                   TellEnd();
                                   CloseUI();
                               })}));
}

// With the merit that his teams have earned while he looked on.
void CGameCampWarFightUI::TellEnd() const {
    if (!GetUser()) return;
    const int merit = GetUser()->campWar.feats - m_meritBefore;
    const std::string text = merit > 0 ? FormatText(LanStringFind("CAMP_WAR_FALLEN_MERIT"), merit)
                                       : std::string(LanStringFind("CAMP_WAR_TIP_40"));
    GetUser()->SysMsg(text.c_str(), kSysMsgTipBox);
}

}  // namespace
