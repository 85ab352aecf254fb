/*
 * Keeps the seats of one side's wait room and reports each change of them as an event. EnterRoom
 * links user and room in both directions, and LeaveRoom undoes both links. A departure can leave
 * ownerSeat pointing at an empty seat, so SetNewOwner has to follow it before IsOwner can hold for
 * anyone again. Reading and writing share the same Serialize functions, so the order of the fields
 * there is the message format.
 */
#include "common/systems/orvik/wait_room.h"

#include <algorithm>

#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

qo_lib::QoEventDefine EV_OrvikWaitMemberEnter("EV_OrvikWaitMemberEnter", "pi");
qo_lib::QoEventDefine EV_OrvikWaitChangeMember("EV_OrvikWaitChangeMember", "pi");
qo_lib::QoEventDefine EV_OrvikWaitChangeOwner("EV_OrvikWaitChangeOwner", "p");

namespace {

constexpr uint8_t kSeatsOfKind[kOrvikRoomKinds] = {1, 3, 5};

// Raised before use, so the first room gets id 1, while a default-constructed room has 0 until it
// is read from a packet.
uint32_t g_lastId = 0;

}  // namespace

bool OrvikWaitRoloInfo::Serialize(QoPacket& packet) {
    packet << userId << combat << npcId << level << name << state << heroId << starLevel << colorLevel << camp;
    return !packet.IsError();
}

// Copies the chosen hero into the seat as a snapshot: later changes to the hero don't show until
// this runs again. It leaves the seat's state alone, which EnterRoom and ChangeHero set
// afterwards.
bool OrvikWaitRoloInfo::SetData(const CGameUser& user) {
    CGameNpc* hero = user.GetHeroes().GetHero(user.orvik.heroSlot);
    if (!hero) return false;
    hero->data.Recompute();
    userId = user.GetDbId();
    name = user.name;
    // A negative combat value would wrap in the unsigned field: -1 would become 4294967295.
    combat = static_cast<uint32_t>(std::max(hero->GetHeroCombat(), 0));
    npcId = hero->GetNpcId();
    level = hero->GetLevel();
    heroId = hero->GetObjId();
    starLevel = hero->data.starLevel;
    colorLevel = hero->data.colorLevel;
    camp = static_cast<uint8_t>(hero->GetNpcInfo()->campType);
    return true;
}

OrvikWaitRoom::OrvikWaitRoom(uint8_t roomKind) : id(++g_lastId), seatCount(CountSeats(roomKind)) {
}

uint8_t OrvikWaitRoom::CountSeats(uint8_t roomKind) {
    return roomKind < kOrvikRoomKinds ? kSeatsOfKind[roomKind] : 1;
}

// The inverse of CountSeats: 3 seats are found at index 1, which is kOrvikThree. A count that is
// not in the table, such as 2, gives kOrvikOne.
EOrvikRoomKind OrvikWaitRoom::RoomKind() const {
    const auto* const kind = std::find(std::begin(kSeatsOfKind), std::end(kSeatsOfKind), seatCount);
    return kind == std::end(kSeatsOfKind) ? kOrvikOne : static_cast<EOrvikRoomKind>(kind - kSeatsOfKind);
}

bool OrvikWaitRoom::Serialize(QoPacket& packet) {
    uint8_t toldSeats = 0;
    SerializeHead(packet, toldSeats);
    // Takes the seats that have no place in the array. If a packet announces 7, five are stored
    // and two are read into this one, so that whatever follows in the packet is still read from
    // the right position.
    OrvikWaitRoloInfo surplus;
    for (int i = 0; i < toldSeats && !packet.IsError(); ++i) packet << (i < kMostSeats ? seats[i] : surplus);
    return !packet.IsError();
}

bool OrvikWaitRoom::SerializeInfo(QoPacket& packet) {
    uint8_t toldSeats = 0;
    return SerializeHead(packet, toldSeats);
}

