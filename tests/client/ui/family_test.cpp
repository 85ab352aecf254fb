/*
 * Tests the family window and its helpers with the test in the servers' place. The fixture logs in
 * through the hub, then stops the servers and keeps its own copy of a family; a test changes that
 * copy, sends it as messages, and checks which texts the client shows. Changes to the copy stay
 * unseen until TellFamily is called. Requests the client sends get no answer unless the test tells
 * one.
 */
#include <algorithm>

#include "client/systems/family_client.h"
#include "client/ui/family/family_window.h"
#include "client/ui/family/text_input.h"
#include "client/ui/kit/player_card.h"
#include "client/ui/kit/time_left.h"
#include "common/data/resources.h"
#include "common/expr/interface_state.h"
#include "common/model/record/record_io.h"
#include "common/protocol/family.h"
#include "common/world/game_host.h"
#include "engine/widgets/edit_box.h"
#include "qo_lib/ini.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

constexpr char kManagement[] = "family_manage_label_48_1";  // one of its tabs

constexpr uint64_t kAnn = 11;  // the leader, unless a test says otherwise
constexpr uint64_t kBea = 12;
constexpr uint64_t kCyd = 13;

// The servers are silent: the test sends all messages about the family.
class FamilyWindowTest : public HubTest {
protected:
    // The servers must still run during the base SetUp, so they are silenced right after it. The
    // order in which members are added matters: Ann becomes member 0 and the player member 3, and
    // GiveJobs relies on these places.
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(HubTest::SetUp());
        m_serversRest = true;
        family.id = 1001;
        family.name = "Oaks";
        family.emblem = "emblem_1.png";
        for (const auto& [id, name, level] : {std::tuple(kAnn, "Ann", 40), {kBea, "Bea", 30}, {kCyd, "Cyd", 20}}) {
            family.AddMember(SFamilyPerson{id, name, "head101.png", static_cast<uint16_t>(level), 1});
        }
        family.AddMember(SFamilyPerson::Of(*GetUser()));
        // A fresh time keeps the leader from counting as away, which would offer the others more
        // actions.
        for (const FamilyInfo::Member& member : family.members) member->lastActiveTime = GetServerTime();
    }
    // Skipping the base step is what silences the servers, since frames go on without it.
    void BeforeFrame() override {
        if (!m_serversRest) HubTest::BeforeFrame();
    }

    // Plays one server message. The reply is first marked as answered, in case a request waits for
    // it, then the bytes go to the family system, and a frame lets the windows react. The bytes
    // are taken by value, so they outlive the packet that reads them.
    void Tell(const MessageNumber& id, std::string bytes) {
        ::App()->Link().AwaitedReplies().Answer(static_cast<int16_t>(FamilyMgrSystem()->GetIndex()), id);
        qo_lib::QoPacket in;
        in.BeginRead(bytes.data(), static_cast<int>(bytes.size()));
        FamilyMgrSystem()->ProcessCmd(id, in);
        Frame();
    }
    // Two messages make up a family: first which one the player belongs to, then its members,
    // written from the test's copy as it stands now.
    void TellFamily() {
        Tell(s2c_family::kOwn, Bytes(SOwnFamily{family.id, family.name, 0}));
        Tell(s2c_family::kMembers, Written([this](qo_lib::QoPacket& out) { family.SerializeMembers(out); }));
    }
    // A default SOwnFamily stands for no family. The list of families to join follows it, with its
    // length in one byte, so it can hold 255 at most.
    void TellNoFamily(std::vector<FamilyBase> joinList = {}) {
        Tell(s2c_family::kOwn, Bytes(SOwnFamily()));
        Tell(s2c_family::kJoinList,
             Written([&joinList](qo_lib::QoPacket& out) { SerializeList<uint8_t>(out, joinList); }));
    }
    void TellApplications(size_t count) {
        std::vector<FamilyApplyInfo> list(count);
        for (FamilyApplyInfo& application : list) application.name = "Dot";
        Tell(s2c_family::kApplications,
             Written([&list](qo_lib::QoPacket& out) { SerializeList<uint16_t>(out, list); }));
    }
    // Changes the test's copy alone; TellFamily has to follow before the client knows of it.
    void GiveJobs(uint8_t own, uint8_t ofAnn) {
        family.members[0]->job = ofAnn;
        family.members[3]->job = own;
    }
    static CGameFamilyOpenUI* Open() { return OpenWindow<CGameFamilyOpenUI>(kFuncFamily); }
    // The management page opens on the answer to a request made from the window, so the window
    // asks first and an empty list is told afterwards.
    void OpenManagement() {
        Open()->AskForApplications();
        TellApplications(0);
    }

    FamilyInfo family;

