/*
 * Passes the phone's position on to the chat server: UpdateBaiDu stores it and marks it as
 * pending, and SendPending offers it to the chat client. A failed send leaves the mark set, so the
 * next call tries again.
 */
#include "client/core/location.h"

#include "client/core/chat/chat_client.h"
#include "client/core/java_bridge.h"

void CLocation::UpdataBaiduPos() {
    constexpr uint32_t kRequestIntervalSeconds = 600;
    if (m_pause.IsAhead()) return;
    m_pause.Start(kRequestIntervalSeconds);
    requestBaiDuLocation();
}

void CLocation::UpdateBaiDu(double latitude, double longitude) {
    m_latitude = latitude;
    m_longitude = longitude;
    m_pending = true;
}

void CLocation::SendPending(CGameChatClt& chat) {
    if (!m_pending) return;
    m_pending = !chat.Send(c2chat::kPosition, m_latitude, m_longitude);
}
