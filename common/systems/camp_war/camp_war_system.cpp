/*
 * Decides what a player may do in the camp war right now, from the settings that Init has stored,
 * the player's record and the server's clock. The checks return an error code in which zero means
 * yes, and the questions about time compare the second of the day with a window from the settings.
 * A static CRosterBonus also supplies the hero bonus of the player's post.
 */
#include "common/systems/camp_war/camp_war_system.h"

#include "common/data/camp_war_tables.h"
#include "common/model/user/user.h"
#include "common/protocol/camp_war.h"
#include "common/systems/camp_war/camp_war_camp.h"
#include "common/systems/camp_war/camp_war_user.h"
#include "common/systems/hero/roster_bonus.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/time.h"

QO_DEFINE_CLASS(CGsCampWarMgr, CGameSystemImp, 0)

namespace {

// The bonus is empty when the player has no camp or no record, or when the table has no row for
// the post.
SBonus PostBonus(const CGameUser& user, const CGameNpc&) {
    const CampWarUserData* record = user.campWar.record.get();
    const SCampWarPostInfo* post = user.campWar.camp && record ? ResFindCampWarPost(record->post) : nullptr;
    return post ? SBonus{{}, post->npcValues} : SBonus{};
}

const CRosterBonus g_postBonus("post", PostBonus);

uint32_t SecondOfDay() {
    const qo_lib::QoTime now(static_cast<time_t>(GetServerTime()));
    return static_cast<uint32_t>(now.hour * 3600 + now.minute * 60 + now.second);
}

// Both ends are excluded, and start must lie before end: a window across midnight would contain no
// time at all.
bool IsStrictlyBetween(uint32_t start, uint32_t end) {
    return SecondOfDay() > start && SecondOfDay() < end;
}

}  // namespace

CGsCampWarMgr* CampWarSystem_Shared() {
    return FindSystem<CGsCampWarMgr>(kCampWarSystemName);
}

bool CGsCampWarMgr::Init(const qo_lib::QoIni&) {
    std::optional<SCampWarSettings> settings = SCampWarSettings::Read();
    // Moving the value out leaves the optional engaged, so has_value below still tells whether
    // Read succeeded. After a failure m_settings is left as it was.
    if (settings) m_settings = std::move(*settings);
    return settings.has_value();
}

CampWarError CGsCampWarMgr::CheckOpenPanel(const CGameUser& user) const {
    return user.GetLevel() < m_settings.openLevel ? kCampWarLacksLevel : kCampWarOk;
}

CampWarError CGsCampWarMgr::CheckOpenCity(const CGameUser& user) const {
    if (const CampWarError error = CheckOpenPanel(user)) return error;
    return user.campWar.camp < 1 || user.campWar.camp > kCamps ? kCampWarNoCamp : kCampWarOk;
}

CampWarError CGsCampWarMgr::CheckCanOpenBanquet(const CGameUser& user) const {
    if (!user.campWar.record || user.campWar.record->post != kCampPostHead) return kCampWarNotHead;
    return IsBanquetTime() ? kCampWarOk : kCampWarWrongBanquetTime;
}

bool CGsCampWarMgr::IsWarTime() const {
    // Both ends count here, unlike in IsStrictlyBetween: with a start of 36000, teams may already
    // be sent at 10:00:00.
    return SecondOfDay() >= m_settings.startTime && SecondOfDay() <= m_settings.endTime;
}

bool CGsCampWarMgr::IsTreasonTime() const {
    // The settings give the closed period, hence the negation. At exactly its start or end a
    // change is still allowed.
    return !IsStrictlyBetween(m_settings.treasonStartTime, m_settings.treasonEndTime);
}

bool CGsCampWarMgr::IsBanquetTime() const {
    return IsStrictlyBetween(m_settings.banquetStartTime, m_settings.banquetEndTime);
}
