/*
 * Answers whether a player may found, join or use a family, without carrying out the action. Each
 * check returns the code of the first rule that fails, so the order of the tests decides which
 * reason the player gets. Init has to succeed first, because founding compares the emblem with the
 * list loaded there. CheckJoinFamily is the one check here that writes to the user: it updates the
 * waiting time.
 */
#include "common/systems/family/family_system.h"

#include <algorithm>

#include "common/data/columns.h"
#include "common/data/family_tables.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"
#include "qo_lib/util.h"

QO_DEFINE_CLASS(CGsFamilyMgr, CGameSystemImp, 0)

CGsFamilyMgr* FamilySystem_Shared() {
    return FindSystem<CGsFamilyMgr>(kFamilySystemName);
}

bool CGsFamilyMgr::Init(const qo_lib::QoIni&) {
    constexpr size_t kPlaces = FamilyMemberInfo::kGarrisonSlots;
    for (const char* list : {"garrison_level", "garrison_vip", "garrison_gold", "garrison_divide"}) {
        // The count must match exactly, because FamilyMemberInfo would quietly fill up or cut a
        // list of another length.
        if (SplitList<float>(GetSpecialSetting("family", list).value, "|").size() == kPlaces) continue;
        qo_lib::qoLog().Error("CGsFamilyMgr::Init  %s size() != %d error", list, static_cast<int>(kPlaces));
        return false;
    }
    // Emblem rows are looked up by number from 1 upwards, and the first missing number ends the
    // list, so rows after a gap are not loaded.
    while (const SFamilyEmblemInfo* row = ResFindFamilyEmblemInfo(static_cast<uint32_t>(m_emblems.size() + 1))) {
        m_emblems.push_back(row->picture);
    }
    if (m_emblems.empty()) qo_lib::qoLog().Error("CGsFamilyMgr::Init  emblem.size() < 1 error");
    return !m_emblems.empty();
}

EFamilyError CGsFamilyMgr::CheckFamilyName(const std::string& name) const {
    int letters = 0;
    const bool isText = qo_lib::GetUTF8Size(name.data(), static_cast<int>(name.size()), letters);
    // Both limits apply. Seven characters of three bytes just fit into 21 bytes, while two ASCII
    // letters fail because they take only 2 bytes.
    const bool fits = name.size() >= 3 && name.size() <= 21 && letters >= 2 && letters <= 7;
    return isText && fits ? kFamilyOk : kFamilyNameLength;
}

EFamilyError CGsFamilyMgr::CheckCreateFamily(const CGameUser& user, const std::string& name,
                                             const std::string& emblem) const {
    const int level = GetSpecialSetting("family", "create_level");
    const int price = GetSpecialSetting("family", "create_diamond");
    if (user.GetLevel() < level) return kFamilyLacksLevel;
    if (user.data.diamonds < price) return kFamilyLacksDiamonds;
    // kFamilyOk is 0, so only a real error returns here.
    if (const EFamilyError error = CheckFamilyName(name)) return error;
    const bool isKnown = std::find(m_emblems.begin(), m_emblems.end(), emblem) != m_emblems.end();
    return isKnown ? kFamilyOk : kFamilyNoSuchEmblem;
}

EFamilyError CGsFamilyMgr::CheckJoinFamily(CGameUser& user, const FamilyBase& family) const {
    const int level = GetSpecialSetting("family", "join_level");
    // The higher of the general level and the family's own applies: with 10 and 15, the player
    // needs 15.
    if (user.GetLevel() < std::max<int>(level, family.applyLevel)) return kFamilyLacksLevel;
    const auto wait = user.family.rejoinTimes.find(family.id);
    if (wait == user.family.rejoinTimes.end()) return kFamilyOk;
    if (wait->second > GetServerTime()) {
        // With a wait until 1000, a player who asks at 940 gets 60 seconds. At 1000 the wait is
        // over, and its entry is erased below.
        user.family.waitSeconds = wait->second - GetServerTime();
        return kFamilyRejoinsLater;
    }
    user.family.rejoinTimes.erase(wait);
    return kFamilyOk;
}

// Returns int because the result may be an EFamilyError or, from the last line, an EPlaceCheck;
// both use 0 for success.
int CGsFamilyMgr::CheckSetHero(const CGameUser& user, int place, int rosterPosition) const {
    if (!user.family.record || user.family.id == 0) return kFamilyNotFound;
    if (place < 0 || place >= FamilyMemberInfo::kGarrisonSlots) return kFamilyPlaceTaken;
    const FamilyMemberInfo* self = FindOwnFamilyMember(user);
    if (!self) return kFamilyNotFound;
    const CGameNpc* hero =
        rosterPosition < CHeroContainer::kMaxHeroes ? user.GetHeroes().GetHero(rosterPosition) : nullptr;
    // A position past the end of the roster also ends up here, since it yields null above.
    if (!hero) return kFamilyNoSuchHero;
    if (hero->stayState != kStayFree) return kFamilyHeroIsBusy;
    if (!self->garrison[place].IsEmpty()) return kFamilyPlaceTaken;
    return self->garrison[place].CheckCanSetHero(user);
}

EFamilyError CGsFamilyMgr::CheckCallBackHero(const CGameUser& user, int place) const {
    if (place < 0 || place >= FamilyMemberInfo::kGarrisonSlots) return kFamilyPlaceEmpty;
    const FamilyMemberInfo* self = FindOwnFamilyMember(user);
    if (!self) return kFamilyNotFound;
    if (self->garrison[place].IsEmpty()) return kFamilyPlaceEmpty;
    const uint32_t stay = GetSpecialSetting("family", "herogarrisontime");
    // Widened to 64 bits so that the sum can't wrap. A hero placed at 1000 with a stay of 1800 is
    // held at 2799 and may leave at 2800.
    return GetServerTime() < uint64_t{self->garrison[place].setTime} + stay ? kFamilyHeroStaysOn : kFamilyOk;
}

EFamilyError CGsFamilyMgr::CheckWorship(const CGameUser& user, const FamilyMemberInfo& member) const {
    if (!user.family.record || user.family.id == 0) return kFamilyNotFound;
    if (user.stamina.points >= GetMaxBp()) return kFamilyStaminaFull;
    if (!user.CheckCanWorship()) return kFamilyNoWorshipLeft;
    // For a player at level 30 and a worship level of 3, a member at 32 is refused and one at 33
    // is accepted.
    return member.level < user.GetLevel() + GetWorshipLevel() ? kFamilyWorshipsHigher : kFamilyOk;
}

EFamilyError CGsFamilyMgr::CheckCanKickLeader(FamilyInfo& family) const {
    if (!family.CanKickLeader()) return kFamilyLeaderIsActive;
    // A deposition can't start while another one or a hand-over is pending, so the two never
    // compete to name the next leader through this check.
    if (family.deposition.memberId != 0) return kFamilyVoteRuns;
    return family.handOver.memberId != 0 ? kFamilyHandOverRuns : kFamilyOk;
}

int CGsFamilyMgr::GetWorshipLevel() {
    const int levels = GetSpecialSetting("family", "worship_level");
    // Whatever the setting says, the required distance stays between 1 and 5 levels, so a member
    // of the player's own level never qualifies.
    return std::clamp(levels, 1, 5);
}
