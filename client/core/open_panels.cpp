/*
 * Keeps the open panels in the order of their opening, and reports through NoteChange.
 */
#include "client/core/open_panels.h"

#include <algorithm>

#include "common/expr/interface_state.h"
#include "qo_lib/log.h"

void COpenPanels::OpenPanel(uint16_t id) {
    // A panel that is already open keeps its place, so it doesn't become the newest, and no click
    // is noted.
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
