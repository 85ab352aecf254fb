/*
 * Runs the client against the local servers and checks that its copy of the player follows theirs
 * through gifts, lost connections, a switch of server and a change of day. The role is changed on
 * the server's side, the traffic settles, and then the client's copy is checked. The remaining
 * tests cover messages on the screen: they mostly look for visible nodes placed directly on the
 * running scene and move time on with host.Wait.
 */
#include "client/systems/sync/sync_system.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/toast.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/protocol/sync.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/hero/roster_bonus.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "engine/host/screen.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"
#include "tests/client/online_test.h"

using localserver::Gift;

namespace {

class SyncOnlineTest : public OnlineTest {
protected:
    using Texts = std::vector<std::string>;

    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(EnterGame());
    }

    void ExpectAsOnTheServer() {
        Settle();
        const CGameUser& user = *GetUser();
        EXPECT_EQ(user.GetLevel(), Player().level);
        EXPECT_EQ(user.data.money, Player().money);
        EXPECT_EQ(user.data.diamonds, Player().diamonds);
        EXPECT_EQ(user.stamina.points, Player().stamina);
    }
    // Each call adds 500 of the five gifts and 5 stamina; a heroId of 0 leaves out the hero and
    // the 3 items. A failed ASSERT ends only this helper, not the test that called it.
    void GiveOfEverything(uint32_t heroId) {
        for (const Gift gift : {Gift::kMoney, Gift::kExp, Gift::kDiamonds, Gift::kVipPoints, Gift::kFeats}) {
            ASSERT_TRUE(servers.Give(kRole, gift, 500));
        }
        ASSERT_TRUE(servers.Give(kRole, Gift::kStamina, 5));
        if (!heroId) return;
        ASSERT_TRUE(servers.Give(kRole, Gift::kHero, 1, heroId));
        ASSERT_TRUE(servers.Give(kRole, Gift::kItem, 3, 4001));
    }

    template <class T>
    static std::vector<T*> OnScene() {
        return On<T>(*engine::RunningScene());
    }
    template <class T>
    static std::vector<T*> On(const engine::Node& parent) {
        std::vector<T*> nodes;
        for (const auto& child : parent.Children()) {
            // The cast also accepts derived types, so On<engine::Node> finds every visible child;
            // grandchildren aren't searched.
            T* node = dynamic_cast<T*>(child.Get());
            if (node && node->IsVisible()) nodes.push_back(node);
        }
        return nodes;
    }
    static Texts Rows() {  // from the bottom up
        std::vector<engine::Label*> labels = OnScene<engine::Label>();
        std::sort(labels.begin(), labels.end(), [](auto* a, auto* b) { return a->Position().y < b->Position().y; });
        Texts texts;
        for (const engine::Label* label : labels) texts.push_back(label->GetText());
        return texts;
    }
    static std::string Marquee() {
        return OnScene<CGameRichLabel>().empty() ? "" : OnScene<CGameRichLabel>().front()->getString();
    }
};

TEST_F(SyncOnlineTest, TheClientsCopyFollowsTheServer) {
    CGameUser& user = *GetUser();
    const int heroes = user.GetHeroes().GetHeroCount();
    const int items = user.GetBags().GetItemCount(4001);
    GiveOfEverything(0);
    ExpectAsOnTheServer();
    EXPECT_GT(user.GetLevel(), 1);
    GiveOfEverything(120);
    ExpectAsOnTheServer();

    ASSERT_TRUE(DropConnection());
    // Given while the client is cut off, so only the reconnect can bring it.
    GiveOfEverything(121);
    ASSERT_TRUE(AwaitReconnect());
    ExpectAsOnTheServer();
    // Three rounds of 500. Two of them also gave a hero and 3 items each, hence the + 2 and + 6
    // below.
    EXPECT_EQ(user.vip.rewardPoints, 1500u);
    EXPECT_EQ(user.campWar.feats, 1500);
    EXPECT_EQ(user.GetHeroes().Heroes().size(), heroes + 2u);
    EXPECT_EQ(user.GetBags().GetItemCount(4001), items + 6);
}

TEST_F(SyncOnlineTest, TheChallengeIsToldOnRequest) {
    SystemSync()->Send_Kuso();
    EXPECT_TRUE(Await([] { return App()->kusoEndTime > GetServerTime(); }));
}

