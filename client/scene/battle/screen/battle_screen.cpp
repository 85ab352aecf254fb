/*
 * Runs the battle screen on a timer: every 0.04 s the course makes one step, and the step it
 * returns decides about talks, chests, locking and the end. The controls ask TakesTaps or
 * TakesOrders before they act, so a lock, a pause or the end stops them all in one place. When the
 * course is over, the timer stops, the controls go, and the result follows after a delay.
 * CreateBattleScreen chooses between this screen, one that the mode brings along, and the one for
 * server wars.
 */
#include "client/scene/battle/screen/battle_screen.h"

#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/pvp/pvp_screen.h"
#include "client/scene/battle/screen/chests.h"
#include "client/scene/battle/screen/counters.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/scene/battle/screen/drag.h"
#include "client/scene/battle/screen/fight_course.h"
#include "client/scene/battle/screen/heads.h"
#include "client/scene/battle/screen/pause_layer.h"
#include "client/scene/battle/screen/result_screen.h"
#include "client/scene/battle/screen/speed_button.h"
#include "client/scene/battle/screen/stage_talks.h"
#include "client/scene/battle/stations.h"
#include "client/ui/framework/press.h"
#include "common/battle/ai/ai_object.h"
#include "common/data/language.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/stage_tables.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

using namespace engine;

namespace {

constexpr float kTickSeconds = 0.04f;
constexpr float kChestSeconds = 1.4f;  // time to see and tap the last chests
constexpr float kResultDelay = 0.1f;
constexpr float kTimeOutDelay = 5.7f;
constexpr float kCountersDepth = 43;  // of the counters' middle, from the top of the screen

bool IsControlLocked(const CMap& map) {
    // A stage without a rule leaves the controls free, and so does a map without a stage or a
    // user.
    if (!map.stage || map.stage->maskMove.empty() || !map.user) return false;
    return GameExpr()->GetExprListBool(map.stage->maskMove, SExprContent(map.user));
}

}  // namespace

// The screen of every fight that the client runs itself. The course controls the fight. This class shows its state, and
// gives the player the controls while there is something to control.
class CGameMapUI_PVE : public Layer {
public:
    explicit CGameMapUI_PVE(CMap& map);

    void onEnter() override;

private:
    void CreateOther(const CMap& map);
    void UpDataTick(float seconds);
    void ShowTime();
    bool TakesTaps() const;
    // Once a wave is cleared the course moves the heroes itself, so orders to them are refused
    // even where taps on pause or speed are still taken.
    bool TakesOrders() const { return TakesTaps() && !m_course.IsWaveCleared(); }

    void PauseLayer();
    void Resume();
    void Leave();
    void SwitchAutomatic(Sprite& button);
    void SetBigSkill();

    void BattleEnd();
    void ShowResult();

    // Members are constructed in the order of declaration, and the constructor depends on it: the
    // sheets come before the widgets, m_mode before m_course, and the counters before m_chests,
    // which keeps references to two of them.
    const SheetHold m_sheet{"res/plist/uimap_sett.plist"};
    const SheetHold m_words{GetFontPath() + "uimap_settlement.plist"};
    const SBattleMode& m_mode;
    const bool m_isControlLocked;
    CFightCourse m_course;

    Node& m_counters;
    CFightClock& m_clock;
    CCounter& m_chestCounter;
    CCounter& m_goldCounter;
    CCounter& m_waveCounter;
    CHeroDrag& m_drag;
    CFightChests& m_chests;
    CHeadBar& m_heads;
    Node& m_buttons;
    CStageTalks& m_talks;
    // Set while the pause menu is open. Resume and Leave test it, so that a second call does
    // nothing.
    Ref<Layer> m_pauseLayer;
    bool m_isLocked = false;  // from a cleared wave until the next one, when nobody may interfere
};

