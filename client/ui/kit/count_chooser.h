#pragma once

#include <functional>

#include "client/ui/framework/base_layer.h"

// Asks how many pieces of something the player wants to give, with a slider, a number field, and the buttons all, clear
// and OK. It is a window of its own, or the base of one with a function id:
//
//     if (auto* chooser = Hud()->Add(engine::create<CCountChooser>(), kQuestionZ)) {
//         chooser->Ask(CStarLvHead::CreateHead(hero, true), 1, maximum, [npcId](int count) { ... });
//     }
//
// OK closes it, and then calls the function once. The function must store ids and search for its window again. The
// count may be 0.
class CCountChooser : public CGameBaseLayer {
public:
    using Callback = std::function<void(int count)>;

    bool init() override;

    // The picture, which may be null, stands beside the count. "chosen" of the maximum are chosen at first.
    void Ask(const engine::Ref<engine::Node>& picture, int chosen, int maximum, Callback onOk);

private:
    void Choose(int count);  // held to the maximum
    void ShowNumber();
    void Confirm();

    int m_count = 0;
    int m_maximum = 0;
    Callback m_onOk;
};
