#pragma once

#include "client/boot/app_start.h"
#include "engine/host/app.h"

// The game as a host sees it: the first of its code to run and the last. It is the registered app, and the engine owns
// it. The engine itself stops the frames and the sound in the background.
class CGameAppShell : public engine::App {
public:
    bool onLaunched() override;
    void onBackground() override;
    void onForeground() override;

private:
    CAppServices m_services;
};
