#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/image_view.h"

// The two pictures of a tab that has its own.
struct STabPictures {
    const char* plain;
    const char* chosen;
};

// The tabs of a window, one of which is chosen. It is a member of that window, and counts them from 0 in their order.
//
//     m_tabs.Add(Get<ImageView>(kWorldTab), [this] { ShowPage(kWorld); });  // the first is chosen, and isn't called
//     m_tabs.Add(Get<ImageView>(kFamilyTab), [this] { ShowPage(kFamily); });
//     m_tabs.mayChoose = [](int index) { return index != kFamily || CheckFamily(); };
//     m_tabs.Choose(kFamily);
//
// The layout says how they look: the first as a chosen tab, the second as the rest, each with the first text on it as
// its caption. A tab takes the chosen look when a finger comes down on it, and keeps it when the finger is lifted
// there.
class CTabs {
public:
    CTabs();
    ~CTabs();
    CTabs(const CTabs&) = delete;
    CTabs& operator=(const CTabs&) = delete;

    void Add(engine::ImageView& tab, std::function<void()> onChosen);
    void Add(engine::ImageView& tab, STabPictures pictures, std::function<void()> onChosen);  // only these change

    // Calls the tab's action, even when it is already chosen, and doesn't ask mayChoose. Does nothing for an unknown
    // index.
    void Choose(int index);
    int Chosen() const { return m_chosen; }

    // Called when the player taps another tab. When it returns false, the tab's look changes back and no action is
    // called. So if the server must be asked first, send the request here, return false, and let the reply call Choose.
    std::function<bool(int index)> mayChoose;
    std::function<void()> onTappedAgain;  // for the chosen tab; without it nothing happens
    bool onlyTaps = false;                // a finger that has strayed meanwhile chooses nothing; see press.h

private:
    struct STab;

    void Keep(STab tab);
    void OnTouch(int index, engine::TouchPhase phase, const engine::Touch& touch);
    void ShowAsChosen(int index);

    std::vector<STab> m_tabs;
    int m_chosen = 0;
    bool m_hasStrayed = false;  // the finger that is on one
};
