/*
 * Shows the server groups and the servers of the selected one. OpenArea copies the groups out of
 * ServerAreas() and fills both sides. A tap on another group only moves the mark and tells the
 * owner, whose next OpenArea brings the right side up to date; a tap on a server hands its id to
 * the owner. The selected index outlasts closing and reopening.
 */
#include "client/stages/start/area_layer.h"

#include <algorithm>

#include "client/core/server_areas.h"
#include "client/stages/start/area_cell.h"
#include "client/stages/start/title_picture.h"
#include "client/ui/framework/grid_list.h"
#include "engine/base/callback.h"

using namespace engine;

namespace {

enum Tag { kRecentBar = 10, kGroups = 20, kGroupRow = 21, kGroupTitle = 30, kServers = 31 };
enum RowTag { kRowName = 1, kRowSelection = 2, kRowRule = 3 };

constexpr Size kCellSize{300, 68};
constexpr float kRowHeight = kCellSize.height + 2;
constexpr float kNamePadding = 16;

// The group's bounds are both inclusive. The pointers lead into ServerAreas().list, so they must
// not be kept beyond the call that uses them: a new list replaces the entries.
std::vector<const SAreaInfo*> ServersOf(const AreaInfo& group) {
    std::vector<const SAreaInfo*> servers;
    for (const SAreaInfo& server : ServerAreas().list) {
        if (server.serverId >= group.firstServer && server.serverId <= group.lastServer) servers.push_back(&server);
    }
    return servers;
}

}  // namespace

bool CGameAreaLayer::init() {
    LoadPlist({kLoginSheet});
    if (!LoadLayout("res/server_select.ExportJson")) return false;

    m_recent = &Get(kRecentBar).Put<CGameAreaCell>(At(600, 30).Anchor(kRight), Size{450, 70}, CGameAreaCell::kAlone);
    OnTap(kRecentBar, [this] { CallCopy(onBack); }, {0.98f});

    const auto fill = [this](CWidgets& row, int index) { FillGroupRow(row, index); };
    m_groupList = CGridList::InPlaceOf(Get(kGroups), Get(kGroupRow), fill);
    m_groupList->onCellTapped = [this](int index) { SelectGroup(index); };

    Get(kServers).OnTouch([this](Widget&, TouchPhase phase, const Touch& touch) {
        if (phase == TouchPhase::kEnded) TouchEvent_ScrollView(touch);
    });
    return HasAllWidgets();
}

void CGameAreaLayer::OpenArea() {
    m_recent->RefreshAreaInfo(ServerAreas().FindOrFirst(GetServerRecord()));

    m_groups.clear();
    if (const auto& table = ServerAreas().groups) {
        // Reversed, so index 0 is the table's last row. The index that SelectGroup reports counts
        // in this order too.
        for (auto row = table->Rows().rbegin(); row != table->Rows().rend(); ++row) m_groups.push_back(**row);
    }
    // The list may have shrunk since the last opening. Without groups the upper bound is -1 and
    // the result 0, an index that must not be used; ReLoadList checks for that.
    m_selected = std::max(0, std::min<int>(m_selected, m_groups.size() - 1));
    m_groupList->Refill(m_groups.size());
    ReLoadList();
    SetVisible(true);
}

void CGameAreaLayer::FillGroupRow(CWidgets& row, int index) const {
    row.SetText(kRowName, m_groups[index].name);
    FitWidth(row.Get(kRowName), row.Root()->Width() - kNamePadding);
    // The mark is decided while a row is filled, which is why SelectGroup has to refill the list
    // to move it.
    row.Show(kRowSelection, index == m_selected);
    row.Show(kRowRule, index + 1 < static_cast<int>(m_groups.size()));
}

// The servers on the right stay those of the former group until the owner calls OpenArea. A tap on
// the selected group asks for nothing.
void CGameAreaLayer::SelectGroup(int index) {
    if (index == m_selected) return;
    m_selected = index;
    m_groupList->Refill(m_groups.size());
    CallCopy(onGroupChosen, static_cast<uint16_t>(index));
}

void CGameAreaLayer::ReLoadList() {
    auto& view = Get<ScrollView>(kServers);
    view.RemoveChildren();
    SetText(kGroupTitle, m_groups.empty() ? "" : m_groups[m_selected].name);
    if (m_groups.empty()) return;

    const std::vector<const SAreaInfo*> servers = ServersOf(m_groups[m_selected]);
    // Two servers share a row, and an odd one takes a row of its own: 5 servers need 3 rows, 210
    // high. In a view 400 high the content then becomes 410; 12 servers need 420 and get 427.
    const float needed = (servers.size() + 1) / 2 * kRowHeight;
    view.SetContentSize({view.Width(), needed >= view.Height() ? needed + 7 : view.Height() + 10});
    view.JumpToTop();
    for (size_t i = 0; i < servers.size(); ++i) {
        // Even indices go to the left edge, odd ones to the right edge, and rows count down from
        // the top of the content: index 3 is on the right, 70 below the top.
        const Vec2 corner{i % 2 * (view.Width() - kCellSize.width), view.ContentSize().height - i / 2 * kRowHeight};
        auto& cell = view.Put<CGameAreaCell>(At(corner).Anchor(kTopLeft), kCellSize, CGameAreaCell::kInList);
        cell.RefreshAreaInfo(servers[i]);
    }
}

void CGameAreaLayer::TouchEvent_ScrollView(const Touch& touch) {
    if (!IsTap(touch)) return;
    for (const Ref<Node>& child : Get(kServers).Children()) {
        const auto* cell = dynamic_cast<const CGameAreaCell*>(child.Get());
        // Touch and release must lie in the same cell, so a finger that slides from one server to
        // another chooses neither.
        if (cell && cell->IsHit(touch.start) && cell->IsHit(touch.point)) {
            return CallCopy(onServerChosen, cell->GetServerId());
        }
    }
}
