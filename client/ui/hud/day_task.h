#pragma once

#include <array>

#include "engine/tree/node.h"

class CGameTaskInfo;

// The panel at the HUD's left edge with the day's tasks and how far they are. Its title slides it out and in again.
class CGameUIDayTask : public engine::Node {
public:
    explicit CGameUIDayTask(engine::Vec2 topLeft);  // where it stands while it is open

    void updateUI();

private:
    void Toggle();
    engine::Vec2 TurnTab();  // returns the position for the tab's new direction

    const engine::Vec2 m_openPlace;
    engine::Node* m_tab = nullptr;
    std::array<CGameTaskInfo*, 6> m_rows{};
    const float m_rowHeight;  // on a low screen they move together
    bool m_moving = false;
};
