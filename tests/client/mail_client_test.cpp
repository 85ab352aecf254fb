/*
 * Plays the mail system of the client against local servers: mails come from a table that the test
 * writes, and are then read, emptied and deleted. Each test begins with EnterWithMails, which
 * writes the table before it restarts the servers. Mails() shows what the client has been told, so
 * a request is followed by Settle() before its result is looked at. LogInAgain ends the app and
 * restarts the servers, so what is still there afterwards was stored.
 */
#include "client/systems/mail_client.h"

#include "client/core/requests.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/mail/mail_cell.h"
#include "common/model/item/bags.h"
#include "common/systems/item/item_system.h"
#include "tests/client/online_test.h"

namespace {

using localserver::Gift;

constexpr int kSoulStone = 3101;
constexpr uint32_t kDay = 24 * 3600;

class MailSystemTest : public OnlineTest {
protected:
    // These rows are the mails for everybody, with ids from 1.
    bool EnterWithMails(const std::string& rows) {
        serverFolder.Write("server_mails.csv", "ID,title,content,rewards\n" + rows);
        return RestartServers() && EnterGame() && Settle();
    }
    bool LogInAgain() {
        ExitApp();
        return RestartServers() && EnterGame() && Settle();
    }

    static const std::vector<SMail>& Mails() { return SysMail_Clt()->GetMails().mails; }
    // Gives 0 when no mail has the title, which the tests use as the sign that a mail is gone.
    static uint64_t IdOf(const std::string& title) {
        for (const SMail& mail : Mails()) {
            if (mail.title == title) return mail.id;
        }
        return 0;
    }
    // The title must be in the box, since the result of FindMail is dereferenced unchecked.
    static const SMail& Mail(const std::string& title) { return *SysMail_Clt()->FindMail(IdOf(title)); }

