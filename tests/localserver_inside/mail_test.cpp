/*
 * Checks how rewards travel by mail when the role is away or its bag is full. Post puts a mail up
 * for a role, a fresh Enter() brings the mailbox to the client, where NextBox reads it, and kTake
 * moves into the bag as much as fits. Grant takes the other way in: what the bag refuses becomes a
 * mail. The tests lean on a bag that holds one stack of an item, so amounts are reckoned from
 * maxCount.
 */
#include "localserver/game/mail.h"

#include <algorithm>

#include "common/model/item/bags.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/protocol/item.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

class MailTest : public ProbeTest {
protected:
    // The client has the mails as its third system.
    MailTest() {
        // Both files are written in the constructor, so they are in place before SetUp runs. The
        // mail table has only its heading, so it adds no mails of its own.
        std::ostringstream systems;
        systems << std::ifstream(clientIni).rdbuf() << "CThird = mail\n";
        folder.Write("client_game.ini", systems.str());
        folder.Write("server_mails.csv", "ID,title,content,rewards\n");
    }

    static Mail& TheMail() { return Probe::running->GetRealm().features.Get<Mail>(); }

    static SUserMail NextBox(Peer& peer) {
        // The 3 matches the place that the constructor gives the mails in the client's list; if
        // one changes, the other must too.
        const std::string head = Bytes(kGameSystemMessage, int16_t{3}, s2c_mail::kBox);
        // Messages of other kinds are skipped. If an empty one ends the search, min() keeps substr
        // within the string, Reads gets nothing to read, and the expectation fails instead of an
        // exception being thrown.
        std::string bytes;
        do bytes = peer.Next();
        while (!bytes.empty() && bytes.substr(0, head.size()) != head);
        SUserMail box;
        EXPECT_TRUE(Reads(bytes.substr(std::min(head.size(), bytes.size())), FORM(box.Serialize)));
        return box;
    }
};

