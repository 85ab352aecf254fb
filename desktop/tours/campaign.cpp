// The campaign: a new player wins the first stages, sweeps one, and opens a chest.

#include <cmath>

#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/map_scene.h"
#include "client/scene/battle/screen/big_skill.h"
#include "client/systems/battle_client.h"
#include "client/ui/campaign/star_box.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/level_up.h"
#include "client/ui/kit/reward_popup.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/story/talk_layers.h"
#include "common/battle/ai/ai_object.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "desktop/touring/tour.h"

namespace desktop {
namespace {

// Plays the campaign from the first stage to an elite one, with two players in turn. Up to
// LoseAlone each step takes over the screen where the one before it stopped, so their order in
// Play matters; Veteran then begins anew with a stronger player, and FollowAnItem goes on with
// him. A fight runs through Enter, Begin, AwaitEnd and Leave, which lead from the map to the
// stage, the line-up, the field and back to the map. The targets here are made before any window
// exists, and are looked up when a step uses them.
const Target kMap = Window(kFuncCampaign);
const Target kStage = Window(kFuncStageInfo);
const Target kLineUp = Window(kFuncLineUp);

int Stars(Tour& tour, int stage) {
    return tour.User().GetBattle().GetBattleStar(stage);
}

// Null outside a fight, also when there is no map system at all. GiveUp relies on this to see that
// the player has left the field.
CMap* Fight() {
    return MapSystem() ? MapSystem()->GetCurMap() : nullptr;
}

// A settled fight keeps its map until the player leaves, so a map alone does not mean that the
// battle still runs.
bool IsFighting() {
    return Fight() && !Fight()->settled;
}

// The flag of one of the stages on the chapter that is shown.
Target Flag(int slot) {
    // The flags hang below this node of the map window, and a slot counts within the chapter
    // shown. It is not the stage's id: slot 1 of the elite chapter is stage 101 for Stars.
    constexpr int kLand = 91;
    return kMap.Tag(kLand).Tag(slot);
}

void Enter(Tour& tour, int slot) {
    tour.Tap(Flag(slot).Kind<CGameUiText>());
    tour.Expect(kStage);
}

// Needs the stage window that Enter opens, and fights with the line-up as it was last left.
void Begin(Tour& tour) {
    tour.Tap(kStage.Text("BattleInfo_Label_140"));
    tour.Tap(kLineUp.Text("Lineup_start"));
    tour.Expect("the battle has begun", IsFighting);
}

// Waits for the end of a fight, won or lost. A missing map does not count as an end, so this
// cannot follow a fight that was given up.
void AwaitEnd(Tour& tour) {
    tour.Expect(
        "the fight is over", [] { return Fight() && Fight()->settled; }, 240s);
}

// Taps until no talk is left. It does not wait for one to appear, and returns at once if there is
// none.
void Listen(Tour& tour) {
    const Target talk = Screen().Kind<CGameTalkLayer>();
    while (talk.Find()) tour.Tap(talk);
}

// Goes from the result of a settled fight to the map. A new level and a story come only after some
// fights, so both are looked for rather than expected.
void Leave(Tour& tour) {
    const Target levelUp = Screen().Kind<CGameUserLevelUp>();
    tour.Wait(1s);
    tour.Tap("END_BUTTON_LEAVE");
    tour.Wait(300ms);
    if (levelUp.Find()) {
        tour.Picture("new-level");
        tour.Tap(levelUp.Text("BUTTON_OK"));
    }
    tour.Expect(kMap);
    if (Screen().Kind<CGameTalkLayer>().Find()) tour.Picture("story");
    Listen(tour);
}

// Leaves the line-up open at the end, since WinByHand starts the fight from there without entering
// the stage again.
void ChooseHeroes(Tour& tour) {
    tour.TapBuilding(kFuncCampaign);
    tour.Expect(kMap);
    tour.Picture("chapter-1");
    tour.Tap(kMap.Kind<CStarBox>().Nth(0));
    tour.Expect(Screen().Kind<CGameCardTypeReward>());
    tour.Picture("chest-preview");
    tour.Tap("BUTTON_OK");
    tour.ExpectNo(Screen().Kind<CGameCardTypeReward>());

    Enter(tour, 1);
    tour.Picture("stage-1");
    tour.Tap(kStage.Text("BattleInfo_Label_140"));
    tour.Tap(kLineUp.Tag(102));
    tour.Picture("one-taken-out");
    tour.Tap(kLineUp.Text("Lineup_middle"));
    tour.Tap(kLineUp.Kind<CGridList>().Picture("head103.png"));
    tour.Picture("line-up");
}

// By hand: the player moves a hero, casts an ultimate, and pauses the fight for a while.
void WinByHand(Tour& tour) {
    tour.Tap(kLineUp.Text("Lineup_start"));
    tour.Expect("the battle has begun", IsFighting);
    tour.Wait(2s);
    tour.Glimpse("walking-in");
    // Looks the hero up by his object id at each use, so the target follows him as he walks. It
    // works only while a map with a scene is there.
    const Target knight("the knight on the field", [&]() -> engine::Node* {
        return MapSystem()->GetCurScene()->FindCreature(tour.User().GetHeroes().GetHero(0)->GetObjId());
    });
    tour.Expect(Screen().Kind<CGameNodeTalkLayer>());
    tour.Picture("dialogue");
    Listen(tour);
    tour.Wait(1s);
    tour.Drag(knight.At({0, 0.9f}), {180, 0});  // by the helmet, above the feet
    tour.Expect(
        "he goes there", [&] { return tour.User().GetHeroes().GetHero(0)->GetAI()->IsUserMoving(); }, 1s);
    tour.Glimpse("sent-ahead");

    // True when the fury is full, the target has more than half its health and it stands within
    // reach. Without full fury foe stays null, and nothing else is asked. With a range of 200, a
    // hero at x 250 and a foe at 400 are 150 apart, which is near enough; at 450 the foe would be
    // too far.
    const auto isReady = [&] {
        CGameNpc& hero = *tour.User().GetHeroes().GetHero(0);
        const CGameCreature* foe = hero.data.fury >= CGameCreature::kMaxFury ? hero.GetCurrTar() : nullptr;
        return foe && foe->GetHpPercent() > 50 &&
               std::abs(foe->position.x - hero.position.x) < static_cast<float>(GetBigSkillRange(hero));
    };
    tour.Expect("the knight is furious, and a strong foe is before him", isReady, 90s);
    tour.Wait(100ms);
    tour.Glimpse("ready");
    tour.Tap(Screen().Picture("head101.png"));
    tour.Wait(600ms);
    tour.Glimpse("big-skill");

    tour.Tap(Screen().Picture("button_15.png"));
    // Read before the five seconds of pause, so that the end time after resuming can be compared
    // with it. It must not have moved forward to an earlier moment.
    const uint32_t endTime = Fight()->endTime;
    tour.Wait(5s);
    tour.Picture("paused");
    tour.Tap("BATTLE_RESUME");
    tour.Expect("the clock has stood", [&] { return Fight()->endTime >= endTime; });
    AwaitEnd(tour);
    tour.Wait(4s);  // the loot appears piece by piece
    tour.Picture("won");
    Leave(tour);
    tour.ExpectSameOnServers();
    tour.Picture("next-stage");
}

void WinAutomatically(Tour& tour) {
    Enter(tour, 2);
    Begin(tour);
    tour.Tap("BATTLE_AUTO");
    tour.Tap(Screen().Text("JIA_SU"));
    tour.Wait(8s);
    tour.Glimpse("automatic");
    AwaitEnd(tour);
    Leave(tour);
    tour.ExpectSameOnServers();
}

// Ends in the city and not on the map, which is why LoseAlone has to open the campaign again.
void GiveUp(Tour& tour) {
    // Read before the stage is entered, because entering costs one point: from 60 the player must
    // end at 59, with nothing more taken for the fight he left.
    const int stamina = tour.User().stamina.points;
    Enter(tour, 3);
    Begin(tour);
    tour.Wait(3s);
    tour.Tap(Screen().Picture("button_15.png"));
    tour.Tap(Screen().Picture("button_29.png"));
    tour.Expect("he is back in the city", [] { return !Fight(); });
    tour.ExpectSameOnServers();
    tour.Expect("only the entry was paid", [&] { return tour.User().stamina.points == stamina - 1; });
    tour.Picture("given-up");
}

void LoseAlone(Tour& tour) {
    tour.TapBuilding(kFuncCampaign);
    Enter(tour, 3);
    tour.Tap(kStage.Text("BattleInfo_Label_140"));
    tour.Tap(kLineUp.Tag(101));
    tour.Tap(kLineUp.Tag(101));
    tour.Tap(kLineUp.Text("Lineup_start"));
    AwaitEnd(tour);
    tour.Picture("lost");
    Leave(tour);
    tour.ExpectSameOnServers();
    // This holds because stage 3 has not been won by this player before: GiveUp entered it, but
    // left without a result.
    tour.Expect("a defeat brings no star", [&] { return Stars(tour, 3) == 0; });
}

// The veteran easily gets three stars, can therefore sweep, and sees the elite stages.
void Veteran(Tour& tour) {
    tour.BeginInCity("Veterans' Hall");
    tour.TapBuilding(kFuncCampaign);
    // Five stages, but six fights, as the third is fought twice. The fifth is begun by hand
    // instead of with Begin, to put a lent hero into the line-up first.
    for (int slot = 1; slot <= 5; ++slot) {
        Enter(tour, slot);
        if (slot == 5) {
            tour.Tap(kStage.Text("BattleInfo_Label_140"));
            tour.Tap(kLineUp.Tag(105));
            tour.Tap(kLineUp.Kind<CGridList>().Kind<CStarLvHead>().Nth(0));
            tour.Picture("lent-hero");
            tour.Tap(kLineUp.Text("Lineup_start"));
        } else {
            Begin(tour);
        }
        AwaitEnd(tour);
        if (slot == 5) tour.Picture("boss-beaten");
        if (slot == 3) {
            // Repeating leads from the result straight to the stage window, so Begin can follow
            // without Enter, and one Leave serves for both fights.
            tour.Tap("END_BUTTON_REPEAT");
            tour.Expect(kStage);
            Begin(tour);
            AwaitEnd(tour);
        }
        Leave(tour);
    }
    tour.ExpectSameOnServers();
    tour.Picture("chapter-2");
    tour.Tap(kMap.Text("BATTLE_LAST_WORD"));
    tour.Tap(kMap.Kind<CStarBox>().Nth(2));
    tour.Expect(Screen().Kind<CGameCardTypeReward>());
    tour.Picture("chest-opened");
    tour.Tap("BUTTON_OK");

    Enter(tour, 3);
    tour.Tap(kStage.Text("UI_BATTLE_RAIDS10"));
    tour.Expect(Window(kFuncRaids));
    tour.Wait(2s);
    tour.Picture("swept");
    tour.Tap(Window(kFuncRaids).Picture("button_23.png"));
    tour.ExpectSameOnServers();
    tour.Tap(kStage.Picture("button_18.png"));

    tour.Tap(kMap.Text("UI_BATTLE_ELI"));
    tour.Picture("elite");
    // Uses up the three plays of an elite stage. In the second one the connection drops while the
    // battle runs, and the fight must still reach its end.
    for (int play = 0; play < 3; ++play) {
        Enter(tour, 1);
        tour.Tap(kStage.Text("BattleInfo_Label_140"));
        tour.Tap(kLineUp.Text("Lineup_start"));
        tour.Expect("the battle has begun", IsFighting);
        if (play == 1) tour.DropConnection();
        AwaitEnd(tour);
        Leave(tour);
    }
    tour.ExpectReconnect();
    tour.ExpectSameOnServers();
    tour.Picture("elite-trail");
    // The stage still opens after the third play, and from its window more plays are bought.
    Enter(tour, 1);
    tour.Picture("plays-used-up");
    tour.Tap(kStage.Picture("button_24.png"));
    tour.Picture("more-plays");
    tour.Tap("BUTTON_OK");
    tour.ExpectSameOnServers();
    tour.Picture("plays-bought");
    const int stars = Stars(tour, 101);
    tour.ComeBack();
    // Asks for more than zero as well, or a result lost before the return would pass as 0 equal to
    // 0.
    tour.Expect("his stars are kept", [&] { return Stars(tour, 101) == stars && stars > 0; });
}

// From a sword to the stage that drops it, and back to the same list.
void FollowAnItem(Tour& tour) {
    const Target bag = Window(kFuncBag);
    const Target item = Window(kFuncItemDetail);
    tour.TapMenu(kFuncBag);
    tour.Tap(bag.Text("bag_Label_2"));
    tour.Tap(bag.Picture("item_1001.png"));
    tour.Tap("UI_ITEM_DETAIL");
    tour.Picture("stages-of-an-item");
    tour.Tap(item.Text("table_stage_3"));
    tour.ExpectNo(item);
    tour.Picture("stage-of-an-item");
    tour.Tap(kMap.Picture("button_18.png"));
    // The list must show the same row again after the map is closed, though the item's window was
    // gone while the stage was open.
    tour.Expect(item.Text("table_stage_3"));
    tour.Tap(item.Picture("button_23.png"));
    tour.Tap(bag.Picture("button_18.png"));
}

void Play(Tour& tour) {
    tour.BeginInCity("King's Meadow");
    ChooseHeroes(tour);
    WinByHand(tour);
    WinAutomatically(tour);
    GiveUp(tour);
    LoseAlone(tour);
    Veteran(tour);
    FollowAnItem(tour);
}

// Made at program start, which enters Play under this name before any tour is chosen.
const RegisterTour registration("campaign", Play);

}  // namespace
}  // namespace desktop
