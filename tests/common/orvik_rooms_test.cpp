// The arena's rooms: their owners, and the winners of fights.

#include "common/battle/fighters.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/orvik/fight_room.h"
#include "common/systems/orvik/orvik_system.h"
#include "common/systems/orvik/wait_room.h"
#include "tests/common/account_test.h"

namespace {

// The length of a fight in milliseconds, the unit in which the rooms are ticked.
constexpr int32_t kLength = 10'000;

// Has three players with the ids 1 to 3, each with one hero of ten times that level. The uneven
// levels let a test see how a fight evens them out.
class OrvikRoomsTest : public AccountTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(AccountTest::SetUp());
        // The loop goes by reference so that the address gives the index, and with it the id.
        for (CGameUser*& player : players) player = MakePlayer(static_cast<uint64_t>(&player - players + 1));
    }

    static CGameUser* MakePlayer(uint64_t id) {
        CGameUser* player = World()->CreateUser();
        player->account.dbId = id;
        player->OnEnterWorld();
        CGameNpc* hero = HeroSystem_Shared()->CreateNpc(101);
        hero->data.level = static_cast<uint16_t>(10 * id);
        player->GetHeroes().AddHero(hero);
        // The slot that the hero has just filled, so it must have been added before.
        player->orvik.heroSlot = 0;
        player->SetServerFightHero(hero);
        return player;
    }

    // The first player against the others. Without any others, a system hero appears.
    std::shared_ptr<OrvikFightRoom> Fight(std::initializer_list<int> rivals) {
        const auto room = std::make_shared<OrvikFightRoom>(kLength);
        // Kept in the fixture because a room's system hero can be found only through the creatures
        // on its map.
        map = MapSystem_Shared()->CreateMap(1);
        room->AddFighter(*players[0], kOwnSide);
        for (const int rival : rivals) room->AddFighter(*players[rival], kEnemySide);
        const CGsOrvikMgr& rules = *OrvikSystem_Shared();
        room->EnterFight(*map, rules.GetLeftStations(), rules.GetRightStations(), {102, "Nobody"});
        return room;
    }
    static CGameNpc& HeroOf(const CGameUser& player) { return *player.GetServerFightHero(); }

    CGameUser* players[3] = {};
    CMap* map = nullptr;
};

TEST_F(OrvikRoomsTest, TheRoomPassesToWhoeverStays) {
    const auto room = std::make_shared<OrvikWaitRoom>(kOrvikThree);
    // All three enter as not ready, yet the first becomes the owner and counts as ready at once.
    // Entering twice is refused.
    for (CGameUser* player : players) EXPECT_TRUE(room->EnterRoom(*player, kSeatNotReady));
    EXPECT_FALSE(room->EnterRoom(*players[1], kSeatNotReady));
    EXPECT_EQ(room->seats[0].state, kSeatReady);
    // Starting is up to the owner, and the second player isn't that yet.
    EXPECT_EQ(OrvikSystem_Shared()->CheckStartFight(*players[1]), kOrvikWrongState);

    room->LeaveRoom(*players[0]);
    // The room doesn't pass on by itself when its owner leaves; this call hands it to the next
    // player, the one with id 2.
    EXPECT_TRUE(room->SetNewOwner());
    EXPECT_TRUE(room->IsOwner(2));
    // Gives the new owner a fight to spend, so the answers below depend on whether the others are
    // ready.
    players[1]->orvik.freeFights = 1;
    EXPECT_EQ(OrvikSystem_Shared()->CheckStartFight(*players[1]), kOrvikNotReady);
    room->ChangeState(*players[2], true);
    EXPECT_EQ(OrvikSystem_Shared()->CheckStartFight(*players[1]), kOrvikOk);
    room->ChangeHero(*players[2]);  // a new one has to be confirmed
    EXPECT_EQ(OrvikSystem_Shared()->CheckStartFight(*players[1]), kOrvikNotReady);

    room->LeaveRoom(*players[1]);
    room->LeaveRoom(*players[2]);
    // Nobody is left who could own the room.
    EXPECT_FALSE(room->SetNewOwner());
    // A kind that doesn't exist gets a single seat.
    EXPECT_EQ(OrvikWaitRoom(9).seatCount, 1);
}

