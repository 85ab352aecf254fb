/*
 * Feeds encoded server commands to SystemSync() and, in the last test, reads what the client
 * itself sends. The first two tests hold their commands in tables: an id, a payload and, where
 * there is something to see, a check on the user, the fighters or the events raised. Later rows
 * build on the state that earlier ones leave, so their order matters. Each table is sent again
 * after the user or the hero of the fight has been taken away, when every command must still be
 * accepted.
 */
#include "common/expr/formula_events.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user_events.h"
#include "common/protocol/sync.h"
#include "tests/client/server_fight_test.h"

using namespace s2c_sync;

namespace {

class SyncCommandsTest : public ServerFightTest {
protected:
    static std::string Block(const std::string& bytes) { return Bytes(static_cast<uint16_t>(bytes.size())) + bytes; }
    static std::string Walk(uint32_t id, int16_t from, int16_t to) {
        return Bytes(id, from) + Block(Bytes(ACT_MoveTo, uint8_t{200}, int8_t{1}, true, to));
    }
    // Gives -1 both when nothing runs and when the current action isn't a walk.
    static int WalksTo(const CGameNpc& npc) {
        CAction* action = npc.Action().GetCurAction();
        return action && action->type == ACT_MoveTo ? action->As<CActionMoveTo>()->targetX : -1;
    }
    static std::string OneEffect(uint32_t id, uint16_t effectId) {
        return Bytes(id, uint8_t{1}, uint8_t{1}, effectId, 5);
    }
};

// Keeps the arguments of the last event of each kind, so that a table row can compare them as one
// value.
class DisplayEvents : public qo_lib::QoObject {
public:
    DisplayEvents() {
        Listen(EVENT_SYSC_CHANGE_BACK_MAP, this, &DisplayEvents::OnBackground);
        Listen(EVENT_SYSC_CHANGE_MODEL_RATE, this, &DisplayEvents::OnRate);
    }

