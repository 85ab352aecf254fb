// The families' windows: the player joins one and salutes there, tries to claim the leader's position, and leads their
// own family.

#include "client/scene/hub/main_city.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/family/steps.h"
#include "engine/scrolling/table_view.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

// Takes the player through the life of a family: joining, saluting a member, voting and leaving,
// then founding and managing one of their own. The order matters: ChallengeTheLeader ends the
// membership that JoinAFamily began, and LeadAFamily needs a player without a family. Names find
// the rows, messages confirm the answers, and the user's record confirms the changes that later
// steps build on. OpenFamily and JoinHearth also serve other tours.
const Target kFamily = Window(kFuncFamily);
const Target kClose = kFamily.Picture("button_18.png");
const Target kInput = Window(kFuncFamilyInput);

// The buttons read the same in each row, so callers pick the row by the name in it and then the
// button inside.
Target RowOf(const char* name) {
    return kFamily.Kind<engine::TableCell>().With(name);
}

// Valid only while the player has a family, since the record is read directly. The conditions call
// it anew each time, so they see the latest state.
const FamilyInfo& FamilyOf(Tour& tour) {
    return *tour.User().family.record;
}

void Close(Tour& tour) {
    tour.Tap(kClose);
    tour.ExpectNo(kFamily);
}

// Only sends the search; the caller checks the outcome, which may be a row or a message that
// nothing was found.
void Search(Tour& tour, const char* id) {
    tour.Tap(kFamily.Text("family_open_find").Nth(0));  // the button below reads the same
    tour.Type(kFamily.Kind<engine::EditBox>(), id);
    tour.Tap("family_find_label_22");
}

// Expects the page of the family's management to be open. The three changes are confirmed by the
// same message, so each is dismissed before the next begins; otherwise the old message could pass
// for the new answer.
void ChangeTexts(Tour& tour) {
    tour.Tap("family_manage_label_49_1");
    tour.Picture("family-settings");
    tour.Tap("family_info_mgr_23");
    tour.Type(kInput.Kind<engine::EditBox>(), "All for one!");
    // The button that opened the input has the same label as the one inside it, so this tap names
    // the input window.
    tour.Tap(kInput.Text("family_info_mgr_23"));
    tour.Expect("FAMILYE_CHANGE_OK");
    tour.Tap("BUTTON_OK");
    tour.Expect(kFamily.Text("All for one!"));

    tour.Tap("family_info_mgr_27");
    tour.Type(kInput.Kind<engine::EditBox>(), "Elms");
    tour.Picture("family-rename");
    tour.Tap(kInput.Text("family_info_mgr_27"));
    tour.Expect("FAMILYE_CHANGE_OK");
    tour.Tap("BUTTON_OK");

    tour.Tap("family_info_mgr_25");
    tour.Tap(kFamily.Picture("emblem_9.png"));
    tour.Expect("FAMILYE_CHANGE_OK");
    tour.Tap("BUTTON_OK");
    // The rename is checked in the record too: the family founded as "Oaks" must now be "Elms".
    tour.Expect("the family is another", [&] { return FamilyOf(tour).name == "Elms"; });
    tour.Picture("family-changed");
}

}  // namespace

// At its left tower, because on a tablet the offers of the HUD cover the middle.
void OpenFamily(Tour& tour) {
    // The building is looked up whenever the target is needed, and is null while there is no city,
    // so the tap can wait for the city to appear.
    const Target hall("the Family Hall", [] { return MainCity() ? MainCity()->FindBuilding(kFuncFamily) : nullptr; });
    tour.Tap(hall.At({0.15f, 0.3f}));
    tour.Expect(kFamily);
}

void JoinHearth(Tour& tour) {
    OpenFamily(tour);
    tour.Tap(RowOf("Hearth").Text("family_join_label_16"));
    // A member's name stands in the family's own page, so it shows that the player has been
    // admitted.
    tour.Expect(kFamily.Text("Goldenmane"));
    tour.Tap(kFamily.Picture("button_18.png"));
    tour.ExpectNo(kFamily);
}

// Goes through the refusals before the success: a family that doesn't admit him, an unknown id, an
// id that finds another family, and at last the one that he joins.
void JoinAFamily(Tour& tour) {
    OpenFamily(tour);
    tour.Expect(kFamily.Text("Hearth"));
    tour.Picture("families");
    tour.Tap(RowOf("Thorns").Text("family_join_label_16"));
    tour.Expect("FAMILYE_CAN_NOT_JOIN");
    tour.Tap("BUTTON_OK");

    Search(tour, "7");
    tour.Expect("FAMILYE_CAN_NOT_FIND");
    tour.Picture("family-unknown");
    tour.Tap("BUTTON_OK");
    Search(tour, "1002");
    tour.Expect(kFamily.Text("Willows"));
    // Willows alone might have been in the full list already; that Hearth is gone proves that the
    // list has been narrowed.
    tour.ExpectNo(kFamily.Text("Hearth"));
    tour.Picture("family-found");

    // The search before has hidden Hearth, so its row must be found again before he can join.
    Search(tour, "1001");
    tour.Tap(RowOf("Hearth").Text("family_join_label_16"));
    tour.Expect(kFamily.Text("Goldenmane"));
    tour.Picture("family");
    Close(tour);
}

