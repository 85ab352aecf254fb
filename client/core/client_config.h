#pragma once

#include <string>
#include <vector>

#include "common/protocol/login_server.h"
#include "engine/base/geometry.h"
#include "qo_lib/ini.h"

// The client's three configuration documents, and what is read from them once.
struct SClientConfig {
    struct Display {
        float scale = 1;
        float bossScale = 1;
        float pvpScale = 1;
        engine::Vec2 hpPos;  // of a figure's hit-point bar
    };

    bool Load(const std::string& localPath);  // the log says why not

    qo_lib::QoIni game;     // client_game.ini
    qo_lib::QoIni user;     // client_user.ini
    qo_lib::QoIni special;  // game_special.ini

    SServerAddress listServer;
    std::string locationTableId;
    std::string backMusic;
    std::string startMusic;
    Display display;
};

// The update server's version answer, an ini text behind a "+"; empty while there is none. It outlasts restarts.
extern std::string g_strIni;

// Reads client_user.ini: first the app's own, then that of an update, which overrides it. So if an update's file is cut
// off, the player still has servers and texts, and can download the update that repairs it.
bool LoadCfgUser(qo_lib::QoIni& user);
// Lays what the version answer says for this channel over client_user.ini.
void CheckCfgUser(qo_lib::QoIni& user);
SServerAddress ReadListServer(const qo_lib::QoIni& user);

std::vector<std::string> ListedKeys(const qo_lib::QoIni& ini, const char* section);  // in file order
void CheckFullPath(std::string& folder);  // ends it in "/", unless it is empty
