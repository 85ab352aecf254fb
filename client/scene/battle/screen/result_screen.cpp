/*
 * Settles a finished fight on screen and takes the player out of it. ShowResultScreen creates the
 * layer and hands it the map; Overloaded decides between victory and defeat, fills the widgets and
 * starts a timer that keeps the gains current. What differs between kinds of fight comes from
 * SBattleMode, whose optional functions are checked before use. Every button ends in LeaveMap,
 * which may first let a waiting level-up be shown and then calls LeaveFight. A panel to open in
 * the city is kept in m_next until the layer exits.
 */
#include "client/scene/battle/screen/result_screen.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "client/core/game_client.h"
#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/pvp/own_fighters.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/scene/battle/screen/result_heroes.h"
#include "client/scene/battle/screen/result_items.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/kit/level_up.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/stage_tables.h"
#include "common/world/events.h"
#include "engine/pictures/sprite.h"
#include "engine/services/main_thread.h"
#include "engine/widgets/image_view.h"

using namespace engine;

qo_lib::QoEventDefine CEV_LEAVES_FIGHT("LeavesFight", "i");

namespace {

// clang-format off
enum WidgetTag {
    kTitle = 1, kRepeat = 5, kLeave = 6,
    kAdvice = 8, kAdviceText = 9, kToLevel = 17, kToAdvance = 18, kToEquip = 19, kToEnchant = 20,
    kFirstStar = 24, kStarCount = 3,
    kRewards = 27, kLevel = 29, kLine = 30, kGold = 31,
    kHeroesPlace = 40, kItemsPlace = 41, kItemsCaption = 42, kDarkStars = 43,
};
// clang-format on

constexpr uint16_t kPanelResult = 3;
constexpr int kResultTag = 8888;
constexpr int kResultZ = 10;            // over heads and counters
constexpr float kGainsSeconds = 0.25f;  // between two updates of the gains

// For a mode that has no more to tell about a victory.
SBattleMode::SResult PlainResult(const CMap& map) {
    SBattleMode::SResult result;
    // The player's level serves as the heroes' cap too; without a user both are 0.
    result.level = result.heroLevelCap = GetUser() ? GetUser()->GetLevel() : 0;
    result.showsItems = false;
    const auto show = [&result](const CGameNpc* hero) {
        if (hero) result.heroes.push_back({hero});
    };
    if (map.IsServerWar()) {
        for (const CGameNpc* hero : OwnFighters(map.type)) show(hero);
        return result;
    }
    // Copies in selfFightHeroes take precedence; the map is searched only if there are none.
    for (const COwnedNpc& copy : App()->selfFightHeroes) show(copy.Get());
    if (!result.heroes.empty()) return result;
    for (CGameCreature* creature : map.GetCreatures()) {  // the player's heroes themselves, and no copies
        const CGameNpc* npc = ObjectCast<CGameNpc>(creature);
        if (npc && IsOwn(*npc)) show(npc);
    }
    return result;
}

}  // namespace

// Works in two steps: init prepares the layout with the parts that depend on the outcome hidden,
// then Overloaded fills it for one map.
class CGameEndLayer : public CGameBaseLayer {
public:
    bool init() override;
    void onExit() override;
    void CloseUI() override { LeaveMap(SBattleMode::kLeaveToWindow); }

    void Overloaded(CMap& map, bool isTimeUp);

private:
    void ShowDefeat(const CMap& map, const SBattleMode& mode, bool isTimeUp);
    void ShowWin(const CMap& map, const SBattleMode& mode);
    void ShowGains(float);
    void ShowGainsOfDefeat();
    void SpreadOut();
    void GrowTitle();
    void ShowStars(int count, bool mayRepeat);
    void ShowButtons(bool mayRepeat);
    void LeaveMap(SBattleMode::ELeave how, EFUNC_TYPE next = kFuncNone);

    bool m_isWon = false;
    // Set by the first exit that goes through; it blocks further ones and stops the updates of the
    // gains.
    bool m_hasLeft = false;
    EFUNC_TYPE m_next = kFuncNone;  // what opens in the city
};

bool CGameEndLayer::init() {
    LoadPlist({"res/plist/uimap_sett.plist"});
    addFontPlist({"uimap_settlement.plist"});
    if (!LoadLayout("res/settlement_1.ExportJson")) return false;
    // kRewards has to start hidden, because ShowGainsOfDefeat reads its visibility to tell whether
    // the plates have already been moved.
    for (const int hidden : {kRepeat, kLeave, kAdvice, kRewards, kItemsCaption, kDarkStars}) Show(hidden, false);
    for (int star = 0; star < kStarCount; ++star) Show(kFirstStar + star, false);

    OnTap(kLeave, [this] { LeaveMap(SBattleMode::kLeaveToWindow); });
    OnTap(kRepeat, [this] { LeaveMap(SBattleMode::kLeaveToRepeat); });
    for (const int heroes : {kToLevel, kToAdvance, kToEquip}) {
        OnTap(heroes, [this] { LeaveMap(SBattleMode::kLeaveToCity, kFuncHeroes); });
    }
    OnTap(kToEnchant, [this] { LeaveMap(SBattleMode::kLeaveToCity, kFuncEnchant); });
    App()->Panels().OpenPanel(kPanelResult);
    // A missing widget makes init fail, and ShowResultScreen then takes its way without a layer.
    return HasAllWidgets();
}