void WorshipAMember(Tour& tour) {
    const int stamina = tour.User().stamina.points;
    OpenFamily(tour);
    tour.Tap(RowOf("Goldenmane").Text("family_member_lebel_8"));
    tour.Expect("he has more stamina", [&] { return tour.User().stamina.points > stamina; });
    tour.Picture("worshipped");
    const Target worship = Window(kFuncFamilyWorship);
    tour.Tap(kFamily.Text("family_list_worship").Nth(1));  // the row above reads the same
    tour.Expect(worship);
    tour.Picture("worship");
    tour.Tap(worship.Picture("button_23.png"));
    tour.ExpectNo(worship);
    tour.Tap(kFamily.Text("UI_FAMILY_BUTTON_DESC"));
    tour.Picture("family-rules");
    // The same button closes the rules again.
    tour.Tap(kFamily.Text("UI_FAMILY_BUTTON_DESC"));
    Close(tour);
}

// The vote is only opened and cancelled. The player then really leaves, and an immediate return is
// refused because of the waiting time.
void ChallengeTheLeader(Tour& tour) {
    OpenFamily(tour);
    tour.Tap("UI_FAMILY_BUTTON_MGR_JOB_KICK_LEADER");
    tour.Picture("leader-away");
    tour.Tap("BUTTON_OK");
    tour.Expect(kFamily.Text("UI_FAMILY_KICK_TEXT4"));
    tour.Picture("vote");
    tour.Tap(kFamily.Text("BUTTON_CANCEL"));
    tour.ExpectNo(kFamily.Text("UI_FAMILY_KICK_TEXT4"));

    tour.Tap("family_list_leave");
    tour.Picture("leave-family");
    tour.Tap("BUTTON_OK");
    tour.Tap(RowOf("Hearth").Text("family_join_label_16"));
    tour.Expect(Screen().Text("FAMILYE_NOT_LEAVE_TIME"));
    tour.Picture("family-wait");
    tour.Tap("BUTTON_OK");
    Close(tour);
}

void LeadAFamily(Tour& tour) {
    OpenFamily(tour);
    tour.Tap("family_open_create");
    tour.Type(kFamily.Kind<engine::EditBox>(), "Oaks");
    tour.Tap("family_create_label_19");
    tour.Picture("emblems");
    tour.Tap(kFamily.Picture("emblem_4.png"));
    tour.Picture("found-family");
    // Taken just before the founding, so that the drop can only be compared with what he had at
    // that moment.
    const int diamonds = tour.User().data.diamonds;
    tour.Tap("family_create_label_20");
    tour.Expect(kFamily.Text("family_member_lebel_6"));
    tour.Expect("he has paid", [&] { return tour.User().data.diamonds < diamonds; });
    tour.Picture("own-family");

    tour.Skip(130s);
    tour.Tap("family_list_label_53");
    tour.Tap("family_manage_label_48_1");
    tour.Expect(RowOf("Foxfire"));
    tour.Picture("applicants");
    // A declined applicant loses the whole row, whereas for the accepted ones below only the
    // button has to vanish.
    tour.Tap(RowOf("Foxfire").Text("UI_FAMILY_BUTTON_MGR_CANCEL"));
    tour.ExpectNo(RowOf("Foxfire"));
    for (const char* name : {"Red Robin", "Tin Kettle"}) {
        tour.Tap(RowOf(name).Text("UI_FAMILY_BUTTON_MGR_AGREE"));
        tour.ExpectNo(RowOf(name).Text("UI_FAMILY_BUTTON_MGR_AGREE"));
    }

    tour.Tap("family_manage_label_44_1");
    tour.Tap(RowOf("Red Robin").Text("UI_FAMILY_BUTTON_MGR_JOB_SET"));
    tour.Tap("BUTTON_OK");
    tour.Tap(RowOf("Red Robin").Text("UI_FAMILY_BUTTON_MGR_CHANGE"));
    tour.Expect("UI_FAMILY_BUTTON_MGR_CANCEL_CHANGE");
    tour.Picture("hand-over");
    // The handing over is taken back, because the later claim of a mine needs the player as
    // leader.
    tour.Tap("UI_FAMILY_BUTTON_MGR_CANCEL_CHANGE");
    tour.Tap(RowOf("Tin Kettle").Text("UI_FAMILY_BUTTON_MGR_KICK"));
    tour.Picture("remove-member");
    tour.Tap("BUTTON_OK");
    // The player and the two accepted make three; without Tin Kettle two remain.
    tour.Expect("two are left", [&] { return FamilyOf(tour).members.size() == 2; });
    tour.Picture("members");

    ChangeTexts(tour);
    // This closes the management first; Close then leaves the family's window itself.
    tour.Tap(kFamily.Picture("button_23.png"));
    tour.ExpectSameOnServers();
    Close(tour);
}

}  // namespace desktop
