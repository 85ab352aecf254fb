/*
 * Fills a window with one mail and stacks its visible parts in a scrolled column. OverLoad keeps
 * the mail's id, hides the parts that the mail has no use for, and then sizes and places the rest.
 * The take button and CloseUI work later from that id alone, so the mail may disappear while the
 * window is open.
 */
#include "client/ui/mail/mail_detail.h"

#include <vector>

#include "client/systems/mail_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/language.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 10, kTake = 13,
    // kTitle, kSender and kContent are looked up below kHolder, which is why kSender can share 13
    // with kTake. kFirstItem is likewise a place below kItems.
    kHolder = 20, kTitle = 11, kSender = 13, kContent = 12, kItems = 21, kFirstItem = 7,
};
// clang-format on

constexpr size_t kMaxItems = 4;
constexpr float kGap = 13;

// Ties an index into the mail's amounts to the tag of its row and to the tag of the number inside
// that row.
struct SAmountRow {
    EMailAmount amount;
    int row;
    int value;
};
constexpr SAmountRow kAmountRows[] = {
    {kMailDiamonds, 4, 14},
    {kMailGold, 5, 15},
    {kMailOrvikPatches, 6, 16},
    {kMailPvePatches, 3426, 3428},
};

const RegisterWindow<CGameMailDetail> window(kFuncMailDetail);

}  // namespace

bool CGameMailDetail::init() {
    LoadPlist({"res/plist/mail.plist"});
    if (!LoadLayout("res/E_Mail_3.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap(kTake, [this] { SysMail_Clt()->GetMailAccessory(m_mailId); });  // the answer closes the window
    return HasAllWidgets();
}

// From the top: what the mail says, then what came with it.
void CGameMailDetail::OverLoad(const SMail& mail) {
    m_mailId = mail.id;
    SetText({kHolder, kTitle}, TellText(mail.title));
    SetText({kHolder, kSender}, TellText(mail.senderName));
    SetText({kHolder, kContent}, TellText(mail.content));
    Show(kTake, mail.CheckA());

    std::vector<Node*> column = {&Get({kHolder, kTitle}), &Get({kHolder, kSender}), &Get({kHolder, kContent})};
    for (const SAmountRow& row : kAmountRows) {
        const uint32_t amount = mail.accessory.amounts[row.amount];
        // A hidden row must also stay out of the column, or it would leave an empty stretch.
        Show(row.row, amount != 0);
        if (amount == 0) continue;
        SetText({row.row, row.value}, numToThreeString(amount));
        column.push_back(&Get(row.row));
    }
    if (ShowItems(mail.accessory)) column.push_back(&Get(kItems));

    float height = 0;
    for (const Node* node : column) height += node->Height() + kGap;
    auto& holder = Get<ScrollView>(kHolder);
    holder.SetContentSize({holder.Width(), height});
    // Heights of 40, 20 and 100 make 53 + 33 + 113 = 199, so the parts go to 199, 146 and 113. The
    // y axis points up, hence the subtraction.
    float top = holder.ContentSize().height;
    for (Node* node : column) {
        node->SetY(top);
        top -= node->Height() + kGap;
    }
}

// False for none. An item that the tables do not know has no picture.
bool CGameMailDetail::ShowItems(const SMailA& accessory) {
    size_t shown = 0;
    for (const auto& item : accessory.items) {
        if (shown == kMaxItems) break;
        const SReward reward{static_cast<int32_t>(item->itemId), item->count};
        const int place = kFirstItem + static_cast<int>(shown);
        // Only an icon that was really placed moves on to the next place. If the second of three
        // items is unknown, the others take places 7 and 8, without a hole.
        if (item->itemClass && Replace({kItems, place}, CreateRewardIcon(reward))) ++shown;
    }
    Show(kItems, shown > 0);
    return shown > 0;
}

void CGameMailDetail::CloseUI() {
    // Null once the mail is gone, and then the window just closes. A mail that is marked for
    // deletion after reading stays as long as CheckA holds, the same test that shows the take
    // button.
    const SMail* mail = SysMail_Clt()->FindMail(m_mailId);
    if (mail && mail->isRead && mail->deleteAfterReading && !mail->CheckA()) SysMail_Clt()->DelMail(m_mailId);
    CGameBaseLayer::CloseUI();
}

void CGameMailDetail::addListener() {
    SwallowTouches().ended = [this](Touch&) { CloseUI(); };
}
