// Gift codes, the offers for real money, and the benefits of the VIP levels.

#include "client/ui/framework/grid_list.h"
#include "client/ui/hud/value_bar.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/reward_popup.h"
#include "common/data/task_table.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

// Enters codes that bring gifts or stand for payments, and checks what they do to the level, the
// VIP level and the diamonds. EnterCode only types a code, so that a refusal can be tested; Pay
// also confirms it and closes the gift. The VIP levels are checked exactly, so BuyAMonthCard has
// to run before BuyManyDiamonds, and each payment counts.
const Target kCodes = Window(kFuncGiftCode);
const Target kGift = Screen().Kind<CGameCardTypeReward>();
const Target kTasks = Window(kFuncTasks);
const Target kRecharge = Window(kFuncRecharge);
const Target kTiers = kRecharge.Kind<CGridList>();

void EnterCode(Tour& tour, const std::string& code) {
    tour.TapMenu(kFuncGiftCode);
    tour.Type(kCodes.Kind<engine::EditBox>(), code);
}

// For codes that are accepted and show a gift. A refused code shows none, which is why the second
// use of a code goes through EnterCode alone.
void Pay(Tour& tour, const std::string& code) {
    EnterCode(tour, code);
    tour.Tap(kCodes.Text("BUTTON_OK"));
    tour.Tap(kGift.Text("BUTTON_OK"));
    tour.ExpectNo(kGift);
}

}  // namespace

void UseGiftCodes(Tour& tour) {
    tour.TapMenu(kFuncGiftCode);
    tour.Picture("gift-code");
    tour.Type(kCodes.Kind<engine::EditBox>(), "SCHOLAR");
    tour.Picture("gift-code-typed");
    tour.Tap(kCodes.Text("BUTTON_OK"));
    // At least 12, as the experience may carry him further. Two confirmations follow, first for
    // the gift and then for the new level.
    tour.Expect("the code's experience has made him grow", [&] { return tour.User().GetLevel() >= 12; });
    tour.Picture("gift-code-gift");
    tour.Tap("BUTTON_OK");
    tour.Picture("level-12");
    tour.Tap("BUTTON_OK");
    tour.ExpectSameOnServers();

    EnterCode(tour, "SCHOLAR");
    tour.Tap(kCodes.Text("BUTTON_OK"));
    tour.Expect("CARDTYPE_HAVE_GET");
    tour.Picture("gift-code-again");
    tour.Tap("BUTTON_OK");
}

void BuyAMonthCard(Tour& tour) {
    tour.Tap(Screen().Kind<CValueBar>().Nth(1));
    tour.Picture("offers");
    tour.DragUntil(kTiers, {0, 150}, kTiers.Text("table_recharge_1"));
    tour.Picture("offers-end");
    tour.Tap(kRecharge.Picture("button_18.png"));

    Pay(tour, "PAY9");
    // The stored level is one higher than the one shown to players: 3 means VIP 2, and in
    // BuyManyDiamonds 11 means VIP 10.
    tour.Expect("he is VIP 2", [&] { return tour.User().GetVipLevel() == 3; });
    tour.ExpectSameOnServers();
    tour.TapMenu(kFuncRecharge);
    tour.Expect(kTiers.Text("UI_YUEKA_LAST"));
    tour.Picture("month-card");
    tour.Tap(kRecharge.Picture("button_18.png"));

    constexpr uint32_t kMonthCardTask = 1496;
    // Read after the card is bought, so that only the task's daily 100 diamonds make the
    // difference.
    const int diamonds = tour.User().data.diamonds;
    tour.TapMenu(kFuncTasks);
    tour.Tap(kTasks.Text("task_show_2"));
    // The row is found by the task's name from the table, so it is found even if the wording
    // changes.
    tour.Tap(kTasks.Text(ResFindTask(kMonthCardTask)->name));
    tour.Expect("the card has paid", [&] { return tour.User().data.diamonds == diamonds + 100; });
    tour.Picture("month-card-pays");
    tour.Tap("BUTTON_OK");
    tour.Tap(kTasks.Tag(10));
    tour.ExpectSameOnServers();
}

void BuyAVipPack(Tour& tour) {
    tour.TapMenu(kFuncRecharge);
    tour.Tap(kRecharge.Picture("font_131.png"));
    tour.Picture("vip-2");
    tour.Tap(kRecharge.Tag(28));
    tour.Tap(kRecharge.Kind<CGameItemIcon>());
    tour.Picture("vip-pack-content");
    tour.Tap("BUTTON_OK");
    tour.Tap("UI_VIP_BUY");
    tour.Expect("UI_VIP_BUYED");
    tour.Picture("vip-pack-bought");
    tour.Tap(kRecharge.Picture("button_18.png"));
    tour.ExpectSameOnServers();
}

void BuyManyDiamonds(Tour& tour) {
    Pay(tour, "PAY6");
    Pay(tour, "PAY6");
    // The message comes after the second payment and has to be closed before the third, which
    // opens the menu again.
    tour.Expect("UI_MAN_COME");  // from VIP 9 on the merchant stays
    tour.Picture("merchant-stays");
    tour.Tap("BUTTON_OK");
    Pay(tour, "PAY6");
    tour.Expect("he is VIP 10", [&] { return tour.User().GetVipLevel() == 11; });
    tour.TapMenu(kFuncRecharge);
    tour.Tap(kRecharge.Picture("font_131.png"));
    tour.Picture("vip-10");
    tour.Tap(kRecharge.Picture("button_18.png"));
    tour.ExpectSameOnServers();
}

}  // namespace desktop
