#pragma once

#include "client/ui/framework/function_ids.h"
#include "client/ui/hud/pull_table.h"
#include "engine/pictures/sprite.h"
#include "engine/tree/layer.h"

// The menu that unrolls from the HUD's top right corner, with a button for each row of "pulldown.csv". It works the
// tab from which it hangs, which is its sibling on the HUD.
class CGamePullDown : public engine::Layer {
public:
    explicit CGamePullDown(engine::Sprite& tab) : m_tab(tab) {}
    bool init() override;  // fails without rows

    void ClickPullDown();     // opens or closes it; nothing while it moves
    void RefreshFuncState();  // greys what is closed to the player
    std::vector<EFUNC_TYPE> Entries() const;
    void refreshTipPoint(EFUNC_TYPE id, bool on);
    const SPullTable* GetPull(EFUNC_TYPE id) const { return m_table.Find(id); }

private:
    void ToggleOnTap(engine::Node& node, std::function<bool(const engine::Touch&)> takes);
    void ShowTab(bool pressed);
    void Choose(EFUNC_TYPE id);

    engine::Sprite& m_tab;
    CUIPullTable m_table;
    engine::Node* m_bar = nullptr;
    std::vector<engine::Node*> m_buttons;
    bool m_ready = true;
};
