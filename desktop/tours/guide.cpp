// A new player's first hour. First the player follows the guide, and then ignores it completely.

#include <set>

#include "client/core/game_client.h"
#include "client/scene/battle/screen/big_skill.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/guide/guide_layer.h"
#include "client/ui/kit/level_up.h"
#include "client/ui/story/help_hero.h"
#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "engine/host/screen.h"
#include "qo_lib/ini.h"

namespace desktop {
namespace {

const Target kGuide = Screen().Kind<CGameGuideLayer>();

int Step() {  // 0 while the guide is silent
    const auto* guide = dynamic_cast<CGameGuideLayer*>(kGuide.Find());
    return guide && guide->GetStep() ? guide->GetStep()->id : 0;
}

// The picture of a hero who can cast an ultimate now, or empty.
std::string ReadyHead() {
    std::string head;
    ForEachFighter([&head](CGameNpc& npc, CDisplayNpc&) {
        if (IsOwn(npc) && IsBigSkillReady(npc)) head = npc.GetNpcInfo()->head;
    });
    return head;
}

void SeeTheFirstFight(Tour& tour) {
    const Target speaker = Screen().Kind<CHelpHero>();
    tour.Expect(speaker);
    tour.Picture("welcome");
    tour.Tap(speaker);
    tour.Picture("promise");
    tour.Tap(speaker);
    tour.Expect(
        "a hero is ready, and the player is told", [&] { return speaker.Find() && !ReadyHead().empty(); }, 20s);
    tour.Excuse("the text \"/");  // numbers of damage fly over the speech frame
    tour.Glimpse("ready-to-cast");
    tour.Tap(Screen().Picture(ReadyHead()));
    tour.ExpectNo(speaker);
    tour.Expect(speaker, 40s);
    tour.Picture("victory");
    tour.Tap(speaker);
    tour.Picture("farewell");
    tour.Tap(speaker);
    tour.Expect("he is in the city", [] { return !FightMap(); });
    tour.Picture("how-to-fight");
    tour.Tap(Screen().Picture("button_23.png"));
}

void TapThePlace(Tour& tour) {
    const auto& guide = dynamic_cast<CGameGuideLayer&>(*kGuide.Find());
    const engine::Rect area = guide.GetTouchArea();
    const engine::Size screen = engine::ScreenSize();
    tour.Tap(kGuide.At({(area.x + area.width / 2) / screen.width, (area.y + area.height / 2) / screen.height}));
}

// Taps the middle of whatever the guide shows, and nothing else, until the last step that can't be skipped. A forgetful
// player quits after each step, and finds the guide where it can continue.
void FollowTheGuide(Tour& tour, bool isForgetful) {
    const int lastForced = GetSpecialSetting("guide", "lastForced");
    const Target levelUp = Screen().Kind<CGameUserLevelUp>();
    std::set<int> done;
    int former = 0;
    while (done.count(lastForced) == 0) {
        tour.Expect(
            "the guide goes on", [&] { return levelUp.Find() || (Step() != 0 && Step() != former); }, 240s);
        if (levelUp.Find()) {  // the guide waits for it
            tour.Wait(500ms);  // it ignores touches that come right after a step
            tour.Tap(levelUp.Text("BUTTON_OK"));
            tour.ExpectNo(levelUp);
            former = 0;
            continue;
        }
        const int step = former = Step();
        const SGuideData& row = *ResFindGuide(step);
        tour.Wait(std::chrono::milliseconds(row.holdBackMs) + std::chrono::seconds(row.circleDelay) + 500ms);
        if (Step() == step && !isForgetful) tour.Glimpse("step-" + std::to_string(step));
        if (Step() != step) {  // it comes again, as after the last blow of a wave
            former = 0;
            continue;
        }
        TapThePlace(tour);
        if (row.touchFace == kPanelBattle) tour.Expect("his big skill", [] { return App()->Clocks().IsSkillPaused(); });
        const bool isFirstTime = done.insert(step).second;
        if (!isForgetful || !isFirstTime) continue;
        tour.Wait(300ms);
        tour.ComeBack();
        former = 0;
    }
    tour.Expect("he is free", [&] { return !tour.User().guide.needForced; });
}

void BeObedient(Tour& tour) {
    tour.BeginWithRole("King's Meadow");
    SeeTheFirstFight(tour);
    FollowTheGuide(tour, false);
    tour.Wait(500ms);
    tour.Tap("BUTTON_OK");
    tour.ExpectSameOnServers();
    tour.Tap(Window(kFuncTasks).Tag(10));
    tour.Expect("a hint follows", [] { return Step() != 0; });
    tour.Wait(1s);
    tour.Glimpse("hint");
}

void BeForgetful(Tour& tour) {
    tour.BeginWithRole("King's Meadow");
    tour.Tap("BORN_FIGHT_JUMP");
    tour.Tap(Screen().Picture("button_23.png"));
    FollowTheGuide(tour, true);
}

// The player skips everything, and the guide doesn't return.
void BeImpatient(Tour& tour) {
    tour.BeginWithRole("King's Meadow");
    tour.Tap("BORN_FIGHT_JUMP");
    tour.Tap(Screen().Picture("button_23.png"));
    tour.Expect("the guide begins", [] { return Step() != 0; });
    tour.Wait(600ms);
    tour.Tap("GUIDE_JUMP");
    tour.Wait(3s);
    tour.Expect("the guide is silent", [] { return Step() == 0; });
    tour.ComeBack();
    tour.Wait(3s);
    tour.Expect("and stays so", [] { return Step() == 0; });
    tour.ExpectSameOnServers();
    tour.TapMenu(kFuncIntro);
    tour.Picture("what-awaits-him");
    tour.Tap(Window(kFuncIntro).Picture("button_23.png"));
}

// The only step that nobody can skip. After it, worn pieces lead to their enchanting.
void HearOfTheEnchanter(Tour& tour) {
    const int step = App()->Config().game["guide"]["fumoclick"];
    tour.Give(localserver::Gift::kExp, 40000);
    tour.Tap(Screen().Kind<CGameUserLevelUp>().Text("BUTTON_OK"));
    tour.Expect("the enchanter calls", [step] { return Step() == step; });
    tour.Wait(2s);
    tour.Glimpse("enchanter");
    TapThePlace(tour);
    tour.Expect("he has heard", [&] { return Step() == 0 && tour.User().IsGuideFinished(step); });
    tour.ExpectSameOnServers();
}

void Play(Tour& tour) {
    tour.Servers().GuideNewcomers(true);
    BeObedient(tour);
    BeForgetful(tour);
    BeImpatient(tour);
    HearOfTheEnchanter(tour);
}

const RegisterTour registration("guide", Play);

}  // namespace
}  // namespace desktop
