#pragma once

#include <functional>

#include "engine/widgets/image_view.h"

class CGameUser;

// A floor in the tower's window: its picture with the door to its enemies, the chest, and the lights of the players who
// have come this far.
class BabelFloorInfo : public engine::ImageView {
public:
    BabelFloorInfo(int floor, std::function<void()> onDoor, std::function<void()> onChest);

    void SetChest(const CGameUser& user);  // shows the current state
    void PointAtDoor();

    int Number() const { return m_floor; }

private:
    void AddLights(bool torches);

    const int m_floor;
    engine::ImageView& m_door;
    engine::ImageView& m_glow;
    engine::ImageView& m_chest;
    engine::ImageView& m_lock;
    engine::Node& m_lights;
};
