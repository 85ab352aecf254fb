/*
 * Turns the kind of a source into a window, starts its opening and waits for it before the old
 * windows are closed. FollowWay hangs a CDeparture on the list, whose update looks for the target
 * each time it runs. Once it is found, the open windows of kPath are bookmarked and dropped, and
 * the bookmarks go to setToSource for the way back. The wait belongs to the list, so it ends if
 * the list is destroyed first.
 */
#include "client/ui/item/detail/follow_way.h"

#include "client/ui/campaign/chapter_map.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/item_source.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"

using namespace engine;

namespace {

constexpr struct {
    EItemWay way;
    EFUNC_TYPE target;
} kTargets[] = {
    {kWayCampaign, kFuncCampaign}, {kWayRecharge, kFuncRecharge}, {kWayDraws, kFuncLottery},
    {kWayTasks, kFuncTasks},       {kWayArena, kFuncPveOrvik},    {kWayCampWar, kFuncCampWar},
};

// The windows that lead to a list of sources, in the order in which they open.
constexpr EFUNC_TYPE kPath[] = {kFuncHeroes,     kFuncHero, kFuncEquip,     kFuncGetWay,
                                kFuncHeroSource, kFuncBag,  kFuncItemDetail};

EFUNC_TYPE TargetOf(int way) {
    for (const auto& row : kTargets) {
        if (row.way == way) return row.target;
    }
    // Covers notes and unknown kinds; FollowWay answers with a message.
    return kFuncNone;
}

// Leaves the path only when the target is there: some open with the server's answer, which may never come.
class CDeparture : public Node {
public:
    static constexpr int kTag = 20146;

    explicit CDeparture(EFUNC_TYPE target) : m_target(target) { StartUpdates(); }
    void update(float seconds) override;

private:
    const EFUNC_TYPE m_target;
};

void CDeparture::update(float seconds) {
    Node::update(seconds);
    if (!FindWindow(m_target)) return;
    StopUpdates();
    std::vector<SToSource> wayBack;
    // All bookmarks are taken before a window is dropped, because each is read from the live
    // window. Going through kPath keeps them in opening order.
    for (const EFUNC_TYPE id : kPath) {
        if (const CGameBaseLayer* window = FindWindow(id)) wayBack.push_back({id, window->Bookmark()});
    }
    for (const SToSource& left : wayBack) Windows()->DropFunction(left.id);
    setToSource(m_target, std::move(wayBack));
}

}  // namespace

void FollowWay(Node& list, int way, int32_t stageId) {
    const EFUNC_TYPE target = TargetOf(way);
    if (target == kFuncNone) return ShowTip(LanStringFind("FUNCTION_UNOPEND"));
    // A second tap replaces the earlier wait, so at most one target is pending for a list.
    list.RemoveChild(CDeparture::kTag);
    // Keeps the list alive until the end of this function, even if opening the source releases it,
    // since a child is added to it below.
    const Ref<Node> alive(&list);
    if (target == kFuncCampaign) Windows()->DropFunction(kFuncStageInfo);  // it would cover the map
    if (stageId != 0) {
        ShowStageOnMap(stageId);
    } else {
        Enter(target);
    }
    // Behind a locked gate nothing will open, so no wait is started and the list stays.
    if (IsGateOpen(target)) list.Add(create<CDeparture>(target), 0, CDeparture::kTag);
}
