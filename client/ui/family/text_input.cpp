/*
 * Provides one window for entering either the family's introduction or its name. The type given to
 * SetType decides the captions and what the button does. An introduction is sent directly, whereas
 * a name is checked and priced first and then goes through the spending functions, which receive
 * the request as a callback.
 */
#include "client/ui/family/text_input.h"

#include "client/systems/family_client.h"
#include "client/ui/family/family_window.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/widgets/edit_box.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

enum WidgetTag { kOk = 21, kOkCaption = 22, kText = 30, kHint = 44 };

// Applies to both kinds of text, since the box is set up once in init and SetType doesn't touch
// its limit.
constexpr size_t kMaxLetters = 50;

// The first time is free.
std::optional<int64_t> PriceOfName(const CGameUser& user) {
    // No value means that there is no family to rename. This differs from 0, which means that the
    // renaming is free.
    if (!user.family.record || user.family.id == 0) return std::nullopt;
    return user.family.record->renames == 0 ? 0 : static_cast<int>(GetSpecialSetting("family", "change_name_diamond"));
}

class FamilyInputIntroductionUI : public CGameBaseLayer {
public:
    FamilyInputIntroductionUI() : CGameBaseLayer(150) {}

    bool init() override {
        if (!GetUser() || !LoadLayout("res/family_find.ExportJson")) return false;
        auto& text = Get<EditBox>(kText);
        text.SetNumeric(false);
        text.SetLimit(kMaxLetters);
        InviteTyping(text);
        OnTap(kOk, [this] { TouchEvent_Button_Introduction_Change(); });
        // Gives the captions a valid state from the start. OpenFamilyInput sets the wanted type
        // afterwards, when the window exists.
        SetType(EFamilyText::kIntroduction);
        return HasAllWidgets();
    }

    void SetType(EFamilyText type) {
        m_type = type;
        const bool isName = type == EFamilyText::kName;
        SetText(kOkCaption, LanStringFind(isName ? "family_info_mgr_27" : "family_info_mgr_23"));
        SetText(kHint, LanStringFind(isName ? "family_input_name" : "family_input_introduction"));
    }

private:
    void addListener() override {
        TouchListener& listener = SwallowTouches();
        listener.began = [this](Touch&) { return IsShown(); };
        listener.ended = [this](Touch& touch) {
            // Lifting the finger outside the layout closes the window, which gets no return button
            // in init.
            if (!Root()->IsHit(touch.point)) CloseUI();
        };
    }

    void TouchEvent_Button_Introduction_Change() {
        const std::string text = Get<EditBox>(kText).GetText();
        if (!GetUser() || !FamilyMgrSystem()) return;
        if (m_type == EFamilyText::kIntroduction) return FamilyMgrSystem()->Send_ChangeIntroduction(text);
        // A name that fails the check leaves the window open, so the player can correct it.
        if (const EFamilyError error = FamilyMgrSystem()->CheckFamilyName(text)) {
            return CGameFamilyOpenUI::ShowError(error);
        }
        const std::optional<int64_t> price = PriceOfName(*GetUser());
        if (!price) return;
        // May run after a confirmation, so it keeps its own copy of the text and looks for the
        // system again.
        const auto send = [text] {
            if (FamilyMgrSystem()) FamilyMgrSystem()->Send_ChangeName(text);
        };
        const SPurchase rename{{ECoin::kDiamonds, *price}, PriceOfName, send};
        // With no renames so far the price is 0 and no question is asked. After the first one the
        // price comes from the settings, and the player must agree to the amount.
        if (*price == 0) {
            Spend(this, rename);
        } else {
            const int diamonds = static_cast<int>(*price);
            ConfirmSpending(this, FormatText(LanStringFind("UI_FAMILY_CHANGE_NAME"), diamonds), rename);
        }
    }

    EFamilyText m_type = EFamilyText::kIntroduction;
};

const RegisterWindow<FamilyInputIntroductionUI> window(kFuncFamilyInput);

}  // namespace

void OpenFamilyInput(EFamilyText text) {
    // SetType is skipped if no window results.
    if (auto* input = OpenWindow<FamilyInputIntroductionUI>(kFuncFamilyInput)) input->SetType(text);
}
