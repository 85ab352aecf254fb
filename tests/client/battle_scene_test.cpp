#include "tests/client/fight_on_screen.h"

namespace {

TEST_F(FightOnScreenTest, AFightIsShownToItsEnd) {
    ShowFight();
    for (int i = 0; i < 5; ++i) {
        EnterFighting(kOwnSide, 101 + i, 100 - 40 * i);
        EnterFighting(kEnemySide, 201 + i, 860 + 40 * i, i == 2);
    }
    for (int i = 0; i < 40; ++i) {
        KeepPicture(FormatText("fight%02d", i));
        Pass(400);
    }
    const std::vector<CDisplayNpc*> figures = scene->Figures();
    EXPECT_EQ(figures.size(), 10U);
    EXPECT_TRUE(std::any_of(figures.begin(), figures.end(), [](CDisplayNpc* figure) { return figure->IsDead(); }));
}

}  // namespace
