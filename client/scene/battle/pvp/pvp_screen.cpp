/*
 * Builds the layer over a fight between players and leads it from the start of the clock to the
 * result. The server's steps reach OnStep through SEar and start the clock or end the fight; an
 * end takes the controls away and leads to the result, or to a message when the connection is
 * lost. Meanwhile a tick updates the clock, the portraits and the walking. The arena and the
 * watched fights fill different pointers, and those left null tell the tick what it can skip.
 */
#include "client/scene/battle/pvp/pvp_screen.h"

#include <iterator>
#include <optional>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/fonts.h"
#include "client/scene/battle/pvp/joystick.h"
#include "client/scene/battle/pvp/own_fighters.h"
#include "client/scene/battle/pvp/side_panel.h"
#include "client/scene/battle/pvp/skill_button.h"
#include "client/scene/battle/screen/battle_head.h"
#include "client/scene/battle/screen/counters.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/scene/battle/screen/heads.h"
#include "client/scene/battle/screen/result_screen.h"
#include "client/ui/framework/tip_box.h"
#include "common/battle/ai/aim.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/language.h"
#include "common/model/creature/action.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/pictures/sheets.h"

using namespace engine;

namespace {

constexpr float kTickSeconds = 0.04f;
constexpr float kPanelDepth = 22;         // from the top of the screen
constexpr float kLastBlowSeconds = 0.5f;  // in which the deciding blow can be seen
constexpr float kPoseDelay = 2;
constexpr float kResultDelay = 5;

bool IsStandingIdle(const CGameNpc& npc) {
    const EAction action = npc.Action().GetCurActionType();
    return action == ACT_None || action == ACT_Clear;
}

// The nearest one.
bool HasFoeAhead(const CGameNpc& hero, EMoveType way) {
    const CGameNpc* nearest = nullptr;
    for (CGameCreature* creature : hero.GetMap()->GetCreatures()) {
        const CGameNpc* npc = ObjectCast<CGameNpc>(creature);
        // The dead are left out, or a body nearby could hide the living foe behind it.
        if (!npc || npc->side == hero.side || npc->IsDead()) continue;
        if (!nearest || Distance(*npc, hero) < Distance(*nearest, hero)) nearest = npc;
    }
    // The direction is -1 or 1, so the product is positive when the foe lies that way. For a hero
    // at 400 who walks left, a foe at 300 gives -100 * -1 = 100. A foe at the same x isn't ahead.
    return nearest && (nearest->position.x - hero.position.x) * static_cast<float>(way) > 0;
}

}  // namespace

class CGameMapUI_PVP : public Layer {
public:
    explicit CGameMapUI_PVP(uint8_t mapType);

private:
    struct SEar : qo_lib::QoObject {
        explicit SEar(CGameMapUI_PVP& owner) : screen(owner) { Listen(CEV_SERVER_FIGHT, this, &SEar::Hear); }
        void Hear(int step) { screen.OnStep(step); }
        CGameMapUI_PVP& screen;
    };

    void initData(const CGameNpc& hero);
    void PutBigSkill(const CGameNpc& hero, const CSkillInstance& skill);
    void CreateHero();

    void UpDataTick(float seconds);
    void UpDataTime();
    void onWalk(EMoveType move);
    void KeepWalking() const;

    void OnStep(int step);
    void Close();
    void EndtheFighting();
    void PlayWinPose() const;
    void runTimeOut();
    void NetWorkError();
    void AddEndLayer();

    // The sheets are declared before the nodes, so that they are held before the constructor
    // builds anything with pictures.
    const SheetHold m_sheet{"res/plist/uimap_sett.plist"};
    const SheetHold m_words{GetFontPath() + "uimap_settlement.plist"};
    const SheetHold m_buttons{"res/plist/pvp.plist"};
    const SheetHold m_icons{"res/plist/skill_icons.plist"};
    const uint8_t m_mapType;
    Node& m_display;   // removed when the result arrives
    Node& m_controls;  // go when the fight is over
    // Built inside m_display, which therefore has to be declared first.
    CFightClock& m_clock;
    CSidePanel* m_own = nullptr;  // of the arena, as are the next three
    CSidePanel* m_foes = nullptr;
    CGamePvPSkill* m_attack = nullptr;
    CBattleHead* m_bigSkillHead = nullptr;
    CHeadBar* m_watched = nullptr;  // of the other fights
    EMoveType m_move = kMoveNone;
    std::optional<uint32_t> m_clockStart;  // while the clock runs, on the battle clock
    bool m_isDecided = false;
    // Declared last, so that it is destroyed first and no step reaches a screen whose other
    // members are already gone.
    const SEar m_ear{*this};
};

