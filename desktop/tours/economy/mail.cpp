// The mailbox of a new player: a welcome with gifts, and some news.

#include "client/systems/mail_client.h"
#include "client/ui/mail/mail_cell.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"

namespace desktop {
namespace {

// Takes the gifts from the welcome letter, deletes the news by swiping its row, and empties the
// rest with one button. Each deletion is checked by the client's own count of mails and not by the
// rows shown.
const Target kMailbox = Window(kFuncMail);
const Target kRows = kMailbox.Kind<CGameMailCell>();
const Target kLetter = Window(kFuncMailDetail);

size_t CountMails() {
    return SysMail_Clt()->GetMails().mails.size();
}

}  // namespace

void ReadTheMail(Tour& tour) {
    tour.Picture("menu-marked");
    tour.TapMenu(kFuncMail);
    tour.Picture("mailbox");

    const int diamonds = tour.User().data.diamonds;
    tour.Tap(kRows.With("TOLD_MAIL_WELCOME"));
    tour.Expect(kLetter);
    tour.Picture("letter");
    tour.Tap("MAIL_TAKE");
    tour.ExpectNo(kLetter);
    tour.Expect("he has the gifts", [&] { return tour.User().data.diamonds > diamonds; });
    tour.Expect("UI_ITEM_GET_SHOW");
    tour.Picture("gifts-taken");
    tour.Tap("BUTTON_OK");
    tour.ExpectSameOnServers();

    // The delete button appears on the row once it has been dragged to the left, so the drag must
    // come first.
    const Target news = kRows.With("TOLD_MAIL_DUSK");
    tour.Drag(news, {-200, 0});
    tour.Picture("row-swiped");
    tour.Tap(news.Text("MAIL_DELETE"));
    // The welcome letter stays after its gifts are taken, so of two mails one is left, and the
    // next button brings the count to 0.
    tour.Expect("the news are gone", [] { return CountMails() == 1; });
    tour.Picture("news-deleted");

    tour.Tap("MAIL_ONEKEY_DEL");
    tour.Expect("the mailbox is empty", [] { return CountMails() == 0; });
    tour.Picture("mailbox-empty");
    tour.Tap(kMailbox.Picture("button_23.png"));
    tour.ExpectNo(kMailbox);
}

}  // namespace desktop