private:
    bool m_serversRest = false;
};

TEST_F(FamilyWindowTest, EachCodeHasItsWords) {
    // 3700 seconds are one hour, one minute and 40 seconds. The 40 are dropped, which gives the 1
    // and 1 expected for codes 23 and 27.
    GetUser()->family.waitSeconds = 3700;
    const int joinLevel = GetSpecialSetting("family", "join_level");
    const std::pair<int, std::string> cases[] = {
        {2, FormatText(LanStringFind("FAMILYE_NOT_LEVEL"), joinLevel)},
        {15, LanStringFind("VIP_USED_UP")},
        {23, FormatText(LanStringFind("FAMILYE_NOT_LEAVE_TIME"), 1, 1)},
        {24, LanStringFind("FAMILYE_NOT_OPEN")},
        {27, FormatText(LanStringFind("FAMILYE_NOT_KICK_TIME"), 1, 1)},
        {35, LanStringFind("FAMILYE_ALLREADY_IN_CHANGE3")},
    };
    for (const auto& [code, text] : cases) {
        CGameFamilyOpenUI::ShowError(code);
        EXPECT_EQ(BoxText(), text);
        EXPECT_TRUE(TapBox());
    }
    // Codes without words of their own must open no box.
    for (const int code : {0, 36, 255}) CGameFamilyOpenUI::ShowError(code);
    EXPECT_TRUE(Boxes().empty());
}

// The player may be accepted, removed or accepted again while watching.
TEST_F(FamilyWindowTest, ThePageFollowsThePlayer) {
    Open();
    // Two families with default values are enough here, as it is their number that g_familyCanJoin
    // has to show. Tapping the create tab sets it back to 0.
    TellNoFamily({{}, {}});
    EXPECT_TRUE(Shows("family_open_title"));
    EXPECT_EQ(g_familyCanJoin, 2);
    ASSERT_TRUE(TapText("family_open_create"));
    EXPECT_EQ(g_familyCanJoin, 0);

    GiveJobs(kFamilyLeader, kFamilyMember);
    TellFamily();
    EXPECT_TRUE(Shows("Oaks") && Shows("Ann") && !Shows("family_open_title"));
    OpenManagement();
    EXPECT_TRUE(Shows(kManagement));
    // Left open on purpose: it must close by itself once the player has no family, as checked at
    // the end.
    OpenFamilyInput(EFamilyText::kName);

    // The player is now a plain member, so the management page he is looking at has to go.
    GiveJobs(kFamilyMember, kFamilyLeader);
    TellFamily();
    EXPECT_FALSE(Shows(kManagement));

    TellNoFamily();
    EXPECT_TRUE(Shows("family_open_none") && !Shows("Ann"));
    EXPECT_FALSE(FindWindow(kFuncFamilyInput));
}

TEST_F(FamilyWindowTest, AFoundFamilyStandsAloneUntilATabIsTapped) {
    std::vector<FamilyBase> families(2);
    families[0].name = "Oaks";
    families[1].name = "Elms";
    families[1].id = 1002;
    Open();
    TellNoFamily(families);
    constexpr int kJoinTab = 9;
    constexpr int kCreateTab = 11;
    for (const int tab : {kJoinTab, kCreateTab}) {
        ASSERT_TRUE(TapText("family_open_find"));
        // The order is that of a real search: the request, a join list holding just the match,
        // then the result. The short list replaces the two families, so the window must bring back
        // the full list by itself.
        FamilyMgrSystem()->Send_FindFamily(1002);
        Tell(s2c_family::kJoinList, Written([&](qo_lib::QoPacket& out) {
                 std::vector<FamilyBase> found = {families[1]};
                 SerializeList<uint8_t>(out, found);
             }));
        Tell(s2c_family::kFound, Bytes(uint8_t{kFamilyOk}));
        EXPECT_TRUE(Shows("Elms") && !Shows("Oaks"));
        // The first round taps the join tab twice; the second goes to the create tab and back.
        // Both must end the search and show both families.
        for (const int tapped : {tab, kJoinTab}) Tap(*FindWindow(kFuncFamily)->Find(tapped));
        EXPECT_TRUE(Shows("Elms") && Shows("Oaks"));
    }
}

TEST_F(FamilyWindowTest, ALateAnswerOpensNoManagement) {
    GiveJobs(kFamilyLeader, kFamilyMember);
    TellFamily();
    // Opening the page anew drops the earlier wish to manage, so applications that arrive now are
    // stored but open nothing.
    Open()->OpenUI();
    TellApplications(1);
    EXPECT_FALSE(Shows(kManagement));

    OpenManagement();
    ASSERT_TRUE(TapText(kManagement));
    EXPECT_TRUE(Shows("family_manage_none"));
    // Here the page is already open, so the same message has to refill it in place.
    TellApplications(2);
    EXPECT_TRUE(Shows("Dot") && !Shows("family_manage_none"));
}

