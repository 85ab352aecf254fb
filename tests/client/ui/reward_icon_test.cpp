/*
 * Puts one reward of each sort into a grid, on every design size and in both languages, and
 * compares each cell with the reward it was made from. It then presses each icon and reads the tip
 * that opens. Afterwards a row of codes that stand for no reward must yield nothing at all.
 */
#include "client/ui/kit/reward_icon.h"

#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/card.h"
#include "engine/pictures/sheets.h"
#include "tests/client/online_test.h"

using namespace engine;

namespace {

class RewardIconTest : public OnlineTest, public testing::WithParamInterface<bool> {};

TEST_P(RewardIconTest, EveryKindOfCodeHasItsIconNameAndTipAndAnUnknownOneNothing) {
    if (GetParam()) UseChinese();
    ASSERT_TRUE(EnterGame());
    const SReward rewards[] = {
        {kRewardDiamonds, 50},
        {kRewardGold, 1250000},
        {kRewardExp, 300},
        {kRewardStamina, 60},
        {kRewardVipPoints, 10},
        {1009, 1},
        {2002, 12},
        {3105, 5},
        {4101, 3},
        {HeroRewardCode(107), 1},
    };
    const Ref<Widget> sample = create<Widget>();
    sample->SetSize({170, 150});
    const auto fill = [&rewards](CWidgets& cell, int index) {
        // The icon is centred at (85, 90) of the 170 by 150 cell. The test presses that same point
        // further down, so the two positions have to change together.
        cell.Root()->Add(CreateRewardIcon(rewards[index]), At(85, 90));
        FitWidth(cell.Root()->Put<Text>(At(85, 28), RewardName(rewards[index].code), TextStyle(20)), 160);
    };

    for (const Size screen : kDesignSizes) {
        UseScreen(screen);
        GameStage().EnterStage();
        Frame();
        auto& card = RunningScene()->Put<Node>(At(ScreenMiddle().x, screen.height - 70).Anchor(kTop).Z(500));
        MakeCard(card, {890, 330});
        auto& grid = card.Put<CGridList>(At(card.Middle()).Anchor(kMiddle), Size{850, 300}, sample, fill);
        grid.Refill(std::size(rewards));

        for (int index = 0; index < static_cast<int>(std::size(rewards)); ++index) {
            const auto [code, count] = rewards[index];
            EXPECT_EQ(CreateRewardIcon(rewards[index])->GetSize(), (Size{88, 88})) << code;
            // A count of 1 must stay unwritten, so the text is expected for 50 or 12 but not for
            // the hero.
            EXPECT_EQ(FindShownText(*grid.CellAt(index), FormatText("%'d", count)) != nullptr, count > 1) << code;
            // Both the name of the picture and its frame must exist for a currency, and the pair
            // must fail for items and heroes.
            EXPECT_EQ(CurrencyPicture(code) && FindFrame(CurrencyPicture(code)), code <= kRewardVipPoints) << code;

            const Vec2 icon = grid.CellAt(index)->ToWorld({85, 90});
            Pass(325);
            host.Press(icon);
            // A tip is the newest child of the scene. If none had opened, the last child could be
            // the card itself, hence the comparison with it.
            const Ref<Node> tip = RunningScene()->Children().back();
            EXPECT_TRUE(tip != &card && FindShownText(*tip, RewardName(code))) << code;
            // A text that still contains UI_ would be a key without its translation.
            for (const SShownText& shown : ShownTexts(*tip)) EXPECT_EQ(shown.text.find("UI_"), std::string::npos);
            KeepPicture(FormatText("reward-%d-%s", code, GetParam() ? "zh" : "en"));
            host.Lift(icon);
        }
    }

    for (const int32_t code : {INT32_MIN, -1, 0, 6, 9999, 10000, 10001, HeroRewardCode(999), INT32_MAX}) {
        EXPECT_FALSE(CreateRewardIcon({code, 2}) || CreateRewardTip(code) || CurrencyPicture(code)) << code;
        EXPECT_EQ(RewardName(code), "");
    }
}

INSTANTIATE_TEST_SUITE_P(Chinese, RewardIconTest, testing::Bool());

}  // namespace
