#pragma once

#include <functional>
#include <string>

#include "client/ui/framework/ui_constants.h"
#include "engine/pictures/sheets.h"
#include "engine/tree/layer.h"

class CMessageFrame;

constexpr int kAboveAllWindows = 10101010;  // the z of a box about the connection

// A message with one button. Hidden until OpenTip; from then on no touch gets past it.
//
//     auto& box = *scene.Add(engine::create<CGameTipBox>(), kAboveAllWindows);
//     box.closesOnOutsideTouch = false;
//     box.onOk = [] { PluginsMgr()->Logout(); };
//     box.OpenTip(LanStringFind("msg_sys_close"));
class CGameTipBox : public engine::ColorLayer {
public:
    CGameTipBox();
    // A box that resolves a failure is closed by its button only, and needs no language text for it.
    static engine::Ref<CGameTipBox> CreateTipBox(bool resolve);

    void OpenTip(const std::string& text);
    void CloseTip() { Remove(); }
    const std::string& GetText() const;

    bool closesOnOutsideTouch = true;  // and then without its action: switch it off where that must run
    std::function<void()> onOk;

    struct Look;
    explicit CGameTipBox(const Look& look);

private:
    const engine::SheetHold m_sheet{kCommonSheet};
    CMessageFrame* m_frame = nullptr;
};

// Shows a message of a stage, and removes the loading mask, which would take its touches. Does nothing without a scene.
// A box with an action can only be closed with its button, because that action is the player's only way on.
void ShowBox(engine::Node* scene, const std::string& text, std::function<void()> onOk = {});

constexpr int GetOutTime() {  // seconds without an answer until the player is informed
    return 90;
}

// Tells the player that the server doesn't answer, or shows the given text, and removes the loading mask so that the
// player can react. A layer shows one such box at a time, but a scene shows a new one for each call. Null without a
// parent.
CGameTipBox* AddOutGame(engine::Node* parent, const char* text = nullptr);
