// The mailbox, and how it follows the mails.

#include <algorithm>

#include "client/core/reactions.h"
#include "client/systems/mail_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "client/ui/mail/mail_cell.h"
#include "client/ui/mail/mail_detail.h"
#include "common/data/language.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/time.h"

using namespace engine;

namespace {

// Tags of the window's layout. Those in RowTag are looked up within a single cell of the list.
enum WidgetTag { kList = 9, kClose = 10, kOneKey = 11, kEmpty = 12 };
enum RowTag { kFace = 1000, kDelete = 1001, kRow = 1002, kIcon = 1, kTitle = 4, kSender = 6, kTime = 7 };

constexpr float kTitleWidth = 300;
constexpr float kSenderWidth = 150;

// Holds the sorted ids of the mails rather than pointers to them, so each use looks its mail up
// again and copes with one that has been deleted. An index in the list is an index into m_mailIds.
class CGameMailUI : public CGameBaseLayer {
public:
    bool init() override;
    void reloadMail();

private:
    Ref<CGameMailCell> MakeSample() const;
    void FillRow(CWidgets& cell, int index);
    void TouchRow(uint64_t mailId);
    bool CloseRows(const CGameMailCell* except = nullptr);
    void DeleteAllRead();

    CGridList* m_list = nullptr;
    std::vector<uint64_t> m_mailIds;  // from the top
};

const RegisterWindow<CGameMailUI> window(kFuncMail);

// Decides whether the entrance is marked. It can be asked while there is no mail system, and then
// nothing is unread.
bool HasUnread(CGameUser&) {
    if (!SysMail_Clt()) return false;
    const std::vector<SMail>& mails = SysMail_Clt()->GetMails().mails;
    return std::any_of(mails.begin(), mails.end(), [](const SMail& mail) { return !mail.isRead; });
}

const RegisterEntrance entrance(kFuncMail, [](SEntrance& mail) { mail.isMarked = HasUnread; });

// Goes through the window's own CloseUI, so a read mail that is to be deleted after reading goes
// with it.
void CloseMail() {
    if (CGameBaseLayer* detail = FindWindow(kFuncMailDetail)) detail->CloseUI();
}

// The list is rebuilt before the open mail is checked. If that mail no longer exists its window
// closes, and its CloseUI then finds nothing to delete.
void ShowMails() {
    RefreshEntrance(kFuncMail);
    if (auto* list = FindWindow<CGameMailUI>(kFuncMail)) list->reloadMail();
    const auto* detail = FindWindow<CGameMailDetail>(kFuncMailDetail);
    if (detail && !SysMail_Clt()->FindMail(detail->GetMailId())) CloseMail();
}

// The window of the previous mail closes first, while it still has its own id, so that its rule
// for deletion applies to the right mail.
void ShowMail(const SMail& mail) {
    CloseMail();
    if (auto* detail = OpenWindow<CGameMailDetail>(kFuncMailDetail)) detail->OverLoad(mail);
}

const RegisterReactions reactions("mail", [](CReactions& on) {
    on.Event(CEV_MAILS, ShowMails);
    on.Event(CEV_MAIL_REPLACED, CloseMail);
    // The second half of a tap on an unread mail: TouchRow asks with ReadMail, and the mail opens
    // here. The list is refreshed first, so the row behind the window is up to date.
    on.Event(CEV_MAIL_READ, [](const SMail* mail) {
        ShowMails();
        if (FindWindow(kFuncMail)) ShowMail(*mail);  // otherwise the player has left in the meantime
    });
});

// Unread mails are above the others, and within each group those that stay the longest are at the top.
std::vector<uint64_t> SortedIds(const std::vector<SMail>& mails) {
    std::vector<const SMail*> sorted;
    // Taken from the back, so that the stable sort leaves the later of two equal mails on top.
    // Unread A until 500, read B until 900, and unread C and D until 800 come out as D, C, A, B.
    for (auto mail = mails.rbegin(); mail != mails.rend(); ++mail) sorted.push_back(&*mail);
    std::stable_sort(sorted.begin(), sorted.end(), [](const SMail* a, const SMail* b) {
        return a->isRead != b->isRead ? !a->isRead : a->limitTime > b->limitTime;
    });
    std::vector<uint64_t> ids;
    for (const SMail* mail : sorted) ids.push_back(mail->id);
    return ids;
}

bool CGameMailUI::init() {
    LoadPlist({"res/plist/mail.plist"});
    // Made before the layout is loaded, because the list needs it as the pattern for its cells.
    // Without it the window does not open.
    const Ref<CGameMailCell> sample = MakeSample();
    if (!sample || !LoadLayout("res/Mail_1.ExportJson")) return false;
    m_list = Get(kList).Add(
        create<CGridList>(Get(kList).GetSize(), sample, [this](CWidgets& cell, int index) { FillRow(cell, index); }),
        At(0, 0).Anchor(kBottomLeft));
    SetReturn(&Get(kClose));
    OnTap(kOneKey, [this] { DeleteAllRead(); });
    reloadMail();
    return HasAllWidgets();
}

// The view is only as large as the kFace part, while its content is the whole layout. A face of
// 500 in a layout of 620 would leave 120 to slide, where the delete button is. The tag kRow is how
// FillRow and CloseRows find the row again.
Ref<CGameMailCell> CGameMailUI::MakeSample() const {
    const Ref<Widget> layout = LoadGameLayout("res/E_Mail_1.ExportJson");
    const Node* row = layout ? CTagPath(kFace).FindBelow(layout.Get()) : nullptr;
    if (!row) return nullptr;
    const Ref<CGameMailCell> sample = create<CGameMailCell>(row->GetSize());
    sample->SetTag(kRow);
    sample->SetContentSize(layout->GetSize());
    sample->Add(layout, At(0, 0).Anchor(kBottomLeft));
    return sample;
}

void CGameMailUI::reloadMail() {
    // The ids must be replaced before Refill, since FillRow reads them by index.
    m_mailIds = SortedIds(SysMail_Clt()->GetMails().mails);
    Show(kEmpty, m_mailIds.empty());
    m_list->Refill(m_mailIds.size());
    Get(kOneKey).SetBright(!CGameSystemMail::GetCanDelMail(SysMail_Clt()->GetMails()).empty());
}

void CGameMailUI::FillRow(CWidgets& cell, int index) {
    const uint64_t mailId = m_mailIds[index];
    const SMail* mail = SysMail_Clt()->FindMail(mailId);
    if (!mail) return;
    cell.Get<ImageView>(kIcon).SetFrame(mail->isRead ? "decorate_134.png" : "decorate_135.png");
    cell.SetText(kTitle, TellText(mail->title));
    FitWidth(cell.Get(kTitle), kTitleWidth);
    cell.SetText(kSender, TellText(mail->senderName));
    FitWidth(cell.Get(kSender), kSenderWidth);
    const qo_lib::QoTime limit(static_cast<time_t>(mail->limitTime));
    cell.Format(kTime, FormatText("%d-%d-%d", limit.year, limit.month, limit.day));

    auto& row = cell.Get<CGameMailCell>(kRow);
    // The callbacks capture the id by value and not the index, which stands for another mail after
    // the next sorting.
    row.onTapped = [this, mailId] { TouchRow(mailId); };
    // Opening one row puts the others back, so at most one delete button is left showing.
    row.onOpened = [this, &row] { CloseRows(&row); };
    cell.OnTap(kDelete, [&row, mailId] {
        // The row is put back first, so that nothing here touches it after DelMail, whatever that
        // does to the list.
        row.MoveToLeft();
        SysMail_Clt()->DelMail(mailId);
    });
}

// While a row shows its delete button, a touch on any row only puts that away.
void CGameMailUI::TouchRow(uint64_t mailId) {
    const SMail* mail = SysMail_Clt()->FindMail(mailId);
    // CloseRows stands first so that it runs even if the mail is gone. The mail opens only if
    // there was no row to put back.
    if (CloseRows() || !mail) return;
    if (mail->isRead) return ShowMail(*mail);
    SysMail_Clt()->ReadMail(mailId);  // the answer opens it
}

// Tells whether a row had to be put back; the one in except is left as it is and does not count.
// An index may have no cell at the moment, and is then passed over.
bool CGameMailUI::CloseRows(const CGameMailCell* except) {
    bool closed = false;
    for (size_t i = 0; i < m_mailIds.size(); ++i) {
        Node* cell = m_list->CellAt(static_cast<int>(i));
        auto* row = cell ? dynamic_cast<CGameMailCell*>(CTagPath(kRow).FindBelow(cell)) : nullptr;
        if (!row || row == except || !row->IsOpen()) continue;
        row->MoveToLeft();
        closed = true;
    }
    return closed;
}

void CGameMailUI::DeleteAllRead() {
    // False means that there was nothing to delete, and the player is told so.
    if (!SysMail_Clt()->OneKeyDelMail()) ShowToast(LanStringFind("MAIL_ONEKEY_DEL_TIP"));
}

}  // namespace
