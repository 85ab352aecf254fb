#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_STAYS_IN_GAME;  // the player has answered ShowExitBox with no

enum ELoginState : uint8_t {
    kLoginIdle = 0,
    kLoginConfirmed = 2,  // by the list server: the game login may follow
    kLoginFailed = 3,
    kLoginGivenUp = 4,  // or logged out: the client starts over
    kLoginCheckDue = 90,
    kLoginChecking = 91,
    kLoginSdkReady = 99,
};

enum ERoleReport { kRoleEntered = 1, kRoleCreated = 2, kRoleLevelUp = 3 };
enum EMusicState { kMusicUndecided = 0, kMusicOn = 1, kMusicOff = 2 };
enum NoticeTimeType { kNoticeAfterDelay = 0 };

// The connection between the game and an app store's channel. This base class is for a build without a channel SDK, in
// which players log in with the game's own accounts. It outlives every client. boot/plugins.cpp creates it and does the
// restarts.
class CPluginsMgr {
public:
    virtual ~CPluginsMgr() = default;

    virtual bool InitPlugins() { return true; }
    virtual bool IsInitPlugins() const { return true; }
    virtual bool IsOpenPlugins() const { return false; }
    virtual int GetPluginsMgrType() const { return 0; }
    virtual void Tick() {}

    // Both end the client and show the launcher, at the start of a later frame: anybody may call them.
    virtual void Logout() { RequestRestart(); }
    virtual void ChangeFont() { RequestRestart(); }

    virtual void ShowExitBox();  // a channel may show a box of its own, and may be silent when the player stays
    void ExitGame() { m_exitRequested = true; }
    virtual bool CheckExitGame();  // ends the program and returns true when ExitGame has asked for it
    virtual void BeforeExitPlugins() {}
    virtual void ExitPlugins() {}

    virtual void Login() {}
    virtual bool IsLogind() const { return true; }
    virtual bool IsPluginsLogin() const { return false; }
    virtual void SetPluginsLogin(bool) {}
    virtual bool IsSelfAccountLogin() const { return !IsPluginsLogin(); }
    virtual ELoginState GetLoginState() const { return kLoginIdle; }
    virtual void SetLoginState(ELoginState) {}
    virtual std::string GetChannelId() const { return {}; }
    virtual std::string GetSubChannelId() const { return {}; }
    virtual std::string GetUserId() const { return {}; }
    virtual std::string GetSeed() const { return {}; }  // the token of the game login: never for a log
    virtual void SubmitLoginGameRole(int /*kind*/) {}   // an ERoleReport

    // What some channels offer, and neither of today's managers.
    virtual std::string GetLocalSeed() const { return {}; }
    virtual std::string GetCustomParam() const { return {}; }
    virtual EMusicState GetMusicState() const { return kMusicUndecided; }
    virtual bool IsNeedShowToolBar() const { return false; }
    virtual bool isEnterPlatform() const { return false; }
    virtual void enterPlatform() {}
    virtual void RealNameRegister() {}
    virtual void AntiAddictionQuery() {}
    virtual void OnAppEnterBackground() {}
    virtual void OnAppEnterForeground() {}
    virtual void resetTouch() {}
    virtual void LocalNotification(uint32_t /*id*/, const std::string& /*title*/, const std::string& /*text*/,
                                   uint32_t /*delaySeconds*/, NoticeTimeType, bool /*repeat*/) {}
    virtual void CancelLocalNotification(uint32_t /*id*/) {}
    virtual void CancelAllLocalNotification() {}
    virtual void SetAlias(const std::string&) {}
    virtual void DelAlias(const std::string&) {}
    virtual void SetTags(const std::vector<std::string>&) {}
    virtual void DelTags(const std::vector<std::string>&) {}
    virtual void LogError(const std::string& /*id*/, const std::string& /*message*/) {}
    virtual void LogEvent(const std::string& /*id*/, const std::map<std::string, std::string>& /*values*/ = {}) {}
    virtual void LogTimedEventBegin(const std::string& /*id*/) {}
    virtual void LogTimedEventEnd(const std::string& /*id*/) {}
    virtual void ViewMoreGames() {}
    virtual void GameShare() {}
    virtual void shareMessage(const std::string&, std::function<void(bool shared)>) {}

protected:
    void RequestRestart();

private:
    bool m_exitRequested = false;
    bool m_restartRequested = false;
};

extern bool g_bOpenPlugins;  // whether the manager that is made on first use drives the channel SDK

CPluginsMgr* PluginsMgr();  // never null
// Ends the current manager. After null, the next use creates a new one.
void SetPluginsMgr(std::unique_ptr<CPluginsMgr> manager);
