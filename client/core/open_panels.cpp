#include "client/core/open_panels.h"

#include <algorithm>

#include "qo_lib/log.h"
#include "qo_lib/time.h"

void COpenPanels::OpenPanel(uint16_t id) {
    if (std::find(m_open.begin(), m_open.end(), id) != m_open.end()) return;
    m_open.push_back(id);
    NoteChange();
}

void COpenPanels::ClosePanel(uint16_t id) {
    const auto found = std::find(m_open.begin(), m_open.end(), id);
    if (found != m_open.end()) m_open.erase(found);
    NoteChange();
}

void COpenPanels::NoteChange() {
    qo_lib::qoLog().Info("open panel id = %d", GetOpenPanel());
    NoteClick();
}

void COpenPanels::NoteClick() {
    m_clickTime = qo_lib::QoTime::Second();
}

uint32_t COpenPanels::GetUntouchTime() const {
    const uint32_t now = qo_lib::QoTime::Second();
    return now > m_clickTime ? now - m_clickTime : 0;
}
