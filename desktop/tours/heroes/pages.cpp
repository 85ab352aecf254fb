// A hero's pages: skills use all points and more, the next hero turns gold, and a talent is raised and refined.

#include "client/ui/hero/roster/hero_list.h"
#include "client/ui/kit/reward_popup.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/heroes/steps.h"

namespace desktop {
namespace {

// Leads one hero through the pages of his window: stats, skills, advancement and talent.
// TrainAHero opens the window once, the steps switch pages inside it, and it is closed after the
// last. The order matters, since TurnGold wakes the talent that RefineTalent then raises. Progress
// is read from the player's model, and the comparisons with the servers show that both sides
// agree.
constexpr int kAldric = 101;

const Target kDetail = Window(kFuncHero);
const Target kSkillsButton = kDetail.Picture("hero_skills.png");
const Target kTalentButton = kDetail.Picture("hero_talent.png");
const Target kStatsButton = kDetail.Picture("hero_attributes.png");
const Target kPlus = kDetail.Tag(53);  // of a skill

CGameNpc& Hero(Tour& tour, int npcId) {
    return *tour.User().GetHeroes().FindHeroByIndex(npcId);
}

// The name from the table serves twice: it finds the card in the list, and then proves that the
// window shows this hero.
void OpenHero(Tour& tour, int npcId) {
    const Target list = Window(kFuncHeroes).Kind<CGameHeroList>();
    const Target card = list.Text(ResFindNpc(npcId)->name);
    tour.DragUntil(list, {0, 200}, card);
    tour.Tap(card);
    tour.Expect(kDetail.Text(ResFindNpc(npcId)->name));
}

void ReadStats(Tour& tour) {
    tour.Picture("stats");
    tour.Drag(kDetail.Text("HeroProperty_shuxing_8"), {0, 300});
    tour.Picture("all-stats");
    tour.Tap(kStatsButton);
    tour.Picture("alone");
}

void SpendAllPoints(Tour& tour) {
    tour.Tap(kSkillsButton);
    // The skill's name comes from the hero himself, so the step doesn't depend on a fixed text.
    tour.Hold(kDetail.Text(Hero(tour, kAldric).Skills().GetColorSkill(0)->GetSkillClass()->name));
    tour.Picture("skill-tip");
    tour.Lift();

    tour.Tap(kPlus.Nth(0));
    // The next four taps fall while the connection is down. The later comparison with the servers
    // covers them too.
    tour.DropConnection();
    for (int i = 0; i < 4; ++i) tour.Tap(kPlus.Nth(i));
    tour.ExpectReconnect();

    const Target offer("UI_BUY_SP_COST");
    // Goes round the four skills, 0, 1, 2, 3 and 0 again, until the offer appears. It needn't know
    // how many points were left.
    for (int i = 0; !offer.Find(); ++i) tour.Tap(kPlus.Nth(i % 4));
    tour.Picture("more-points");
    tour.Tap("BUTTON_OK");
    // Exactly 1 requires that no points were bought earlier in this tour.
    tour.Expect("he has new points", [&] { return tour.User().skillPoints.purchases == 1; });
    tour.ExpectSameOnServers();

    // A new point is spent just before the page turns, so the comparison after it includes a
    // change made at the last moment.
    tour.Tap(kPlus.Nth(3));
    // Both arrows share one picture: Nth(1) leads to the next hero, and Nth(0) back.
    tour.Tap(kDetail.Picture("button_17.png").Nth(1));
    tour.Picture("next-hero");
    tour.ExpectSameOnServers();
    tour.Tap(kDetail.Picture("button_17.png").Nth(0));
    tour.Expect(kDetail.Text(ResFindNpc(kAldric)->name));
}

void TurnGold(Tour& tour) {
    tour.Tap(kTalentButton);
    tour.Expect("TALENT_SKILL_OPEN");
    tour.Picture("talent-asleep");
    tour.Tap(kDetail.Text("HeroEquip_jinjie_1"));
    tour.Tap("BUTTON_OK");
    tour.Expect(Screen().Kind<CGameCardTypeReward>());
    tour.Picture("dust-comes-back");
    // The title must wait until the reward is closed, so its absence is tested before the tap and
    // its presence after.
    tour.ExpectNo("UI_ADVANCED_TITLE");
    tour.Tap("BUTTON_OK");
    tour.Expect("UI_ADVANCED_TITLE");
    tour.Picture("advanced-to-gold");
    tour.Tap(Screen().Picture("button_23.png"));
    tour.Expect("TALENT_SKILL_PRO");
    tour.Picture("talent-awake");
    tour.ExpectSameOnServers();

    tour.Tap(kDetail.Text("HeroEquip_jinhua_1"));
    tour.Expect("UI_EVOLUTION_TITLE");
    tour.Picture("evolved");
    tour.Tap(Screen().Picture("button_23.png"));
    tour.ExpectSameOnServers();
}

void RefineTalent(Tour& tour) {
    // Reads the level afresh at each call. The talent must exist by then.
    const auto level = [&] { return Hero(tour, kAldric).Skills().GetTalentSkill()->level; };
    // Each turn waits for the rise before it taps again. From level 7, with one level a tap, it
    // taps three times; at 10 it doesn't tap.
    while (level() < 10) {
        const int before = level();
        tour.Tap("TALENT_SKILL_UP");
        tour.Expect("his talent has risen", [&] { return level() > before; });
    }
    tour.Tap("TALENT_SKILL_SUCCINCT");
    tour.Picture("refining");
    tour.Tap("TALENT_UP_VALUE_LABEL");
    // Read after the value was refined and before the type is, so the comparison concerns the
    // second tap alone.
    const int type = Hero(tour, kAldric).talent.type;
    tour.Tap("TALENT_UP_TYPE_LABEL");
    tour.Expect("he has another bonus", [&] { return Hero(tour, kAldric).talent.type != type; });
    tour.Picture("refined");
    tour.Tap(Screen().Picture("button_23.png"));
    tour.Picture("talent-raised");
    tour.ExpectSameOnServers();
}

}  // namespace

void TrainAHero(Tour& tour) {
    tour.TapMenu(kFuncHeroes);
    OpenHero(tour, kAldric);
    ReadStats(tour);
    SpendAllPoints(tour);
    TurnGold(tour);
    RefineTalent(tour);
    tour.Tap(kDetail.Picture("button_23.png"));
    tour.Tap(Window(kFuncHeroes).Picture("button_18.png"));
}

}  // namespace desktop
