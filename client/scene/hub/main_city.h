#pragma once

#include <vector>

#include "client/ui/framework/function_ids.h"
#include "client/ui/guide/guided_city.h"
#include "engine/pictures/sheets.h"
#include "engine/tree/layer.h"

namespace engine {
class Parallax;
}

class CBuilding;
class CGameFrontLayer;

// The main city: three layers that scroll sideways at their own speeds, and the buildings that open the game's
// functions (building_table.cpp). The hub scene owns it; find it through MainCity each time.
//
//     if (CGameMainCity* city = MainCity()) city->RefreshBuliding();
class CGameMainCity : public engine::Layer, public CGuidedCity {
public:
    static constexpr const char* kSheets[] = {"res/plist/main_scene1.plist", "res/plist/main_scene2.plist"};

    bool init() override;
    void onEnter() override;

    void RefreshBuliding();               // gates, merchant and marks, by the player's state; nothing without a player
    void RefreshBuliding(EFUNC_TYPE id);  // only if the city has it
    void OpenBuildFunc(EFUNC_TYPE id);    // as a tap on that building
    engine::Node* FindBuilding(EFUNC_TYPE id) const;

    void SetParNodePos(float x) override;
    float GetParNodePos() const override;
    float GetCenterFactor() const override { return m_centerFactor; }
    float GetBackFactor() const override { return m_backFactor; }

    void CreateShowCreature();  // lets some of the player's heroes stroll, chosen again each time

    // The travelling merchant.
    void runManComeAction(bool animated);
    void runManLeaveAction(bool animated);

private:
    struct SPlace {
        CBuilding* building;
        engine::Vec2 lightOffset;
    };

    float StartOfView() const;
    bool AddLayers();
    void LoadLightPos();
    void addListener();
    void TickBuildings(float seconds);
    CBuilding* BuildingOf(EFUNC_TYPE id) const;
    void Press(engine::Vec2 point);
    void LetGo();

    const engine::SheetHold m_sheets[2] = {engine::SheetHold(kSheets[0]), engine::SheetHold(kSheets[1])};
    engine::Parallax* m_parallax = nullptr;
    CGameFrontLayer* m_front = nullptr;
    float m_centerFactor = 0;
    float m_backFactor = 0;
    std::vector<SPlace> m_places;  // front, then centre
    engine::Ref<engine::Node> m_light;
    CBuilding* m_pressed = nullptr;
};

CGameMainCity* MainCity();  // null unless the hub is shown