// A mode without a stage has a single wave. The callbacks given to the widgets capture this, and
// ask for the state when they are called, not now.
CGameMapUI_PVE::CGameMapUI_PVE(CMap& map)
    : m_mode(BattleModeOf(map.type)),
      m_isControlLocked(IsControlLocked(map)),
      m_course(map, m_mode.hasStage ? CountWaves(map) : 1),
      m_counters(Put<Node>(At(0, 0).Z(2))),
      m_clock(m_counters.Put<CFightClock>(At(Width() / 2, Height() - kCountersDepth))),
      m_chestCounter(m_counters.Put<CCounter>(At(85, Height() - kCountersDepth), "decorate_08.png", 130, "0")),
      m_goldCounter(m_counters.Put<CCounter>(At(243, Height() - kCountersDepth), "decorate_03.png", 156, "0")),
      m_waveCounter(
          m_counters.Put<CCounter>(At(Width() - 210, Height() - kCountersDepth), "decorate_09.png", 108, "0")),
      m_drag(Put<CHeroDrag>(At(0, 0), [this] { return TakesOrders() && !m_isControlLocked; })),
      m_chests(Put<CFightChests>(At(0, 0).Z(1), m_goldCounter, m_chestCounter)),
      m_heads(Put<CHeadBar>(At(Width() / 2 - 27, 101), [this] { return TakesOrders(); })),
      m_buttons(Put<Node>(At(0, 0).Z(3))),
      m_talks(*Add(create<CStageTalks>(map))) {
    m_clock.SetVisible(m_mode.hasClock);
    // Without a stage they are hidden but still created, because m_chests and ShowTime use them.
    for (Node* counter : {&m_chestCounter, &m_goldCounter, &m_waveCounter}) counter->SetVisible(m_mode.hasStage);
    m_course.onEnemyFallen = [this](const CGameNpc& enemy, Vec2 place) { m_chests.ShowDropItem(enemy, place); };
    CreateOther(map);
    if (m_mode.addWidgets) m_mode.addWidgets(map, *this);
}

// The scene has its fighters now.
void CGameMapUI_PVE::onEnter() {
    Layer::onEnter();
    m_heads.CreateHero();
    SetBigSkill();
    ShowTime();
    Every(kTickSeconds, &CGameMapUI_PVE::UpDataTick);
}

void CGameMapUI_PVE::CreateOther(const CMap& map) {
    const auto takesTaps = [this] { return TakesTaps(); };
    m_buttons.Put<CSpeedButton>(At(Width() - 30, Height() - 120).Anchor(kTopRight), takesTaps);
    // When the control is locked, the speed button is all the player gets.
    if (m_isControlLocked) return;
    if (m_mode.hasPause) {
        auto& pause = m_buttons.Put<Sprite>(At(Width() - 32, Height() - 15).Anchor(kTopRight), "button_15.png");
        MakeButton(pause, [this] { PauseLayer(); });
    }
    if (m_mode.automatic == SBattleMode::kAutomaticByButton && (map.stage || map.type > 1)) {
        auto& automatic = m_buttons.Put<Sprite>(At(Width() - 15, 60).Anchor(kBottomRight),
                                                App()->automaticFight ? "button_16_s.png" : "button_16.png");
        automatic.Put<Label>(At(automatic.Width() / 2, 2), LanStringFind("BATTLE_AUTO"), TextStyle(22).Outlined());
        MakeButton(automatic, [this, &automatic] { SwitchAutomatic(automatic); });
    }
}

void CGameMapUI_PVE::UpDataTick(float /*seconds*/) {
    // Course, drag line and portraits stand still together while the scene is paused.
    if (!FightMap() || !FightScene() || FightScene()->IsPaused() || m_course.IsOver()) return;
    // If the wave is cleared further down, a drag that is still open ends at the next tick, when
    // Follow finds that orders are refused.
    m_drag.Follow();
    switch (m_course.Tick()) {
        case CFightCourse::EStep::kWaveBegun:
            m_talks.AddTalk(m_course.GetWave(), false);
            break;
        case CFightCourse::EStep::kWaveCleared:
            m_talks.AddTalk(m_course.GetWave(), true);
            // After an earlier wave without automatic mode the player may still pause or change
            // the speed. The lock ends with kNextWave, or stays until the end after the last wave.
            m_isLocked = App()->automaticFight || m_course.IsLastWave();
            // This also resets the clock's flag, so that it can blink again in the next wave.
            m_clock.StopBlinking();
            // The course ends 2 s after the last wave is cleared. At normal speed the chests set
            // off at 1.4 s and fly for 0.5 s, so they arrive just before that.
            After(kChestSeconds, [this] { m_chests.CollectAll(); });
            break;
        case CFightCourse::EStep::kNextWave:
            m_isLocked = false;
            break;
        case CFightCourse::EStep::kOver:
            // It returns at once because BattleEnd removes the talks and refreshes the portraits
            // itself.
            return BattleEnd();
        case CFightCourse::EStep::kNone:
            break;
    }
    ShowTime();
    m_heads.UpDataHeroHead();
}

