#pragma once

#include <functional>
#include <map>

#include "client/ui/framework/base_layer.h"

struct SKeyEquip;

// Shows the pieces that one tap will put on a hero, and the price of crafting some of them. OK and Cancel close it.
class CGameOneKeyEquip : public CGameBaseLayer {
public:
    static constexpr int kZ = 899;

    CGameOneKeyEquip() : CGameBaseLayer(150) {}
    bool init() override;

    void setEquip(const std::map<int, SKeyEquip>& pieces, int gold);  // by slot; once

    std::function<void()> onOk;
};