    std::string background;
    std::vector<double> rate;

private:
    void OnBackground(CMap*, const char* sheet, const char* frame, uint32_t ms) {
        background = std::string(sheet) + " " + frame + " " + std::to_string(ms);
    }
    void OnRate(uint32_t id, CMap*, float factor, uint32_t ms, float grow, float shrink) {
        rate = {1.0 * id, factor, 1.0 * ms, grow, shrink};
    }
};

TEST_F(SyncCommandsTest, ThoseAboutThePlayer) {
    CGameUser& user = *GetUser();
    // The whole form creates the heroes again, without the changes from a fight.
    ASSERT_TRUE(Takes(SystemSync(), kUserUpdate, Bytes(uint8_t{255}) + UserForm(CGameUser::kFullForm)));
    // A function and not a pointer, because the first row replaces the heroes and a kept pointer
    // would be left dangling.
    const auto first = [&] { return user.GetHeroes().GetHero(0); };
    const uint32_t later = GetServerTime() + 7;
    const EventCount money(EV_CreMoneyChanged), diamonds(EV_CreDiamondChanged), stamina(EV_UserChangedBp),
        points(EV_UserChangedSP), orvik(EV_UserOrvikPatchChanged), pve(EV_UserPveOrvikPatchChanged),
        tower(EV_UserBabelPatchChanged), lbs(EV_UserLBSFragmentChanged), feats(EV_UserFeatsChanged),
        level(EV_CreLevelUp), charm(EVENT_NPC_CHARM_CHANGED), said(EVENT_SYSMSG), shown(EVENT_SHOWIMG);

    // Each changed value is written into a form and then put back, so the checks for 9 uses and
    // for forcing can only pass if the command brings them.
    user.goldHand.uses = 9;
    const std::string daily = UserForm(CGameUser::kDailyForm);
    user.goldHand.uses = 0;
    user.guide.forcing = true;
    const std::string whole = UserForm(CGameUser::kFullForm);
    user.guide.forcing = false;

    // All payloads are built before any row runs. The charm row takes its hero's id before the
    // first row replaces the heroes, and finds him afterwards only because the form carries the
    // same id.
    const std::vector<Case> cases = {
        {kUserUpdate, Bytes(uint8_t{255}) + whole, [&] { return user.guide.forcing && first(); }},
        {kCrossDay, Bytes(uint8_t{1}) + daily, [&] { return user.goldHand.uses == 9; }},
        {kCrossDay, Bytes(uint8_t{3})},
        {kStamina, Bytes(int16_t{17}, 55u, later),
         [&] {
             // A stamina packet also sets the clock: 17, 55 and later become the points, the time
             // of the last addition and GetServerTime().
             return user.stamina.points == 17 && user.stamina.lastAddTime == 55 && GetServerTime() == later &&
                    stamina.count;
         }},
        {kServerTime, Bytes(later + 1), [&] { return GetServerTime() == later + 1; }},
        {kMoney, Bytes(11, 1), [&] { return user.data.money == 11 && money.count == 1; }},
        {kDiamonds, Bytes(12, 1), [&] { return user.data.diamonds == 12 && diamonds.count == 1; }},
        {kOrvikPatch, Bytes(13, 1), [&] { return user.orvik.patches == 13 && orvik.count == 1; }},
        {kPveOrvikPatch, Bytes(14, 1), [&] { return user.pveOrvik.patches == 14 && pve.count == 1; }},
        {kBabelPatch, Bytes(15, 1), [&] { return user.tower.patches == 15 && tower.count == 1; }},
        {kLbsFragment, Bytes(16, 1), [&] { return user.lbs.fragments == 16 && lbs.count == 1; }},
        {kFeats, Bytes(17, 1), [&] { return user.campWar.feats == 17 && feats.count == 1; }},
        {kSkillPoints, Bytes(uint8_t{3}, 66u, uint8_t{2}),
         [&] { return user.skillPoints.points == 3 && user.skillPoints.purchases == 2 && points.count; }},
        {kLevelUp, Bytes(uint16_t{30}),
         [&] { return user.GetLevel() == 30 && App()->GetChatLevel() == 30 && level.count; }},
        {kExp, Bytes(uint8_t{1}, 2), [&] { return user.data.exp == 2; }},
        {kExp, Bytes(uint8_t{0}, 0, 3), [&] { return first()->data.exp == 3; }},
        {kExp, Bytes(uint8_t{0}, -1, 3)},
        {kCharm, Bytes(first()->GetObjId(), uint8_t{2}), [&] { return first()->charmCount == 2 && charm.count; }},
        {kCharm, Bytes(kFoe, uint8_t{2})},
        {kRewardVip, Bytes(40u), [&] { return user.vip.rewardPoints == 40; }},
        {kKusoData, Bytes(77u) + Block("\x05\x07"), [&] { return App()->kusoEndTime == 77 && user.IsKUSOFinished(2); }},
        {kKusoData, Bytes(78u) + Block(""), [&] { return App()->kusoEndTime == 78 && user.IsKUSOFinished(2); }},
        {kSysMsg, Bytes("Hail", uint8_t{0}), [&] { return said.count == 1; }},
        {kShowImage, Bytes("no_such_frame.png"), [&] { return shown.count == 1; }},
    };
    Check(SystemSync(), cases);

    World()->DestroyObject(&user, true);
    ASSERT_FALSE(GetUser());
    // Only ids and payloads are used now. The checks refer to the destroyed user and must not run
    // again.
    for (const Case& command : cases) EXPECT_TRUE(Takes(SystemSync(), command.id, command.payload)) << command.id;
}

TEST_F(SyncCommandsTest, ThoseAboutTheFight) {
    const uint32_t hero = Hero().GetObjId();
    const EventCount jumps(EVENT_SYSC_POSITION), shown(EV_CreShowAttribChanged), deaths(EVENT_CRE_DIE);
    const DisplayEvents display;
    // Foe() starts at 600. A walk from 700 is 100 off and leaves him there, while one from 450 is
    // 150 off and moves him to 450. The hero is also 150 off, 300 against 450, yet keeps his own
    // place and takes only the target.
    const std::vector<Case> cases = {
        {kActionBegin, Walk(kFoe, 700, 800), [] { return WalksTo(Foe()) == 800 && Foe().GetPosX() == 600; }},
        {kActionBegin, Walk(kFoe, 450, 810), [] { return WalksTo(Foe()) == 810 && Foe().GetPosX() == 450; }},
        {kActionBegin, Walk(hero, 450, 820), [] { return WalksTo(Hero()) == 820 && Hero().GetPosX() == 300; }},
        {kActionBegin, Walk(kNobody, 450, 830)},
        {kActionBegin, Bytes(kFoe, int16_t{900}) + Block("")},
        {kActionUpdate, Bytes(kFoe, int16_t{840}), [] { return WalksTo(Foe()) == 840; }},
        {kPosition, Bytes(kFoe, 500), [&] { return Foe().GetPosX() == 500 && jumps.count == 1; }},
        {kShownAttributes, Bytes(int16_t{7}, kFoe, uint8_t{2}, 500, -50),
         [] {
             // The first number is a mask of the values that follow. 7 brings all three: keepAlive
             // 2, 500 on top of 1000 health, and -50 speed. 2 in the next row brings only the
             // health, whose 0 takes it back to 1000 and leaves keepAlive alone.
             return Foe().traits.keepAlive == 2 && Foe().data.Value(kAttrMaxHp) == 1500 &&
                    Foe().data[kAttrMoveSpeed].additions == -50;
         }},
        {kShownAttributes, Bytes(int16_t{2}, kFoe, 0),
         [&] { return Foe().traits.keepAlive == 2 && Foe().data.Value(kAttrMaxHp) == 1000 && shown.count == 2; }},
        {kShownAttributes, Bytes(int16_t{5}, kNobody, uint8_t{2}, 1)},
        {kEffects, OneEffect(kFoe, 1), [] { return Foe().Effects().FindEffect(1); }},
        {kEffects, OneEffect(kFoe, 404)},
        {kEffects, OneEffect(hero, 1)},
        {kEffects, OneEffect(GetUser()->GetObjId(), 1)},
        {kSpecialState, Bytes(int16_t{0x7e}), [] { return !Hero().HasState(kStateMove); }},
        {kFury, Bytes(kFoe, 300), [] { return Foe().data.fury == 300; }},
        {kFury, Bytes(kFoe, -100), [] { return Foe().data.fury == 200; }},
        {kFury, Bytes(kFoe, INT32_MIN), [] { return Foe().data.fury == 0; }},
        {kCreatureDie, Bytes(kFoe, hero, uint8_t{1}), [&] { return Foe().data.hp == 0 && deaths.count == 1; }},
        {kCreatureDie, Bytes(kNobody, hero, uint8_t{1})},
        {kCreatureRevive, Bytes(kFoe, kNobody, 0.5f, int16_t{650}),
         [] { return !Foe().IsDead() && Foe().data.hp == 500 && Foe().GetPosX() == 650; }},
        {kMapBackground, Bytes("night", "moon", 900u), [&] { return display.background == "night moon 900"; }},
        {kModelRate, Bytes(kFoe, 2.0f, 3.0f, 4.0f, 5u),
         [&] {
             // The packet has the time last and the event has it third, so 2, 3, 4, 5 is heard as
             // 2, 5, 3, 4.
             return display.rate == std::vector<double>{kFoe, 2, 5, 3, 4};
         }},
    };
    // The fury rows add up: 300, then -100 leaves 200, and INT32_MIN stops at 0. The revival gives
    // half of the maximum health, 500 of 1000, because an earlier row has taken the added 500
    // away.
    Check(SystemSync(), cases);

    // Without this hero the commands are still accepted but change nothing: the walks would
    // otherwise give Foe() a target, and the death row would raise a second event.
    GetUser()->SetServerFightHero(nullptr);
    for (const Case& command : cases) EXPECT_TRUE(Takes(SystemSync(), command.id, command.payload)) << command.id;
    EXPECT_EQ(WalksTo(Foe()), -1);
    EXPECT_EQ(deaths.count, 1);
}

TEST_F(SyncCommandsTest, OnlyTheHerosOwnActionsAreReported) {
    using Packets = std::vector<std::string>;
    const auto request = [](int16_t id, auto... fields) {
        return Packets{Message(SystemSync(), id, Bytes(fields...))};
    };
    CObjectAction& action = Hero().Action();

    // The hero stands at 300, so a walk to 100 is reported as direction -1 with the action's
    // number 5, without the target.
    action.SetMoveTo(100, 5);
    EXPECT_EQ(TakeRequests(), request(c2s_sync::kMoveBegin, int8_t{-1}, uint8_t{5}));
    action.UpdateMoveTo(50);
    EXPECT_EQ(TakeRequests(), request(c2s_sync::kMoveUpdate, int16_t{50}));
    action.SetPlayPose("cheer", true, 6);
    EXPECT_EQ(TakeRequests(), request(c2s_sync::kPoseBegin, "cheer", true, uint8_t{6}));
    action.Set(ACT_Clear, 7);
    EXPECT_EQ(TakeRequests(), request(c2s_sync::kIdleBegin, uint8_t{7}));

    action.SetMoveBy(1, 8);  // a tap on the stick
    action.UpdateMoveTo(300);
    EXPECT_EQ(TakeRequests(), (Packets{Message(SystemSync(), c2s_sync::kMoveBegin, Bytes(int8_t{1}, uint8_t{8})),
                                       Message(SystemSync(), c2s_sync::kMoveUpdate, Bytes(int16_t{300}))}));

    // Three cases stay silent: an action with a server's number, the actions of Foe(), and the
    // hero's own action once the map's type is 0.
    action.SetMoveTo(900, CAction::kFirstServerId);
    Foe().Action().SetMoveTo(100, 8);
    EXPECT_EQ(TakeRequests(), Packets{});
    Hero().GetMap()->type = 0;
    action.SetMoveTo(900, 9);
    EXPECT_EQ(TakeRequests(), Packets{});

    // The flag decides what follows it: true sends the stored location id as 64 bits and ignores
    // the text, false sends the text.
    GetUser()->account.locationId = 12;
    SystemSync()->Send_BaiDu(*GetUser(), true, "here");
    EXPECT_EQ(TakeRequests(), request(c2s_sync::kLocation, true, uint64_t{12}));
    SystemSync()->Send_BaiDu(*GetUser(), false, "here");
    EXPECT_EQ(TakeRequests(), request(c2s_sync::kLocation, false, "here"));
}

}  // namespace
