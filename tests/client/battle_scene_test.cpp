/*
 * Plays fights on a displayed battle scene and compares what the screen shows with what the battle
 * logic has already decided. A fight starts with ShowFight; fighters then enter by side, id and x
 * position, act through their CGameNpc, and Pass lets milliseconds go by. FigureOf leads from such
 * a fighter to the CDisplayNpc that stands for it, so a test can catch the moments at which the
 * display deliberately lags behind the logic. Clocks and time scale belong to the application
 * rather than to the scene, so some tests also check what a fight leaves behind.
 */
#include <algorithm>

#include "client/scene/battle/damage_numbers.h"
#include "client/scene/battle/held_events.h"
#include "common/battle/ai/ai_object.h"
#include "common/battle/skill/missile.h"
#include "common/data/map_table.h"
#include "common/data/script_config.h"
#include "common/expr/damage_data.h"
#include "engine/pictures/sheets.h"
#include "engine/tree/clock.h"
#include "tests/client/fight_on_screen.h"

using engine::Color;
using engine::kWhite;
using engine::TimeScale;
using engine::Vec2;

namespace {

TEST_F(FightOnScreenTest, ABlowShowsItsDamageAndItsDeathWhenItLands) {
    ShowFight();
    CGameNpc* hero = Enter(kOwnSide, 101, 400);
    CGameNpc* foe = Enter(kEnemySide, 201, 480);
    Pass(500);
    // The end of a pose that came before has nothing to do with the blow.
    FigureOf(hero).PlayPose("magic1", false, 1);
    // One hit point is left, so the next strike is deadly whatever its size. This direct damage
    // must bring no number of its own, or the count of zero below would fail.
    int32_t damage = foe->data.hp - 1;
    foe->ReceiveDamage(damage, hero, 0);
    Pass(50);

    ASSERT_TRUE(Use(*hero, hero->Skills().GetDefaultSkill(), *foe));
    Pass(150);
    // After 150 ms the logic has killed the foe, but the figure still stands; number and fall
    // appear together by 400 ms, when the blow is seen to land.
    EXPECT_TRUE(foe->IsDead());
    EXPECT_EQ(CountNumbers(), 0U);
    EXPECT_FALSE(FigureOf(foe).IsDead());
    Pass(250);
    EXPECT_EQ(CountNumbers(), 1U);
    EXPECT_TRUE(FigureOf(foe).IsDead());
    Pass(1600);
    EXPECT_EQ(CountNumbers(), 0U);
}

TEST_F(FightOnScreenTest, ADeathThatNoBlowShowsWaitsHalfASecond) {
    ShowFight();
    CGameNpc* hero = Enter(kOwnSide, 101, 400);
    CGameNpc* foe = Enter(kEnemySide, 201, 480);
    Pass(100);
    foe->Die(hero, 0);
    Pass(500);
    EXPECT_FALSE(FigureOf(foe).IsDead());
    Pass(50);
    EXPECT_TRUE(FigureOf(foe).IsDead());
    // A figure shown as dead refuses any other pose until the revival takes the death back.
    EXPECT_FALSE(FigureOf(foe).PlayPose("idle", true, 1));
    foe->Revive(hero, 0.5f);
    EXPECT_FALSE(FigureOf(foe).IsDead());

    foe->Die(hero, 0);
    Pass(100);
    foe->Revive(hero, 0.5f);  // before its death was shown
    // With the 100 ms before it, this goes well past the half second after which the death would
    // be shown, so a death still waiting has to be dropped by the revival.
    Pass(600);
    EXPECT_FALSE(FigureOf(foe).IsDead());
}

TEST_F(FightOnScreenTest, AnArrowBringsItsDamageAlong) {
    ShowFight();
    CGameNpc* archer = Enter(kOwnSide, 102, 100);
    CGameNpc* foe = Enter(kEnemySide, 201, 700);
    Pass(100);
    const int32_t hp = foe->data.hp;
    ASSERT_TRUE(Use(*archer, archer->Skills().GetDefaultSkill(), *foe));
    // Steps of 25 ms, for one second at most, stop close to the moment the hit points change. One
    // long wait could run past the gap between the damage and its number, which the next two
    // checks need.
    for (int i = 0; i < 40 && foe->data.hp == hp; ++i) Pass(25);
    EXPECT_LT(foe->data.hp, hp);
    EXPECT_EQ(CountNumbers(), 0U);
    Pass(400);
    EXPECT_EQ(CountNumbers(), 1U);
}

TEST_F(FightOnScreenTest, ABigSkillStopsTheWorldUntilItIsCast) {
    ShowFight();
    CGameNpc* hero = Enter(kOwnSide, 101, 400);
    CGameNpc* foe = Enter(kEnemySide, 201, 480);
    Pass(100);
    CSkillInstance* big = hero->Skills().GetColorSkill(kColorWhite);
    const int32_t hp = foe->data.hp;
    const uint32_t start = GetLocalMSecond();
    ASSERT_TRUE(Use(*hero, big, *foe));
    Pass(600);
    // 600 ms have passed for the screen, yet the battle clock has not moved at all. The caster
    // alone keeps moving, drawn above the stopped foe.
    EXPECT_EQ(GetLocalMSecond(), start);
    EXPECT_EQ(FigureOf(foe).Speed(), 0);
    EXPECT_GT(FigureOf(hero).Speed(), 0);
    EXPECT_GT(FigureOf(hero).Z(), FigureOf(foe).Z());

    // 900 ms after the start the cast is over: the clock runs, the foe is hurt and no skill is
    // pending any more.
    Pass(300);
    EXPECT_GT(GetLocalMSecond(), start);
    EXPECT_GT(FigureOf(foe).Speed(), 0);
    EXPECT_LT(foe->data.hp, hp);
    EXPECT_EQ(hero->pendingSkillId, 0U);
}

TEST_F(FightOnScreenTest, WhatAFightStopsOrSpeedsUpEndsWithItsScene) {
    ShowFight();
    CGameNpc* hero = Enter(kOwnSide, 101, 400);
    const CGameNpc* foe = Enter(kEnemySide, 201, 480);
    scene->SetGameSpeed(2);
    ASSERT_TRUE(Use(*hero, hero->Skills().GetColorSkill(kColorWhite), *foe));
    scene->SetPaused(true);
    // Pausing twice must not need two releases: leaving the scene ends the pause however often it
    // was set.
    scene->SetPaused(true);
    Frame();
    EXPECT_TRUE(App()->Clocks().IsBattlePaused());
    EXPECT_FALSE(scene->TakesReconnectMask());
    EXPECT_EQ(TimeScale(), 2);

    LeaveFight();
    EXPECT_FALSE(App()->Clocks().IsBattlePaused());
    EXPECT_FALSE(App()->Clocks().IsSkillPaused());
    EXPECT_EQ(TimeScale(), 1);
}

TEST_F(FightOnScreenTest, AFrozenFigureThawsOnlyWhenNothingHoldsIt) {
    ShowFight();
    CDisplayNpc& figure = FigureOf(Enter(kOwnSide, 101, 400));
    // Colours are kept by their number, and a second one under 5 replaces the first. The last
    // argument freezes the figure; the red under 3 is added later and covers the blue without
    // freezing or thawing anything.
    figure.AddColor(5, {0, 0, 200}, true);
    figure.AddColor(5, {0, 0, 250}, true);
    figure.AddColor(3, {200, 0, 0}, false);
    EXPECT_EQ(figure.GetColor(), (Color{200, 0, 0}));
    EXPECT_FALSE(figure.PlayPose("attack", false, 1));
    // Ending a pause must not set a figure in motion that its colour still freezes.
    scene->SetPaused(true);
    scene->SetPaused(false);
    EXPECT_EQ(figure.Speed(), 0);

    figure.DelColor(3);
    EXPECT_EQ(figure.GetColor(), (Color{0, 0, 250}));
    // The other way round: the freeze ends within a pause, and the figure has to stand still until
    // the pause ends too.
    scene->SetPaused(true);
    figure.DelColor(5);
    EXPECT_EQ(figure.GetColor(), kWhite);
    EXPECT_EQ(figure.Speed(), 0);
    scene->SetPaused(false);
    EXPECT_GT(figure.Speed(), 0);
}

TEST_F(FightOnScreenTest, TheFrontMostStandsInTheFirstRow) {
    ShowFight();
    const CGameNpc* back = Enter(kOwnSide, 101, 100);
    const CGameNpc* front = Enter(kOwnSide, 102, 300);
    const CGameNpc* middle = Enter(kOwnSide, 103, 200);
    // Rows go by position, not by order of entry: x 300 gets row 0, 200 row 1 and 100 row 2.
    EXPECT_EQ(FigureOf(front).GetTargetOffsetY(), CGsCfg::CrePosOffsetY[0]);
    EXPECT_EQ(FigureOf(middle).GetTargetOffsetY(), CGsCfg::CrePosOffsetY[1]);
    EXPECT_EQ(FigureOf(back).GetTargetOffsetY(), CGsCfg::CrePosOffsetY[2]);

    const Vec2 feet = FigureOf(front).Position();
    EXPECT_EQ(scene->FindCreature(feet + Vec2{0, 20}), &FigureOf(front));
    EXPECT_EQ(scene->FindCreature(feet + Vec2{0, 400}), nullptr);
    // Only the own side can be picked by a point, so even the exact place of an enemy finds
    // nothing.
    const CGameNpc* foe = Enter(kEnemySide, 201, 700);
    EXPECT_EQ(scene->FindCreature(FigureOf(foe).Position()), nullptr);
}

TEST_F(FightOnScreenTest, ThoseWhoStrikeAtOneFoeStandApart) {
    ShowFight();
    const CGameNpc* first = EnterFighting(kOwnSide, 101, 300);
    const CGameNpc* second = EnterFighting(kOwnSide, 101, 260);
    const CGameNpc* foe = Enter(kEnemySide, 201, 800);
    // The foe is put on three different rows, and the strikers get 1100 ms to arrange themselves
    // anew around each.
    for (const float row : {-44, 0, 64}) {
        FigureOf(foe).PlaceOffsetY(row);
        Pass(1100);
        EXPECT_GE(std::abs(FigureOf(first).GetTargetOffsetY() - FigureOf(second).GetTargetOffsetY()), 30) << row;
    }
}

// Melee fighters give each other room at their foe, and only there.
TEST_F(FightOnScreenTest, WhoHasNoFoeAtHandStandsWhereTheRulesHaveHim) {
    ShowFight();
    std::vector<CGameNpc*> heroes;
    // Each hero starts 40 behind the one before: 300, 260, 220 and 180.
    for (const uint16_t npcId : {101, 105, 106, 113}) {
        heroes.push_back(EnterFighting(kOwnSide, npcId, 300.f - 40 * static_cast<float>(heroes.size())));
    }
    CGameNpc* foe = Enter(kEnemySide, 201, 700);
    // Base maximum and current hit points are raised together so that the foe outlives eight
    // seconds of blows.
    foe->data[kAttrMaxHp].base = foe->data.hp = 100'000'000;
    // The largest horizontal distance between a figure, without the lean of its row, and the place
    // the logic gives its hero. Zero means that display and rules agree.
    const auto farthest = [&] {
        float most = 0;
        for (const CGameNpc* hero : heroes) {
            const CDisplayNpc& figure = FigureOf(hero);
            most = std::max(most, std::abs(figure.Position().x - figure.RowLean() - hero->position.x));
        }
        return most;
    };
    Pass(8000);
    KeepPicture("melee");
    EXPECT_GE(farthest(), 100);
    foe->Die(nullptr, 0);
    for (CGameNpc* hero : heroes) hero->GetAI()->SetUserMovePos(300);
    const float hindmost = FigureOf(heroes.back()).Position().x;
    Pass(1000);
    EXPECT_LT(FigureOf(heroes.back()).Position().x, hindmost - 50);  // it doesn't tread on the spot
    Pass(2000);
    KeepPicture("melee-over");
    // Exactly zero: the room made at the foe has to be given up completely, not just reduced.
    EXPECT_EQ(farthest(), 0);
}

// The servers may be done with a missile, and its hits be shown, before the caster's arm lets it go.
TEST_F(FightOnScreenTest, AMissileWithoutHitsDoesNotBurstInTheHand) {
    ShowFight();
    CGameNpc* caster = Enter(kOwnSide, 103, 300);
    Enter(kEnemySide, 201, 700);
    SFlyInstance fly;
    fly.id = 1;
    fly.owner = caster;
    fly.skillClass = caster->Skills().GetDefaultSkill()->GetSkillClass();
    fly.x = 300;
    fly.targetX = 700;
    // The missile is already reported as ended and is shown with an empty list of hits, yet 200 ms
    // later it must still exist.
    fly.endReported = true;
    scene->_SkillFlyShow(fly, {});
    Pass(200);
    EXPECT_TRUE(scene->FindMissile(caster->GetObjId(), fly.id));
}

TEST_F(FightOnScreenTest, NumbersThatComeTogetherCanAllBeRead) {
    ShowFight();
    SDamageData damage;
    damage.value = 123456;
    damage.Set(SDamageData::kHit);
    for (const float x : {480.f, 520.f, 540.f}) {
        damage.creatureId = Enter(kEnemySide, 201, x, x == 540)->GetObjId();
        for (int blow = 0; blow < 3; ++blow) ShowDamage(*scene, damage.creatureId, damage);
    }
    Pass(600);
    KeepPicture("numbers");
    EXPECT_EQ(CountNumbers(), 9U);
    std::vector<engine::Rect> taken;
    for (engine::Label* label : ShownNodes<engine::Label>(scene->CreatureLayer())) {
        if (label->GetText().empty()) continue;
        // Each box shrinks by a tenth so that labels which merely touch do not count as
        // overlapping.
        const engine::Rect box = label->ToWorldSpace().Apply(engine::Rect::Of(label->GetSize())).Grown(-0.1f);
        for (const engine::Rect& other : taken) {
            EXPECT_EQ(box.Intersection(other).width * box.Intersection(other).height, 0);
        }
        taken.push_back(box);
    }
}

TEST_F(FightOnScreenTest, EveryMapHasABackdropThatCoversAllScreens) {
    // Ids are tried from 1 upwards until the table knows no more.
    for (uint32_t mapId = 1; const SMapInfo* info = ResFindMapInfo(mapId); ++mapId) {
        const engine::SheetHold sheet(info->plistPath);
        const engine::Size size = sheet.Find(info->background).GetSize();
        for (const engine::Size screen : kDesignSizes) {
            EXPECT_TRUE(size.width >= screen.width && size.height >= screen.height) << mapId;
        }
    }
}

// Every hero and monster shows all its animations, while the fight may end at any moment in any way.
TEST_F(FightOnScreenTest, AFightMayEndAtAnyMoment) {
    for (int round = 0; round < 12; ++round) {
        ShowFight(1 + round % 6);
        for (int i = 0; i < 5; ++i) {
            // The ids move on by five each round, so twelve rounds bring every hero five times and
            // every monster three times. Round 2 with i = 4 gives 14: hero 103 and monster 215.
            EnterFighting(kOwnSide, 101 + (round * 5 + i) % 12, 340 - 60 * i)->AddFury(1000);
            EnterFighting(kEnemySide, 201 + (round * 5 + i) % 20, 620 + 60 * i, i == 0)->AddFury(1000);
        }
        // Each round lasts 400 ms longer than the last, from 8 to 12.4 seconds, so the end meets
        // the animations at different points.
        for (int i = 0; i < 20 + round; ++i) {
            Pass(400);
            if (i % 5 == 0) KeepPicture(FormatText("fight%d_%02d", round, i));
        }
        const std::vector<CDisplayNpc*> figures = scene->Figures();
        EXPECT_TRUE(std::any_of(figures.begin(), figures.end(), [](CDisplayNpc* figure) { return figure->IsDead(); }));
        // Three ways to end: the map is destroyed under its scene, the scene is left, or neither
        // happens and the next ShowFight replaces a running fight.
        if (round % 3 == 0) MapSystem_Shared()->DestroyMap(map);
        if (round % 3 == 1) LeaveFight();
        Pass(100);
    }
}

}  // namespace