void CGameMapUI_PVE::ShowTime() {
    // From the clearing of a wave, or the decision of the fight, the clock keeps the last time it
    // showed.
    if (!m_course.IsWaveCleared() && !m_course.IsDecided()) m_clock.ShowTime(CFightCourse::GetTimeLeft());
    m_waveCounter.Show(FormatText("%d/%d", m_course.GetWave(), m_course.GetWaveCount()));
}

bool CGameMapUI_PVE::TakesTaps() const {
    return !m_isLocked && !m_course.IsOver() && FightMap() && FightScene() && !FightScene()->IsPaused();
}

// The player's controls.

void CGameMapUI_PVE::PauseLayer() {
    if (!TakesTaps()) return;
    FightScene()->SetPaused(true);
    m_pauseLayer = CreatePauseLayer([this] { Leave(); }, [this] { Resume(); });
    Add(m_pauseLayer, 100);
}

void CGameMapUI_PVE::Resume() {
    if (!m_pauseLayer) return;
    m_pauseLayer->Remove();
    m_pauseLayer = nullptr;
    if (FightScene()) FightScene()->SetPaused(false);
}

void CGameMapUI_PVE::Leave() {
    if (!m_pauseLayer) return;
    // Clearing the reference first turns a further Leave or Resume into a no-op. The scene stays
    // paused while the map is left.
    m_pauseLayer = nullptr;
    MapSystem()->Leave();
}

void CGameMapUI_PVE::SwitchAutomatic(Sprite& button) {
    if (!TakesTaps()) return;
    // The choice is kept in the app object and not in this screen, so the next battle starts with
    // it.
    App()->automaticFight = !App()->automaticFight;
    button.SetFrame(App()->automaticFight ? "button_16_s.png" : "button_16.png");
    SetBigSkill();
}

// In automatic mode the heroes cast their ultimates by themselves.
void CGameMapUI_PVE::SetBigSkill() {
    // The player's choice counts only where the button can exist. Otherwise the mode decides:
    // kAutomaticAlways gives true, and a mode with the button but locked control gives false.
    const bool mayChoose = m_mode.automatic == SBattleMode::kAutomaticByButton && !m_isControlLocked;
    const bool isAutomatic = mayChoose ? App()->automaticFight : m_mode.automatic == SBattleMode::kAutomaticAlways;
    ForEachFighter([isAutomatic](CGameNpc& npc, CDisplayNpc&) {
        if (IsOwn(npc) && npc.GetAI()) npc.GetAI()->bigSkillFirst = isAutomatic;
    });
}

// The end.

void CGameMapUI_PVE::BattleEnd() {
    m_isLocked = true;
    StopTimer(&CGameMapUI_PVE::UpDataTick);
    // m_buttons and m_talks are references to these nodes, so nothing may use them from here on.
    m_buttons.Remove();
    m_talks.Remove();
    FightScene()->SetGameSpeed(1);
    m_counters.SetVisible(false);
    // The tick that ended the fight returned before its own refresh, so the portraits get their
    // final state here.
    m_heads.UpDataHeroHead();
    if (m_course.IsTimeUp()) runTimeOutAction(*this);
    // The time-out banner takes 0.25 + 0.25 + 5 = 5.5 s, so a result after 5.7 s doesn't cover it.
    After(m_course.IsTimeUp() ? kTimeOutDelay : kResultDelay, [this] { ShowResult(); });
    // The report goes out at once and doesn't wait for the result to be shown.
    if (m_mode.reportEnd) m_mode.reportEnd(*FightMap());
}

void CGameMapUI_PVE::ShowResult() {
    // The map may have been left during the delay.
    CMap* map = FightMap();
    if (!map) return;
    // A mode with its own ending replaces the common result screen, and the portraits and chests
    // then stay visible.
    if (m_mode.showEnd) return m_mode.showEnd(*map);
    m_heads.SetVisible(false);
    m_chests.SetVisible(false);
    ShowResultScreen(*this, *map, m_course.IsTimeUp());
}

Ref<Layer> CreateBattleScreen(CMap& map) {
    // The mode's own screen goes first, even on a map of a server war.
    const SBattleMode& mode = BattleModeOf(map.type);
    if (mode.screen) return mode.screen(map);
    return map.IsServerWar() ? CreatePvpScreen(map) : Ref<Layer>(create<CGameMapUI_PVE>(map));
}
