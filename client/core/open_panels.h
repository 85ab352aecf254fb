#pragma once

#include <cstdint>
#include <vector>

// Which panels are open, and since when the player has done nothing: the guide waits for both.
class COpenPanels {
public:
    void OpenPanel(uint16_t id);
    void ClosePanel(uint16_t id);
    void ClearPanel() { m_open.clear(); }
    uint16_t GetOpenPanel() const { return m_open.empty() ? 0 : m_open.back(); }  // the newest

    void NoteClick();
    uint32_t GetUntouchTime() const;  // seconds since the last click or change of panels

private:
    void NoteChange();

    std::vector<uint16_t> m_open;
    uint32_t m_clickTime = 0;
};
