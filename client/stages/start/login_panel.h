#pragma once

#include <functional>

#include "engine/tree/layer.h"

namespace engine {
class Widget;
}
class CGameAreaCell;

// The foot of the title screen: the chosen server, the button into the game, and the version.
class CGameLogin : public engine::Layer {
public:
    CGameLogin(std::function<void()> onSelectServer, std::function<void()> onEnterGame);

    void initData();  // shows it, ready to be used, with the server that is chosen now
    void LeaveLogin();
    void setEnabledMenu(bool enabled);

private:
    engine::Widget& m_menu;
    CGameAreaCell* m_server = nullptr;
};