    // Past the client's own checks.
    template <class Request, class... Fields>
    bool Demand(const Request& request, const Fields&... fields) {
        // True says that the request went out and things settled, not that the server agreed.
        // Refusals have to be read from the state afterwards.
        return Ask(request, fields...) && Settle();
    }
    // Without kOneItem the request is for everything in the mail at once.
    bool TakeAll(uint64_t mailId) { return Demand(c2s_mail::kTake, SMailTake{mailId}); }
};

TEST_F(MailSystemTest, WhatFindsNoPlaceInTheBoxComesWhenItHasRoom) {
    std::string rows;
    // Three more than the box holds, so that 51 to 53 have to wait on the server.
    for (int id = 1; id <= 53; ++id) rows += FormatText("%d,Mail %d,Some news,\n", id, id);
    ASSERT_TRUE(EnterWithMails(rows));
    EXPECT_EQ(Mails().size(), SUserMail::kMaxMails);
    EXPECT_EQ(IdOf("Mail 51"), 0u);

    // One deletion makes room for one waiting mail.
    ASSERT_TRUE(SysMail_Clt()->DelMail(IdOf("Mail 7")) && Settle());
    EXPECT_EQ(Mails().back().title, "Mail 51");
    // Deleting the two read mails lets 52 and 53 in, which fills the box to 50 again: 53 mails
    // less the 3 deleted.
    ASSERT_TRUE(SysMail_Clt()->ReadMail(IdOf("Mail 1")) && SysMail_Clt()->ReadMail(IdOf("Mail 2")) && Settle());
    ASSERT_TRUE(SysMail_Clt()->OneKeyDelMail() && Settle());
    EXPECT_EQ(Mails().size(), 50u);
    EXPECT_EQ(Mails().back().title, "Mail 53");
    // None of the mails left has been read, so there is nothing to delete and the client refuses.
    EXPECT_FALSE(SysMail_Clt()->OneKeyDelMail());

    ASSERT_TRUE(LogInAgain());
    EXPECT_EQ(Mails().size(), 50u);
    // Mails 1, 2 and 7 do not come back, although their rows are still in the table.
    EXPECT_EQ(Mails().front().title, "Mail 3");
}

TEST_F(MailSystemTest, FiftyOfTheLongestMailsTravelAndAreStored) {
    const std::string title(CGameSystemMail::kMaxTitleBytes, 'a');
    const std::string content(CGameSystemMail::kMaxContentBytes, 'b');
    std::string rows;
    for (int id = 1; id <= 50; ++id) {
        // The rewards are quoted because their commas would otherwise split the column.
        rows += FormatText("%d,%s,%s,\"AddMoney(1);AddItem(2001,1);AddItem(2002,1);AddItem(2003,1);AddItem(2004,1)\"\n",
                           id, title, content);
    }
    ASSERT_TRUE(EnterWithMails(rows));
    // The first pass checks the mails as they arrived at the first entry, and the login at its end
    // prepares the second, which checks them as they were stored.
    for (const char* when : {"as told", "as stored"}) {
        SCOPED_TRACE(when);
        ASSERT_EQ(Mails().size(), SUserMail::kMaxMails);
        EXPECT_EQ(Mails().back().content, content);
        EXPECT_EQ(Mails().back().accessory.items.size(), 4u);
        ASSERT_TRUE(LogInAgain());
    }
}

TEST_F(MailSystemTest, GiftsAreTakenOnceAndAllTogetherOrNotAtAll) {
    ASSERT_TRUE(
        EnterWithMails(FormatText("1,Gifts,For you,\"AddDiamond(70);AddItem(%d,5);AddItem(2001,2)\"\n", kSoulStone)));
    const int diamonds = GetUser()->data.diamonds;
    const int flasks = GetUser()->GetBags().GetItemCount(2001);
    const uint64_t id = IdOf("Gifts");
    const int stack = ItemSystem_Shared()->GetItemBaseClass(kSoulStone)->maxCount;
    // This leaves room for four more stones at most, and the mail brings five, so taking
    // everything must fail.
    ASSERT_TRUE(servers.Give(kRole, Gift::kItem, stack - 4, kSoulStone) && Settle());

    // Both requests are refused. The diamonds alone would fit, but they stay in the mail with the
    // rest, and a mail that still holds gifts is not deleted.
    ASSERT_TRUE(TakeAll(id) && Demand(c2s_mail::kDelete, id));
    EXPECT_EQ(GetUser()->data.diamonds, diamonds);
    ASSERT_TRUE(Mail("Gifts").CheckA());

    // Only one of its items fits, whoever asks for it and however often.
    const SMailTake flask{id, SMailTake::kOneItem, Mail("Gifts").accessory.items.back()->objId};
    // The flasks are the last reward in the row, hence the last item. The same request goes out
    // twice, yet the count rises by 2 once, and only the stones stay behind.
    ASSERT_TRUE(Demand(c2s_mail::kTake, flask) && Demand(c2s_mail::kTake, flask));
    EXPECT_EQ(GetUser()->GetBags().GetItemCount(2001), flasks + 2);
    EXPECT_EQ(Mail("Gifts").accessory.items.size(), 1u);

    ASSERT_TRUE(LogInAgain());
    // A mail that was emptied in part is stored that way, with its diamonds still to be taken.
    EXPECT_EQ(Mail("Gifts").accessory.amounts[kMailDiamonds], 70u);
    EXPECT_EQ(GetUser()->GetBags().GetItemCount(2001), flasks + 2);
}

TEST_F(MailSystemTest, AMailGoesInItsTimeAndSoonerOnceItIsRead) {
    ASSERT_TRUE(EnterWithMails("1,News,Read me,\n2,Gold,Take me,AddMoney(5)\n3,Old,Leave me,\n"));
    ASSERT_TRUE(SysMail_Clt()->ReadMail(IdOf("News")) && SysMail_Clt()->ReadMail(IdOf("Gold")) && Settle());
    const uint32_t later = Mail("Old").limitTime;
    // Reading shortens the time of a mail without gifts only: Gold still holds money and keeps the
    // same limit as the unread Old.
    EXPECT_EQ(Mail("Gold").limitTime, later);
    EXPECT_LT(Mail("News").limitTime, later);
    const int money = GetUser()->data.money;
    const uint64_t gold = IdOf("Gold");
    // Taken twice, paid once.
    ASSERT_TRUE(TakeAll(gold) && TakeAll(gold));
    EXPECT_EQ(GetUser()->data.money, money + 5);

    // Remembered now, because IdOf gives 0 once the mail is gone.
    const uint64_t news = IdOf("News");
    // The clock counts in milliseconds and kDay in seconds. Eight days are past the limit of a
    // read mail but within that of an unread one, so Old stays while News and the emptied Gold go.
    clock.Pass(8 * kDay * 1000ull);
    ASSERT_TRUE(LogInAgain());
    EXPECT_TRUE(IdOf("Old") != 0 && IdOf("News") == 0 && IdOf("Gold") == 0);
    ASSERT_TRUE(Demand(c2s_mail::kRead, news));  // it changes nothing, and opens nothing
    EXPECT_EQ(FindWindow(kFuncMailDetail), nullptr);
}

TEST_F(MailSystemTest, AMailMayGoAsSoonAsItIsClosed) {
    ASSERT_TRUE(EnterWithMails("1,News,Read me,\n"));
    // This mail is in no table: the test writes the server's messages itself, one that adds the
    // mail and one that says it was read.
    SMail note;
    note.id = 99;
    note.title = "Note";
    note.deleteAfterReading = 1;
    const std::string head = Bytes(kGameSystemMessage, I16(SysMail_Clt()->GetIndex()), s2c_mail::kChanged, kMailAdded);
    const std::string read = Bytes(kGameSystemMessage, I16(SysMail_Clt()->GetIndex()), s2c_mail::kRead, U64{99}, 5);
    ASSERT_TRUE(servers.Send(kRole, head + Written(FORM(note.Serialize))) && Settle() && OpenWindow(kFuncMail));
    ASSERT_TRUE(servers.Send(kRole, read) && Settle());
    ASSERT_TRUE(FindWindow(kFuncMailDetail));
    // The mail stays in the list while its window is open; closing the window is what removes it.
    EXPECT_EQ(Mails().size(), 2u);
    FindWindow(kFuncMailDetail)->CloseUI();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Mails().size(), 1u);
}

