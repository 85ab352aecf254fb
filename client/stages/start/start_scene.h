#pragma once

#include <cstdint>
#include <optional>

#include "client/core/base_scene.h"
#include "client/stages/start/start_stage.h"

class CGameAreaLayer;
class CGameLogin;
class CGameUpdataRes;

// The title screen: the notice, the account dialog, the choice of a server, and the way into the game through the
// resource update. It remembers the last login, and logs in by itself after a switch of the font.
//
// The chosen server is ServerAreas().chosen. The start stage creates the scene and reports the result of each request
// to it.
class CGameStartScene : public CGameBaseScene {
public:
    bool init() override;
    void Tick(float seconds) override;

    // The server list has come, or the stage has waited long enough for it.
    void OnAreasAnswered(bool arrived);

    // The login server has accepted an own account: by itself, or for a game server.
    void SetUserInfo(const SCredentials& login);
    void SetSerialName(const SCredentials& login);

    bool ShowError(uint8_t result);  // why an account was refused; false for a result without a text
    void OnLoginFailed(bool accountRefused);

private:
    CGameStageStart* Stage() const;  // null once this is not its scene any more

    void OpenLoginLayer();
    void OpenAreaLayer();
    void LeaverAreaLayer();
    bool OpenUpdataLayer();  // true until it is known that the resources are up to date
    void dengluAndzhece();

    void SetCurrentSelectInfo(int serverId);  // or the first of the list
    void UpDataAreaList(std::optional<uint16_t> group);
    void WriteDefaultLocalData() const;

    void EnterGame();
    void Connect();
    void addLoadingWord();

    SCredentials m_lastLogin;
    CGameLogin* m_panel = nullptr;
    CGameAreaLayer* m_areas = nullptr;
    CGameUpdataRes* m_updater = nullptr;
    bool m_awaitsAreas = false;
};
