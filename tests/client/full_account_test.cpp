#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "tests/client/online_test.h"

namespace {

using localserver::Gift;

constexpr uint32_t kFirstCopy = 20000;
constexpr int kHeroes = CHeroContainer::kMaxHeroes;
constexpr int kItems = CBag::kGridCount;

// A player with all the heroes and items that there is room for.
class FullAccountTest : public OnlineTest {
protected:
    void SetUp() override {
        OnlineTest::SetUp();
        AddCopies("npc.csv", kHeroes);
        AddCopies("itemtalbe.csv", kItems);
        AddCopies("equiptable.csv", kItems);

        std::string ini = "[role]\nstamina = 1\n[heroes]\n";
        for (int i = 0; i < kHeroes; ++i) ini += std::to_string(kFirstCopy + i) + " = 1\n";
        ini += "[items]\n";
        for (int i = 0; i < kItems; ++i) ini += std::to_string(kFirstCopy + i) + " = 7\n";
        serverFolder.Write("new_role.ini", ini);
        ASSERT_TRUE(RestartServers() && servers.AddRole(kAccount, 1, kRole) && RestartServers());
    }

    static void ExpectEverything() {
        EXPECT_EQ(GetUser()->GetHeroes().GetHeroCount(), kHeroes);
        EXPECT_EQ(GetUser()->GetBags().GetBagSize(), kItems);
    }

private:
    // Of the first row, under new ids and at both ends.
    void AddCopies(const std::string& table, int count) {
        std::string text = engine::ReadFile(table).value();
        const size_t afterId = text.find(',', text.find('\n'));
        const std::string row = text.substr(afterId, text.find('\n', afterId) + 1 - afterId);
        for (int i = 0; i < count; ++i) text += std::to_string(kFirstCopy + i) + row;
        WriteFile(table, text);
        serverFolder.Write(table, text);
    }
};

TEST_F(FullAccountTest, ComesWholeThroughTheStoreTheEntryAndAReconnect) {
    ASSERT_TRUE(EnterGame());
    ExpectEverything();

    // Each gift sends the whole user: together far more than a connection takes at once.
    ASSERT_TRUE(DropConnection());
    for (int gift = 0; gift < 16; ++gift) ASSERT_TRUE(servers.Give(kRole, Gift::kItem, 1, kFirstCopy));
    ASSERT_TRUE(AwaitReconnect());
    EXPECT_TRUE(Await([] { return GetUser()->GetBags().GetItemCount(kFirstCopy) == 23; }));
    ExpectEverything();

    // With all heroes in smithed equipment, the player still fits into one frame.
    for (CGameNpc* hero : GetUser()->GetHeroes().Heroes()) {
        for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
            std::unique_ptr<CItemInstance> item = ItemSystem_Shared()->CreateItem(kFirstCopy);
            item->equip->level = item->equip->exp = 1;
            ASSERT_TRUE(hero->Equipment().setEquip(std::move(item), slot, false));
        }
    }
    Packet().BeginWrite();
    GetUser()->Serialize(Packet(), CGameUser::kFullForm);
    EXPECT_LT(Packet().GetDataSize(), qo_lib::QoPacket::kMaxBinaryLength - 100);
}

}  // namespace