// The city replaces this scene only now, because a server may take a while to let the player leave the fight.
void CGameEndLayer::onExit() {
    if (App()) App()->Sound().StopEffectMusic();
    // The panel is captured by value and opened from a posted task, as this layer is on its way
    // out and must not be needed any more.
    if (m_next != kFuncNone) PostToMainThread([next = m_next] { Enter(next); });
    CGameBaseLayer::onExit();
}

void CGameEndLayer::Overloaded(CMap& map, bool isTimeUp) {
    const SBattleMode& mode = BattleModeOf(map.type);
    // Comes first because the gains, the sound and the choice of screen all depend on it.
    m_isWon = IsFightWon(map);
    map.settled = true;
    App()->Sound().PlayEffectMusic(m_isWon ? kSoundVictory : kSoundDefeat);
    // The title for a fight that ran out of time appears only in modes with mayLastToItsEnd;
    // elsewhere running out of time looks like any other defeat.
    m_isWon ? ShowWin(map, mode) : ShowDefeat(map, mode, isTimeUp && mode.mayLastToItsEnd);
    // Fills the lines at once instead of after the first interval. The timer then picks up gains
    // that the mode can tell only later.
    ShowGains(0);
    Every(kGainsSeconds, &CGameEndLayer::ShowGains);
    if (mode.onResultShown) mode.onResultShown(map, m_isWon);
}

void CGameEndLayer::ShowDefeat(const CMap& map, const SBattleMode& mode, bool isTimeUp) {
    if (map.stage && !map.stage->map.empty()) Put<Sprite>(At(Middle()).Z(-1), map.stage->map.back());
    Get<ImageView>(kTitle).SetFrame(isTimeUp ? "font_107.png" : "font_52.png");
    if (isTimeUp) SetText(kAdviceText, LanStringFind("END_ADVICE_AGAIN"));
    Show(kAdvice, true);
    Show(kToEnchant, IsGateOpen(kFuncEnchant));
    if (mode.areLevelsEqual) {
        Show(kToLevel, false);
        // kToAdvance moves into the place of the hidden kToLevel.
        Get(kToAdvance).SetX(Get(kToLevel).Position().x);
    }
    ShowButtons(false);
}

void CGameEndLayer::ShowWin(const CMap& map, const SBattleMode& mode) {
    const SBattleMode::SResult result = mode.result ? mode.result(map) : PlainResult(map);
    Show(kRewards, result.showsRewards);
    Format(kLevel, result.level);

    // Has to run before the heroes are put in, since it moves the place they take.
    if (!result.showsStars && !result.showsItems) SpreadOut();
    if (!result.heroes.empty()) Replace(kHeroesPlace, CreateResultHeroes(result.heroes, result.heroLevelCap));
    Show(kItemsCaption, result.showsItems);
    if (!result.items.empty()) Replace(kItemsPlace, CreateResultItems(result.items));

    // Without stars the buttons appear right away; with stars, ShowStars brings them at the end of
    // its animation.
    if (!result.showsStars) return ShowButtons(result.mayRepeat);
    Show(kDarkStars, true);
    GrowTitle();
    ShowStars(map.stars, result.mayRepeat);
}

// Spread evenly along their plate, however many there are. After a victory they follow the player's level.
void CGameEndLayer::ShowGains(float) {
    constexpr float kGap = 12;
    const CMap* map = FightMap();
    // Once the player has left, LeaveFight has removed the creatures, so the mode is no longer
    // asked about this map.
    if (!map || m_hasLeft) return;
    const SBattleMode& mode = BattleModeOf(map->type);
    std::vector<std::string> gains;
    if (mode.gains) gains = mode.gains(*map, m_isWon);
    if (m_isWon && gains.empty()) gains = {LanStringFind("END_MEDAL")};
    if (!m_isWon && !gains.empty()) ShowGainsOfDefeat();
    // Makes both indexes below valid: a missing line becomes empty and is hidden, and any beyond
    // the second is dropped.
    gains.resize(2);

    SetText(kLine, gains[0]);
    SetText(kGold, gains[1]);
    const std::pair<int, bool> kParts[] = {{kLevel, m_isWon}, {kLine, !gains[0].empty()}, {kGold, !gains[1].empty()}};
    std::vector<int> shown;
    for (const auto& [tag, isShown] : kParts) {
        Show(tag, isShown);
        if (isShown) shown.push_back(tag);
    }
    // On a plate 600 wide, three parts stand at 100, 300 and 500, each fitted into 188; a single
    // one stands at 300. The minimum of 1 avoids a division by zero after a defeat without gains.
    const float step = Get(kRewards).Width() / static_cast<float>(std::max<size_t>(shown.size(), 1));
    float x = step / 2;
    for (const int tag : shown) {
        FitWidth(Get(tag), step - kGap);
        Get(tag).SetX(x);
        x += step;
    }
}

