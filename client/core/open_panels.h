#pragma once

#include <cstdint>
#include <vector>

// Which panels are open: the guide waits for them. Each change counts as a click of the player.
class COpenPanels {
public:
    void OpenPanel(uint16_t id);
    void ClosePanel(uint16_t id);
    void ClearPanel() { m_open.clear(); }
    uint16_t GetOpenPanel() const { return m_open.empty() ? 0 : m_open.back(); }  // the newest

private:
    void NoteChange();

    std::vector<uint16_t> m_open;
};