TEST_F(MailSystemTest, RowsSlideAsideAndATouchElsewhereOnlyPutsThemBack) {
    ASSERT_TRUE(EnterWithMails("1,First,1,\n2,Second,2,\n3,Third,3,\n"));
    // A read mail sinks below the unread ones, so Third, though the newest, is expected last.
    ASSERT_TRUE(SysMail_Clt()->ReadMail(IdOf("Third")) && Settle() && OpenWindow(kFuncMail));
    Pass(500);
    // Finds the cell anew at each call, so no pointer is kept while the list changes.
    const auto row = [](int index) {
        auto* list = dynamic_cast<CGridList*>(CTagPath(9).FindBelow(FindWindow(kFuncMail))->Children().back().Get());
        return dynamic_cast<CGameMailCell*>(CTagPath(1002).FindBelow(list->CellAt(index)));
    };
    // Drags sideways from the middle of the row, then waits a second for the slide to finish.
    const auto swipe = [&](int index, float way) {
        const engine::Vec2 from = row(index)->ToWorld(row(index)->Middle());
        host.Drag(from, from + engine::Vec2{way, 0});
        Pass(1000);
    };
    const char* titles[] = {"Second", "First", "Third"};  // the newest on top, and read mails below
    for (int i = 0; i < 3; ++i) EXPECT_NE(FindShownText(*row(i), titles[i]), nullptr) << i;

    // A drag of 50 is too short and the row falls back, while 110 opens it.
    swipe(0, -50);
    EXPECT_FALSE(row(0)->IsOpen());
    swipe(0, -110);
    EXPECT_TRUE(row(0)->IsOpen());
    // Opening one row closes the other, so at most one is open.
    swipe(1, -110);
    EXPECT_FALSE(row(0)->IsOpen());
    EXPECT_TRUE(row(1)->IsOpen());

    // While a row is open, the first tap only closes it, even on another row. The second tap opens
    // the mail.
    Tap(*row(2));
    Pass(500);
    EXPECT_FALSE(row(1)->IsOpen());
    EXPECT_EQ(FindWindow(kFuncMailDetail), nullptr);
    Tap(*row(2));
    EXPECT_NE(FindWindow(kFuncMailDetail), nullptr);
}

}  // namespace
