// The rooms in which the arena's teams gather.

#include <algorithm>
#include <utility>

#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "localserver/fights/fights.h"
#include "localserver/game/orvik.h"
#include "localserver/people/own_line_up.h"

namespace localserver {
namespace {

constexpr uint32_t kInvitationSeconds = 60;
constexpr int32_t kGuestComesMs = 2000;
constexpr int32_t kGuestIsReadyMs = 3000;

// A stand-in who still visits the player's family every day.
bool IsPresent(const FamilyMemberInfo& standIn) {
    constexpr uint32_t kTwoDays = 2 * 24 * 3600;
    return GetServerTime() < standIn.lastActiveTime + kTwoDays;
}

}  // namespace

Orvik::Room* Orvik::FindRoom(uint32_t roomId) {
    const auto found = m_rooms.find(roomId);
    return found == m_rooms.end() ? nullptr : &found->second;
}

// The user shares ownership of the seats, which can therefore outlive the room. Looking the id up
// again gives null for a room that has been closed.
Orvik::Room* Orvik::RoomOf(const Player& player) {
    const OrvikWaitRoom* seats = player.user->orvik.waitRoom.get();
    return seats ? FindRoom(seats->id) : nullptr;
}

template <class Message, class... Fields>
void Orvik::Tell(const OrvikWaitRoom& room, const Message& message, const Fields&... fields) {
    for (const OrvikWaitRoloInfo& seat : room.seats) {
        if (Player* player = seat.IsEmpty() ? nullptr : GetRealm().players.FindByRole(seat.userId)) {
            player->Send(message, fields...);
        }
    }
}

// A player who has just come gets the whole room, so this additional message does no harm.
void Orvik::TellSeat(const OrvikWaitRoom& room, int seat) {
    Tell(room, s2c_orvik::kMemberChange, int32_t{seat}, room.seats[seat]);
}

void Orvik::TellOwner(const OrvikWaitRoom& room) {
    Tell(room, s2c_orvik::kOwnerChange, room);
}

Reply Orvik::EnterWait(Player& player, const SOrvikChoice& choice) {
    CGameUser& user = *player.user;
    // The old room is left before the hero is checked, so a refused choice leaves the player
    // without a room.
    Leave(player);
    if (const OrvikError error = TakeHero(player, choice)) return Reply(s2c_orvik::kEnterWait, error);

    const auto seats = std::make_shared<OrvikWaitRoom>(choice.roomKind);
    m_rooms[seats->id].seats = seats;
    seats->EnterRoom(user, kSeatReady);
    return Reply(s2c_orvik::kWaitInit, *seats);
}

// Whether the player can come at all, with the chosen hero.
OrvikError Orvik::TakeHero(Player& player, const SOrvikChoice& choice) {
    CGameUser& user = *player.user;
    if (!RoomOf(player) && GetRealm().features.Get<Fights>().IsEngaged(player)) return kOrvikWrongState;
    if (const OrvikError error = CGsOrvikMgr::CheckEnterHall(user)) return error;
    // CheckEnterWait looks at the user alone, so the choice has to be stored before it is checked.
    // If slot 5 is refused to a player who had slot 2, slot 2 is put back.
    const int32_t earlier = std::exchange(user.orvik.heroSlot, choice.heroSlot);
    const OrvikError error = OrvikSystem_Shared()->CheckEnterWait(user);
    if (error) user.orvik.heroSlot = earlier;
    return error;
}

Reply Orvik::LeaveWait(Player& player) {
    Leave(player);
    return Reply::None();
}

void Orvik::Leave(Player& player) {
    Room* room = RoomOf(player);
    if (!room) return;
    room->seats->LeaveRoom(*player.user);
    // This may erase the room, so nothing may use it afterwards.
    Settle(*room);
}

// Its guests alone do not keep it.
void Orvik::Settle(Room& room) {
    // The team has changed, so a start that was under way is cancelled.
    room.seats->SetStarting(false);
    const auto& seats = room.seats->seats;
    const bool hasPlayers = std::any_of(seats.begin(), seats.end(), [](const OrvikWaitRoloInfo& seat) {
        return !seat.IsEmpty() && !StandIns::HasId(seat.userId);
    });
    if (hasPlayers) {
        room.seats->SetNewOwner();
    } else {
        Close(room);
    }
}

void Orvik::Close(const Room& room) {
    const uint32_t id = room.seats->id;  // removed together with the room
    // The guests and their copied users are destroyed with the entry.
    m_rooms.erase(id);
}

void Orvik::OnLinkLost(Player& player) {
    Leave(player);
    LeaveFight(player);
}

// Only marks the room as starting or stops that; the fight itself begins in a later TickRoom.
// Calling a start off is left to the owner and gets no reply.
Reply Orvik::StartFight(Player& player, bool start) {
    Room* room = RoomOf(player);
    if (!start) {
        if (room && room->seats->IsOwner(player.roleId)) room->seats->SetStarting(false);
        return Reply::None();
    }
    const OrvikError error = room ? OrvikSystem_Shared()->CheckStartFight(*player.user) : kOrvikWrongState;
    if (!error) {
        // TickRoom also adds to this time while the team gathers. Without the reset, a room that
        // has stood for more than five seconds would not wait for real rivals at all.
        room->waitedMs = 0;
        room->seats->SetStarting(true);
    }
    return Reply(s2c_orvik::kStartFight, error);
}

Reply Orvik::ChangeHero(Player& player, int32_t heroSlot) {
    const Room* room = RoomOf(player);
    // Each check runs only if the one before has passed, and a starting team can't change its
    // heroes.
    OrvikError error = room && !room->seats->isStarting ? kOrvikOk : kOrvikWrongState;
    if (!error) error = CGsOrvikMgr::CheckHero(*player.user, heroSlot);
    if (!error) {
        // The seats read the hero from the user, so the slot is stored first.
        player.user->orvik.heroSlot = heroSlot;
        room->seats->ChangeHero(*player.user);
    }
    return Reply(s2c_orvik::kChangeHero, error, heroSlot);
}

// Switches between ready and not ready for members other than the owner. A seat with kSeatUnset
// becomes ready, as any state but kSeatReady does.
Reply Orvik::ChangeState(Player& player) {
    const Room* room = RoomOf(player);
    if (room && !room->seats->isStarting && !room->seats->IsOwner(player.roleId)) {
        room->seats->ChangeState(*player.user, room->seats->GetState(*player.user) != kSeatReady);
    }
    return Reply::None();
}

Reply Orvik::Kick(Player& player, uint64_t roleId) {
    Room* room = RoomOf(player);
    const bool mayKick = room && room->seats->IsOwner(player.roleId) && !room->seats->isStarting;
    if (!mayKick || roleId == player.roleId || room->seats->FindSeat(roleId) < 0) return Reply::None();
    if (Player* other = GetRealm().players.FindByRole(roleId)) {
        other->Send(s2c_orvik::kKicked);
        room->seats->LeaveRoom(*other->user);
        return Reply::None();
    }
    const auto guest =
        std::find_if(room->guests.begin(), room->guests.end(), [=](const Guest& one) { return one.roleId == roleId; });
    if (guest == room->guests.end()) return Reply::None();
    // The user belongs to the guest, so the seat is cleared before the guest is erased.
    room->seats->LeaveRoom(*guest->user);
    room->guests.erase(guest);
    return Reply::None();
}

// Invitations.

Reply Orvik::Invite(Player& player, uint64_t roleId) {
    return Reply(s2c_orvik::kInvitePlayer, TryInvite(player, roleId));
}

OrvikError Orvik::TryInvite(Player& player, uint64_t roleId) {
    Room* room = RoomOf(player);
    if (!room || !room->seats->IsOwner(player.roleId) || room->seats->isStarting) return kOrvikWrongState;
    const FamilyInfo* family = player.user->family.record.get();
    const FamilyMemberInfo* member = family ? family->FindMember(roleId) : nullptr;
    if (!member || roleId == player.roleId) return kOrvikNoPlayer;
    if (StandIns::HasId(roleId)) {
        if (!IsPresent(*member)) return kOrvikNoPlayer;
        if (IsBusy(roleId)) return kOrvikPlayerBusy;
        room->guests.push_back({roleId, kGuestComesMs, nullptr});
        return kOrvikInvited;
    }
    Player* other = GetRealm().players.FindByRole(roleId);
    if (!other || !other->IsConnected()) return kOrvikNoPlayer;
    if (GetRealm().features.Get<Fights>().IsEngaged(*other)) return kOrvikPlayerBusy;
    SendInvitation(*other, *room, *player.user);
    return kOrvikInvited;
}

void Orvik::SendInvitation(Player& player, const Room& room, const CGameUser& inviter) {
    const uint32_t now = GetServerTime();
    // Drops lapsed invitations of all players, and an earlier one of this player to the same room,
    // so that a repeated invitation just renews the time. One sent at second 1000 holds through
    // 1060 and has lapsed at 1061.
    const auto isOver = [&](const Invitation& one) {
        return now > one.time + kInvitationSeconds || (one.roleId == player.roleId && one.roomId == room.seats->id);
    };
    m_invitations.erase(std::remove_if(m_invitations.begin(), m_invitations.end(), isOver), m_invitations.end());
    m_invitations.push_back({player.roleId, room.seats->id, now});
    player.Send(s2c_orvik::kInvited, SOrvikInvitation{room.seats->id, inviter.name, room.seats->seatCount,
                                                      room.seats->RoomKind(), inviter.GetLevel()});
}

Reply Orvik::AgreeInvite(Player& player, const SOrvikAgreement& agreement) {
    const OrvikError error = TryJoin(player, agreement);
    // After success the user has a waitRoom, also when the player was in that room before.
    if (!error) player.Send(s2c_orvik::kWaitInit, *player.user->orvik.waitRoom);
    return Reply(s2c_orvik::kInviteAgree, error);
}

OrvikError Orvik::TryJoin(Player& player, const SOrvikAgreement& agreement) {
    const auto invitation = std::find_if(m_invitations.begin(), m_invitations.end(), [&](const Invitation& one) {
        return one.roleId == player.roleId && one.roomId == agreement.roomId;
    });
    // Decided before the erasure, which makes the iterator invalid.
    const bool isValid = invitation != m_invitations.end() && GetServerTime() <= invitation->time + kInvitationSeconds;
    // An invitation is used up by any answer, even if the room is full or the hero is refused.
    if (invitation != m_invitations.end()) m_invitations.erase(invitation);
    const Room* room = isValid ? FindRoom(agreement.roomId) : nullptr;
    if (!room || room->seats->isStarting || room->seats->CountMembers() >= room->seats->seatCount) {
        return kOrvikInvitationLapsed;
    }
    // Has to come before Leave, which would otherwise take the player out of the very room to be
    // joined and might close it.
    if (RoomOf(player) == room) return kOrvikOk;
    // Checked before leaving, so a player with a refused hero keeps the earlier room.
    if (const OrvikError error = TakeHero(player, agreement.choice)) return error;
    // This may erase the earlier room, but the pointer to the new one stays valid, because a map
    // doesn't move its other entries.
    Leave(player);
    room->seats->EnterRoom(*player.user, agreement.isInMap ? kSeatUnset : kSeatNotReady);
    return kOrvikOk;
}

// Stand-ins.

bool Orvik::IsBusy(uint64_t standInId) const {
    const auto isHe = [standInId](const Guest& guest) { return guest.roleId == standInId; };
    const auto hasHim = [&](const std::list<Guest>& guests) { return std::any_of(guests.begin(), guests.end(), isHe); };
    return std::any_of(m_rooms.begin(), m_rooms.end(), [&](const auto& room) { return hasHim(room.second.guests); }) ||
           std::any_of(m_fights.begin(), m_fights.end(), [&](const Fight& fight) { return hasHim(fight.guests); });
}

// Brings one of the stand-in's five best heroes.
UserCopy Orvik::CallStandIn(uint64_t roleId) {
    UserCopy user = StandIns::Copy(roleId, kLineUpSize);
    if (user && user->GetHeroes().GetHeroCount() > 0) {
        // Five heroes give the slots 0 to 4. Without heroes the slot stays as it was copied.
        user->orvik.heroSlot = RandomNumber(0, user->GetHeroes().GetHeroCount() - 1);
    }
    return user;
}

// The room, and a rival's room as well, may be gone when this returns, so a caller that walks
// through m_rooms must not rely on its iterator.
void Orvik::TickRoom(Room& room, uint32_t elapsedMs) {
    for (auto guest = room.guests.begin(); guest != room.guests.end();) {
        const bool stays = TickGuest(room, *guest, elapsedMs);
        guest = stays ? std::next(guest) : room.guests.erase(guest);
    }
    room.waitedMs += elapsedMs;
    if (room.seats->isStarting) return FindRivals(room);

    // A stand-in's room: the fight starts when the invited player is ready. The stand-in doesn't wait forever.
    const OrvikWaitRoloInfo& owner = room.seats->seats[room.seats->ownerSeat];
    if (!StandIns::HasId(owner.userId)) return;
    if (room.seats->CountMembers() == 1) {
        // Nobody has accepted for a minute, which is as long as the invitation holds.
        if (room.waitedMs > kInvitationSeconds * 1000) Close(room);
        return;
    }
    const auto& seats = room.seats->seats;
    const bool areReady = std::all_of(seats.begin(), seats.end(),
                                      [](const auto& seat) { return seat.IsEmpty() || seat.state == kSeatReady; });
    if (!areReady) {
        // The time starts anew while somebody is not ready, so the team must stay ready for more
        // than two seconds before it starts.
        room.waitedMs = 0;
    } else if (room.waitedMs > kGuestComesMs) {
        // FindRivals uses the same counter for its own wait.
        room.waitedMs = 0;
        room.seats->SetStarting(true);
    }
}

bool Orvik::TickGuest(Room& room, Guest& guest, uint32_t elapsedMs) {
    if (guest.waitMs <= 0 || room.seats->isStarting) return true;
    guest.waitMs -= static_cast<int32_t>(elapsedMs);
    if (guest.waitMs > 0) return true;
    if (guest.user) {
        room.seats->ChangeState(*guest.user, true);
        return true;
    }
    guest.user = CallStandIn(guest.roleId);
    guest.waitMs = kGuestIsReadyMs;
    // Fails if there is no copy or no seat could be taken, and TickRoom then removes the guest.
    return guest.user && room.seats->EnterRoom(*guest.user, kSeatNotReady);
}

// After the player's first fight of a day, somebody from the player's family sends an invitation.
void Orvik::CallPlayer(Player& player) {
    const FamilyInfo* family = player.user->family.record.get();
    const uint32_t today = GetNowDay(CROSS_DAY_HOUR);
    // The day is noted last, so a player without a family or a connection doesn't use up the day's
    // call. It is used up even if nobody can come.
    if (!family || !player.IsConnected() || std::exchange(m_lastCalls[player.roleId], today) == today) return;
    const auto caller = std::find_if(family->members.begin(), family->members.end(), [this](const auto& member) {
        return StandIns::HasId(member->id) && IsPresent(*member) && !IsBusy(member->id);
    });
    if (caller == family->members.end()) return;

    UserCopy user = CallStandIn((*caller)->id);
    const auto seats = std::make_shared<OrvikWaitRoom>(kOrvikThree);
    if (!user || !seats->EnterRoom(*user, kSeatReady)) return;
    Room& room = m_rooms[seats->id];
    room.seats = seats;
    // Must come before the next line, which moves the inviter's user into the guest list.
    SendInvitation(player, room, *user);
    room.guests.push_back({(*caller)->id, 0, std::move(user)});
}

}  // namespace localserver