CGameMapUI_PVP::CGameMapUI_PVP(uint8_t mapType)
    : m_mapType(mapType),
      m_display(Put<Node>(At(0, 0), GetSize())),
      m_controls(Put<Node>(At(0, 0), GetSize())),
      m_clock(m_display.Put<CFightClock>(At(Width() / 2, Height() - 43))) {
    m_clock.Show("1:30");
    if (m_mapType == kMapOrvikArena) {
        m_own = &m_display.Put<CSidePanel>(At(0, Height() - kPanelDepth).Anchor(kTopLeft), false);
        m_foes = &m_display.Put<CSidePanel>(At(Width(), Height() - kPanelDepth).Anchor(kTopRight), true);
        if (GetOrvikHero()) initData(*GetOrvikHero());
    } else {
        CreateHero();
    }
    Every(kTickSeconds, &CGameMapUI_PVP::UpDataTick);
}

// The controls.

void CGameMapUI_PVP::initData(const CGameNpc& hero) {
    using ELook = CGamePvPSkill::ELook;
    constexpr Vec2 kPlaces[] = {{-72, 226}, {-176, 188}, {-220, 90}};  // from the lower right corner
    // The stick goes in before the buttons, which keeps it behind them.
    m_controls.Put<CGameOptionLayer>(At(0, 0), [this](EMoveType move) { onWalk(move); });

    if (const CSkillInstance* attack = hero.Skills().GetDefaultSkill()) {
        auto& button = m_controls.Put<CGamePvPSkill>(At(Width() - 86, 94), create<Sprite>("decorate_23.png"), *attack,
                                                     ELook::kSweeps);
        // Without this the button would never count as held, and KeepWalking couldn't tell that
        // the player is attacking.
        button.Repeat();
        m_attack = &button;
    }
    const Vec2* place = std::begin(kPlaces);
    // A missing color ends the row, but a passive skill is skipped without using up a place. If
    // color 1 is passive, colors 0 and 2 get the first two places.
    for (int color = 0; color < kColorCount && place != std::end(kPlaces); ++color) {
        const CSkillInstance* skill = hero.Skills().GetColorSkill(color);
        if (!skill) break;
        if (skill->GetSkillClass()->isPassive) continue;
        const bool isBig = skill->GetSkillClass()->isBig;
        m_controls.Add(CGamePvPSkill::CreatePvPSkillIcon(*skill, isBig ? ELook::kShades : ELook::kSweeps),
                       At(Vec2{Width(), 0} + *place++));
        if (isBig) PutBigSkill(hero, *skill);
    }
    const CSkillInstance* talent = hero.Skills().GetTalentSkill();
    if (talent && !talent->GetSkillClass()->isPassive) {
        m_controls.Add(CGamePvPSkill::CreatePvPSkillIcon(*talent, ELook::kBurns), At(Width() / 2 + 180, 170));
    }
}

// A second button for the same skill, besides its icon, with the hero's portrait as its face.
// m_bigSkillHead lets the tick update the portrait's health and also tells OnStep that the hero
// has a big skill.
void CGameMapUI_PVP::PutBigSkill(const CGameNpc& hero, const CSkillInstance& skill) {
    const Ref<CBattleHead> head = create<CBattleHead>(hero);
    if (!head) return;
    auto& panel = m_controls.Put<NineSlice>(At(Width() / 2, 121), "ui_01.png", Size{168, 172});
    panel.Put<CGamePvPSkill>(At(panel.Middle()), head, skill, CGamePvPSkill::ELook::kPlain);
    m_bigSkillHead = head.Get();
}

void CGameMapUI_PVP::CreateHero() {
    m_watched = &m_display.Put<CHeadBar>(At(Width() / 2, 101), [] { return false; });
    m_watched->CreateHero(OwnFighters(m_mapType));
}

// The stick reports each movement of the thumb. A charmed hero ignores it until the charm is over.
void CGameMapUI_PVP::onWalk(EMoveType move) {
    CGameNpc* hero = GetOrvikHero();
    if (!hero || !hero->GetMap() || hero->charmCount > 0) {
        // With the direction forgotten, the first report after the charm counts as a change and is
        // carried out.
        m_move = kMoveNone;
        return;
    }
    // The stick repeats its direction with each movement, but only a change gives the hero a new
    // order.
    if (std::exchange(m_move, move) == move) return;
    if (move == kMoveNone) return hero->Action().UpdateMoveTo(ToLanePosition(hero->position.x));
    hero->Action().SetMoveBy(move);
}

