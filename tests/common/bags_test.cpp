/*
 * Checks items and the bags that hold them: their network and storage forms, the table rows that
 * must be refused, and how stacks fill, shrink, move and count. Make creates an item and Give puts
 * one into the user's bag. BagWatcher writes the bag's events into a short text, so that a test
 * can compare which events came, for which grid and in what order.
 */
#include <functional>

#include "common/world/events.h"
#include "qo_lib/dict.h"
#include "tests/common/item_fixture.h"
#include "tests/common/packet_bytes.h"

using qo_lib::QoPacket;

namespace {

using BagsTest = ItemRulesTest;
using ItemTest = ItemRulesTest;

// Signs stand for events: ! before an add, + after it, = for an update, ? before a removal and -
// after it, all but the first followed by the grid. Replacing the item on grid 1 by another kind
// thus reads ?1-1!+1.
struct BagWatcher : qo_lib::QoObject {
    BagWatcher() {
        Listen(EVENT_ITEM_BAGITEM_BEFORE_ADD, this, &BagWatcher::BeforeAdd);
        Listen(EVENT_ITEM_BAGITEM_AFTER_ADD, this, &BagWatcher::Note<'+'>);
        Listen(EVENT_ITEM_BAGITEM_UPDATE, this, &BagWatcher::Note<'='>);
        Listen(EVENT_ITEM_BAGITEM_BEFORE_REMOVE, this, &BagWatcher::Note<'?'>);
        Listen(EVENT_ITEM_BAGITEM_AFTER_REMOVE, this, &BagWatcher::Note<'-'>);
    }
    void BeforeAdd() {
        heard += '!';
        // Emptied before it is called: the action gives an item itself, which sends this event
        // again and would otherwise call it without end.
        if (meddle) std::exchange(meddle, nullptr)();
    }
    template <char kSign>
    void Note(CGameUser*, int grid) {
        heard += kSign + std::to_string(grid);
    }
    // Clears the text as well, so each comparison covers just the events since the previous one.
    std::string Take() { return std::exchange(heard, ""); }

