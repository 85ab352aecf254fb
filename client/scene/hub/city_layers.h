#pragma once

#include <memory>
#include <vector>

#include "client/scene/hub/building.h"
#include "client/scene/hub/show_creatures.h"
#include "engine/tree/node.h"

// The city's three layers, each as large as its art and not scaled yet. The city's sheets must be loaded.

// A layout and the buildings in it. Once it is made, each building's tag is its function id.
class CGameSceneLayer : public engine::Node {
public:
    bool init() override;

    engine::Widget& Root() const { return *m_root; }
    std::vector<CBuilding>& Buildings() { return m_buildings; }  // in the table's order
    CBuilding* FindBuilding(EFUNC_TYPE id);

protected:
    CGameSceneLayer(ECityLayer layer, const char* layoutFile) : m_layer(layer), m_layoutFile(layoutFile) {}

private:
    const ECityLayer m_layer;
    const char* const m_layoutFile;
    engine::Widget* m_root = nullptr;
    std::vector<CBuilding> m_buildings;
};

class CGameFrontLayer : public CGameSceneLayer {
public:
    CGameFrontLayer() : CGameSceneLayer(kFrontLayer, "res/NearBuilding.ExportJson") {}
    bool init() override;

    void CreateShowCreature() { m_strollers->CreateShowCreature(); }

private:
    void runSunShine();

    std::unique_ptr<CShowCreatures> m_strollers;
};

class CGameCenterLayer : public CGameSceneLayer {
public:
    CGameCenterLayer() : CGameSceneLayer(kCenterLayer, "res/CenterBuilding.ExportJson") {}
};

// The sky. Its picture reaches beyond its size by half of that on either side.
class CGameBackLayer : public engine::Node {
public:
    bool init() override;
};
