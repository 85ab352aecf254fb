#pragma once

#include <cstdint>
#include <string>

#include "engine/tree/node.h"

class CGameNpc;
class CItemInstance;
struct SNpc;

// The card about an item or a hero: 300 wide, as high as its content needs, and anchored in its middle.
// It keeps nothing of what it was given. After a LoadUI that fails it is empty.
//
//     auto& tip = Put<CGameItemTip>(At(icon.Position() + Vec2{0, 50}).Anchor(kBottom));
//     tip.LoadUI(itemId, false, true);
class CGameItemTip : public engine::Node {
public:
    CGameItemTip();

    // With showHeroes, the heroes who need a piece of equipment are shown to the right of the card, outside its size.
    bool LoadUI(CItemInstance* item, bool showHeroes);
    bool LoadUI(const SNpc* npc);
    bool LoadUI(const CGameNpc* hero);
    bool LoadUI(uint32_t id, bool isHero, bool showHeroes);

private:
    void Stack(const engine::Ref<Node>& heading, const engine::Ref<Node>& body, float padding,
               const engine::Ref<Node>& foot);
};

// A title with a hero's step of colour ("+2") and two lines of text, on a card of 300 x 110; anchored in its middle.
class CSummary : public engine::Node {
public:
    CSummary();
    static engine::Ref<CSummary> CreateSummary(const std::string& title, const std::string& description, int npcId);

    void Overload(const std::string& title, const std::string& description, int npcId);  // 0 for no hero
};
