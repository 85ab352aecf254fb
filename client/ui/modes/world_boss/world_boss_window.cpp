// The window of the world boss: its rewards, and beside them the current state of the fight. It opens with the server's
// answer.

#include <optional>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "client/systems/world_boss_client.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/world_boss/errors.h"
#include "client/ui/modes/world_boss/pages.h"
#include "client/ui/modes/world_boss/reward_list.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// Numbers of widgets in the layout, found with Get, Show and SetText.
enum WidgetTag { kWaiting = 2, kRewards = 8, kHours = 11, kWaitingTime = 61 };

// Whatever the window shows is read anew from WorldBossSystem() in OpenUI, so it may be called
// again at any time. The window keeps just the nodes that it has put in and the two values that
// tell whether the rewards are out of date.
class CGameWorldBossUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;
    void CloseUI() override;
    void OnPlayerChanged() override { OpenUI(); }
    void ReloadOwn();

private:
    template <class Page>
    Page* ShowPage(Page*& page);
    void RemovePages();
    bool ShowRewards();
    void LoadWaitUI();
    void LoadFightUI();
    void worldBossTime();

    // At most one of the two pages is set, because ShowPage removes both before it creates one.
    // They are plain pointers to nodes of the window, so whoever removes a page must also clear
    // its pointer.
    CWorldBossFightPage* m_fightPage = nullptr;
    CWorldBossWaitPage* m_waitPage = nullptr;
    CGridList* m_rewards = nullptr;
    int m_bossDay = -1;      // whose boss is shown
    int m_rewardLevel = -1;  // the player's level for which the rewards are listed
};

const RegisterWindow<CGameWorldBossUI> window(kFuncWorldBoss, kBelowBars);

CGameWorldBossUI* Opened() {
    return FindWindow<CGameWorldBossUI>(kFuncWorldBoss);
}

void AskAgain() {
    // The reaction to the answer opens the window if there is none. Without this check, a changed
    // day or an updated player would make the window pop up.
    if (Opened()) WorldBossSystem()->Send_OpenWorldBoss();
}

const RegisterReactions reactions("world_boss", [](CReactions& on) {
    on.Event(CEV_WORLD_BOSS, [] {
        // The line-up for this boss may start a fight if the boss can be fought at all and this
        // player passes the check. This is settled before the window is touched, and it applies
        // even if the window can't be opened.
        if (WorldBossSystem()->CanFight() && WorldBossSystem()->CheckFight(*GetUser()) == kWorldBossOk) {
            AllowLineUpStart();
        } else {
            CloseLineUp({kLineUpWorldBoss});
        }
        CGameWorldBossUI* boss = Opened() ? Opened() : OpenWindow<CGameWorldBossUI>(kFuncWorldBoss);
        if (boss) boss->OpenUI();
    });
    // A change of the player's own state reloads the page that is present, and leaves the rewards
    // and the countdowns alone.
    on.Event(CEV_WORLD_BOSS_OWN, [] {
        if (Opened()) Opened()->ReloadOwn();
    });
    on.Event(CEV_WORLD_BOSS_ERROR, [](int error) {
        ShowWorldBossError(error);
        if (error != kWorldBossLowLevel) return AskAgain();  // the client knew less than the server
        if (Opened()) Opened()->CloseUI();                   // or every question would be refused
    });
    on.Event(CEV_USER_UPDATED, AskAgain);
    on.Event(EV_UserCrossDay, AskAgain);
});

