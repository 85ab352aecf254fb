/*
 * Lets the player type a name or take a random one, checks it before anything is sent, and then
 * pays for the change with or without a question.
 */
#include "client/ui/misc/change_name.h"

#include "client/systems/misc_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/toast.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/widgets/edit_box.h"

using namespace engine;

namespace {

enum WidgetTag { kRandom = 2, kOk = 4, kCancel = 5, kName = 30 };

}  // namespace

bool CGameChangeName::init() {
    LoadPlist({"res/plist/user_info.plist"});
    if (!LoadLayout("res/EditName_1.ExportJson")) return false;
    ProposeName();
    OnTap(kRandom, [this] { ProposeName(); });
    OnTap(kOk, [this] { OnSendChageName(); });
    OnTap(kCancel, [this] { Cancel(); });
    return HasAllWidgets();
}

void CGameChangeName::ProposeName() {
    Get<EditBox>(kName).Propose(GetRandomName());
}

void CGameChangeName::OnSendChageName() {
    const CGameUser* user = GetUser();
    const std::string name = Get<EditBox>(kName).GetText();
    // Worked out before the check, because the offer of more diamonds names it too.
    const int price = user ? RenamePrice(*user) : 0;

    if (const EChangeNameError error = CGameSystemMiscClt::CheckChangeName(user, name, false)) {
        // Any refusal empties the box, even one for lack of diamonds.
        Get<EditBox>(kName).SetText("");
        if (error != kNameLacksDiamonds) {
            return ShowToast(LanStringFind(error == kNameNoUser ? "BATTLE_USER" : "UI_CHANGE_ERROR"));
        }
        return OfferMore(this, ECoin::kDiamonds, FormatText(LanStringFind("UI_CHANGE_NAME"), price, price));
    }

    // Holds its own copy of the name, so the one that was checked is sent even if the box changes
    // before the player confirms.
    const auto send = [name] {
        if (MiscSystem()) MiscSystem()->OnEditUserName(name);
    };
    const SPurchase rename{{ECoin::kDiamonds, price}, RenamePrice, send};
    // Only a player who has renamed before is asked to confirm the price; otherwise the purchase
    // goes straight to Spend.
    if (user->profile.renamed) {
        ConfirmSpending(this, FormatText(LanStringFind("CHANGE_NAME"), price), rename);
    } else {
        Spend(this, rename);
    }
}

void CGameChangeName::Cancel() {
    // A player without a name cannot leave this way and gets a message instead.
    if (GetUser() && GetUser()->name.empty()) {
        Confirm(this, LanStringFind("UI_NO_ONE_NAME"));
    } else {
        CloseUI();
    }
}
