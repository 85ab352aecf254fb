#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "client/ui/framework/function_ids.h"

class CGameUser;

// How the player enters a function, and what its entrance shows. Each feature defines this in its own file.
// Buildings, menus, icons and go-to buttons all use it.
//
//     const RegisterEntrance entrance(kFuncMining, [](SEntrance& mines) {
//         mines.gate = FromLevel("mining", "enter_hall_level");
//         mines.isMarked = HasFullMine;
//     });
//
//     Enter(kFuncMining, kFuncTasks);  // a go-to button of the tasks' window
//     RefreshEntrance(kFuncMining);    // in a reaction, when a mine is full
//
// Every rule may be empty. Without any rule the function is always there and open, and entering it opens its window.
struct SEntrance {
    using Condition = std::function<bool(CGameUser&)>;

    struct Gate {
        Condition isOpen;                        // a closed building or menu entry is grey
        std::function<void(CGameUser&)> refuse;  // shows the player the reason
    };
    struct TimeLeft {
        uint32_t seconds;
        const char* formatKey;  // with the placeholders of hours, minutes and seconds
    };

    Gate gate;
    // In place of OpenWindow. Where the server's reply opens the window, this only sends the request.
    std::function<void(EFUNC_TYPE id, EFUNC_TYPE back)> open;
    Condition isPresent;  // for a building that isn't always there
    Condition isMarked;   // the red dot, or a building's mark
    // For a building: called several times a second, like isPresent. Without a value there is no countdown.
    std::function<std::optional<TimeLeft>(CGameUser&)> timeLeft;
};

void Enter(EFUNC_TYPE id, EFUNC_TYPE back = kFuncNone);  // or refuse; nothing without a player
void RefreshEntrance(EFUNC_TYPE id);                     // updates its gate, presence and mark

const SEntrance& EntranceOf(EFUNC_TYPE id);
bool IsGateOpen(EFUNC_TYPE id);  // also without a player
bool IsMarked(EFUNC_TYPE id);    // never without a player

// The usual gates. The level is read each time, because a new start reads the settings again. It fills the placeholder
// in the refusal.
SEntrance::Gate FromLevel(std::function<int()> level, const char* refusalKey = "BUILD_OPEN_LEVEL");
SEntrance::Gate FromLevel(const char* specialSection, const char* key, const char* refusalKey = "BUILD_OPEN_LEVEL");

void OpenAndRefresh(EFUNC_TYPE id, EFUNC_TYPE back);  // the opener of a window that fills itself in OpenUI

// Registers the entrance for an id. Valid while this object exists and no newer one has the same id.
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
