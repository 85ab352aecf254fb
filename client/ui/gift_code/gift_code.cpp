// The dialog for gift codes. The HUD receives its answer, because the dialog closes as soon as the request is sent.

#include "common/protocol/gift_code.h"
#include "client/core/reactions.h"
#include "client/systems/gift_code_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/ui_text.h"
#include "engine/widgets/edit_box.h"

using namespace engine;

namespace {

enum WidgetTag { kOk = 25, kCancel = 27, kBindFriend = 28, kCode = 30 };

// Takes a code, hands it to the gift code system and closes. It keeps no state of its own: the
// code is read from the input when OK is tapped.
class CGameDuiHuan : public CGameBaseLayer {
public:
    CGameDuiHuan() : CGameBaseLayer(150) {}

    bool init() override {
        if (!LoadLayout("res/sysset_duihuan.ExportJson")) return false;
        InviteTyping(Get<EditBox>(kCode), kHint);
        OnTap(kOk, [this] { SendCode(); });
        OnTap(kCancel, [this] { CloseSoon(); });
        OnTap(kBindFriend, [] { Enter(kFuncFriendBind); });
        // This has to come last, because a missing widget is noted only when one of the calls
        // above asks for it.
        return HasAllWidgets();
    }

private:
    static constexpr Color kHint{202, 181, 119, 140};

    void SendCode() {
        const std::string code = Get<EditBox>(kCode).GetText();
        // With an empty input, or without the system, the dialog stays open and nothing is sent.
        if (code.empty() || !GiftCodes()) return;
        GiftCodes()->SendDuiHuan(code);
        CloseSoon();
    }

    void addListener() override {
        // A touch that reaches the dialog itself closes it when the finger is lifted.
        SwallowTouches().ended = [this](Touch&) { CloseSoon(); };
    }
};

const RegisterWindow<CGameDuiHuan> g_window(kFuncGiftCode);

// Pairs each reason for a refusal with the language key of its message.
const SError kErrors[] = {
    {kCardNotFound, "CARDTYPE_NOT_FIND"},
    {kCardHaveGot, "CARDTYPE_HAVE_GET"},
    {kCardUsedUp, "CARDTYPE_MAX_NUM"},
    {kCardOverTime, "CARDTYPE_OVER_TIME"},
    {kCardOtherChannel, "CARDTYPE_PINGTAI_ONLY"},
    {kCardNotTime, "CARDTYPE_NOT_TIME"},
};

const RegisterReactions reactions("gift_code", [](CReactions& on) {
    // This needs no window, so it also works after the dialog has gone.
    on.Event(CEV_GIFT_CODE_REFUSED, [](int error) { ShowErrorOf(kErrors, error); });
});

}  // namespace