bool OrvikWaitRoom::SerializeHead(QoPacket& packet, uint8_t& toldSeats) {
    toldSeats = seatCount;
    packet << id << ownerSeat << toldSeats << isStarting;
    seatCount = std::min<uint8_t>(toldSeats, kMostSeats);
    // ownerSeat is used as an index without further checks, so a value from a packet must be
    // brought into range here.
    if (ownerSeat >= kMostSeats) ownerSeat = 0;
    return !packet.IsError();
}

bool OrvikWaitRoom::EnterRoom(CGameUser& user, EOrvikSeatState state) {
    for (int seat = 0; seat < seatCount; ++seat) {
        // Takes the first free seat. When the user's chosen hero is missing, SetData fails for
        // each free seat and the method ends with false, with the room and the user unchanged.
        if (!seats[seat].IsEmpty() || !seats[seat].SetData(user)) continue;
        seats[seat].state = StateOn(seat, state);
        user.orvik.state = kOrvikWaits;
        user.orvik.waitRoom = shared_from_this();
        Broadcast(EV_OrvikWaitMemberEnter, this, seat);
        return true;
    }
    return false;
}

void OrvikWaitRoom::LeaveRoom(CGameUser& user) {
    // The user's pointer may be the last one to this room, so the local copy keeps it alive until
    // the event has been sent.
    const std::shared_ptr<OrvikWaitRoom> self = std::exchange(user.orvik.waitRoom, nullptr);
    user.orvik.state = kOrvikAway;
    const int seat = FindSeat(user.GetDbId());
    if (seat < 0) return;
    seats[seat] = {};
    Broadcast(EV_OrvikWaitChangeMember, this, seat);
}

void OrvikWaitRoom::ChangeHero(const CGameUser& user) {
    const int seat = FindSeat(user.GetDbId());
    if (seat < 0 || !seats[seat].SetData(user)) return;
    // A new hero withdraws the member's readiness, except on the owner's seat, which StateOn keeps
    // ready.
    seats[seat].state = StateOn(seat, kSeatNotReady);
    Broadcast(EV_OrvikWaitChangeMember, this, seat);
}

void OrvikWaitRoom::ChangeState(const CGameUser& user, bool ready) {
    const int seat = FindSeat(user.GetDbId());
    if (seat < 0) return;
    seats[seat].state = ready ? kSeatReady : kSeatNotReady;
    Broadcast(EV_OrvikWaitChangeMember, this, seat);
    Broadcast(EV_OrvikWaitChangeOwner, this);
}

void OrvikWaitRoom::SetStarting(bool starting) {
    if (isStarting == starting) return;
    isStarting = starting;
    Broadcast(EV_OrvikWaitChangeOwner, this);
}

// Passes the room to the lowest taken seat if the owner's is empty. With seat 0 empty and seats 2
// and 4 taken, seat 2 becomes the owner and is set to ready, as StateOn does for an owner.
bool OrvikWaitRoom::SetNewOwner() {
    if (!seats[ownerSeat].IsEmpty()) return true;
    const auto heir = std::find_if(seats.begin(), seats.end(), [](const auto& seat) { return !seat.IsEmpty(); });
    if (heir == seats.end()) return false;
    ownerSeat = static_cast<uint8_t>(heir - seats.begin());
    heir->state = kSeatReady;
    Broadcast(EV_OrvikWaitChangeMember, this, int{ownerSeat});
    Broadcast(EV_OrvikWaitChangeOwner, this);
    return true;
}

int OrvikWaitRoom::FindSeat(uint64_t userId) const {
    for (int seat = 0; seat < kMostSeats; ++seat) {
        // Empty seats have userId 0, so without the first condition a user id of 0 would match one
        // of them.
        if (userId != 0 && seats[seat].userId == userId) return seat;
    }
    return -1;
}

int8_t OrvikWaitRoom::GetState(const CGameUser& user) const {
    const int seat = FindSeat(user.GetDbId());
    return seat < 0 ? int8_t{kSeatNotReady} : seats[seat].state;
}

int OrvikWaitRoom::CountMembers() const {
    return static_cast<int>(
        std::count_if(seats.begin(), seats.end(), [](const auto& seat) { return !seat.IsEmpty(); }));
}