TEST_F(MailTest, WaitsForAnAbsentRoleInAsManyMailsAsItNeeds) {
    Enter();
    const uint64_t roleId = Probe::Annika().roleId;
    servers.Dismiss("Annika", "");
    Tick();
    const SCallHero hero = *HeroSystem_Shared()->FindCallHero(110);
    const int stack = ItemSystem_Shared()->GetItemBaseClass(hero.soulId)->maxCount;
    const int stone = static_cast<int>(hero.soulId);
    TheMail().Post(roleId,
                   {"Prize", "Well done.", {{kRewardGold, 5}, {stone, 4 * stack + 1}, {HeroRewardCode(110), 1}}});

    clock.Pass(90ull * 24 * 3600'000);
    ASSERT_TRUE(Start());
    SUserMail box = NextBox(*Enter().peer);
    const auto isAnother = [](const SMail& mail) { return mail.title != "Prize"; };  // an event has ended meanwhile
    box.mails.erase(std::remove_if(box.mails.begin(), box.mails.end(), isAnother), box.mails.end());
    ASSERT_EQ(box.mails.size(), 2u);
    // The stones make five items, four full stacks and a single one. The first mail takes the gold
    // and the four stacks; the single stone moves on to the second, together with the hero, who
    // travels as soulCount stones.
    EXPECT_EQ(box.mails[0].accessory.amounts[kMailGold], 5u);
    EXPECT_EQ(box.mails[0].accessory.items.size(), 4u);
    ASSERT_EQ(box.mails[1].accessory.items.size(), 2u);
    EXPECT_EQ(box.mails[1].accessory.items[0]->count, 1);
    EXPECT_EQ(box.mails[1].accessory.items[1]->count, hero.soulCount);
    // Ninety days of waiting haven't used up the time the player has for the mail.
    EXPECT_GT(box.mails[0].limitTime, TestClock::Seconds());
}

TEST_F(MailTest, MoreThanABagHoldsIsTakenBitByBit) {
    Enter();
    const uint32_t stone = HeroSystem_Shared()->FindCallHero(110)->soulId;
    const int stack = ItemSystem_Shared()->GetItemBaseClass(stone)->maxCount;
    TheMail().Post(Probe::Annika().roleId,
                   {"Prize", "Well done.", {{kRewardGold, 5}, {static_cast<int>(stone), 2 * stack + 5}}});
    const uint64_t mailId = NextBox(*Enter().peer).mails.at(0).id;
    CBagMgr& bag = Probe::Annika().user->GetBags();
    const int money = Probe::Annika().user->data.money;
    std::vector<int> taken;
    for (const int spent : {0, 0, 10, stack, stack}) {
        // The count is capped because the last round asks for a whole stack when only stack - 5
        // are left in the bag.
        if (spent) bag.SubItemCount(stone, std::min(spent, bag.GetItemCount(stone)), kItemLogNone);
        const int before = bag.GetItemCount(stone);
        Ask(c2s_mail::kTake, SMailTake{mailId});
        taken.push_back(bag.GetItemCount(stone) - before);
    }
    // The mail holds 2 * stack + 5. The first take fills the bag, the second finds no room, and
    // the third refills the 10 spent. That leaves stack - 5 for the fourth and nothing for the
    // fifth. The gold is paid once in all five rounds.
    EXPECT_EQ(taken, (std::vector<int>{stack, 0, 10, stack - 5, 0}));
    EXPECT_EQ(Probe::Annika().user->data.money, money + 5);
}

TEST_F(MailTest, TakesWhatABagRefuses) {
    Enter();
    const int stone = static_cast<int>(HeroSystem_Shared()->FindCallHero(110)->soulId);
    const int stack = ItemSystem_Shared()->GetItemBaseClass(static_cast<uint32_t>(stone))->maxCount;
    // The list is empty although the 7 don't fit: they count as given, because the mails take
    // them.
    EXPECT_TRUE(Grant(Probe::Annika(), {{stone, stack}, {stone, 7}}).empty());
    EXPECT_EQ(Probe::Annika().user->GetBags().GetItemCount(static_cast<uint32_t>(stone)), stack);
    const SUserMail box = NextBox(*Enter().peer);
    ASSERT_EQ(box.mails.size(), 1u);
    EXPECT_EQ(box.mails[0].accessory.items.at(0)->count, 7);
}

TEST_F(MailTest, ASurplusJoinsTheFormerOnesUpToAStack) {
    Enter();
    const int stone = static_cast<int>(HeroSystem_Shared()->FindCallHero(110)->soulId);
    const int stack = ItemSystem_Shared()->GetItemBaseClass(static_cast<uint32_t>(stone))->maxCount;
    const auto give = [stone](int count) { EXPECT_TRUE(Grant(Probe::Annika(), {{stone, count}}).empty()); };
    // The first fills the bag. The next three gather in one mail: stack - 7, then stack - 2, then
    // stack - 1. The last 2 would go beyond a stack, so they aren't split but begin a second mail.
    for (const int count : {stack, stack - 7, 5, 1, 2}) give(count);

    const auto counts = [&] {
        std::multiset<int> found;
        for (const SMail& mail : NextBox(*Enter().peer).mails) {
            for (const auto& item : mail.accessory.items) found.insert(item->count);
        }
        return found;
    };
    EXPECT_EQ(counts(), (std::multiset<int>{2, stack - 1}));

    // Also while the mailbox is full, and before all other waiting mails.
    for (size_t i = 0; i < 2 * SUserMail::kMaxMails; ++i) TheMail().Post(Probe::Annika().roleId, {"Other", "Text", {}});
    for (int i = 0; i < 5; ++i) give(10);
    for (int part = 0; part < 2; ++part) {  // the first message holds only half a mailbox
        for (const SMail& mail : NextBox(*Enter().peer).mails) {
            // Only the "Other" mails go. They carry no items, so counts() passes over those that
            // are still waiting.
            if (mail.title == "Other") Ask(c2s_mail::kDelete, mail.id);
        }
    }
    // The five tens join the mail that held 2, which makes 52; the other one has room for a single
    // stone and stays as it is.
    EXPECT_EQ(counts(), (std::multiset<int>{52, stack - 1}));
}

TEST_F(MailTest, AGatheredSurplusIsTakenAsFarAsThereIsRoom) {
    Enter();
    const uint32_t stone = HeroSystem_Shared()->FindCallHero(110)->soulId;
    const int stack = ItemSystem_Shared()->GetItemBaseClass(stone)->maxCount;
    for (const int count : {stack, 10, 10}) {
        EXPECT_TRUE(Grant(Probe::Annika(), {{static_cast<int>(stone), count}}).empty());
    }
    const uint64_t mailId = NextBox(*Enter().peer).mails.at(0).id;
    CBagMgr& bag = Probe::Annika().user->GetBags();
    // The mail has gathered 20. The first round frees 12 places and fills them, which leaves 8;
    // the second frees 12 again, gets the 8 and ends 4 short of a stack.
    for (const int held : {stack, stack - 4}) {
        bag.SubItemCount(stone, 12, kItemLogNone);
        Ask(c2s_mail::kTake, SMailTake{mailId});
        EXPECT_EQ(bag.GetItemCount(stone), held);
    }
}

TEST_F(MailTest, TakesWhatIsInAParcelThatIsOpenedWithAFullBag) {
    constexpr int kParcel = 2201;  // it holds ten tickets, and other things
    constexpr int kTicket = 2101;
    Enter();
    CBagMgr& bag = Probe::Annika().user->GetBags();
    const int stack = ItemSystem_Shared()->GetItemBaseClass(kTicket)->maxCount;
    // The tickets are topped up to exactly one stack, whatever the role owned before, so that none
    // of the parcel's ten finds room.
    ASSERT_TRUE(Grant(Probe::Annika(), {{kParcel, 1}, {kTicket, stack - bag.GetItemCount(kTicket)}}).empty());
    int grid = 0;
    ASSERT_TRUE(bag.GetItemWithIndex(kParcel, &grid));
    const int dust = bag.GetItemCount(4002);
    Ask(c2s_item::kUse, SItemUse{kParcel, grid, 1});
    // One full stack doesn't hold up the rest of the parcel: the dust goes into the bag, and only
    // the tickets are mailed.
    EXPECT_EQ(bag.GetItemCount(4002), dust + 2);
    const SUserMail box = NextBox(*Enter().peer);
    ASSERT_EQ(box.mails.size(), 1u);
    EXPECT_EQ(box.mails[0].accessory.items.at(0)->count, 10);
}

}  // namespace
}  // namespace localserver
