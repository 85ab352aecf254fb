// A look at the fight for a city: its front teams march at each other, scuffle, and step back at each piece of news.
// The server decides it, with numbers.

#include <iterator>
#include <string>
#include <vector>

#include "client/core/game_client.h"
#include "client/data/file_names.h"
#include "client/ui/camp_war/looks.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/framework/marks.h"
#include "common/data/npc_table.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/figures/skeleton.h"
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

constexpr float kMoment = 1;      // of waiting, of the march and of the way back
constexpr float kScuffle = 0.5f;  // between two blows
// The nodes of both front teams stand here, so the places of their heroes count from this point.
constexpr Vec2 kMeetingPoint = {430, 210};

// The foremost team of a side as full figures, each hero in its place behind the leader.
class CFrontTeam : public Node {
public:
    // 1 for the team that looks right and -1 for its opponent. PlaceOf uses it to mirror one
    // formation for both sides.
    explicit CFrontTeam(bool looksRight) : m_ahead(looksRight ? 1.f : -1.f) {}

    void Show(const CampWarFightData* team);
    void March() { MoveAll(kClashing); }
    void Withdraw() { MoveAll(kWaiting); }
    void Strike();  // some of them

private:
    static constexpr float kWaiting = 120;  // of the leader from the meeting point
    static constexpr float kClashing = 40;

    Vec2 PlaceOf(size_t index, float away) const;
    void MoveAll(float away);

    const float m_ahead;
    // The children that Show has added. It empties this list together with them, since MoveAll and
    // Strike use the pointers unchecked.
    std::vector<Skeleton*> m_figures;
};

// Builds all figures anew at the waiting distance. Null leaves the side empty, and later marches
// and blows then find nobody to move.
void CFrontTeam::Show(const CampWarFightData* team) {
    constexpr float kScale = 0.85f;
    RemoveChildren();
    m_figures.clear();
    for (size_t i = 0; team && i < team->heroes.size(); ++i) {
        const SNpc* npc = ResFindNpc(static_cast<int>(team->heroes[i]->heroId));
        std::string skeleton, atlas;
        GetNpcFileNames(npc ? npc->avatar : "", skeleton, atlas);
        const Vec2 place = PlaceOf(i, kWaiting);
        // The lower a figure stands, the higher its Z order, so that it covers those behind it: y
        // -64 gives 64 and y 62 gives -62.
        Skeleton* figure = Add(create<Skeleton>(skeleton, atlas), At(place).Z(-static_cast<int>(place.y)));
        if (!figure) continue;
        figure->SetScale({-m_ahead * kScale, kScale});  // it is drawn looking left
        figure->SetMix(0.15f);
        figure->Play("idle", true);
        m_figures.push_back(figure);
    }
}

// The factor -m_ahead puts each team on its own side. While waiting, the left leader stands at x
// -120 and the hero after it at (-184, 62); on the right these are 120 and (184, 62). After the
// march the leaders are at -40 and 40. The index wraps after five, so a sixth hero would share the
// leader's place.
Vec2 CFrontTeam::PlaceOf(size_t index, float away) const {
    constexpr Vec2 kBehindLeader[] = {{0, 0}, {64, 62}, {70, -64}, {150, 26}, {156, -92}};
    const Vec2 behind = kBehindLeader[index % std::size(kBehindLeader)];
    return {-m_ahead * (away + behind.x), behind.y};
}

// The 0.6 seconds of the walk must stay below kMoment, because March waits that long before the
// first blow and StateChange before it replaces the figures.
void CFrontTeam::MoveAll(float away) {
    constexpr float kSeconds = 0.6f;
    for (size_t i = 0; i < m_figures.size(); ++i) {
        Skeleton& figure = *m_figures[i];
        // An earlier move may still be under way. Its end would otherwise switch the figure to
        // idle in the middle of the new one.
        figure.StopActions();
        figure.Play("move", true);
        figure.Run(act::Sequence(
            {act::MoveTo(kSeconds, PlaceOf(i, away)), act::Call([&figure] { figure.Play("idle", true); })}));
    }
}

// Each idle figure strikes with an even chance, so the teams don't hit in step. Those still
// walking or in the middle of a blow are passed over, so that a blow isn't cut short by the next
// call.
void CFrontTeam::Strike() {
    for (Skeleton* figure : m_figures) {
        if (figure->Current() != "idle" || qo_lib::qoRandom() % 2 != 0) continue;
        figure->Play("attack");
        figure->Queue("idle", true);
    }
}

// A team that waits for its turn, as a column of heads at the edge.
void ShowWaiting(Node& column, const CampWarFightData* team) {
    constexpr float kHeadScale = 0.55f;
    constexpr float kStep = 64;
    column.RemoveChildren();
    for (size_t i = 0; team && i < team->heroes.size(); ++i) {
        // Centres the column on its node: five heads get y 128, 64, 0, -64 and -128, a single one
        // gets 0.
        const float y = kStep * (static_cast<float>(team->heroes.size() - 1) / 2 - static_cast<float>(i));
        column.Add(CreateCampHead(*team->heroes[i]), At(0, y))->Shrink(kHeadScale);
    }
}

class CGameCampWarFightUI : public CCampPanel {
public:
    CGameCampWarFightUI() : CCampPanel(255) {}

    bool init() override;
    void OnNews(ECampWarNews news, int cityId) override;
    void CloseUI() override;

private:
    // What differs between the two sides, so that ShowSide serves both. It holds references and is
    // built for one call.
    struct SSide {
        const CampWarCityRecord::Side& teams;
        CFrontTeam& front;
        Node& next;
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

