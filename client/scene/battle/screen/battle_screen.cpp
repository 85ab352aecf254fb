#include "client/scene/battle/screen/battle_screen.h"

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/screen/counters.h"
#include "common/model/map/map.h"
#include "common/world/game_host.h"
#include "engine/pictures/sheets.h"

using namespace engine;

// The screen of every fight that the client runs itself.
class CGameMapUI_PVE : public Layer {
public:
    explicit CGameMapUI_PVE(CMap& map)
        : m_mapId(map.GetInstanceId()), m_clock(Put<CFightClock>(At(Width() / 2, Height() - 43))) {
        m_clock.SetVisible(BattleModeOf(map.type).hasClock);
        EveryFrame(&CGameMapUI_PVE::UpDataTick);
    }

private:
    void UpDataTick(float /*seconds*/) {
        const CMap* map = MapSystem_Shared()->FindMap(m_mapId);
        if (map) m_clock.ShowTime(static_cast<int32_t>(map->endTime - GetLocalMSecond()));
    }

    const SheetHold m_sheet{"res/plist/uimap_sett.plist"};
    const uint32_t m_mapId;
    CFightClock& m_clock;
};

Ref<Layer> CreateBattleScreen(CMap& map) {
    const SBattleMode& mode = BattleModeOf(map.type);
    return mode.screen ? mode.screen(map) : Ref<Layer>(create<CGameMapUI_PVE>(map));
}
