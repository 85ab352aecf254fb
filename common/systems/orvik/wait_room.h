#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "common/world/wire.h"
#include "qo_lib/event.h"

class CGameUser;

// On the servers, each event reports a change that a function of the room has made. On the client, a change that the
// servers have sent.
extern qo_lib::QoEventDefine EV_OrvikWaitMemberEnter;   // OrvikWaitRoom*, int seat
extern qo_lib::QoEventDefine EV_OrvikWaitChangeMember;  // OrvikWaitRoom*, int seat
extern qo_lib::QoEventDefine EV_OrvikWaitChangeOwner;   // OrvikWaitRoom*: the owner, or whether rivals are sought

enum EOrvikUserState : int32_t { kOrvikAway = 0, kOrvikWaits = 2, kOrvikFights = 3 };
enum EOrvikRoomKind : uint8_t { kOrvikOne = 0, kOrvikThree = 1, kOrvikFive = 2, kOrvikRoomKinds = 3 };
enum EOrvikSeatState : int8_t { kSeatUnset = -1, kSeatNotReady = 0, kSeatReady = 1 };

// A seat of a wait room, with the hero that its member brings. It is empty without a member.
struct OrvikWaitRoloInfo {
    bool Serialize(qo_lib::QoPacket& packet);
    bool IsEmpty() const { return userId == 0; }
    bool SetData(const CGameUser& user);  // false, and nothing is changed, when the chosen hero is missing

    uint64_t userId = 0;  // of the role
    uint32_t combat = 0;
    uint32_t npcId = 0;
    uint16_t level = 0;
    std::string name;
    int8_t state = kSeatUnset;
    uint32_t heroId = 0;  // of the object
    uint8_t starLevel = 0;
    uint8_t colorLevel = 0;
    uint8_t camp = 1;
};

// The place where the players of one side gather: one, three or five. On the servers its members share it. A client's
// user has its own copy, which is filled from the servers' messages. Create it with make_shared.
class OrvikWaitRoom : public std::enable_shared_from_this<OrvikWaitRoom> {
public:
    static constexpr int kMostSeats = 5;

    OrvikWaitRoom() = default;
    explicit OrvikWaitRoom(uint8_t roomKind);  // a new one, with an id of its own

    static uint8_t CountSeats(uint8_t roomKind);

    // Also what does not suit is read to its end: seats beyond the fifth are dropped.
    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeInfo(qo_lib::QoPacket& packet);  // without the seats

    bool EnterRoom(CGameUser& user, EOrvikSeatState state);
    void LeaveRoom(CGameUser& user);  // the owner's seat may be empty then
    void ChangeHero(const CGameUser& user);
    void ChangeState(const CGameUser& user, bool ready);
    void SetStarting(bool starting);
    bool SetNewOwner();  // when the last one has left; false for an empty room

    int FindSeat(uint64_t userId) const;  // -1 for none
    int8_t GetState(const CGameUser& user) const;
    bool IsOwner(uint64_t userId) const { return userId != 0 && seats[ownerSeat].userId == userId; }
    int CountMembers() const;
    EOrvikRoomKind RoomKind() const;

    uint32_t id = 0;
    uint8_t ownerSeat = 0;
    uint8_t seatCount = 1;
    bool isStarting = false;  // the servers look for opponents, and nobody can change anything
    std::array<OrvikWaitRoloInfo, kMostSeats> seats;

private:
    bool SerializeHead(qo_lib::QoPacket& packet, uint8_t& toldSeats);
    EOrvikSeatState StateOn(int seat, EOrvikSeatState state) const { return seat == ownerSeat ? kSeatReady : state; }
};
