// The player binds themselves to a friend: they type the friend's id, and confirm the player that the server has found.

#include <cstdlib>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/friend_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/kit/wait_mask.h"
#include "common/model/user/user.h"
#include "common/protocol/friend.h"
#include "engine/widgets/edit_box.h"

using namespace engine;

namespace {

// kInput and kBound are the two halves of the layout, of which one is shown at a time. The tags of
// the next two enums are searched for below them.
enum WidgetTag { kInput = 1, kBound = 2, kClose = 69 };
enum InputTag { kBind = 20, kId = 30 };
enum BoundTag { kFriendName = 4, kFriendId = 7 };

// Shows the input or the bound friend, depending on whether boundFriendId in the player's profile
// is 0. The events at the end of the file call it when the profile or the friend's name changes.
class CGameFriendBind : public CGameBaseLayer {
public:
    bool init() override;
    void refreshBindInfo();
    void CatchUp();

private:
    void TouchEvent_Button_Bind();
};

enum SureTag { kFoundId = 17, kFoundLevel = 18, kFoundName = 20, kSure = 21, kCancel = 22 };

// It opens without content. The handler of CEV_FRIEND_FOUND fills it through RefreshInfo right
// after opening it.
class CGameBindSure : public CGameBaseLayer {
public:
    bool init() override;
    void RefreshInfo(const SFoundFriend& found);
};

const RegisterWindow<CGameFriendBind> bindWindow(kFuncFriendBind);
const RegisterWindow<CGameBindSure> sureWindow(kFuncFriendBindSure);

constexpr float kNameWidth = 220;

void Wait() {
    // This mask doesn't end by itself, so the handlers of the answers have to call EndWait.
    if (Hud()) Hud()->SetWaitingNode(create<CGameTaskTongXun>(CGameTaskTongXun::kUntilRemoved));
}

void EndWait() {
    if (Hud()) Hud()->CloseWaitingNode();
}

bool CGameFriendBind::init() {
    if (!GetUser() || !LoadLayout("res/binding.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap({kInput, kBind}, [this] { TouchEvent_Button_Bind(); });
    InviteTyping(Get<EditBox>({kInput, kId}));
    // Without a bound friend CatchUp changes nothing, so the input has to be the state to start
    // from.
    Show(kBound, false);
    CatchUp();
    return HasAllWidgets();
}

// The player's values only contain the friend's id.
void CGameFriendBind::CatchUp() {
    if (!GetUser() || GetUser()->profile.boundFriendId == 0) return;
    // The id is shown at once with the name known so far. The reply to the request comes as
    // CEV_FRIEND_NAMED and refreshes the texts again.
    refreshBindInfo();
    if (FriendSystem()) FriendSystem()->SendBindFriendName();
}

void CGameFriendBind::TouchEvent_Button_Bind() {
    // strtoull gives 0 for an empty text or one that doesn't begin with a number, and the test for
    // 0 below refuses it. It stops at the first other character, so "123abc" counts as 123.
    const uint64_t roleId = std::strtoull(Get<EditBox>({kInput, kId}).GetText().c_str(), nullptr, 10);
    if (GetUser() && roleId == GetUser()->GetDbId()) return ShowTip(LanStringFind("UI_BIND_OWN_ID"));
    if (roleId == 0) return ShowTip(LanStringFind("UI_BIND_FAIL"));
    // The mask is shown only if the request has gone out, since otherwise no answer would remove
    // it.
    if (FriendSystem() && FriendSystem()->SendBindFriend(roleId)) Wait();
}

void CGameFriendBind::refreshBindInfo() {
    const CGameUser* user = GetUser();
    if (!user) return;
    const bool isBound = user->profile.boundFriendId != 0;
    Show(kInput, !isBound);
    Show(kBound, isBound);
    SetText({kBound, kFriendName}, user->profile.boundFriendName);
    // The fitting follows the text, whose width it measures.
    FitWidth(Get({kBound, kFriendName}), kNameWidth);
    SetText({kBound, kFriendId}, std::to_string(user->profile.boundFriendId));
}

bool CGameBindSure::init() {
    if (!LoadLayout("res/binding_sure.ExportJson")) return false;
    // The window stays open behind the mask. CEV_FRIEND_BOUND closes it once the binding is done.
    OnTap(kSure, [] {
        if (!FriendSystem()) return;
        FriendSystem()->SendBindFriendSure();
        Wait();
    });
    OnTap(kCancel, [this] { CloseSoon(); });
    return HasAllWidgets();
}

void CGameBindSure::RefreshInfo(const SFoundFriend& found) {
    SetText(kFoundId, std::to_string(found.id));
    SetText(kFoundLevel, std::to_string(found.level));
    SetText(kFoundName, found.name);
    FitWidth(Get(kFoundName), kNameWidth);
}

void RefreshBinding() {
    if (auto* binding = FindWindow<CGameFriendBind>(kFuncFriendBind)) binding->refreshBindInfo();
}

const RegisterReactions reactions("friend", [](CReactions& on) {
    // Null means that no player was found for the id. The mask goes in both cases, before the tip
    // or the question appears.
    on.Event(CEV_FRIEND_FOUND, [](const SFoundFriend* found) {
        EndWait();
        if (!found) return ShowTip(LanStringFind("UI_BIND_FAIL"));
        if (auto* question = OpenWindow<CGameBindSure>(kFuncFriendBindSure)) question->RefreshInfo(*found);
    });
    on.Event(CEV_FRIEND_BOUND, [] {
        // The bound friend is shown before the question closes, so the input doesn't come into
        // sight again.
        EndWait();
        RefreshBinding();
        if (CGameBaseLayer* question = FindWindow(kFuncFriendBindSure)) question->CloseUI();
    });
    on.Event(CEV_FRIEND_NAMED, RefreshBinding);
    on.Event(CEV_USER_UPDATED, [] {  // the answer may have been lost with the connection
        // CatchUp is used here instead of RefreshBinding, because the name has to be requested as
        // well.
        if (auto* binding = FindWindow<CGameFriendBind>(kFuncFriendBind)) binding->CatchUp();
    });
});

}  // namespace
