/*
 * Opens, finds and closes the windows of one hub. Its child nodes are themselves the list of open
 * windows: a child counts when it is a CGameBaseLayer with a function id. OpenFunction creates a
 * window from its registration and notes which one to bring back, and Close takes the window off
 * and follows that note. A window's own code may run during these calls and close windows, so
 * results are checked again before they are used.
 */
#include "client/ui/framework/window_dispatcher.h"

#include "client/core/game_client.h"
#include "client/ui/framework/item_source.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"

using namespace engine;

namespace {

// Any of them may close others.
void TellWindowsOn(Node& parent) {
    // A window's handler may lead to the removal of the parent, which has to last until the loop
    // ends.
    const Ref<Node> alive(&parent);
    for (const Ref<Node>& child : parent.Children()) {
        // A child that an earlier handler has taken off has another parent or none, and is passed
        // over.
        auto* window = child->Parent() == &parent ? dynamic_cast<CGameBaseLayer*>(child.Get()) : nullptr;
        if (!window) continue;
        window->OnPlayerChanged();
        TellWindowsOn(*window);
    }
}

}  // namespace

std::vector<Ref<CGameBaseLayer>> CWindowDispatcher::OpenWindows() const {
    // The references are collected in a vector of their own, so callers can close windows while
    // they go through it.
    std::vector<Ref<CGameBaseLayer>> windows;
    for (const Ref<Node>& child : Children()) {
        auto* window = dynamic_cast<CGameBaseLayer*>(child.Get());
        if (window && window->m_id != kFuncNone) windows.emplace_back(window);
    }
    return windows;
}

CGameBaseLayer* CWindowDispatcher::OpenFunction(EFUNC_TYPE id, EFUNC_TYPE back) {
    for (const Ref<CGameBaseLayer>& window : OpenWindows()) {
        // DropFunction ignores m_back, so a window that has to give way here doesn't bring its
        // former one back.
        if (!window->StaysBehind(id)) DropFunction(window->m_id);
    }

    Ref<CGameBaseLayer> window(GetFunction(id));
    if (!window) {
        const CWindowRegistration* registration = CWindowRegistration::Find(id);
        if (!registration) {
            ShowTip(LanStringFind("FUNCTION_UNOPEND"));
            return nullptr;
        }
        window = registration->make();
        if (window) {
            // The id and the panel entry come before Add: if the window closes itself as it
            // enters, TakeOff needs the id to remove the entry again.
            window->m_id = id;
            if (App()) App()->Panels().OpenPanel(static_cast<uint16_t>(id));
            Add(window, registration->depth);
        }
    }
    m_hasOpened = true;
    if (!window || window->Parent() != this) return nullptr;  // it may close itself when it enters

    window->BringToFront();
    // The first way back is kept when the window is opened again from elsewhere. A window never
    // leads back to itself.
    if (window->m_back == kFuncNone && back != id && GetFunction(back)) window->m_back = back;
    return window.Get();
}

CGameBaseLayer* CWindowDispatcher::GetFunction(EFUNC_TYPE id) const {
    for (const Ref<CGameBaseLayer>& window : OpenWindows()) {
        if (window->m_id == id) return window.Get();
    }
    return nullptr;
}

void CWindowDispatcher::DropFunction(EFUNC_TYPE id) {
    CGameBaseLayer* window = GetFunction(id);
    if (!window) return;
    if (IsItemSource(id)) setToSource(kFuncNone);
    TakeOff(*window);
}

void CWindowDispatcher::TellPlayerChanged() {
    TellWindowsOn(*this);
}

void CWindowDispatcher::TakeOff(CGameBaseLayer& window) {
    // The list belongs to the current hub. A previous hub may still be closing its windows.
    if (window.m_id != kFuncNone && Windows() == this) App()->Panels().ClosePanel(static_cast<uint16_t>(window.m_id));
    window.Remove();
}

void CWindowDispatcher::Close(CGameBaseLayer& window) {
    // Both values are copied, because TakeOff may destroy the window.
    const EFUNC_TYPE id = window.m_id;
    const EFUNC_TYPE back = window.m_back;
    const Ref<Node> alive(this);
    TakeOff(window);
    // Once another hub is shown, nothing is opened again on this one.
    if (Windows() != this) return;

    if (IsItemSource(id)) openToSource();
    if (back == kFuncNone) return;
    if (CGameBaseLayer* former = OpenFunction(back)) former->OpenUI();
}

void CWindowDispatcher::addUserInfoCount() {
    // Two such windows count to 2. When one closes, 1 is left and the player's head and name stay
    // hidden.
    ++m_fullScreenWindows;
    ShowUserInfo(false);
}

void CWindowDispatcher::subUserInfoCount() {
    if (m_fullScreenWindows > 0) --m_fullScreenWindows;
    if (m_fullScreenWindows == 0) ShowUserInfo(true);
}
