#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/ui/framework/window_dispatcher.h"

class CChatCorner;
class CDoubleExpBadge;
class CGamePullDown;
class CGameUIActivityList;
class CGameUIDayTask;
class CHudIcons;
class CInfoBlock;
class COfflineExpButton;
class CValueBar;

// The HUD over the main city, and the parent of every window. It is the front of the pieces in this folder, and follows
// the player by the events in reactions.cpp. For a change that has no event, call the matching update:
//
//     if (CGameUILayer* hud = Hud()) hud->CreateDoubleTime();
class CGameUILayer : public CWindowDispatcher {
public:
    static std::vector<std::string> Sheets();  // in the player's language

    bool init() override;
    void onEnter() override;

    // Each shows what the player has now; nothing without a player.
    void updateAll();
    void updateHead();
    void updateName();
    void updateNumbers();  // the next five
    void updateLv();
    void updateVip();
    void updateGold(bool pulse);
    void updateDiamond(bool pulse);
    void HoldDiamonds(bool held);  // shows the previous amount until a wheel has stopped
    void updateBp();
    void CreateDoubleTime();
    void CreateLeaveTime();
    void ShowLeaveTime();
    void UpData7Day();

    // Red dots and gates, as the functions' entrances say. The dots of the menu's entries are kept by id, and any of
    // them marks the menu's button.
    void refreshRedPoint();
    void PullDownTip();
    void ShowEntrance(EFUNC_TYPE id);  // features call RefreshEntrance
    const std::map<EFUNC_TYPE, bool>& RedDots() const { return m_redDots; }

    const CGamePullDown& PullDown() const { return *m_pullDown; }
    void SetChatBackPos(bool chatIsOpen);

    // A window's own mask, for a request that is answered by an event. It replaces the previous one. It is also removed
    // after a reconnect and after a time-out, because the event may never come.
    void SetWaitingNode(const engine::Ref<engine::Node>& mask);
    void CloseWaitingNode();

    static void ShowError(int giftCodeError);

private:
    void ShowUserInfo(bool shown) override;
    void PutBars(float left, float right);
    void ShowActivityList();
    void ShowMenuDot(EFUNC_TYPE id);

    std::vector<engine::SheetHold> m_sheets;
    CInfoBlock* m_info = nullptr;
    CValueBar* m_gold = nullptr;
    CValueBar* m_diamonds = nullptr;
    CValueBar* m_stamina = nullptr;
    bool m_holdsDiamonds = false;
    CHudIcons* m_icons = nullptr;
    CDoubleExpBadge* m_doubleExp = nullptr;
    COfflineExpButton* m_offlineExp = nullptr;
    CChatCorner* m_chat = nullptr;
    engine::Node* m_pullDownButton = nullptr;
    CGamePullDown* m_pullDown = nullptr;
    CGameUIActivityList* m_activityList = nullptr;  // made when it is first wanted
    CGameUIDayTask* m_dayTask = nullptr;
    engine::Ref<engine::Node> m_waitingNode;
    std::map<EFUNC_TYPE, bool> m_redDots;
};

CGameUILayer* Hud();  // null unless the hub is shown