// Notes, whenever the roster has been read, how many of the player's heroes carry a bonus of ours just once.
class RosterReadTest : public OnlineTest {
protected:
    struct Readings : qo_lib::QoObject {
        Readings() { Listen(EVENT_ROSTER_READ, this, &Readings::Note); }
        void Note(CGameUser* user) {
            EXPECT_EQ(user, GetUser());
            const std::vector<CGameNpc*> heroes = user->GetHeroes().Heroes();
            // 100 + 7 is the rate with the bonus on once; a hero without it, or with it on twice,
            // isn't counted.
            carriers.push_back(std::count_if(heroes.begin(), heroes.end(), [](const CGameNpc* hero) {
                return hero->data[kAttrMagicD].rate == 100 + kPercent;
            }));
        }

        std::vector<int> carriers;
    };
    static constexpr uint8_t kMagicDefencePercent = 15;
    static constexpr int kPercent = 7;

    // Nothing calls it by hand: it takes part from its construction, which comes before
    // StartApp(), so the first reading already finds it.
    const CRosterBonus bonus{"test", [](auto&, auto&) { return SBonus{{{kMagicDefencePercent, kPercent}}, {}}; }};
};

TEST_F(RosterReadTest, ComesOnceOnEveryWayAndFindsTheBonusesOn) {
    ASSERT_TRUE(StartApp());
    Readings readings;
    // Settles, then hands over the readings and leaves the list empty, so each comparison sees
    // only what came since the last one.
    const auto heard = [&] { return Settle(), std::exchange(readings.carriers, {}); };
    ASSERT_TRUE(EnterGame());
    // One reading in which every hero carries the bonus. The check for more than 0 keeps an empty
    // roster from passing as a match.
    const std::vector once{GetUser()->GetHeroes().GetHeroCount()};
    ASSERT_GT(once[0], 0);
    EXPECT_EQ(heard(), once);

    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_EQ(heard(), once);
    ASSERT_TRUE(servers.Switch(kRole) && Await([this] { return Player().away && Player().connected; }));
    EXPECT_EQ(heard(), once);

    // Sends the client its own user back in the given form. A value in missing cuts bytes off the
    // end, which makes a packet that can't be read whole.
    const auto tell = [](int32_t mode, int missing) {
        qo_lib::QoPacket form(qo_lib::QoPacket::kMaxCapacity), in;
        form.BeginWrite();
        GetUser()->Serialize(WriteFields(form, static_cast<uint8_t>(mode)), mode);
        in.BeginRead(form.GetData(), form.GetDataSize() - missing);
        return SystemSync()->ProcessCmd(s2c_sync::kUserUpdate, in);
    };
    EXPECT_TRUE(tell(CGameUser::kFullForm, 0));
    EXPECT_EQ(heard(), once);
    EXPECT_TRUE(tell(CGameUser::kDailyForm, 0));
    EXPECT_TRUE(heard().empty());
    EXPECT_FALSE(tell(CGameUser::kFullForm, 1));
    EXPECT_EQ(heard(), once) << "of the heroes who were put back";
}

TEST_F(SyncOnlineTest, TheClientsOwnCreaturesKeepClearOfTheServersIds) {
    const uint32_t own = HeroSystem_Shared()->CreateNpc(120)->GetObjId();
    EXPECT_GE(own, 0x40000000u);
    // The server's hero has the same kind, 120, so separate id ranges must keep the client's own
    // creature from being replaced or given a master when the roster is read anew.
    ASSERT_TRUE(servers.Give(kRole, Gift::kHero, 1, 120) && DropConnection() && AwaitReconnect());
    ASSERT_TRUE(FindNpc(own));
    EXPECT_FALSE(FindNpc(own)->master);
    EXPECT_LT(GetUser()->GetHeroes().FindHeroByIndex(120)->GetObjId(), 0x40000000u);
}

using DayChangeTest = OnlineTest;