// The servers may tell of the requests at any moment.
TEST_F(FamilyWindowTest, ARefillTurnsNoRefusalIntoConsent) {
    GiveJobs(kFamilyLeader, kFamilyMember);
    TellFamily();
    Open()->OpenUI();
    OpenManagement();
    ASSERT_TRUE(TapText(kManagement));
    TellApplications(1);
    // Gives the middle of a shown text in world coordinates, or a default Vec2 when the text isn't
    // shown.
    const auto placeOf = [](const char* key) {
        const Node* text = FindShownText(*RunningScene(), LanStringFind(key));
        return text ? text->ToWorld(text->Middle()) : Vec2();
    };
    // Both places are taken before the list is refilled, so the finger keeps to the old layout.
    const Vec2 refuse = placeOf("UI_FAMILY_BUTTON_MGR_CANCEL"), accept = placeOf("UI_FAMILY_BUTTON_MGR_AGREE");
    // The finger goes down at 0.3 of the way from refuse to accept, on the refusing side. Lifted
    // at 0.7 it has crossed to the other button, and nothing may be sent; lifted at 0.3 the
    // refusal counts despite the refill. The 0.7 has to come first, because the request sent at
    // 0.3 stays unanswered and would still be found in a later round.
    for (const float share : {0.7f, 0.3f}) {
        const Vec2 lifted = Mix(refuse, accept, share);
        Pass(325);  // or the hub takes it for a double tap
        host.Press(Mix(refuse, accept, 0.3f));
        host.Move(lifted);
        TellApplications(1);
        host.Lift(lifted);
        const bool hasAnswered = ::App()->Link().AwaitedReplies().Has(
            static_cast<int16_t>(FamilyMgrSystem()->GetIndex()), s2c_family::kApplicationDealt);
        // Comparing floats is exact here, as both sides come from the same literal.
        EXPECT_EQ(hasAnswered, share == 0.3f);
    }
}

TEST_F(FamilyWindowTest, AMemberMayDoWhatHisJobAllows) {
    // The order matters, as it gives the places in the strings below. For example, 101100 means
    // that handing over, kicking and giving a job are offered, while the second, fifth and sixth
    // actions are not. With an heir named it becomes 011100: cancelling takes the place of handing
    // over.
    const char* kActions[] = {"UI_FAMILY_BUTTON_MGR_CHANGE",  "UI_FAMILY_BUTTON_MGR_CANCEL_CHANGE",
                              "UI_FAMILY_BUTTON_MGR_KICK",    "UI_FAMILY_BUTTON_MGR_JOB_SET",
                              "UI_FAMILY_BUTTON_MGR_JOB_DEL", "UI_FAMILY_BUTTON_MGR_JOB_KICK_LEADER"};
    struct {
        uint8_t own;
        uint8_t ofAnn;
        bool leaderIsAway;
        uint64_t heir;
        std::string shown;  // a 1 for each action that some row offers
    } cases[] = {
        {kFamilyLeader, kFamilyMember, false, 0, "101100"},    {kFamilyLeader, kFamilyElder, false, 0, "101110"},
        {kFamilyLeader, kFamilyMember, false, kBea, "011100"}, {kFamilyElder, kFamilyLeader, false, 0, "001000"},
        {kFamilyElder, kFamilyLeader, true, 0, "001001"},      {kFamilyElder, kFamilyLeader, true, kBea, "001000"},
    };
    // The player starts as leader to get into the management page. The cases then make him leader
    // or elder, but not a plain member, who would lose the page.
    GiveJobs(kFamilyLeader, kFamilyMember);
    TellFamily();
    Open()->OpenUI();
    OpenManagement();
    for (const auto& [own, ofAnn, leaderIsAway, heir, shown] : cases) {
        SCOPED_TRACE(shown);
        GiveJobs(own, ofAnn);
        // A last visit at time 0 makes the leader long absent. Then an elder may move to remove
        // him, unless a handover is already under way.
        family.members[0]->lastActiveTime = leaderIsAway ? 0 : GetServerTime();
        // An heir of 0 means no handover. The time lies 100 seconds ahead, so a handover that has
        // an heir is still pending.
        family.handOver = {heir, GetServerTime() + 100};
        TellFamily();
        std::string found;
        for (const char* action : kActions) found += Shows(action) ? '1' : '0';
        EXPECT_EQ(found, shown);
    }
}

