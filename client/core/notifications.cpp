/*
 * Turns the rows of the notification table into reminders that the channel schedules. LoadSwitches
 * must run first, since it fills both the map of switches and the list of active keys that
 * SendLocalMessage walks. SetMessageSend keeps the two in step and saves at once.
 */
#include "client/core/notifications.h"

#include <algorithm>
#include <optional>

#include "client/core/plugins.h"
#include "common/data/notification_table.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/services/settings.h"
#include "qo_lib/time.h"

namespace {

enum EKind { kAtTimeOfDay = 1, kStaminaFull = 2, kSkillPointsFull = 3 };

// A full value gives nothing, which also keeps the subtraction from going negative before the
// cast. With 40 of 100 points and 300 seconds for each, the result is 60 * 300 = 18000.
std::optional<uint32_t> RefillTime(int points, int full, uint32_t secondsEach) {
    if (points >= full) return std::nullopt;
    return static_cast<uint32_t>(full - points) * secondsEach;
}

// Nothing when there is nothing to remind of.
std::optional<uint32_t> DelayOf(const SMessageSendInfo& row) {
    if (row.type == kAtTimeOfDay) {
        constexpr int64_t kDay = 86400;
        // A time that has passed today moves to tomorrow: for row.seconds 43200 at second 72000
        // the difference is -28800, and a day more makes it 57600.
        const int64_t delay = int64_t{row.seconds} - qo_lib::QoTime::GetSecond24();
        return static_cast<uint32_t>(delay < 0 ? delay + kDay : delay);
    }
    CGameUser* user = GetUser();
    if (!user) return std::nullopt;
    if (row.type == kStaminaFull) return RefillTime(user->stamina.points, user->GetFullBp(), _GetBpAddTime());
    if (row.type == kSkillPointsFull) return RefillTime(user->skillPoints.points, user->GetMaxSP(true), GetSPAddTime());
    return std::nullopt;
}

}  // namespace

void CNotifications::LoadSwitches() {
    // Where several rows share a tag, the first one sets the switch. Switches from an earlier load
    // also stay as they are.
    for (const SMessageSendInfo* row : ResGetAllMessageSend()) m_switches.try_emplace(row->tag, row->send);
    m_enabled.clear();
    // The map is walked in key order, so after a load the active keys are sorted; later ones are
    // appended.
    for (auto& [key, on] : m_switches) {
        on = engine::Settings().Flag(key, on);
        if (on) m_enabled.push_back(key);
    }
}

void CNotifications::SaveSwitches() const {
    for (const auto& [key, on] : m_switches) engine::Settings().SetFlag(key, on);
    engine::Settings().Flush();
}

void CNotifications::SetMessageSend(const std::string& key, bool on) {
    const auto known = m_switches.find(key);
    if (known != m_switches.end()) known->second = on;

    const auto listed = std::find(m_enabled.begin(), m_enabled.end(), key);
    if (on && listed == m_enabled.end()) {
        m_enabled.push_back(key);
    } else if (!on && listed != m_enabled.end()) {
        m_enabled.erase(listed);
    }
    SaveSwitches();
}

bool CNotifications::GetMessageSend(const std::string& key) const {
    const auto known = m_switches.find(key);
    return known == m_switches.end() || known->second;
}

void CNotifications::SendLocalMessage() const {
    for (const std::string& key : m_enabled) {
        for (const SMessageSendInfo* row : ResGetAllMessageSend()) {
            // A tag can stand in several rows, and each of them that has a delay is scheduled
            // under its own id.
            const std::optional<uint32_t> delay = row->tag == key ? DelayOf(*row) : std::nullopt;
            if (!delay) continue;
            PluginsMgr()->LocalNotification(row->id, row->title, row->text, *delay, kNoticeAfterDelay, false);
        }
    }
}
