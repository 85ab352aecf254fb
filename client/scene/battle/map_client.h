#pragma once

#include "common/model/map/map.h"
#include "common/protocol/map.h"

class CMapScene;

// The game system "map" on the client: it holds the one battle that is shown, whoever runs it, and plays its music.
//
//     if (CMap* map = MapSystem()->Begin(stage.mapId, mapType)) ...   // then its stage, encounter and so on
//     if (CMapScene* scene = MapSystem()->Show()) ...                 // it is the running scene; fighters may enter
//     MapSystem()->Leave();                                           // back to the city, whatever was going on
class CGsMapClt : public CGsMapMgr {
    QO_CLASS(CGsMapClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    // Makes the current map, in place of one that was left over. Null for an unknown id.
    CMap* Begin(uint32_t mapId, uint8_t mapType);
    // Shows the current map in its own scene. Returns null, and the map is gone, when the scene can't be created.
    CMapScene* Show();
    // Takes all creatures off the map, raises EV_HeroLeaveMap and destroys the map. Nothing without one.
    void Leave();
    // The same for a fight that the server runs, when it says so or has forgotten it: nothing in any other.
    void LeaveServersFight();

    CMap* GetCurMap() const { return m_map; }
    CMapScene* GetCurScene() const;  // null unless it shows the current map

private:
    void RC_HeroEnterMap(const SMapEntry& entry);
    void RC_HeroLeaveMap();
    void RC_HeroEnter(const SNpcReference& told, SNpcAppearance&& appearance);
    void RC_HeroLeave(const Rows<uint8_t, uint32_t>& ids);
    void Event_CreateMap(CMap* map);
    void Event_BeforeDestroy(CMap* map);

    CMapScene* ShowScene() const;
    // What the server's messages mean. It also speaks of a map that the player was kept from by a fight of the
    // client's.
    CMap* GetServersMap() const { return m_isServersFight ? m_map : nullptr; }

    CMap* m_map = nullptr;
    bool m_isServersFight = false;
};

CGsMapClt* MapSystem();  // null without a world

// The fight that is shown. Both are null in the city, and once the fight has been left, which any call may do.
CMap* FightMap();
CMapScene* FightScene();
