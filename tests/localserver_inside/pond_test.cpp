/*
 * Opens shells and resets the row of them through requests, then compares the pond and the purse
 * with the shell data and the VIP table. The tests set the purse, the level and the current shell
 * directly, so each refusal has a known cause.
 */
#include "common/protocol/pond.h"

#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/systems/pond/pond_system.h"
#include "common/systems/pond/user_pond.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

class PondServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        m_visit = Enter();
        User().data.level = 60;
        User().data.money = User().data.diamonds = 1'000'000;
    }

    static CGameUser& User() { return *Probe::Annika().user; }
    static CUserPond& Pond() { return User().GetPond(); }

private:
    Visit m_visit;
};

TEST_F(PondServerTest, EachShellIsPaidForAndTheNextOneComesAfterFewMisses) {
    SShellData shell;
    // Here before is the shell that is about to be opened, and misses counts the openings in a row
    // that did not lead on to another.
    for (int opened = 0, misses = 0, before = 1; opened < 200; ++opened, before = Pond().shellIndex) {
        ASSERT_TRUE(CUserPond::GetCurShellData(before, shell));
        // The two currencies are added up, so the check holds whichever of them the shell costs.
        const int purse = User().data.money + User().data.diamonds;
        Ask(c2s_pond::kOpenShell);
        ASSERT_EQ(User().data.money + User().data.diamonds, purse - shell.price);
        misses = Pond().shellIndex == before ? misses + 1 : 0;
        ASSERT_LE(misses, shell.lostMax) << before;
        // The modulo leads from the last shell back to the first: kShells % kShells + 1 is 1.
        ASSERT_TRUE(misses > 0 || Pond().shellIndex == before % CUserPond::kShells + 1);
    }
    EXPECT_EQ(Pond().dayCount, 200);
    EXPECT_EQ(Pond().gotItems.size(), CUserPond::kMaxGotItems);

    const int opened = Pond().dayCount;
    // First only the purse is lacking, then only the level.
    User().data.money = User().data.diamonds = 0;
    Ask(c2s_pond::kOpenShell);
    User().data.money = User().data.diamonds = 1'000'000;
    User().data.level = 1;
    Ask(c2s_pond::kOpenShell);
    EXPECT_EQ(Pond().dayCount, opened);
}

TEST_F(PondServerTest, AResetIsBoughtWhenNoneIsLeft) {
    const SVipInfo& vip = *User().GetVipInfo();
    Ask(c2s_pond::kReset);  // the first shell is the next one already
    Ask(c2s_pond::kBuyReset);
    EXPECT_EQ(Pond().resets, 0);
    EXPECT_EQ(Pond().purchases, 0);

    // One request more than the VIP level allows; the last is refused and leaves the shell at 3.
    for (int i = 0; i <= vip.pondReset; ++i) {
        Pond().shellIndex = 3;
        Ask(c2s_pond::kReset);
    }
    EXPECT_EQ(Pond().resets, vip.pondReset);
    EXPECT_EQ(Pond().shellIndex, 3);

    // The second purchase in each round is refused, as one reset is still in hand. With two prices
    // there are three rounds and six requests, but only two purchases.
    for (size_t bought = 0; bought <= vip.pondBuy.size(); ++bought) {
        for (int i = 0; i < 2; ++i) Ask(c2s_pond::kBuyReset);
        Ask(c2s_pond::kReset);
        Pond().shellIndex = 2;
    }
    int spent = 0;
    for (const int price : vip.pondBuy) spent += price;
    EXPECT_EQ(Pond().purchases, vip.pondBuy.size());
    EXPECT_EQ(User().data.diamonds, 1'000'000 - spent);
}

}  // namespace
}  // namespace localserver
