/*
 * Tells the player something or asks a question, above all when gold or diamonds are lacking.
 * CheckPrice compares a price with the purse and passes a lack on to OfferMore, which builds a
 * Confirm whose OK button leads to the place where more can be had. ShowErrorText sends an error's
 * text down one of these ways.
 */
#include "client/ui/framework/prompts.h"

#include "client/ui/framework/entrances.h"
#include "client/ui/framework/tip_layer.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

struct SCoinSource {
    const char* lackKey;
    const char* okKey;
    EFUNC_TYPE window;
};

constexpr SCoinSource kGoldSource{"NOT_ENOUGH_MONEY", "UI_BUY_GOLD", kFuncGoldenHand};
constexpr SCoinSource kDiamondSource{"UI_NOR_RMB", "UI_GOTO_VIP", kFuncRecharge};

const SCoinSource& SourceOf(ECoin coin) {
    // Anything but gold gives the diamond source, so OfferMore sorts out kOther beforehand.
    return coin == ECoin::kGold ? kGoldSource : kDiamondSource;
}

int64_t Purse(ECoin coin) {
    // Without a user the purse counts as empty, so any price above 0 is too high.
    if (!GetUser()) return 0;
    return coin == ECoin::kGold ? GetUser()->data.money : GetUser()->data.diamonds;
}

}  // namespace

void ShowTip(const std::string& text) {
    if (GetUser()) GetUser()->SysMsg(text, kSysMsgTipBox);
}

CGameTipLayer* Confirm(Node* parent, const std::string& text, std::function<void()> onOk, const char* okKey) {
    if (!parent) return nullptr;
    CGameTipLayer* question = parent->Add(create<CGameTipLayer>(), kQuestionZ);
    question->setTipText(text);
    question->setTouchOKText(LanStringFind(okKey));
    // Asked before the function is moved from, since its state is unspecified afterwards.
    if (!onOk) question->LeaveOnlyOk();
    question->setTouchOkCallBack(std::move(onOk));
    return question;
}

void OfferMore(Node* parent, ECoin coin, const std::string& text) {
    // There is no shop to lead to, so the text is only shown.
    if (coin == ECoin::kOther) return ShowTip(text);
    const SCoinSource& source = SourceOf(coin);
    const auto goThere = [window = source.window] { Enter(window); };
    Confirm(parent, text.empty() ? LanStringFind(source.lackKey) : text, goThere, source.okKey);
}

void OfferMoreAndClose(CGameBaseLayer& window, ECoin coin) {
    const SCoinSource& source = SourceOf(coin);
    const auto goThere = [&window, shop = source.window] {
        window.CloseUI();  // first, because it may bring another window to the front
        Enter(shop);
    };
    // The question is a child of the window to which its function refers.
    Confirm(&window, LanStringFind(source.lackKey), goThere, source.okKey);
}

bool CheckPrice(Node* parent, SPrice price) {
    // A price in kOther always passes and isn't checked here. With 80 diamonds, a price of 80
    // passes, and 100 brings the offer and false.
    if (price.coin == ECoin::kOther || Purse(price.coin) >= price.amount) return true;
    OfferMore(parent, price.coin);
    return false;
}

void ShowErrorText(SError::EForm form, const std::string& text) {
    switch (form) {
        case SError::kTip:
            return ShowTip(text);
        case SError::kToast:
            return ShowToast(text);
        case SError::kOfferGold:
            // Does nothing while there is no Windows(), as Confirm returns early without a parent.
            // An empty text is replaced by the usual one for the coin.
            return OfferMore(Windows(), ECoin::kGold, text);
        case SError::kOfferDiamonds:
            return OfferMore(Windows(), ECoin::kDiamonds, text);
    }
}
