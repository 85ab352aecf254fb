/*
 * Calls the global functions that C++ offers to Lua and compares what they answer, as text, with
 * the player's data. Ask is the way in: it publishes the player's id, runs the expression and
 * fetches the result, so the calls go through the script engine as they would from a game script.
 * Object id 0 and item or hero 404 stand for things that do not exist.
 */
#include "common/battle/skill/effect.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/game_host.h"
#include "qo_lib/lua.h"
#include "tests/common/account_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

class GlobalFunctionsTest : public AccountTest {
protected:
    // The value of an expression as a text; "me" is the player's object id.
    std::string Ask(const std::string& expression) {
        GameScript()->Set("me", user->GetObjId());
        // The inner parentheses cut the result to exactly one value, so a function that returns
        // nothing reads as nil instead of making tostring fail. If the run fails, the answer of
        // the previous call is still there, hence the check.
        EXPECT_TRUE(GameScript()->RunString(("answer = tostring((" + expression + "))").c_str())) << expression;
        return GameScript()->Get("answer").ToText();
    }
    CGameNpc* HelpHero() const { return user->GetHeroes().GetHero(CHeroContainer::kHelpHeroIndex); }
};

TEST_F(GlobalFunctionsTest, EachCounterHasItsOwnFunctions) {
    SUserValues::Lottery& lottery = user->lottery;
    // The tuples hold references, so writing to a counter in the loop writes to the user's own
    // field.
    const std::tuple<std::string, std::string, int32_t&> counters[] = {
        {"GetLotterGoldCount", "SetLotteryGoldCount", lottery.gold.count},
        {"GetLotteryRmbCount", "SetLotteryRmbCount", lottery.diamond.count},
        {"GetLotterGoldCountTen", "SetLotteryGoldCountTen", lottery.gold.tenCount},
        {"GetLotterRmbCountTen", "SetLotteryRmbCountTen", lottery.diamond.tenCount},
        {"GetVipLotteryNum", "SetVipLotteryNum", lottery.vipDraws},
        {"GetWeekVipLotteryNum", "SetWeekVipLotteryNum", lottery.weekVipDraws},
        {"GetLotterGoldAllCount", "UpDataLotterGoldAllCount", lottery.gold.allTimeCount},
        {"GetLotterRmbAllCount", "UpDataLotterRmbAllCount", lottery.diamond.allTimeCount},
    };
    for (const auto& [get, set, counter] : counters) {
        // Starting at 6 gives 7 both for a function that stores its argument and for one that adds
        // one. The call with id 0 must not disturb it, and a getter for id 0 answers 0, which
        // makes the joined text 70.
        counter = 6;
        Ask(set + "(me, 7)");
        Ask(set + "(0, 8)");
        EXPECT_EQ(counter, 7) << set;
        EXPECT_EQ(Ask(get + "(me) .. " + get + "(0)"), "70") << get;
        // Back at 0, this counter cannot pass for the next one if a getter reads the wrong field.
        counter = 0;
    }
    lottery.gold.allTimeCount = 199'999'999;
    Ask("UpDataLotterGoldAllCount(me)");
    // Without a number the count moves on, and past 199,999,999 it starts again at 10,000 instead
    // of 0.
    EXPECT_EQ(lottery.gold.allTimeCount, 10'000);
}

TEST_F(GlobalFunctionsTest, Answers) {
    user->data.level = 12;
    user->data.diamonds = 34;
    user->GetBattle().SetBattleStar(101, 1);
    // Digits joined in one text are separate answers: 3200 is job 3 and place 2 for hero 102, then
    // 0 and 0 for the unknown one. ScriptAddItem answers 1 for no user, 2 for no such item and 0
    // otherwise, even for a negative count, which adds nothing.
    const std::pair<const char*, std::string> cases[] = {
        {"Lan('no such key') .. Lan()", "no such key"},
        {"Log()", "nil"},
        {"Prob(1) and not Prob(0)", "true"},
        {"GetUserLevel(me)", "12"},
        {"GetUserDiamond(me)", "34"},
        {"GetUserVipLv(me)", std::to_string(user->GetVipLevel())},
        {"isFinishBattle(me, 101) and not isFinishBattle(me, 102) and not isFinishBattle(0, 101)", "true"},
        {"GetNpcDefaultStart(404)", "1"},
        {"GetHeroToItemID(101) .. ' ' .. GetHeroToItemID(404)", "3101 0"},
        {"GetNpcJob(102) .. GetNpcPlace(102) .. GetNpcJob(404) .. GetNpcPlace(404)", "3200"},
        {"GetHeroes()[1] .. GetItemUse(2006) .. GetItemUse(404)", "101AddMoney(5000);"},
        {"ScriptAddItem(0, 4001, 1) .. ScriptAddItem(me, 404, 1)", "12"},
        {"ScriptAddItem(me, 4001, 3) .. ScriptAddItem(me, 4002, -5)", "00"},
    };
    for (const auto& [expression, answer] : cases) EXPECT_EQ(Ask(expression), answer) << expression;
    EXPECT_EQ(user->GetBags().GetItemCount(4001), 3);
    EXPECT_EQ(user->GetBags().GetItemCount(4002), 0);

    LogCapture log;
    const std::string level = Ask("GetUserVipLv(0)");
    EXPECT_NE(log.Text().find("ObjId Error"), std::string::npos);
    // An unknown user is logged and still gets VIP level 1, not 0.
    EXPECT_EQ(level, "1");
}

TEST_F(GlobalFunctionsTest, AHeroIsLentOnce) {
    EXPECT_EQ(Ask("ScriptAddHelpHero(me, 8192) .. ScriptAddHelpHero(me, -1) .. ScriptRemoveHelpHero(me)"), "000");
    // The numbers after the hero are level, colour, star and stage. Hero 102 is refused while 101
    // is still lent.
    EXPECT_EQ(Ask("ScriptAddHelpHero(me, 101, 20, 3, 4, 55) .. ScriptAddHelpHero(me, 102, 1, 1, 1, 1)"), "10");
    ASSERT_TRUE(HelpHero());
    const SCreData& data = HelpHero()->data;
    EXPECT_EQ(std::vector<int>({data.level, data.colorLevel, data.starLevel}), std::vector({20, 3, 4}));
    EXPECT_EQ(HelpHero()->GetObjId(), 999u);
    EXPECT_EQ(user->GetHeroes().help.stage, 55u);

    // Removal answers 2. Hero 101 stays on record as lent and is refused from then on, while 102
    // is still free to come.
    EXPECT_EQ(Ask("ScriptRemoveHelpHero(me) .. ScriptAddHelpHero(me, 101, 1, 1, 1, 1)"), "20");
    EXPECT_FALSE(HelpHero());
    EXPECT_EQ(Ask("ScriptAddHelpHero(me, 102, 1, 1, 1, 1)"), "1");
    EXPECT_TRUE(HelpHero());
}

TEST_F(GlobalFunctionsTest, OnlyTheLivingGetAnEffect) {
    for (const bool dead : {false, true}) {
        CGameNpc* npc = HeroSystem_Shared()->CreateNpc(101);
        npc->SetDead(dead);
        Ask("AddEffect(" + std::to_string(npc->GetObjId()) + ", 1)");
        EXPECT_EQ(npc->Effects().FindEffect(1) == nullptr, dead);
    }
}

}  // namespace
