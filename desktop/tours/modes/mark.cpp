// The marks: both are engraved, one is raised and washed, and cleared in the end.

#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mark/mark_system.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/modes/steps.h"

namespace desktop {
namespace {

const Target kMarks = Window(kFuncMarks);
const Target kChange = Window(kFuncMarkChange);

// The first hero's maximum life stands for the effect of the marks, and is compared before and
// after a change.
int Life(Tour& tour) {
    return tour.User().GetHeroes().GetHero(0)->data.Value(kAttrMaxHp);
}

// Gives a reference to the player's own record, so a check that calls it again sees the present
// values. The place must have a record, because the result of the search is dereferenced at once.
MarkUserInfo& Mark(Tour& tour, int place) {
    return *CGsMarkMgr::FindMark(tour.User(), place);
}

// Washes the left mark once and answers the offer. washPending is nonzero from the offer to the
// answer, so the second wait proves that the choice has been taken before another wash begins.
void Settle(Tour& tour, const char* choice) {
    tour.Tap(kMarks.Text("UI_MARK_TIP_10").Nth(1));
    tour.Expect("a wash is offered", [&] { return Mark(tour, kLeftMark).washPending != 0; });
    // The first letter of the choice names the picture: UI_MARK_TIP_22 begins with U and gives
    // mark-washed-keep, while BUTTON_CANCEL gives mark-washed-drop.
    tour.Picture(std::string("mark-washed-") + (choice[0] == 'U' ? "keep" : "drop"));
    tour.Tap(kMarks.Text(choice));
    tour.Expect("it is settled", [&] { return Mark(tour, kLeftMark).washPending == 0; });
}

}  // namespace

void EngraveTheMarks(Tour& tour) {
    // Must be read before the first engraving, as the later check needs the life without any mark.
    const int life = Life(tour);
    tour.TapMenu(kFuncMarks);
    tour.Expect(kChange);  // the player has no left mark yet
    tour.Picture("mark-types");
    tour.Tap(kChange.Tag(157));
    tour.Picture("mark-type");
    tour.Tap(kChange.Picture("font_330.png"));
    tour.Expect("the lion is engraved", [&] { return Mark(tour, kLeftMark).type == 1; });
    tour.Tap(kChange.Picture("button_23.png"));
    tour.Expect("his heroes have more life", [&] { return Life(tour) > life; });
    tour.Picture("marks");

    tour.Tap(kMarks.Tag(22));
    tour.Wait(1s);
    tour.Picture("mark-level");
    while (Mark(tour, kLeftMark).level < 12) {
        // The level before the tap is kept, so that each round waits for its own rise. Without the
        // wait, the loop could tap again while the old level still stands.
        const int level = Mark(tour, kLeftMark).level;
        tour.Tap(kMarks.Tag(87));
        tour.Expect("it has risen", [&] { return Mark(tour, kLeftMark).level > level; });
    }
    tour.Picture("mark-raised");
    tour.Tap(kMarks.Tag(24));
    tour.Wait(2s);
    tour.Picture("mark-wash");
    // Both answers are tried in turn, and each call needs the wash view that was opened just
    // above.
    Settle(tour, "UI_MARK_TIP_22");
    Settle(tour, "BUTTON_CANCEL");

    tour.Tap(kMarks.Tag(9));
    tour.Expect(kChange);
    tour.Tap(kChange.Tag(178));
    tour.Picture("mark-right");
    tour.Tap(kChange.Picture("font_330.png"));
    tour.Expect("the dragon is engraved", [&] { return Mark(tour, kRightMark).type == 7; });
    tour.Tap(kChange.Picture("button_23.png"));
    tour.Picture("marks-both");

    // Measured with both marks on. Clearing the left one must bring the life below this value, but
    // not down to the value from the start, because the right mark still counts.
    const int withBoth = Life(tour);
    tour.Tap(kMarks.Tag(8));
    tour.Tap(kChange.Picture("font_332.png"));
    tour.Picture("mark-clearing");
    tour.Tap("BUTTON_OK");
    // Type 0 stands for an empty place, while the lion was 1 and the dragon 7.
    tour.Expect("the lion is gone", [&] { return Mark(tour, kLeftMark).type == 0; });
    tour.Expect("the life that it gave too", [&] { return Life(tour) < withBoth; });
    tour.Picture("mark-cleared");
    tour.Tap(kChange.Picture("button_23.png"));
    tour.Picture("mark-empty");
    tour.ExpectSameOnServers();
    tour.Tap(kMarks.Picture("button_18.png"));
}

}  // namespace desktop