// Over the advice, which makes room for them.
void CGameEndLayer::ShowGainsOfDefeat() {
    constexpr float kRewardsWay = 70;
    constexpr float kAdviceWay = -22;
    // ShowGains comes here four times a second. Without this check the plates would shift further
    // at each call.
    if (Get(kRewards).IsVisible()) return;
    Show(kRewards, true);
    Get(kRewards).SetY(Get(kRewards).Position().y + kRewardsWay);
    Get(kAdvice).SetY(Get(kAdvice).Position().y + kAdviceWay);
}

// Level and heroes alone, in the room that stars and items leave.
void CGameEndLayer::SpreadOut() {
    constexpr float kWay = 36;
    Get(kRewards).SetY(Get(kRewards).Position().y + kWay);
    Get(kHeroesPlace).SetY(Get(kHeroesPlace).Position().y - kWay);
}

void CGameEndLayer::GrowTitle() {
    const qo_lib::QoIni& settings = App()->Config().game;
    Node& title = Get(kTitle);
    // The halo hangs on the title's parent, so the title's growing and shrinking does not scale
    // it.
    auto& halo = title.Parent()->Put<Sprite>(At(title.Position()).Z(-1), "decorate_125.png");
    halo.Run(act::Forever(act::RotateBy(3, 360)));
    title.SetScale(0.2f);
    // The title grows from 0.2 to 1.5 times its size and settles at 1; both durations come from
    // the settings.
    title.Run(act::Sequence(
        {act::ScaleTo(settings["pve"]["winmaxtime"], 1.5f), act::ScaleTo(settings["pve"]["wintimerec"], 1.0f)}));
}

// One after the other; the buttons come with the last.
void CGameEndLayer::ShowStars(int count, bool mayRepeat) {
    // The layout has just three star widgets, so a higher count is cut.
    count = std::min<int>(count, kStarCount);
    for (int star = 1; star <= count; ++star) {
        Node& node = Get(kFirstStar + star - 1);
        node.SetVisible(true);
        node.SetOpacity(0);
        node.SetScale(1.5f);
        // Only the last star carries the call. Each star starts 0.1 seconds after the one before
        // and takes 0.12 to land, so with three stars the buttons come after about 0.42 seconds.
        const Action then = star < count ? Action() : act::Call([this, mayRepeat] { ShowButtons(mayRepeat); });
        node.Run(act::Sequence({act::Wait(0.1f * static_cast<float>(star)), act::FadeIn(0.06f),
                                act::ScaleTo(0.04f, 0.8f), act::ScaleTo(0.02f, 1.0f), then}));
    }
}

void CGameEndLayer::ShowButtons(bool mayRepeat) {
    Show(kLeave, true);
    Show(kRepeat, mayRepeat);
    // A lone leave button moves to the title's x.
    if (!mayRepeat) Get(kLeave).SetX(Get(kTitle).Position().x);
}

void CGameEndLayer::LeaveMap(SBattleMode::ELeave how, EFUNC_TYPE next) {
    // When a level-up is waiting, this call stops here and the same choice is made again by the
    // function passed along. The Ref keeps the layer alive until then, and m_hasLeft stays false
    // so that the second call can go through.
    if (!m_hasLeft && ShowWaitingLevelUp([end = Ref<CGameEndLayer>(this), how, next] { end->LeaveMap(how, next); })) {
        App()->Panels().ClosePanel(kPanelResult);  // the guide has no more to say about it
        return;
    }
    if (std::exchange(m_hasLeft, true)) return;
    // Stored before LeaveFight, because leaving may end the scene and onExit reads it.
    m_next = next;
    LeaveFight(how);
}

void LeaveFight(SBattleMode::ELeave how) {
    CMap* map = FightMap();
    // Without a map nothing happens, and listeners hear nothing either.
    if (!map) return;
    const SBattleMode& mode = BattleModeOf(map->type);
    // The order matters to listeners: the creatures are removed before the event goes out, and the
    // mode leaves the map only after it.
    map->RemoveAllCre();
    Broadcast(CEV_LEAVES_FIGHT, int{how});
    // A mode with its own leave takes over completely, including when the map is left; otherwise
    // it is left at once.
    if (mode.leave) return mode.leave(*map, how);
    MapSystem()->Leave();
}

void ShowResultScreen(Node& battleScreen, CMap& map, bool isTimeUp) {
    if (CGameEndLayer* layer = battleScreen.Add(create<CGameEndLayer>(), kResultZ, kResultTag)) {
        return layer->Overloaded(map, isTimeUp);
    }
    // An update has damaged the layout. The fight counts nevertheless, and the player gets out of it.
    const SBattleMode& mode = BattleModeOf(map.type);
    // Overloaded makes this call itself, so it is needed here only when there is no layer.
    if (mode.onResultShown) mode.onResultShown(map, IsFightWon(map));
    LeaveFight(SBattleMode::kLeaveToWindow);
}