TEST_F(DayChangeTest, ItComesFromTheServer) {
    ASSERT_TRUE(StartApp());
    // Leaves the change of day ten seconds ahead, so that it falls inside the wait below and not
    // before the login.
    clock.Pass(((12 + CROSS_DAY_HOUR) * 3600 - 10) * 1000);
    ASSERT_TRUE(EnterGame());
    GetUser()->orvik.freeFights = 99;  // the client's own reset leaves it
    GetUser()->goldHand.uses = 3;
    const uint32_t day = GetUser()->days.lastReset;
    EXPECT_TRUE(AwaitOverTime(70, [] { return GetUser()->orvik.freeFights != 99; }));
    EXPECT_EQ(GetUser()->goldHand.uses, 0);
    EXPECT_NE(GetUser()->days.lastReset, day);
}

TEST_F(SyncOnlineTest, TheCentreShowsTheNewestThreeOnWhateverSceneRuns) {
    for (const char* text : {"one", "two", "three", "four"}) SystemSync()->CenterMsg(text);
    EXPECT_EQ(Rows(), (Texts{"four", "three", "two"}));
    engine::ShowScene(engine::create<CGameBaseScene>());
    // After 4 seconds the rows are half faded, about 127 of 255, and by 5.3 nothing of theirs is
    // left on the scene.
    host.Wait(4);
    ASSERT_EQ(Rows(), (Texts{"four", "three", "two"}));
    EXPECT_NEAR(OnScene<engine::Label>().front()->Opacity(), 127, 20);
    EXPECT_GT(OnScene<engine::Sprite>().front()->Width(), 0);
    host.Wait(1.3f);
    EXPECT_EQ(engine::RunningScene()->ChildCount(), 0u);
}

TEST_F(SyncOnlineTest, TheMarqueeRunsOneTextAfterTheOther) {
    for (const char* text : {"first", "", "second"}) SystemSync()->MarqueeMsg(text);
    // The text starts at the right edge and runs 50 units a second: 10 seconds bring it to the
    // width less 500, and width / 50 seconds take it across. The empty text must get no turn, or
    // it would push the second one back.
    host.Wait(10);
    ASSERT_EQ(Marquee(), "first");
    EXPECT_NEAR(OnScene<CGameRichLabel>().front()->Position().x, engine::ScreenSize().width - 500, 25);
    const float crossing = engine::ScreenSize().width / 50;
    engine::ShowScene(engine::create<CGameBaseScene>());
    host.Wait(crossing);
    EXPECT_EQ(Marquee(), "second");
    host.Wait(crossing);
    EXPECT_TRUE(OnScene<engine::Node>().empty());
}

TEST_F(SyncOnlineTest, TheLogKeepsTwentyLines) {
    auto& panel = engine::RunningScene()->Put<engine::Node>(engine::At(0, 0).Tag(CSystemMessages::kLogPanelTag));
    auto& label = panel.Put<engine::Label>(engine::At(0, 0).Tag(CSystemMessages::kLogLabelTag));
    std::string kept;
    for (int line = 0; line <= 20; ++line) {
        GetUser()->SysMsg(std::to_string(line), kSysMsgLog);
        if (line > 0) kept += std::to_string(line) + "\n";
    }
    EXPECT_EQ(label.GetText(), kept);
}

TEST_F(SyncOnlineTest, AMessageGoesToEveryPlaceThatItNames) {
    ASSERT_TRUE(servers.Tell(kRole, "Hail", kSysMsgCenter | kSysMsgMarquee | kSysMsgTipBox | kSysMsgToast));
    // One message feeds all four places, so waiting for the marquee is enough for the others.
    ASSERT_TRUE(Await([] { return Marquee() == "Hail"; }));
    EXPECT_EQ(Rows(), Texts{"Hail"});
    EXPECT_EQ(BoxText(), "Hail");
    EXPECT_EQ(On<CGameTipAutoDisappear>(*Hud()).size(), 1u);
}

TEST_F(SyncOnlineTest, APictureShowsForTwoSeconds) {
    const engine::SheetHold sheet(kCommonSheet);
    GetUser()->showImg("no_such_frame.png");
    // The missing frame adds no sprite, so one is counted at 1.5 seconds and none at 2.1.
    GetUser()->showImg("shade_19.png");
    host.Wait(1.5f);
    EXPECT_EQ(OnScene<engine::Sprite>().size(), 1u);
    host.Wait(0.6f);
    EXPECT_TRUE(OnScene<engine::Sprite>().empty());
}

}  // namespace
