/*
 * Decides whether a player may enter the arena hall, join a wait room or start a fight, and
 * supplies the settings behind those decisions. Init parses the stations of both sides and keeps
 * them, while the other settings are looked up at each call. The checks build on each other:
 * CheckStartFight runs CheckEnterWait, which runs CheckHero, and the first failure is the one that
 * comes back.
 */
#include "common/systems/orvik/orvik_system.h"

#include <algorithm>

#include "common/data/columns.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/orvik.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/orvik/wait_room.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

QO_DEFINE_CLASS(CGsOrvikMgr, CGameSystemImp, 0)

namespace {

constexpr int kUsualLength = 90;  // seconds
constexpr int kUsualSystemHero = 1000;

const qo_lib::QoEntry& Setting(const char* key) {
    return GetSpecialSetting("orvik", key);
}

bool ReadSide(const char* key, Stations& stations) {
    const EStationsFault fault = ReadStations(GetSpecialSetting("orvikPos", key).value, stations);
    if (fault == EStationsFault::kNone) return true;
    const int wanted = fault == EStationsFault::kCount ? kLineUpSize : 2;
    qo_lib::qoLog().Error("special.ini orvikPos station count must be %d!", wanted);
    return false;
}

}  // namespace

CGsOrvikMgr* OrvikSystem_Shared() {
    return FindSystem<CGsOrvikMgr>(kOrvikSystemName);
}

bool CGsOrvikMgr::Init(const qo_lib::QoIni&) {
    // A fault on the left side ends Init at once, so the right side is then neither read nor
    // reported.
    return ReadSide("LeftPos", m_left) && ReadSide("RightPos", m_right);
}

int CGsOrvikMgr::GetEnterHallLevel() {
    return Setting("enter_hall_level");
}
int CGsOrvikMgr::GetEnterWaitLevel() {
    return Setting("enter_wait_level");
}
int CGsOrvikMgr::GetFreeFights() {
    return Setting("day_number");
}

int32_t CGsOrvikMgr::GetFightLength() {
    const int seconds = Setting("playtime");
    // A playtime of 60 gives 60000 ms; one below 1 falls back to 90 * 1000 = 90000.
    return (seconds < 1 ? kUsualLength : seconds) * 1000;
}

std::vector<int> CGsOrvikMgr::GetSystemHeroes() {
    std::vector<int> npcIds = SplitList<int>(Setting("randomNpc").value, "|");
    // Callers can rely on at least one id.
    if (npcIds.empty()) npcIds.push_back(kUsualSystemHero);
    return npcIds;
}

OrvikError CGsOrvikMgr::CheckEnterHall(const CGameUser& user) {
    return user.GetLevel() < GetEnterHallLevel() ? kOrvikLacksLevel : kOrvikOk;
}

OrvikError CGsOrvikMgr::CheckHero(const CGameUser& user, int32_t heroSlot) {
    // A lent hero is refused before the container is asked, with the same answer as a missing hero
    // or one of too low a level.
    const bool isLent = heroSlot == CHeroContainer::kHelpHeroIndex;
    const CGameNpc* hero = isLent ? nullptr : user.GetHeroes().GetHero(heroSlot);
    return !hero || hero->GetLevel() < GetEnterWaitLevel() ? kOrvikLacksHero : kOrvikOk;
}

OrvikError CGsOrvikMgr::CheckEnterWait(CGameUser& user) const {
    if (user.orvik.freeFights + user.orvik.boughtFights <= 0) return kOrvikNoFightsLeft;
    return CheckHero(user, user.orvik.heroSlot);
}

OrvikError CGsOrvikMgr::CheckStartFight(CGameUser& user) const {
    const OrvikWaitRoom* room = user.orvik.waitRoom.get();
    if (!room || !room->IsOwner(user.GetDbId()) || room->isStarting) return kOrvikWrongState;
    if (const OrvikError error = CheckEnterWait(user)) return error;
    // Empty seats don't hold up the start. For a taken one the hero must still exist, since the
    // seat only keeps the id from its last SetData.
    const bool areReady = std::all_of(room->seats.begin(), room->seats.end(), [](const OrvikWaitRoloInfo& seat) {
        return seat.IsEmpty() || (seat.state == kSeatReady && FindNpc(seat.heroId));
    });
    return areReady ? kOrvikOk : kOrvikNotReady;
}

int CGsOrvikMgr::GetBuyPrice(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    if (!vip || vip->orvikBuy.empty()) return 0;
    // The count of bought fights is the index of the next price. With prices 10, 20 and 50, one
    // bought fight gives 20 and seven give 50. A negative count becomes 0 before the cast, which
    // would turn it into a huge index.
    const auto next = static_cast<size_t>(std::max<int>(user.orvik.boughtFights, 0));
    return vip->orvikBuy[std::min(next, vip->orvikBuy.size() - 1)];
}
