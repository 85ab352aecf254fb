#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/tree/node.h"

class CGameEquipNav;
class CGameEquipSyn;

// How an item is crafted, or where it is found when there is no recipe. The player can look up each material of a
// recipe in the same way, and a trail beside the panel leads back.
//
// The trail is all its state: its first item is the window's own, and its last is the one that is shown.
class CItemOrigin : public engine::Node {
public:
    // "onLeave" is called when the player goes back from the first item. Null for an unknown item.
    static engine::Ref<CItemOrigin> Create(std::vector<uint32_t> trail, std::function<void()> onLeave);

    const std::vector<uint32_t>& Trail() const { return m_trail; }
    engine::Vec2 Corner() const;  // of the panel, where a window has its close button
    bool HasRecipe() const { return m_breadcrumb != nullptr; }

    void UpDateUI();                    // the player's materials have changed
    void OnSynthesis(uint32_t itemId);  // a piece has been made

private:
    bool LookUp(std::vector<uint32_t> trail);
    bool ShowPanel(uint32_t itemId);
    void ShowTrail(std::vector<uint32_t> trail);
    void GoBack();

    std::vector<uint32_t> m_trail;
    std::function<void()> m_onLeave;
    CGameEquipNav* m_breadcrumb = nullptr;
    CGameEquipSyn* m_recipe = nullptr;
    engine::Node* m_panel = nullptr;
};
