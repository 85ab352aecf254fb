/*
 * Checks how the client's list of activities follows the server's, what the activities window
 * offers, and whether the listed events have their texts. The tests reach into the one activity
 * system through System and OfKind, and call Settle before they look at what a message has caused.
 * Changes made straight in the list serve as markers: whether they survive tells what was fetched
 * again.
 */
#include "client/systems/activity_client.h"

#include "client/ui/framework/windows.h"
#include "common/data/language.h"
#include "common/protocol/activity.h"
#include "common/systems/activity/user_activities.h"
#include "tests/client/ui/hub_test.h"

namespace {

class ActivityClientTest : public HubTest {
protected:
    static CGameSystemActivityClt& System() { return *CGsActivityCltSystem(); }
    // The list gives read access alone, so the entry is looked up again by its id to get one that
    // can be changed.
    static SActivityInfo& OfKind(uint8_t kind) {
        for (const SActivityInfo& activity : System().GetActivities()) {
            if (activity.kind == kind) return *System().FindActivity(activity.id);
        }
        // This marks the test as failed but doesn't end it, so some entry must still be returned;
        // the list must not be empty then.
        ADD_FAILURE() << "there is no activity of kind " << int{kind};
        return const_cast<SActivityInfo&>(System().GetActivities().front());
    }
};

TEST_F(ActivityClientTest, TheCheckFetchesWhatHasChangedAndForgetsTheRest) {
    const int activities = System().GetActivityNum();
    SActivityInfo strange;
    strange.id = 7;
    System().AddActivity(strange);
    SActivityInfo& changed = OfKind(2);
    // The ids are copied because the check changes the list, after which the references above
    // shouldn't be relied on.
    const uint64_t changedId = changed.id;
    ++changed.version;
    changed.name = "old";
    SActivityInfo& same = OfKind(3);
    const uint64_t sameId = same.id;
    // The version stays as it was, so this name is lost only if the check fetches more than it has
    // to.
    same.name = "kept";

    System().Send_CheckActivity();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(System().GetActivityNum(), activities);
    EXPECT_FALSE(System().FindActivity(strange.id));
    EXPECT_NE(System().FindActivity(changedId)->name, "old");
    EXPECT_EQ(System().FindActivity(sameId)->name, "kept");
    // What the day's change asks for comes with the definition.
    EXPECT_TRUE(IsDailyActivity(GetUser()->GetActivities().GetActivityData(changedId)->kind));
}

TEST_F(ActivityClientTest, NothingUnlocksARankingThatHasJustBeenAskedFor) {
    for (const char* opened : {"at first", "again"}) {
        SCOPED_TRACE(opened);
        OpenWindow(kFuncActivities);
        ASSERT_TRUE(Settle() && TapText(OfKind(5).name) && Settle());
        // The entry can be tapped in the first round only. What was asked for then still holds
        // when the window is opened again.
        EXPECT_EQ(TapText("UI_ACTIVITY_TOP_6"), std::string(opened) == "at first");
        ASSERT_TRUE(Settle());
        EXPECT_FALSE(Shows("UI_ACTIVITY_TOP_6"));
        // A new list, as after a reconnect, unlocks nothing.
        const SActivityList list{System().GetActivities()};
        ASSERT_TRUE(
            servers.Send(kRole, Bytes(kGameSystemMessage, I16(System().GetIndex()), s2c_activity::kInit, list)));
        ASSERT_TRUE(Settle());
        EXPECT_FALSE(Shows("UI_ACTIVITY_TOP_6"));
        FindWindow(kFuncActivities)->CloseUI();
    }
}

class SampleEventsTest : public ActivityClientTest {};

TEST_F(SampleEventsTest, EachHasItsTexts) {
    // With an empty list the loop would pass without checking anything.
    ASSERT_GT(System().GetActivityNum(), 0);
    for (const SActivityInfo& listed : System().GetActivities()) {
        const SActivityInfo& event = *System().FindActivity(listed.id);
        std::vector<std::string> texts{event.name, event.title, event.content, event.extraText, event.progressLabel};
        for (const auto& [number, reward] : event.rewards) texts.push_back(reward.name);
        for (const std::string& text : texts) EXPECT_EQ(TellText(text).find("TOLD_"), std::string::npos) << text;
    }
}

}  // namespace
