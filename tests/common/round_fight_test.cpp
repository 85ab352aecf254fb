/*
 * Puts creatures into fight rooms and moves the time on to see how a fight in rounds of 100 ms
 * runs. A room holds a RoundFightNpc for each creature, which picks the target and carries the
 * player's orders, and the tests reach it through GetFight. Some tests drive a room directly with
 * update, others let the whole fixture pass time. The last one writes a finished fight into a
 * packet, reads it back as a second room and compares the two.
 */
#include "common/battle/headless/display_stand_in.h"
#include "common/battle/round/round_fight_system.h"
#include "common/battle/round/round_fighter.h"
#include "tests/common/fight_fixture.h"

using qo_lib::QoPacket;

namespace {

class RoundFightTest : public FightTest {
protected:
    // The shared system keeps the room, so the reference holds only until DestroyFightRoom is
    // called for it.
    static RoundFightInfo& Room(const std::vector<CGameNpc*>& left, const std::vector<CGameNpc*>& right) {
        return *RoundFightSystem_Shared()->GreateFightRoom(left, right);
    }
};

TEST_F(RoundFightTest, ACallPlaysOneRoundAtMostAndTheTimeLimitNone) {
    RoundFightInfo room;
    // Time left over is saved for later calls. Of 250 ms the first call uses 100, the next call
    // uses 100 of the remaining 150, and the third has only 50 and plays nothing. The last call
    // brings the sum to 90000 ms, which ends the fight without a further round.
    for (const auto& [elapsed, round] : {std::pair{250, 1}, {0, 2}, {0, 2}, {89750, 2}}) {
        EXPECT_FALSE(room.IsOver());
        room.update(elapsed);
        EXPECT_EQ(room.GetRound(), round);
    }
    EXPECT_TRUE(room.IsOver());

    RoundFightInfo whole;
    whole.CountResult();
    // 90000 ms would make 900 rounds, but the one that reaches the limit is not played.
    EXPECT_EQ(whole.GetRound(), 899);
}

TEST_F(RoundFightTest, TheTargetIsTheLastOfTheNearestLivingOpponents) {
    Begin({kAttack});
    CGameNpc &npc = Fighter(0, 500), &ally = Fighter(0, 100), &dead = Fighter(1, 510), &gone = Fighter(1, 520);
    // Both stand 200 away from npc at 500, so the order in the room decides, and the later one
    // wins. The dead and the departed fighter are much nearer, at 10 and 20.
    CGameNpc &first = Fighter(1, 700), &last = Fighter(1, 300);
    const RoundFightNpc& fighter = *Room({&npc, &ally}, {&dead, &gone, &first, &last}).GetFight(npc);
    Damage(dead, 100);
    gone.LeaveMap();
    EXPECT_EQ(fighter.GetTarget(), &last);
    EXPECT_TRUE(gone.usesCooldown);
    // A charmed fighter turns against its own side: ally is chosen although it stands 400 away and
    // both opponents only 200.
    npc.charmCount = 1;
    EXPECT_EQ(fighter.GetTarget(), &ally);
}

TEST_F(RoundFightTest, NeitherTheDeadNorTheStunnedStrike) {
    Begin({kAttack});
    CGameNpc &npc = Fighter(0, 500), &dead = Fighter(1, 510), &stunned = Fighter(1, 800);
    Room({&npc}, {&dead, &stunned});
    Damage(dead, 100);
    stunned.State_Set(kStateRelease, false, false);
    Pass(2500);
    EXPECT_EQ(npc.data.hp, 100);
    // The lost hit points show that npc did fight during this time, so its own untouched 100 is
    // not due to a fight that never began.
    EXPECT_EQ(stunned.data.hp, 80);
}

TEST_F(RoundFightTest, CoolDownsCountInRoundsAtTheirPvpRate) {
    Begin(
        {"ID=1 ReleaseType=1 TargetType=2 TargetSubType=4 MaxRange=900 NoDamage=1 CDTime=1000 PvPCDRate=2.5 "
         "PublicCDTime=350 LaunchTarget=Note(1)"});
    CGameNpc& npc = Fighter(0, 100);
    // Fighters are listed left side first, so index 1 is the opponent. Without skills it cannot
    // disturb the count.
    Room({&npc}, {&Place(900, 1, 500)}).GetFighters()[1]->GetNpc()->Skills().ClearSkill();
    // 1000 ms at a rate of 2.5 make 2500 ms, or 25 rounds. The skill goes off in the first round
    // and is due again in the 26th, which the extra 100 ms below play.
    Pass(2500);
    EXPECT_EQ(npc.Skills().roundPublicCdEnd, 4u);
    EXPECT_EQ(notes.size(), 1u);
    Pass(100);
    EXPECT_EQ(notes.size(), 2u);
}

TEST_F(RoundFightTest, ThePlayersOrdersWaitUntilTheyCanBeCarriedOut) {
    Begin({"ID=1 IsBig=1 ReleaseType=1 UseFury=1000 NoDamage=1 LaunchSelf=Note(1)"});
    CDisplayStandIn display(*map);
    CGameNpc& npc = Fighter(0, 100);
    RoundFightInfo& room = Room({&npc}, {});
    RoundFightNpc& fighter = *room.GetFight(npc);
    fighter.bigSkillRequested = true;
    room.SetUserMovePos(npc, -50);
    Pass(1000);
    // The order to go to -50 ends at 0 and is cleared, so it does not hold the fighter there. The
    // big skill lacks its 1000 fury, so that request stays open.
    EXPECT_EQ(npc.position.x, 0);
    EXPECT_EQ(fighter.moveTargetX, RoundFightNpc::kNoMoveTarget);
    EXPECT_TRUE(fighter.bigSkillRequested);

    npc.AddFury(1000);
    Pass(100);
    display.Tick();
    EXPECT_EQ(notes, Numbers{1});
    EXPECT_FALSE(fighter.bigSkillRequested);
}

// The first attack adds twenty fighters while the room is going through its list, and the
// opponent's attack destroys the room from within its own update. Nobody may act after that, hence
// exactly two attacks.
TEST_F(RoundFightTest, FightersMayJoinAndTheRoomMayEndWithinARound) {
    Begin({kAttack});
    CGameNpc& npc = Fighter(0, 100);
    RoundFightInfo& room = Room({&npc}, {&Fighter(1, 150)});
    CreatureEvents<CGameCreature*> attacks(EVENT_CRE_ATTACK);
    attacks.react = [&](CGameCreature* attacker, CGameCreature*) {
        if (attacker != &npc) return RoundFightSystem_Shared()->DestroyFightRoom(&room);
        for (int i = 0; i < 20; ++i) npc.GetRoundAI()->AddNpc(Fighter(0, 100));
    };
    Pass(200);
    EXPECT_EQ(attacks.heard.size(), 2u);
    EXPECT_FALSE(npc.GetRoundAI());
    EXPECT_EQ(RoundFightSystem_Shared()->GetRoomCount(), 0u);
}

TEST_F(RoundFightTest, ARecordReplaysWhatTheLiveFightHasShown) {
    Begin({kAttack});
    CDisplayStandIn display(*map);
    CreatureEvents<const SDamageData*> shown(EVENT_ROUND_FIGHT_SHOW_DMG);
    CGameNpc &victim = Fighter(0, 100), &first = Fighter(1, 150), &second = Fighter(1, 160);
    RoundFightInfo& live = Room({&victim}, {&first, &second});
    live.AddStep(*live.GetFight(victim), 7);  // it loses its first turn
    Pass(200);
    EXPECT_EQ(victim.data.hp, 80) << "the record of the first hit must not undo the second";
    Pass(1300);
    EXPECT_EQ(shown.heard.size(), 6u);

    QoPacket packet(1000);
    packet.BeginWrite();
    ASSERT_TRUE(live._Serialize(packet));
    // Three bytes come first, then three lists, each with a count of two bytes: one entry of 15
    // bytes, six of 24 and three of 15. These counts match the one added step, the six damages
    // shown and the three fighters. The sum is 213.
    const int size = 3 + (2 + 15) + (2 + 6 * 24) + (2 + 3 * 15);
    ASSERT_EQ(packet.GetDataSize(), size);
    std::string bytes(packet.GetData(), size);
    packet.BeginRead();
    RoundFightInfo replay(packet);
    ASSERT_FALSE(packet.IsError());
    EXPECT_EQ(replay.GetFighters().at(2)->objId, second.GetObjId());

    for (CGameNpc* npc : {&victim, &first, &second}) {
        // The packet names the fighters only by their ids, so the creatures have to be added to
        // the replay. They are restored first because the live fight has worn them down.
        npc->data.Recover();
        replay.AddNpc(*npc, npc->side);
    }
    // The replay must show the recorded hit points whatever the creature has now: it starts at 50
    // and still has 90 after the first round.
    Damage(victim, 50);
    Numbers hitPoints;
    for (int round = 1; round <= 12; ++round) {
        replay.update(100);
        hitPoints.push_back(victim.data.hp);
    }
    EXPECT_EQ(hitPoints, (Numbers{90, 80, 80, 80, 80, 80, 80, 80, 80, 80, 70, 60}));
    // Reload takes the replay back to its beginning, so the next round shows the first hit again.
    replay.Reload();
    replay.update(100);
    EXPECT_EQ(victim.data.hp, 90);

    // Each shortened packet, from 0 to 212 bytes, must raise the packet's error flag while the
    // room is being read.
    for (int cut = 0; cut < size; ++cut) {
        packet.BeginRead(bytes.data(), cut);
        const RoundFightInfo broken(packet);
        EXPECT_TRUE(packet.IsError()) << cut;
    }
}

}  // namespace
