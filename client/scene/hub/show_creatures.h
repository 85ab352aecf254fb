#pragma once

#include <vector>

#include "client/scene/hub/show_creature.h"

// The player's heroes who stroll over a layer of the city, and the script that moves them (Lua/showcreature.lua). The
// layer owns this object. The creatures are removed with either.
class CShowCreatures {
public:
    explicit CShowCreatures(engine::Node& layer);
    ~CShowCreatures();
    CShowCreatures(const CShowCreatures&) = delete;
    CShowCreatures& operator=(const CShowCreatures&) = delete;

    void CreateShowCreature();  // some heroes of the campaign's line-up, chosen again; nothing without a player

private:
    void DestroyShowCreature();

    engine::Node& m_layer;
    qo_lib::QoLuaScript* m_script;  // null when it failed
    int m_count = 0;
    std::vector<engine::Ref<CGameShowCreature>> m_creatures;
};
