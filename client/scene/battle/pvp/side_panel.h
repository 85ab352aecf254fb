#pragma once

#include <cstdint>
#include <vector>

#include "engine/pictures/nine_slice.h"

class CGameNpc;
class CGamePvPHead;

// The portraits of one side's fighters at the edge of the screen, with their health. It follows fighters that enter and
// leave the map. Summoned creatures aren't listed.
class CSidePanel : public engine::NineSlice {
public:
    explicit CSidePanel(bool showsFoes);

    void UpDataTime();  // once a tick

private:
    bool Lists(const CGameNpc& npc) const;
    void AddNpc(const CGameNpc& npc);
    void DeleteNpc(uint32_t creatureId);
    void PlaceHeads();

    const bool m_showsFoes;
    std::vector<CGamePvPHead*> m_heads;  // from the top
};
