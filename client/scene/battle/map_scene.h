#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/core/base_scene.h"

class CDisplayNpc;
class CMap;

// The scene of one battle. It hears from the model's events what happens on the map, and shows it in step with the
// figures: nobody needs to tell it anything. Whatever a fight pauses or speeds up ends with the scene.
//
// The system "map" makes it and finds it. The battle's screen lies on it, see screen/battle_screen.h.
class CMapScene : public CGameBaseScene {
public:
    explicit CMapScene(CMap& map);
    ~CMapScene() override;
    bool init() override;

    CMap* GetMap() const;  // null once it is destroyed

    void Tick(float seconds) override;
    void SelfTick(float seconds) override;
    bool TakesReconnectMask() const override;

    // Figures, by their creature's object id. Look one up each time: it may be gone.
    CDisplayNpc* FindCreature(uint32_t creatureId) const;
    CDisplayNpc* FindCreature(engine::Vec2 point) const;  // the player's foremost one there
    std::vector<CDisplayNpc*> Figures() const;            // in the order of their ids
    engine::Node& CreatureLayer() const;

    // A pause of the player's or of a dialogue: the world, the clock and all figures stand still. It ends with the
    // scene at the latest. Setting what is set does nothing.
    void SetPaused(bool paused);
    bool IsPaused() const;

    void addPlist(const std::string& sheet);
    void ChangeMapBackWithFrame(const std::string& frame);
    void _RemoveBack();        // the temporary backdrop of a skill
    void ClearModelRate();     // all figures go back to their own size
    void ClearPendingFlies();  // missiles that have not been launched
};
