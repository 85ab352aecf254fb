#pragma once

#include "engine/figures/armature.h"
#include "engine/widgets/image_view.h"

class CampWarCityData;

// A city on the map of the camp war: its owner, its situation, and whether the player has teams in it. A tap opens it.
// Its nodes belong to the map.
class CampWarCityUI {
public:
    CampWarCityUI(engine::Node& map, const CampWarCityData& city);

    void ReloadData();

private:
    void ShowNamePlate(engine::Node& map, const std::string& name, engine::Vec2 place);
    void ShowState(uint8_t state);

    const int m_cityId;
    engine::ImageView* m_realm = nullptr;  // the land around it, in its camp's colour
    engine::ImageView* m_ground = nullptr;
    engine::ImageView* m_flag = nullptr;
    engine::Node* m_garrison = nullptr;
    engine::Node* m_fire = nullptr;  // these three are made when they are first wanted
    engine::Node* m_blades = nullptr;
    engine::Node* m_shield = nullptr;
};
