#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "client/data/area_table.h"
#include "client/ui/framework/base_layer.h"

class CGameAreaCell;
class CGridList;

// The choice of a server: the groups on the left, the servers of the selected group on the right, the last login above
// them.
//
// It shows what ServerAreas() contained when it was opened. A list that arrives in the meantime changes nothing under
// the player's finger.
class CGameAreaLayer : public CGameBaseLayer {
public:
    bool init() override;

    void OpenArea();
    void LeaveArea() { SetVisible(false); }

    std::function<void(int serverId)> onServerChosen;
    std::function<void(uint16_t index)> onGroupChosen;  // the owner asks for the servers and opens it again
    std::function<void()> onBack;

private:
    void FillGroupRow(CWidgets& row, int index) const;
    void SelectGroup(int index);
    void ReLoadList();
    void TouchEvent_ScrollView(const engine::Touch& touch);

    std::vector<AreaInfo> m_groups;  // as listed: the table's last row first
    int m_selected = 0;
    CGridList* m_groupList = nullptr;
    CGameAreaCell* m_recent = nullptr;
};