// The player may hold the stick while the hero attacks or is hit. A player who also holds the attack button doesn't
// want the hero to pass the foe.
void CGameMapUI_PVP::KeepWalking() const {
    const CGameNpc* hero = GetOrvikHero();
    if (m_move == kMoveNone || !hero || !hero->GetMap() || hero->charmCount) return;
    if (!m_attack || !m_attack->IsStriking()) {
        // onWalk acts on changes only, so a hero who has come to rest while the stick is still
        // held must be set in motion again here.
        if (IsStandingIdle(*hero)) hero->Action().SetMoveBy(m_move);
    } else if (hero->Action().GetCurActionType() == ACT_MoveTo && HasFoeAhead(*hero, m_move)) {
        // The hero stops only for a foe in the walking direction, so the player can still retreat
        // while holding the attack button.
        hero->Action().UpdateMoveTo(ToLanePosition(hero->position.x));
    }
}

// The fight.

void CGameMapUI_PVP::UpDataTick(float /*seconds*/) {
    // This check must come first, because UpDataTime reads the map without asking again.
    if (!FightMap()) return;
    if (m_own) {
        m_own->UpDataTime();
        m_foes->UpDataTime();
        KeepWalking();
    }
    if (m_bigSkillHead) m_bigSkillHead->UpDataHp();
    if (m_watched) m_watched->UpDataHeroHead();
    if (m_clockStart) UpDataTime();
}

void CGameMapUI_PVP::UpDataTime() {
    // The end is computed in unsigned numbers, which wrap around together with the clock, and the
    // signed difference below turns negative once the time is over. With a start at 10000, a clock
    // of 90000 and no lead, the end is 100000, so at 40000 there are 60000 ms left.
    const uint32_t end = *m_clockStart + static_cast<uint32_t>(FightMap()->clockMs - ClockLead(m_mapType));
    m_clock.ShowTime(static_cast<int32_t>(end - GetLocalMSecond()));
}

// Only the first end counts, whatever a room says later.
void CGameMapUI_PVP::OnStep(int step) {
    if (m_isDecided) return;
    if (step == kServerFightRuns) {
        // A repeated report doesn't start the clock anew.
        if (!m_clockStart) m_clockStart = GetLocalMSecond();
        if (m_bigSkillHead && GetOrvikHero()) GetOrvikHero()->marks.mayUseBigSkill = true;
        return;
    }
    // Only duels are fought on another server, to which the connection can be lost.
    if (step == kServerFightBroken && m_mapType != kMapDuel) return m_clockStart.reset();
    // Set before any timer starts, so that another end reported during the last blow can't begin a
    // second ending.
    m_isDecided = true;
    // The clock and the controls keep working until this delay is over, since only EndtheFighting
    // closes them.
    if (step == kServerFightDecided) After(kLastBlowSeconds, [this] { EndtheFighting(); });
    if (step == kServerFightTimeUp) runTimeOut();
    if (step == kServerFightBroken) NetWorkError();
}

// Each ending starts here. It may run only once, because m_controls can't be used after its
// removal, and m_isDecided ensures that.
void CGameMapUI_PVP::Close() {
    m_clockStart.reset();
    m_clock.StopBlinking();
    // This head and the attack button are nodes within m_controls. The tick would go on using the
    // pointers after the removal if they weren't cleared.
    m_bigSkillHead = nullptr;
    m_attack = nullptr;
    m_controls.Remove();
}

void CGameMapUI_PVP::EndtheFighting() {
    Close();
    // Both delays count from here, so the pose is seen for three seconds before the result covers
    // it.
    After(kPoseDelay, [this] { PlayWinPose(); });
    After(kResultDelay, [this] { AddEndLayer(); });
}

// No loser is left standing.
void CGameMapUI_PVP::PlayWinPose() const {
    for (const CGameNpc* hero : OwnFighters(m_mapType)) {
        if (hero->GetMap() && !hero->IsDead()) hero->Action().SetPlayPose("win", true);
    }
}

void CGameMapUI_PVP::runTimeOut() {
    Close();
    runTimeOutAction(m_display);
    After(kResultDelay, [this] { AddEndLayer(); });
}

void CGameMapUI_PVP::NetWorkError() {
    Close();
    CGameTipBox* box = Add(create<CGameTipBox>(), 1000);
    // No result follows a lost connection, so the button is the way out. A touch beside the box
    // would close it and leave the player in a dead fight.
    box->closesOnOutsideTouch = false;
    box->onOk = [] { LeaveFight(SBattleMode::kLeaveToCity); };
    box->OpenTip(LanStringFind("LBSE_NET_ERROR1"));
}

void CGameMapUI_PVP::AddEndLayer() {
    // The fight map may have gone during the delay.
    if (!FightMap()) return;
    // Hidden but not removed, because the tick still updates the clock and the portraits inside
    // it.
    m_display.SetVisible(false);
    ShowResultScreen(*this, *FightMap());
}

Ref<Layer> CreatePvpScreen(CMap& map) {
    return create<CGameMapUI_PVP>(map.type);
}