bool CGameWorldBossUI::init() {
    LoadPlist({"res/plist/worldboss.plist"});
    // The other methods use WorldBossSystem() without a check and rely on this one. The layout has
    // to be loaded before ShowRewards, which puts its list on a widget of it.
    if (!GetUser() || !WorldBossSystem() || !LoadLayout("res/worldboss_back.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();
    CloseUnlessFilled();
    if (!ShowRewards()) return false;
    if (FamilyMgrSystem()) FamilyMgrSystem()->Send_OpenFamily();  // whose heroes can be hired
    return HasAllWidgets();
}

void CGameWorldBossUI::OpenUI() {
    if (!GetUser()) return;
    worldBossTime();
    // This must come before the page is loaded: for another boss ShowRewards removes the pages,
    // and would otherwise take away the one just shown.
    ShowRewards();
    if (WorldBossSystem()->CanFight()) {
        LoadFightUI();
    } else {
        LoadWaitUI();
    }
}

void CGameWorldBossUI::CloseUI() {
    WorldBossSystem()->LeaveLair();
    CGameBaseLayer::CloseUI();
}

// The next boss may appear while the player waits here, and has other rewards.
bool CGameWorldBossUI::ShowRewards() {
    const int day = WorldBossSystem()->GetBossWeekday();
    const int level = GetUser()->GetLevel();
    // With the same boss and the same level the list stays as it is. No level is -1, so the first
    // call always builds it.
    if (day == m_bossDay && level == m_rewardLevel) return true;
    // exchange stores the new day and returns the old one. From day 2 to day 3 it returns 2, so
    // the pages go; if just the level has risen, it returns 3 and the page stays.
    if (std::exchange(m_bossDay, day) != day) RemovePages();
    m_rewardLevel = level;

    // The position has to be read while the old list still exists. The new list is scrolled to it,
    // so a player who gains a level keeps their place.
    const std::optional<Vec2> read = m_rewards ? std::optional(m_rewards->Offset()) : std::nullopt;
    Get(kRewards).RemoveChildren();
    m_rewards = ShowWorldBossRewards(Get(kRewards));
    if (m_rewards && read) m_rewards->ScrollTo(*read);
    return m_rewards != nullptr;
}

void CGameWorldBossUI::ReloadOwn() {
    if (m_fightPage) m_fightPage->ReloadFight();
    if (m_waitPage) m_waitPage->Reload();
}

// The page of that kind, which replaces the other one.
template <class Page>
Page* CGameWorldBossUI::ShowPage(Page*& page) {
    // The parameter refers to the member itself, so RemovePages clears it as well, and the
    // assignment below then fills it again. The new page gets the parent and the position of
    // kWaiting.
    if (page) return page;
    RemovePages();
    return page = Get(kWaiting).Parent()->Add(create<Page>(), At(Get(kWaiting).Position()));
}

void CGameWorldBossUI::RemovePages() {
    for (Node* page : std::initializer_list<Node*>{m_fightPage, m_waitPage}) {
        if (page) page->Remove();
    }
    m_fightPage = nullptr;
    m_waitPage = nullptr;
}

void CGameWorldBossUI::LoadFightUI() {
    Show(kWaiting, false);
    if (ShowPage(m_fightPage)) m_fightPage->ReloadFight();
}

void CGameWorldBossUI::LoadWaitUI() {
    // Shortly before the start the page gives way to a countdown in seconds. The page is still
    // created and reloaded then, but hidden. Otherwise it is visible, and the countdown is stopped
    // so that it doesn't run on unseen.
    const SWorldBossWait& wait = WorldBossSystem()->GetWait();
    if (ShowPage(m_waitPage)) m_waitPage->Reload();
    Show(kWaiting, wait.isAboutToStart);
    if (m_waitPage) m_waitPage->SetVisible(!wait.isAboutToStart);
    if (!wait.isAboutToStart) return StopCountdown(Get(kWaitingTime));
    Countdown(
        Get(kWaitingTime), wait.nextStart,
        [this](uint32_t seconds) {
            SetText(kWaitingTime, FormatText(LanStringFind("UI_WORLDBOSS_WAITING_TIME"), seconds));
        },
        AskAgain);
}

// Also for a boss that has been defeated early.
void CGameWorldBossUI::worldBossTime() {
    // While the boss can be fought, this counts the time that is left. If it is open but can no
    // longer be fought, it counts to the next start instead, under the other text. GetNextStart is
    // a point in time but seconds is a duration, so the server's time is added: 600 seconds at
    // time 1000 end at 1600.
    const auto [isOpen, seconds] = WorldBossSystem()->GetShowTime();
    const bool isGone = isOpen && !WorldBossSystem()->CanFight();
    const uint32_t end = isGone ? WorldBossSystem()->GetNextStart() : GetServerTime() + seconds;
    const char* text = isOpen && !isGone ? "UI_WORLDBOSS_LAST_TIME" : "UI_WORLDBOSS_LIMIT_TIME";
    Countdown(Get<Text>(kHours), end, LanStringFind(text), AskAgain);
}

}  // namespace