TEST_F(FamilyWindowTest, AVoteShowsEachWhatHeMayAnswer) {
    struct {
        uint8_t own;
        uint64_t starter;  // 0 means the player
        // Whoever started the vote has a single button, so his row names it twice.
        const char* answers[2];
    } cases[] = {
        {kFamilyLeader, kBea, {"UI_FAMILY_BUTTON_MGR_AGREE", "UI_FAMILY_BUTTON_MGR_CANCEL"}},
        {kFamilyMember, 0, {"BUTTON_CANCEL", "BUTTON_CANCEL"}},
        {kFamilyMember, kBea, {"UI_FAMILY_KICK_TEXT4", "UI_FAMILY_BUTTON_MGR_JOB_KICK_LEADER1"}},
    };
    Open();
    for (const auto& [own, starter, answers] : cases) {
        // There is one leader in either case: the player himself, or else Ann.
        GiveJobs(own, own == kFamilyLeader ? kFamilyMember : kFamilyLeader);
        // The vote ends in 7260 seconds, two hours and one minute, and the window must show the
        // same text as TimeLeftText gives for that number.
        family.deposition = {starter ? starter : GetUser()->GetDbId(), GetServerTime() + 7260};
        TellFamily();
        KeepPicture("vote-" + std::to_string(own));
        for (const char* answer : answers) EXPECT_TRUE(Shows(answer)) << answer;
        EXPECT_TRUE(Shows(TimeLeftText(7260)));
        EXPECT_EQ(Shows("UI_FAMILY_BUTTON_MGR_AGREE"), own == kFamilyLeader);
        EXPECT_EQ(Shows("family_list_leave"), own != kFamilyLeader);
    }
}

TEST_F(FamilyWindowTest, ACardOpensForOthersOnlyAndBlocksThem) {
    TellFamily();
    Open()->OpenUI();
    const engine::Node* own = FindShownText(*FindWindow(kFuncFamily), GetUser()->name);  // the city shows it too
    ASSERT_TRUE(own);
    // A tap on one's own name must open no card, while the same tap on Bea's does.
    Tap(*own);
    EXPECT_FALSE(Shows("chat_label_26"));
    ASSERT_TRUE(TapText("Bea") && TapText("chat_label_26"));
    EXPECT_TRUE(GetUser()->IsChatBlack(kBea));
    // Time for the card to close after the block.
    Pass(200);
    EXPECT_FALSE(Shows("chat_label_26"));
}

TEST_F(FamilyWindowTest, OnlyTheFirstNewNameIsFree) {
    // Gold of this kind is given first, so that an empty purse doesn't get in the way of the
    // question about the price.
    GetUser()->data.diamonds = 1000;
    const std::string question = FormatText(LanStringFind("UI_FAMILY_CHANGE_NAME"),
                                            static_cast<int>(GetSpecialSetting("family", "change_name_diamond")));
    for (const int renames : {0, 1}) {
        // The count belongs to the family and reaches the client with TellFamily. At 0 the name is
        // changed without a question; at 1 the price is asked first.
        family.renames = static_cast<uint16_t>(renames);
        TellFamily();
        OpenFamilyInput(EFamilyText::kName);
        Frame();
        FindWindow(kFuncFamilyInput)->Find<EditBox>(30)->SetText("Elms");
        ASSERT_TRUE(TapText("family_info_mgr_27"));
        EXPECT_EQ(Shows(question), renames == 1);
        // The refusal is told in both rounds, although the question of the second is not
        // confirmed, and its box has to be the one in front.
        Tell(s2c_family::kNameChanged, Bytes(U8{kFamilyNameTaken}));
        EXPECT_EQ(BoxText(), LanStringFind("FAMILYE_NAME_HAVE"));
        EXPECT_TRUE(TapBox());
    }
}

TEST_F(FamilyWindowTest, TheTimeLeftHasTwoUnitsAtMost) {
    // The limits belong to the smaller unit: 60 seconds still read like 0, and 86400 are still 24
    // hours and 0 minutes. One second more turns them into 0 hours and 1 minute, and into 1 day
    // and 0 hours.
    const std::pair<uint32_t, std::string> cases[] = {
        {0, LanStringFind("UI_FAMILY_TEXT_TIME3")},
        {60, LanStringFind("UI_FAMILY_TEXT_TIME3")},
        {61, FormatText(LanStringFind("UI_FAMILY_TEXT_TIME2"), 0, 1)},
        {86400, FormatText(LanStringFind("UI_FAMILY_TEXT_TIME2"), 24, 0)},
        {86401, FormatText(LanStringFind("UI_FAMILY_TEXT_TIME1"), 1, 0)},
    };
    for (const auto& [seconds, text] : cases) EXPECT_EQ(TimeLeftText(seconds), text);
}

}  // namespace