    uint8_t m_owner = 0;         // when the player began to watch
    int32_t m_meritBefore = 0;   // the player's own at that time
    bool m_standsStill = false;  // one side has gone
    CFrontTeam* m_attackers = nullptr;
    CFrontTeam* m_defenders = nullptr;
    Node* m_nextAttackers = nullptr;
    Node* m_nextDefenders = nullptr;
    Node* m_clash = nullptr;
};

const RegisterCampPanel<CGameCampWarFightUI> panel(kCampPanelFight, kCampNewsWatch);

// The front teams, the columns and the clash must exist before ReloadFight and Wait, which lead to
// code that uses them unchecked. The owner and the merit noted here are what StateChange and
// TellEnd compare with later.
bool CGameCampWarFightUI::init() {
    constexpr float kToNextTeam = 400;
    constexpr float kColumnHeight = 300;
    LoadPlist({"res/plist/camp_war_city.plist", "res/map/meadow.plist"});
    auto& field = Put<Sprite>(At(Middle()), "battle_meadow.png");
    field.SetColor({150, 140, 165});
    if (!GetUser() || !LoadLayout("res/herosWar_warring.ExportJson")) return false;
    SetReturn(&Get(kLeave));
    Node& stage = Get(kStage);
    m_nextAttackers = &stage.Put<Node>(At(kMeetingPoint.x - kToNextTeam, kColumnHeight));
    m_nextDefenders = &stage.Put<Node>(At(kMeetingPoint.x + kToNextTeam, kColumnHeight));
    m_attackers = &stage.Put<CFrontTeam>(At(kMeetingPoint), true);
    m_defenders = &stage.Put<CFrontTeam>(At(kMeetingPoint), false);
    AddEffect(stage, "res/texiao/css_VSranshao.ExportJson", "Animation1", At(kMeetingPoint.x, 470));
    m_clash = AddEffect(stage, "res/texiao/css_guozhandadou.ExportJson", "Animation1",
                        At(kMeetingPoint + Vec2{0, 150}).Scale(0.7f).Z(-1));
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
    if (news == kCampNewsMap) CloseUI();  // after a reconnect nobody sends news about the fight any more
}

void CGameCampWarFightUI::ReloadFight() {
    const CampWarCityRecord& city = CampWarSystem()->GetWatchedFight();
    ShowSide({city.attackers, *m_attackers, *m_nextAttackers, kAttackerFlag, kAttackerPlate, kAttackerName, kAttackerHp,
              kAttackers, "CAMP_WAR_TIP_37"});
    ShowSide({city.defenders, *m_defenders, *m_nextDefenders, kDefenderFlag, kDefenderPlate, kDefenderName, kDefenderHp,
              kDefenders, "CAMP_WAR_TIP_38"});
}

// Draws two teams at most: the first as full figures with flag, name and hit points, the second as
// a column of heads. Any others show only in the totals. An empty side loses its flag, plate and
// name and has 0 hit points.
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
    side.front.Show(teams.empty() ? nullptr : teams[0].get());
    ShowWaiting(side.next, teams.size() < 2 ? nullptr : teams[1].get());
}

void CGameCampWarFightUI::Wait() {
    Root()->Run(act::Sequence({act::Wait(kMoment), act::Call([this] { March(); })}));
}

// Begins a round, unless one side has no team left. Then nothing more is scheduled, and the panel
// stands still until the city has another owner.
void CGameCampWarFightUI::March() {
    if (!CampWarSystem()) return;
    const CampWarCityRecord& city = CampWarSystem()->GetWatchedFight();
    m_standsStill = city.attackers.teams.empty() || city.defenders.teams.empty();
    if (m_standsStill) return;
    m_clash->SetVisible(true);
    for (CFrontTeam* front : {m_attackers, m_defenders}) front->March();
    const Action blow = act::Call([this] {
        for (CFrontTeam* front : {m_attackers, m_defenders}) front->Strike();
    });
    // The first blow falls after 1 second, when the teams have arrived, then one follows every 0.5
    // seconds until StateChange stops the root's actions.
    Root()->Run(act::Sequence({act::Wait(kMoment), act::Forever(act::Sequence({blow, act::Wait(kScuffle)}))}));
}

// Ends the round: the old teams walk back, and a second later ReloadFight puts the new ones at the
// same waiting distance, so the exchange isn't seen as a jump. News during that second starts it
// again, so several quick pieces lead to one reload.
void CGameCampWarFightUI::StateChange() {
    // With one side gone there is no round to end. Only a new owner still matters, as it closes
    // the panel.
    if (m_standsStill && CampWarSystem()->GetWatchedFight().camp == m_owner) return;
    // Drops whatever is pending: the wait before a march, the endless blows, or the reload for
    // earlier news.
    Root()->StopActions();
    m_clash->SetVisible(false);
    App()->Sound().StopEffectMusic();
    for (CFrontTeam* front : {m_attackers, m_defenders}) front->Withdraw();
    Root()->Run(act::Sequence({act::Wait(kMoment), act::Call([this] {
                                   if (!CampWarSystem()) return;
                                   ReloadFight();
                                   if (CampWarSystem()->GetWatchedFight().camp == m_owner) return Wait();
                                   TellEnd();
                                   CloseUI();
                               })}));
}

// With the merit that the player's teams have earned during that time.
void CGameCampWarFightUI::TellEnd() const {
    if (!GetUser()) return;
    // With 1200 before and 1350 now, the message names 150. Without a gain the player gets the
    // text that has no number.
    const int merit = GetUser()->campWar.feats - m_meritBefore;
    const std::string text = merit > 0 ? FormatText(LanStringFind("CAMP_WAR_FALLEN_MERIT"), merit)
                                       : std::string(LanStringFind("CAMP_WAR_TIP_40"));
    GetUser()->SysMsg(text.c_str(), kSysMsgTipBox);
}

}  // namespace
