/*
 * Runs one duel, from placing both line-ups on a map to closing the room. While the fight is on,
 * it ends by a death that leaves a side beaten, by a user leaving, or by the base class's timer.
 * The result is written before the state moves on, so a listener to the state event finds it in
 * place. Afterwards each user leaves separately, and CheckOver closes the room once both pointers
 * are null.
 */
#include "common/systems/lbs/lbs_fight_room.h"

#include <algorithm>

#include "common/battle/fighters.h"
#include "common/data/resources.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/group/group_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/lbs/lbs_system.h"
#include "common/world/events.h"
#include "qo_lib/ini.h"

qo_lib::QoEventDefine EV_LBSFightRoomState("EV_LBSFightRoomState", "pi");
qo_lib::QoEventDefine EV_EnterLBSRoom("EV_EnterLBSRoom", "p");

namespace {

constexpr int32_t kStartMs = 3000;  // leaving within this time breaks the fight off

// In milliseconds: a setting of 120 gives 120000, and one below 1 falls back to 90000.
int32_t GetPlayTime() {
    constexpr int kUsualSeconds = 90;
    const int seconds = GetSpecialSetting("LBS", "playtime");
    return (seconds < 1 ? kUsualSeconds : seconds) * 1000;
}

// Skips places without a hero but keeps their numbers, so the heroes behind a gap still get their
// own stations.
template <class Visit>
void ForEachHero(const CGameUser& user, Visit visit) {
    for (int place = 0; place < kLineUpSize; ++place) {
        if (CGameNpc* hero = user.GetHeroes().GetHero(user.lbs.lineUp[place])) visit(*hero, place);
    }
}

}  // namespace

LBSFightRoom::LBSFightRoom() : CFightRoom({kFight, kDecided, kTimeUp, kClosed}, GetPlayTime()) {
}

LBSFightRoom::LBSFightRoom(CGameUser& left, CGameUser& right) : LBSFightRoom() {
    m_users = {&left, &right};
    // The timer runs down. From 90000 the threshold is 87000: leaving at 88000 breaks the fight
    // off, leaving at 86000 decides it.
    m_leaveThreshold = GetTimer() - kStartMs;
    Listen(EVENT_CRE_DIE, this, &LBSFightRoom::Event_Die);
}

int LBSFightRoom::GetSide(const CGameUser& user) const {
    const auto found = std::find(m_users.begin(), m_users.end(), &user);
    return found == m_users.end() ? -1 : static_cast<int>(found - m_users.begin());
}

void LBSFightRoom::EnterFight(CMap& map) {
    // Needs both users and m_map already set, since each side's attack rate depends on the VIP
    // levels of both.
    m_map = &map;
    EnterSide(kOwnSide, LBSSystem_Shared()->GetLeftStations());
    EnterSide(kEnemySide, LBSSystem_Shared()->GetRightStations());
}

void LBSFightRoom::EnterSide(int side, const Stations& stations) {
    CGameUser& user = *m_users[side];
    const float attackRate = GetVipAttackRate(user.GetVipLevel(), m_users[1 - side]->GetVipLevel());
    std::vector<CGameNpc*> fighters;
    ForEachHero(user, [&](CGameNpc& hero, int place) {
        // The first hero found in the line-up becomes the user's server fight hero.
        if (fighters.empty()) user.SetServerFightHero(&hero);
        const auto slot = static_cast<uint8_t>(place + 1);
        EnterArena(hero, *m_map, {static_cast<int8_t>(side), stations[place], slot, 0, attackRate, "clever"});
        fighters.push_back(&hero);
    });
    // The group bonuses are worked out for the whole line-up, so all heroes must be gathered
    // before this call, and only then does each one take its temporary values.
    if (const CGsGroupMgr* groups = GroupSystem_Shared()) groups->GetFightTemp(user.GetGroups(), fighters);
    for (CGameNpc* hero : fighters) hero->AddFightTemp();
    Broadcast(EV_EnterLBSRoom, &user);
}

void LBSFightRoom::Event_Die(CGameCreature* creature) {
    // The room listens from its construction on, so deaths can be reported before there is a map,
    // and deaths on other maps aren't its concern.
    if (m_map && creature->GetMap() == m_map) PlayerDead(ObjectCast<CGameNpc>(creature));
}

// A side whose user has left, or whose line-up has no hero, counts as beaten too.
bool LBSFightRoom::IsBeaten(int side) const {
    bool stands = false;
    if (m_users[side]) {
        ForEachHero(*m_users[side], [&stands](const CGameNpc& hero, int) { stands |= !hero.IsDead(); });
    }
    return !stands;
}

// The left side wins when the last of both fall together.
void LBSFightRoom::PlayerDead(const CGameNpc* /*hero*/) {
    if (!IsFighting()) return;
    // The order settles a draw: with both sides beaten, the second line overwrites kEnemySide with
    // kOwnSide.
    if (IsBeaten(kOwnSide)) m_result = kEnemySide;
    if (IsBeaten(kEnemySide)) m_result = kOwnSide;
    if (m_result == kNoResult) return;
    StopFighters(*m_map);
    Decide();
}

void LBSFightRoom::OnTimeUp() {
    // The result stays untouched, so a fight that runs out of time has no winner.
    StopFighters(*m_map);
}

void LBSFightRoom::LeaveFight(CGameUser& user) {
    const int side = GetSide(user);
    if (side < 0) return;
    // The heroes are found through the user, so they leave the map before the pointer is cleared.
    TakeFromMap(user);
    user.lbs.fightRoom.reset();
    m_users[side] = nullptr;
    // Leaving after the end only detaches the user; the result stands.
    if (!IsFighting()) return;
    m_result = static_cast<int8_t>(1 - side);
    StopFighters(*m_map);
    End(GetTimer() > m_leaveThreshold ? kBroken : kDecided);
}

void LBSFightRoom::LeaveFight() {
    for (const CGameUser* user : m_users) {
        if (user) TakeFromMap(*user);
    }
}

void LBSFightRoom::TakeFromMap(const CGameUser& user) {
    ForEachHero(user, [](CGameNpc& hero, int) { LeaveArena(hero); });
}

void LBSFightRoom::CheckOver() {
    if (!IsClosed() && !m_users[kOwnSide] && !m_users[kEnemySide]) Close();
}

void LBSFightRoom::FollowState(int32_t state) {
    // After kDecided, a late kTimeUp is dropped, while kFight is taken in any state.
    if (state == kFight || IsFighting()) SetState(state);
}

void LBSFightRoom::OnState() {
    Broadcast(EV_LBSFightRoomState, this, GetState());
}
