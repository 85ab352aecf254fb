#pragma once

#include "client/ui/framework/base_layer.h"

// The part of the HUD that opens, finds and closes windows, and keeps the list of open panels up to date. It knows no
// window: each registers what is special about it (windows.h).
class CWindowDispatcher : public engine::Layer {
public:
    // Opens the window, or brings it to the front of its equals. If "back" is open now, it opens again when this one
    // closes. Null for a window that fails, and for an id without a window, which the player is told.
    CGameBaseLayer* OpenFunction(EFUNC_TYPE id, EFUNC_TYPE back = kFuncNone);
    CGameBaseLayer* GetFunction(EFUNC_TYPE id) const;
    void DropFunction(EFUNC_TYPE id);  // closes it without bringing anything back
    void TellPlayerChanged();          // the open windows, and the dialogs on them
    bool HasOpenedAny() const { return m_hasOpened; }

    // Windows of the whole screen; while there are any, the player's head and name are hidden.
    void addUserInfoCount();
    void subUserInfoCount();

protected:
    virtual void ShowUserInfo(bool /*shown*/) {}

private:
    friend class CGameBaseLayer;

    std::vector<engine::Ref<CGameBaseLayer>> OpenWindows() const;
    void Close(CGameBaseLayer& window);
    void TakeOff(CGameBaseLayer& window);

    int m_fullScreenWindows = 0;
    bool m_hasOpened = false;
};
