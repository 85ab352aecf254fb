#pragma once

#include "client/core/deadline.h"

class CGameChatClt;

// The phone's position, for finding players nearby. The chat server gets every new position.
class CLocation {
public:
    void UpdataBaiduPos();  // asks the phone, at most once in ten minutes
    void UpdateBaiDu(double latitude, double longitude);
    void MarkPending() { m_pending = true; }  // a new chat connection needs it again
    void SendPending(CGameChatClt& chat);

    double GetLatitude() const { return m_latitude; }
    double GetLongitude() const { return m_longitude; }

private:
    double m_latitude = 0;
    double m_longitude = 0;
    bool m_pending = false;
    CDeadline m_pause;  // before the next request
};
