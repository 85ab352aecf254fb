/*
 * Shows the old and new levels and stamina after a level-up. There are two separate switches for
 * visibility: init hides the layout's root until OverLoad has filled in the numbers, while Wait
 * hides the whole popup until its turn comes. A waiting popup is shown by its own timer or by
 * ShowWaitingLevelUp, and both go through Appear, which also plays the sound.
 */
#include "client/ui/kit/level_up.h"

#include <utility>

#include "client/core/game_client.h"
#include "client/ui/framework/windows.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/tree/stage.h"

using namespace engine;

namespace {

enum Tag {
    kOldLevel = 8,
    kOldHeroLevel = 9,
    kOldFullStamina = 10,
    kOldStamina = 11,
    kNewLevel = 16,
    kNewHeroLevel = 17,
    kNewFullStamina = 18,
    kNewStamina = 19,
    kLight = 20,
    kClose = 26,
};

// The formula reads the player's level, so the player gets this level for a moment.
int FullStaminaAt(CGameUser& user, int level) {
    const uint16_t ownLevel = std::exchange(user.data.level, static_cast<uint16_t>(level));
    const int full = user.GetFullBp();
    user.data.level = ownLevel;
    return full;
}

}  // namespace

bool CGameUserLevelUp::init() {
    LoadPlist({"res/plist/level_up.plist"});
    if (!LoadLayout("res/teamLvUp_1.ExportJson")) return false;
    Root()->SetVisible(false);
    OnTap(kClose, [this] { CloseSoon(); }, {1.2f});
    runEffectAction();
    return HasAllWidgets();
}

void CGameUserLevelUp::OverLoad(int oldLevel, int oldStamina, int newLevel, int newStamina) {
    if (!GetUser() || oldLevel == newLevel) return Remove();
    // The rows for the hero level get the same two numbers as those for the player's level.
    const std::pair<int, int> numbers[] = {
        {kOldLevel, oldLevel},
        {kNewLevel, newLevel},
        {kOldHeroLevel, oldLevel},
        {kNewHeroLevel, newLevel},
        {kOldFullStamina, FullStaminaAt(*GetUser(), oldLevel)},
        {kNewFullStamina, FullStaminaAt(*GetUser(), newLevel)},
        {kOldStamina, oldStamina},
        {kNewStamina, newStamina},
    };
    for (const auto& [tag, number] : numbers) SetText(tag, std::to_string(number));
    Root()->SetVisible(true);
}

void CGameUserLevelUp::Wait() {
    SetVisible(false);
}

void CGameUserLevelUp::WaitForLoot() {
    constexpr float kMoment = 0.1f;
    Wait();
    Every(kMoment, &CGameUserLevelUp::AppearInTurn);
}

void CGameUserLevelUp::AppearInTurn(float) {
    if (FindWindow(kFuncRaids)) return;
    // Stopped before the popup appears, so that the sound is played once and not every 0.1
    // seconds.
    StopTimer(&CGameUserLevelUp::AppearInTurn);
    Appear();
}

void CGameUserLevelUp::Appear() {
    SetVisible(true);
    App()->Sound().PlayEffectMusic(kSoundLevelUp);
}

void CGameUserLevelUp::CloseUI() {
    // Taken out of the member first, so that nothing of the popup is read after the base class has
    // closed it, and a second call finds nothing to run.
    const std::function<void()> onClosed = std::exchange(m_onClosed, nullptr);
    CGameBaseLayer::CloseUI();
    if (onClosed) onClosed();
}

void CGameUserLevelUp::runEffectAction() {
    Get(kLight).Run(act::Forever(act::RotateBy(3, 360)));
}

bool ShowWaitingLevelUp(std::function<void()> onClosed) {
    if (!RunningScene()) return false;
    for (const Ref<Node>& child : RunningScene()->Children()) {
        auto* popup = dynamic_cast<CGameUserLevelUp*>(child.Get());
        // An invisible popup is one that waits. Only direct children of the running scene are
        // searched, and the first match is taken.
        if (!popup || popup->IsVisible()) continue;
        // Stored only when a popup is found. If the answer is false, onClosed is never called and
        // the caller has to go on by itself.
        popup->m_onClosed = std::move(onClosed);
        popup->Appear();
        return true;
    }
    return false;
}