    std::string heard;
    std::function<void()> meddle;
};

TEST_F(ItemTest, NetworkFormLeavesOutWhatIsZero) {
    const auto sword = Make(kSword);
    sword->objId = 9;
    sword->equip->exp = 0x0102;
    QoPacket packet = PacketOf([&](QoPacket& out) { sword->Serialize(out); });
    // The length is spelled out because the text holds zero bytes and would otherwise end at the
    // first.
    EXPECT_EQ(BytesOf(packet), std::string("\0\x1e\0\0\0\1\0\0\0\x09\0\0\0\1\1\1\2", 17));
    const auto read = items->CreateItemFromMemPacket(packet);
    EXPECT_EQ(read->equip->level, 1);
    EXPECT_EQ(read->equip->exp, 0x0102);
    // The network form does not carry the database id, so the copy has none.
    EXPECT_EQ(read->dbId, 0u);

    // With count and object id at zero, the form shrinks from 17 bytes to 6.
    const auto helm = Make(kHelm, 0);
    helm->objId = 0;
    EXPECT_EQ(BytesOf(PacketOf([&](QoPacket& out) { helm->Serialize(out); })), std::string("\0\0\0\0\0\2", 6));
}

TEST_F(ItemTest, StorageFormKeepsTheDatabaseIdAndRefusesOtherVersions) {
    const auto ore = Make(kOre, 12);
    QoPacket packet = PacketOf([&](QoPacket& out) { ore->SerializeDatabase(out); });
    const auto read = items->CreateItemFromMemPacketDatabase(packet);
    EXPECT_EQ(read->dbId, ore->dbId);
    EXPECT_EQ(read->count, 12);
    // Reading from storage keeps the database id but hands out a new object id, while copying an
    // existing item gives a new database id.
    EXPECT_GT(read->objId, ore->objId);
    EXPECT_NE(items->CreateItemFromExist(*ore)->dbId, ore->dbId);

    // The version comes first in the storage form. Another value must yield no item and also put
    // the packet into its error state, so that whoever reads on can tell.
    packet.GetData()[0] = 2;
    packet.BeginRead();
    EXPECT_FALSE(items->CreateItemFromMemPacketDatabase(packet));
    EXPECT_TRUE(packet.IsError());
}

TEST_F(ItemTest, UnsoundRowsFailTheirTable) {
    // The table is taken by value, so each text is loaded into a fresh one and no row is left from
    // the case before.
    const auto loads = [](auto table, const std::string& text) { return table.LoadById("+" + text); };
    for (const char* text : {"ID\n65535\n", "ID,m_vecCostType\n1,0;1\n", "ID,m_bCanSmithing\n1,1\n",
                             "ID,m_bCountable,m_MaxCount\n1,1,3\n", "ID,m_bCountable,m_InitCount,m_MaxCount\n1,1,5,3\n",
                             "ID,otherSource,otherSourceIcon\n1,1,a\n", "ID,equipHeroId\n1,101\n"}) {
        EXPECT_FALSE(loads(CGameResTableItem(), text)) << text;
    }
    // One below the id that was refused above, which marks the border from both sides.
    EXPECT_TRUE(loads(CGameResTableItem(), "ID\n65534\n"));
    for (const std::string row : {"1,1,2;3,1;1\n", "1,0,2;3,1\n", "1,0,,\n"}) {
        EXPECT_FALSE(loads(CGameResTableSynthesis(), "ID,type,itemIDs,itemCount\n" + row)) << row;
    }
    EXPECT_FALSE(loads(CGameResHeroAdvanced(), "ID,equipIds\n1,1;2;3;4;5\n"));
    EXPECT_TRUE(loads(CGameResEvolution(), "ID,vecGold,vecSoul\n1,1;1;1;1,1;1;1;1\n"));
    EXPECT_FALSE(loads(CGameResEvolution(), "ID,vecGold,vecSoul\n1,1;1;1,1;1;1\n"));
    EXPECT_EQ(items->GetItemBaseClass(kPotion)->releaseValues, (std::map<int, int>{{1, 20}}));
}

TEST_F(BagsTest, StacksMergeUpToTheirLimitAndEveryChangeIsTold) {
    BagWatcher watcher;
    Give(kSword);
    Give(kPotion, 8);
    Give(kSword);
    EXPECT_EQ(watcher.Take(), "!+0!+1!+2");
    // A stack holds 10 potions: next to the 8 already there 2 fit and 3 do not.
    EXPECT_TRUE(Bag().CheckAddItem(kPotion, 2));
    EXPECT_FALSE(Bag().CheckAddItem(kPotion, 3));
    EXPECT_TRUE(Bag().CheckCanAddItem());

    // 8 + 5 is cut to 10. The potions go to their old grid, so this is told as an update and no
    // new grid is used.
    Give(kPotion, 5);
    EXPECT_EQ(watcher.Take(), "!=1");
    EXPECT_EQ(Bag().GetItemCount(kPotion), 10);
    EXPECT_FALSE(Bag().CheckCanAddItem());

    // Asking for more than there is takes nothing and sends nothing: the text below begins with
    // the update for the 4 potions. The swords are then collected from two grids.
    EXPECT_FALSE(Bag().SubItemCount(kPotion, 11, kItemLogNone));
    EXPECT_TRUE(Bag().SubItemCount(kPotion, 4, kItemLogNone));
    EXPECT_TRUE(Bag().SubItemCount(kSword, 2, kItemLogNone));
    EXPECT_EQ(watcher.Take(), "=1?0-0?2-2");

    // The same kind on the same grid is a mere update, another kind is a removal followed by an
    // add. kGridCount is one past the last grid and is refused without an event.
    EXPECT_TRUE(Bag().ReplaceItem(Make(kPotion, 3), 1, kItemLogNone));
    EXPECT_TRUE(Bag().ReplaceItem(Make(kOre, 3), 1, kItemLogNone));
    EXPECT_FALSE(Bag().ReplaceItem(Make(kOre), CBag::kGridCount, kItemLogNone));
    EXPECT_TRUE(Bag().SubItemCount(kOre, 3, kItemLogNone));
    EXPECT_EQ(watcher.Take(), "=1?1-1!+1?1-1");
    EXPECT_EQ(Bag().GetBagSize(), 0);
}

TEST_F(BagsTest, AListenerMayTakeTheGridThatWasFound) {
    BagWatcher watcher;
    // Gives the ore from inside the event sent before the potions are added. If the add went on
    // with a grid found earlier, one of the two would overwrite the other.
    watcher.meddle = [&] { Give(kOre, 4); };
    Give(kPotion, 2);
    EXPECT_EQ(Bag().GetItemCount(kOre), 4);
    EXPECT_EQ(Bag().GetItemCount(kPotion), 2);
}

TEST_F(BagsTest, PagesCountTheirItems) {
    for (const uint32_t itemId : {kSword, kSword, kPotion, kOre, kSoul, kChip, kRelic}) Give(itemId);
    // Seven items give counts that add up to 12, so an item can count for more than one page.
    const int expected[] = {1, 2, 1, 1, 5, 0, 1, 1, 0};
    for (int page = 0; page <= kBagTypeCount; ++page) {
        EXPECT_EQ(Bag().GetEBTItemCount(static_cast<EITEM_BAG_TYPE>(page)), expected[page]) << page;
    }
}

TEST_F(BagsTest, AFullBagLeavesTheItemWithItsOwnerAndSurvivesBothForms) {
    // Starts at grid 1 and leaves grid 0 free; the ore below takes it and makes the bag full.
    for (int grid = 1; grid < CBag::kGridCount; ++grid) Bag().PushItem(Make(kSword), grid, kItemLogNone);
    auto sword = Make(kSword);
    EXPECT_TRUE(Bag().CheckAddItem(*sword));
    EXPECT_FALSE(Bag().CheckAddItem(kSword, 1));
    Give(kOre, 3);
    // The move merely offers the item. A refused add must leave the pointer filled, so the caller
    // still owns the sword and can put it elsewhere.
    EXPECT_FALSE(Bag().AddItem(std::move(sword), kItemLogNone));
    EXPECT_TRUE(sword);

    CBagMgr& other = World()->CreateUser()->GetBags();
    qo_lib::QoDict record;
    ASSERT_TRUE(Bag().SaveBag(record));
    ASSERT_TRUE(other.LoadBag(record));
    EXPECT_EQ(other.GetItemCount(kSword), CBag::kGridCount - 1);

    QoPacket packet = PacketOf([&](QoPacket& out) { Bag().Serialize(out); });
    ASSERT_TRUE(other.Serialize(packet));
    // The network form carries object ids, so both bags now show the same ones.
    EXPECT_EQ(other.GetItemWithGrid(7)->objId, Bag().GetItemWithGrid(7)->objId);

    // Loading an empty record succeeds and leaves the bag as full as it was.
    record.Clear();
    EXPECT_TRUE(other.LoadBag(record));
    EXPECT_EQ(other.GetBagSize(), CBag::kGridCount);

    QoPacket cut;
    cut.BeginRead(packet.GetData(), 25);  // within the second item
    // A packet that is cut short fails but does not restore the old content: the full bag is left
    // with the one item that was read whole.
    EXPECT_FALSE(other.Serialize(cut));
    EXPECT_EQ(other.GetBagSize(), 1);
}

}  // namespace
