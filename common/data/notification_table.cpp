/*
 * Loads the notifications of the phone. The columns are copied as they are, except the time, which
 * the file gives in minutes and the row keeps in seconds.
 */
#include "common/data/notification_table.h"

#include <algorithm>
#include <climits>

#include "common/data/shared_tables.h"

using qo_lib::QoCsvValue;

namespace {

void ReadMinutes(const QoCsvValue& cell, SMessageSendInfo& row) {
    // 30 minutes become 1800 seconds. Clamping before the multiplication prevents an overflow: the
    // largest value is 35791394 minutes, or 2147483640 seconds.
    row.seconds = std::clamp(cell.Int(), INT_MIN / 60, INT_MAX / 60) * 60;
}

const Column<SMessageSendInfo> kColumns[] = {
    {"ID", &SMessageSendInfo::id},
    {"tag", &SMessageSendInfo::tag},
    {"show", &SMessageSendInfo::show},
    {"type", &SMessageSendInfo::type},
    {"time", ReadMinutes},
    {"title", &SMessageSendInfo::title},
    {"text", &SMessageSendInfo::text},
    {"desc", &SMessageSendInfo::description},
    {"send", &SMessageSendInfo::send},
};

using CResTableMessageSendInfo = CColumnTable<SMessageSendInfo, kColumns>;

std::unique_ptr<CResTableMessageSendInfo> g_notifications;

}  // namespace

const STableSlot kNotificationTable = SlotOf<g_notifications>();

const std::vector<const SMessageSendInfo*>& ResGetAllMessageSend() {
    return AllRows(g_notifications);
}

const SMessageSendInfo* ResGetMessageSend(int type) {
    // The type isn't the key of the table, so the rows are searched for it.
    return FindRowIf(g_notifications, [&](const SMessageSendInfo& row) { return row.type == type; });
}
