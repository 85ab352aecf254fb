/*
 * Puts a creature on a battlefield and checks how its actions replace each other, run and end. Set
 * offers an action and answers null if the current one is not to be replaced, and Pass lets time
 * go by so that the accepted one takes effect. The later tests cover what must not survive a
 * change of map, handlers that set actions while one begins or ends, and an action read from
 * bytes.
 */
#include "common/world/wire.h"
#include "tests/common/creature_test.h"

namespace {

class CreatureActionTest : public BattlefieldTest {
protected:
    // The new action is written to at once, so use this only where a knock-back will be accepted.
    // It then waits for OnAction with hit 77.
    static CActionBeatenDown* KnockBack(CGameNpc& npc, float x) {
        auto* slide = npc.Action().Set<CActionBeatenDown>();
        slide->hitId = 77;
        slide->slideToX = x;
        return slide;
    }
};

TEST_F(CreatureActionTest, WalksToItsTargetAndStops) {
    CGameNpc& npc = Spawn(500);
    npc.Action().SetMoveTo(402);
    Pass(250);
    // 50 in 250 ms is 200 a second. The next 250 ms would lead to 400, so the walk has to be cut
    // off at 402.
    EXPECT_FLOAT_EQ(npc.position.x, 450);
    EXPECT_EQ(npc.direction.x, -1);
    Pass(250);
    EXPECT_EQ(npc.position.x, 402);
    EXPECT_EQ(npc.Action().GetCurActionType(), ACT_None);

    npc.side = 1;
    npc.Action().SetMoveBy(0);
    Pass(100);
    npc.Action().UpdateMoveTo(391);
    Pass(100);
    EXPECT_EQ(npc.position.x, 391);
}

TEST_F(CreatureActionTest, OnlyAnEqualOrHigherPriorityReplaces) {
    map->type = kMapDuel;
    const struct {
        EAction current, offered;
        bool dead, accepted;
    } cases[] = {
        {ACT_MoveTo, ACT_MoveTo, false, true},      {ACT_MoveTo, ACT_HitPos, false, true},
        {ACT_HitPos, ACT_HitPos, false, false},     {ACT_HitPos, ACT_BeatenDown, false, true},
        {ACT_BeatenDown, ACT_MoveTo, false, false}, {ACT_BeatenDown, ACT_SetPos, false, true},
        {ACT_Clear, ACT_Clear, false, false},       {ACT_Clear, ACT_SetPos, true, false},
        {ACT_Clear, ACT_BeatenDown, true, true},    {ACT_Clear, ACT_Max, false, false},
    };
    for (const auto& one : cases) {
        CGameNpc& npc = Spawn();
        npc.Action().Set(one.current);
        // Dying comes after the first action is set and must leave it in place, since a refused
        // offer expects it to be current still.
        if (one.dead) npc.Die(nullptr, 0);
        // The plus turns the values into integers, which are printed as numbers and not as
        // characters.
        EXPECT_EQ(npc.Action().Set(one.offered) != nullptr, one.accepted) << +one.current << " " << +one.offered;
        EXPECT_EQ(npc.Action().GetCurActionType(), one.accepted ? one.offered : one.current);
    }
}

TEST_F(CreatureActionTest, AKnockBackWaitsForItsHit) {
    CGameNpc& npc = Spawn(500);
    const CActionBeatenDown* slide = KnockBack(npc, 600);
    // Another hit's number must not start the slide.
    npc.Action().OnAction(78);
    EXPECT_EQ(npc.Action().GetCurActionType(), ACT_Clear);
    npc.Action().OnAction(77);
    Pass(25);
    EXPECT_EQ(slide->duration, 395u);
    Pass(400);
    EXPECT_NEAR(npc.position.x, 600, 5);
    ASSERT_EQ(npc.Action().GetCurActionType(), ACT_None);

    KnockBack(npc, npc.position.x);  // at the map's edge there is no room to slide
    // No hit is announced this time, yet the action ends by itself between 1025 and 1050 ms.
    Pass(1025);
    EXPECT_EQ(npc.Action().GetCurActionType(), ACT_BeatenDown);
    Pass(25);
    EXPECT_EQ(npc.Action().GetCurActionType(), ACT_None);
}

TEST_F(CreatureActionTest, NoKnockBackOrJumpFollowsIntoTheNextFight) {
    CGameNpc& npc = Spawn(500);
    KnockBack(npc, 900);
    // Starts the slide without its hit, so that both a running knock-back and a waiting one are
    // there when the creature leaves.
    npc.Action().SetDoing();
    Pass(25);
    KnockBack(npc, 900);
    npc.LeaveMap();
    npc.EnterMap(map, 100);
    Pass(2000);
    EXPECT_EQ(npc.position.x, 100);
    EXPECT_EQ(npc.State_ToShort(), 0xff);

    // The jump has had no time to run before the creature leaves, and it must not carry it from
    // 200 to 700 afterwards.
    npc.Action().SetSetPos(700);
    npc.LeaveMap();
    npc.EnterMap(map, 200);
    Pass(25);
    EXPECT_EQ(npc.position.x, 200);
}

TEST_F(CreatureActionTest, HandlersMaySetActionsAndEachEndsOnce) {
    CGameNpc& npc = Spawn(500);
    Pass(25);
    CreatureEvents<CAction*> begins(EVENT_CRE_ACTION_BEGIN), ends(EVENT_CRE_ACTION_END);
    std::vector<EAction> ended;
    begins.react = [&](CGameCreature*, CAction* action) {
        // The move is replaced while its own beginning is still being announced.
        if (action->type == ACT_MoveTo) npc.Action().SetSetPos(40);
    };
    ends.react = [&](CGameCreature*, CAction* action) {
        ended.push_back(action->type);
        // Destroy is called from within the end of the move, and the jump to 40 must still be
        // carried out.
        if (action->type == ACT_MoveTo) npc.Action().Destroy();
    };
    npc.Action().SetMoveBy(1);
    Pass(50);
    EXPECT_EQ(ended, (std::vector<EAction>{ACT_Clear, ACT_MoveTo, ACT_SetPos}));
    EXPECT_EQ(npc.position.x, 40);
}

TEST_F(CreatureActionTest, ComesFromTheWireWholeOrNotAtAll) {
    qo_lib::QoPacket sent(64), again(64);
    sent.BeginWrite();
    WriteFields(sent, uint8_t{ACT_Launch}, uint8_t{200}, uint8_t{1}, uint16_t{1010}, 30.0f, uint8_t{1}, uint32_t{9},
                true);
    // The bytes are copied out because the same packet is used for reading next.
    std::string bytes(sent.GetData(), sent.GetDataSize());

    CObjectAction& holder = Spawn().Action();
    sent.BeginRead(bytes.data(), static_cast<int>(bytes.size()) - 1);
    // One byte short, the action is refused and the creature keeps the one it had.
    EXPECT_FALSE(holder.Serialize(sent));
    EXPECT_EQ(holder.GetCurActionType(), ACT_Clear);

    sent.BeginRead(bytes.data(), static_cast<int>(bytes.size()));
    ASSERT_TRUE(holder.Serialize(sent));
    // 200 does not fit a signed byte, so the id has to be read as unsigned.
    EXPECT_EQ(holder.GetCurAction()->As<CActionLaunch>()->results.at(0).actionId, 200);
    again.BeginWrite();
    ASSERT_TRUE(holder.Serialize(again));
    EXPECT_EQ(std::string(again.GetData(), again.GetDataSize()), bytes);
}

}  // namespace
