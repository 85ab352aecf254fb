#pragma once

#include <cstdint>
#include <optional>

#include "qo_lib/event.h"

extern qo_lib::QoEventDefine EVENT_CHANGE_FONT;  // uint16_t: the id of the font that the player wants

// The game stage's side of a switch of the font: it hides the game, saves the choice and restarts the client, which
// logs in again by itself. The stage of that next client finds the switch over.
class CGameFontChange {
public:
    void setFontID(uint16_t id);  // begins in the next tick; does nothing for an unknown font
    void Tick();

private:
    static void startChangeFont(uint16_t id);

    std::optional<uint16_t> m_wanted;
};
