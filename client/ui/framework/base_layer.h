#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "client/ui/framework/function_ids.h"
#include "client/ui/framework/widgets.h"
#include "engine/pictures/sheets.h"
#include "engine/tree/layer.h"

// The base of every window: it dims the screen, takes the touches that its widgets leave, holds its sheets while
// it exists, and has one way to close. Its parent owns it.
//
//     bool CGameMailDetail::init() {
//         LoadPlist({"res/plist/mail.plist"});
//         if (!LoadLayout("res/E_Mail_3.ExportJson")) return false;
//         SetReturn(&Get(kClose));
//         OnTap(kTake, [this] { SysMail_Clt()->GetMailAccessory(m_mailId); });
//         return HasAllWidgets();
//     }
//
// A window keeps ids, never pointers into the model, and nobody keeps a pointer to a window: see windows.h.
class CGameBaseLayer : public engine::ColorLayer, protected CWidgets {
public:
    explicit CGameBaseLayer(uint8_t dimming = 125);

    // Also reopens the windows from which the player came here. Does nothing when it is closed already.
    virtual void CloseUI();
    void CloseSoon();         // after a moment in which its pressed button can be seen, and that takes no second tap
    virtual void OpenUI() {}  // it has come back to the front: refresh
    // False closes this window when the player opens that one, or this one again.
    virtual bool StaysBehind(EFUNC_TYPE /*opened*/) const { return true; }

    // Something of the player has changed: money, bag, level, VIP level or day, or after a reconnect anything. An open
    // window must then show what a new one would, but keep what the player has chosen, typed or scrolled to. Dialogs on
    // a window are called as well.
    virtual void OnPlayerChanged() {}

    // Makes a new window of its kind show what this one shows now; for the way back, see item_source.h. It captures ids
    // only, and answers false when they are gone. Empty for a window that always opens in the same state.
    virtual std::function<bool(CGameBaseLayer&)> Bookmark() const { return {}; }

    void onEnter() override;
    void onExit() override;

    const uint32_t number;  // a later window has a higher one

protected:
    void LoadPlist(std::initializer_list<const char*> sheets);
    void addFontPlist(std::initializer_list<const char*> sheets);  // of the chosen font's folder
    bool LoadLayout(const std::string& file);                      // in the screen's middle; load its sheets first
    void StandBelowBars();                                         // a little lower, so that they cover no title

    // The button that closes the window: a new one at the top left, or one that it has. Nothing for none.
    void SetReturn(std::string_view frameName);
    void SetReturn(engine::Node* node);
    void SetReturnPos(engine::Vec2 position);
    void ReturnBreathingLight();

    // Call this in the init of a window that must be filled right after it opens. If it stays empty it closes, because
    // it would have no way out.
    void CloseUnlessFilled();

    void CoverUserInfo() { m_coversUserInfo = true; }  // for a window of the whole screen, in its init

    virtual void addListener();  // once, when it first enters a scene

private:
    friend class CWindowDispatcher;

    void updateBreathingLight(float seconds);

    std::vector<engine::SheetHold> m_sheets;
    engine::Ref<engine::Node> m_return;
    EFUNC_TYPE m_id = kFuncNone;    // the function that it shows; none for a dialog on another window
    EFUNC_TYPE m_back = kFuncNone;  // the window that opens again when this one closes
    float m_breathingSeconds = 0;
    bool m_coversUserInfo = false;
    bool m_listens = false;
};
