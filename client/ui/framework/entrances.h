#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "client/ui/framework/function_ids.h"

class CGameUser;

// How the player gets into a function, and what its way in shows. A feature says so in a file of its own, and
// buildings, menus, icons and go-to buttons all ask here.
//
//     const RegisterEntrance entrance(kFuncMining, [](SEntrance& mines) {
//         mines.gate = FromLevel("mining", "enter_hall_level");
//         mines.isMarked = HasFullMine;
//     });
//
//     Enter(kFuncMining, kFuncTasks);  // a go-to button of the tasks' window
//     RefreshEntrance(kFuncMining);    // in a reaction, when a mine has filled
//
// Every rule may be empty. Without any the function is always there and open, and entering opens its window.
struct SEntrance {
    using Condition = std::function<bool(CGameUser&)>;

    struct Gate {
        Condition isOpen;                        // a closed building or menu entry is grey
        std::function<void(CGameUser&)> refuse;  // tells the player why not
    };
    struct TimeLeft {
        uint32_t seconds;
        const char* formatKey;  // with the placeholders of hours, minutes and seconds
    };

    Gate gate;
    // In place of OpenWindow. Where the server's reply opens the window, this only sends the request.
    std::function<void(EFUNC_TYPE id, EFUNC_TYPE back)> open;
    Condition isPresent;  // of a building that comes and goes
    Condition isMarked;   // the red dot, or a building's mark
    // Of a building: asked several times a second, and isPresent with it. Nothing hides the countdown.
    std::function<std::optional<TimeLeft>(CGameUser&)> timeLeft;
};

void Enter(EFUNC_TYPE id, EFUNC_TYPE back = kFuncNone);  // or refuse; nothing without a player
void RefreshEntrance(EFUNC_TYPE id);                     // shows its gate, presence and mark as they are now

const SEntrance& EntranceOf(EFUNC_TYPE id);
bool IsGateOpen(EFUNC_TYPE id);  // also without a player
bool IsMarked(EFUNC_TYPE id);    // never without a player

// The usual gates. The level is asked each time, since the settings are read anew with each start; it fills the
// placeholder of the refusal.
SEntrance::Gate FromLevel(std::function<int()> level, const char* refusalKey = "BUILD_OPEN_LEVEL");
SEntrance::Gate FromLevel(const char* specialSection, const char* key, const char* refusalKey = "BUILD_OPEN_LEVEL");

void OpenAndRefresh(EFUNC_TYPE id, EFUNC_TYPE back);  // the opener of a window that fills itself in OpenUI

// Names an id's entrance, for as long as it lives and no younger one names another.
class RegisterEntrance {
public:
    RegisterEntrance(EFUNC_TYPE id, const std::function<void(SEntrance&)>& describe);
    ~RegisterEntrance();
    RegisterEntrance(const RegisterEntrance&) = delete;
    RegisterEntrance& operator=(const RegisterEntrance&) = delete;

private:
    friend const SEntrance& EntranceOf(EFUNC_TYPE id);

    const EFUNC_TYPE m_id;
    SEntrance m_entrance;
};