TEST_F(OrvikRoomsTest, ARoomThatClaimsTooMuchIsReadToItsEnd) {
    std::string bytes = Bytes(uint32_t{7}, U8{200}, U8{9}, true);
    // All nine seats that the form claims are present. The room keeps as many as it has places for
    // but must read the rest too, or what follows in the packet would be misread.
    for (int seat = 0; seat < 9; ++seat) bytes += Bytes(OrvikWaitRoloInfo());
    OrvikWaitRoom room;
    EXPECT_TRUE(Reads(bytes, FORM(room.Serialize)));
    EXPECT_EQ(room.seatCount, OrvikWaitRoom::kMostSeats);
    EXPECT_FALSE(room.IsOwner(1));
}

TEST_F(OrvikRoomsTest, TheLastSideStandingHasWonForGood) {
    const auto room = Fight({1, 2});
    // The average of 10, 20 and 30 is 20, and during the fight the hero of level 30 counts as 20.
    EXPECT_EQ(room->averageLevel, 20);
    EXPECT_EQ(HeroOf(*players[2]).data.GetEffectiveLevel(), 20);
    room->Tick(1000);
    EXPECT_EQ(room->GetState(), kOrvikRuns);
    room->CreatureDead(HeroOf(*players[1]));
    // The same death reported twice counts once; otherwise two deaths would seem to have beaten
    // both rivals.
    room->CreatureDead(HeroOf(*players[1]));
    EXPECT_EQ(room->winner, kNoWinner);
    // Leaving counts as falling, so with the last rival gone the own side has won.
    room->LeaveFight(*players[2]);
    EXPECT_EQ(room->winner, kOwnSide);
    EXPECT_EQ(room->GetState(), kOrvikDecided);
    // A death after the decision no longer changes the winner.
    room->CreatureDead(HeroOf(*players[0]));
    EXPECT_EQ(room->winner, kOwnSide);

    // A decided room stays open for a while and closes once that time has passed.
    room->Tick(120'001);
    EXPECT_TRUE(room->IsClosed());
    // Ending the fight gives the heroes back: the real level counts again, and the master is the
    // player as before.
    room->LeaveFight();
    EXPECT_EQ(HeroOf(*players[0]).data.GetEffectiveLevel(), 10);
    EXPECT_EQ(HeroOf(*players[0]).master, players[0]);
}

TEST_F(OrvikRoomsTest, WhenTheTimeIsUpTheHealthierSideHasWon) {
    const struct {
        int ownLoss;
        int rivalsLoss;
        uint8_t winner;
    } kCases[] = {{0, 1, kOwnSide}, {1, 0, kEnemySide}, {0, 0, kNoWinner}};
    for (const auto& row : kCases) {
        const auto room = Fight({});
        CGameNpc* rival = nullptr;
        map->ForEachCreature([&](CGameCreature& creature) {
            // The system hero belongs to nobody, which tells it from the player's hero.
            if (!creature.GetMaster()) rival = ObjectCast<CGameNpc>(&creature);
        });
        ASSERT_TRUE(rival);
        EXPECT_EQ(rival->name, "Nobody");
        HeroOf(*players[0]).data.hp -= row.ownLoss;
        rival->data.hp -= row.rivalsLoss;
        // Small steps of 50, as in a running game, for a second longer than the fight itself,
        // which leaves room for the start before it.
        for (int32_t passed = 0; passed < kLength + 1000; passed += 50) room->Tick(50);
        EXPECT_EQ(room->GetState(), kOrvikTimeUp);
        EXPECT_EQ(room->winner, row.winner);
        // Killing the rival after the end must leave the result alone, even where the rival had
        // won or nobody had.
        rival->Die(nullptr, 0);
        room->CreatureDead(*rival);
        EXPECT_EQ(room->winner, row.winner);
        // The only player leaves, and a room without players closes without waiting.
        room->LeaveFight(*players[0]);
        EXPECT_TRUE(room->IsClosed());
        MapSystem_Shared()->DestroyMap(map);
    }
}

}  // namespace
