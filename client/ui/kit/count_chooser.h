#pragma once

#include <functional>

#include "client/ui/framework/base_layer.h"

// Asks how many pieces of a thing the player wants to give: by a slider, a number field, and the buttons all, clear
// and OK. A window of its own, or the base of one that has a function id:
//
//     if (auto* chooser = Hud()->Add(engine::create<CCountChooser>(), kQuestionZ)) {
//         chooser->Ask(CStarLvHead::CreateHead(hero, true), 1, maximum, [npcId](int count) { ... });
//     }
//
// OK closes it, and then calls back, once. The callback keeps ids and finds its window anew; it may get 0.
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
