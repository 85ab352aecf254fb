#pragma once

#include <list>
#include <map>
#include <memory>
#include <vector>

#include "common/protocol/orvik.h"
#include "common/systems/misc/name_table.h"
#include "common/systems/orvik/fight_room.h"
#include "common/systems/orvik/orvik_system.h"
#include "common/systems/orvik/wait_room.h"
#include "localserver/people/user_copy.h"
#include "localserver/realm/realm.h"
#include "localserver/realm/stored.h"

class CGameCreature;
class CMap;

namespace localserver {

// The arena: its hall and ranking (orvik.cpp), the rooms in which teams gather (orvik_rooms.cpp), and their fights
// (orvik_fights.cpp). Stand-ins of the player's family come when they are called, and others wait on the far side.
class Orvik : public Feature {
public:
    Orvik();
    ~Orvik() override;

private:
    class Ear;

    // A stand-in in a room, who takes a while for each step: to come, and then to be ready.
    struct Guest {
        uint64_t roleId = 0;
        int32_t waitMs = 0;
        UserCopy user;  // null until the stand-in has come
    };
    struct Room {
        std::shared_ptr<OrvikWaitRoom> seats;
        std::list<Guest> guests;
        uint32_t waitedMs = 0;  // for opponents, or in a stand-in's room for the invited player
    };
    struct Invitation {
        uint64_t roleId = 0;
        uint32_t roomId = 0;
        uint32_t time = 0;
    };
    struct Fight {
        std::shared_ptr<OrvikFightRoom> room;
        CMap* map = nullptr;
        std::list<Guest> guests;
    };

    bool Start() override;
    void Keep(CGameUser& user, CStoredFields& fields) override;
    void Tick(uint32_t elapsedMs) override;
    void OnWholeUser(Player& player) override;
    void OnNewDay(Player& player) override;
    void OnLinkLost(Player& player) override;

    // The hall.
    Reply EnterHall(Player& player);
    Reply GetTop(Player& player);
    Reply BuyFight(Player& player);
    Reply InfoOf(const Player& player) const;
    std::vector<RoleSummary> Rank(const Area& area) const;  // the best first
    void PayRanks();

    // The rooms.
    Reply EnterWait(Player& player, const SOrvikChoice& choice);
    Reply LeaveWait(Player& player);
    Reply StartFight(Player& player, bool start);
    Reply ChangeHero(Player& player, int32_t heroSlot);
    Reply ChangeState(Player& player);
    Reply Invite(Player& player, uint64_t roleId);
    Reply AgreeInvite(Player& player, const SOrvikAgreement& agreement);
    Reply Kick(Player& player, uint64_t roleId);
    OrvikError TryInvite(Player& player, uint64_t roleId);
    OrvikError TakeHero(Player& player, const SOrvikChoice& choice);
    OrvikError TryJoin(Player& player, const SOrvikAgreement& agreement);

    Room* FindRoom(uint32_t roomId);
    Room* RoomOf(const Player& player);
    void Leave(Player& player);
    void Settle(Room& room);  // after somebody has left: a new owner, or its end
    void Close(const Room& room);
    void TickRoom(Room& room, uint32_t elapsedMs);
    bool TickGuest(Room& room, Guest& guest, uint32_t elapsedMs);  // false when the stand-in doesn't come
    // a stand-in from the player's family sends an invitation
    void CallPlayer(Player& player);
    void SendInvitation(Player& player, const Room& room, const CGameUser& inviter);
    bool IsBusy(uint64_t standInId) const;
    static UserCopy CallStandIn(uint64_t roleId);
    template <class Message, class... Fields>
    void Tell(const OrvikWaitRoom& room, const Message& message, const Fields&... fields);
    void TellSeat(const OrvikWaitRoom& room, int seat);
    void TellOwner(const OrvikWaitRoom& room);

    // The fights.
    void FindRivals(Room& room);
    void BeginFight(Room& left, Room* right);
    void AddTeam(Room& team, int8_t side, Fight& fight);
    void AddStandIns(int count, Fight& fight);
    static void AddFighter(CGameUser& user, int8_t side, const char* ai, Fight& fight);
    template <class Visit>
    void ForEachPlayer(const OrvikFightRoom& room, Visit visit);  // a player and the player's side
    Fight* FightOf(const OrvikFightRoom* room);
    void HearOfDeath(const CGameCreature& creature);
    void TellState(OrvikFightRoom& room, int32_t state);
    static void Pay(Player& player, bool hasWon);
    Reply LeaveFight(Player& player);
    void TickFights(uint32_t elapsedMs);

    CRoleNameTable m_names;
    std::map<uint32_t, Room> m_rooms;  // by their ids
    std::vector<Invitation> m_invitations;
    std::list<Fight> m_fights;
    Stored<uint32_t> m_lastCalls{*this, "last calls"};  // by role: the day on which a stand-in has invited the player
    std::unique_ptr<Ear> m_ear;
};

}  // namespace localserver
