/*
 * Declares the manager through which the client sees the channel's login as one state. The SDK's
 * callbacks and the results of m_check both write that state, and Tick takes the next step from
 * it, so the login stands still unless Tick is called regularly. InitPlugins has to come before
 * the first login, because it registers the callbacks.
 */
#pragma once

#include "client/boot/login_check.h"
#include "client/core/plugins.h"
#include "platform/sdk/channel_sdk.h"

// The manager that drives the channel SDK. A login counts once the list server has confirmed it: Tick asks every
// three seconds until there is an answer, and in the end gives up and restarts the client.
class CPluginsMgrAndroid : public CPluginsMgr,
                           private platform::SFNativeOnlineInitCallback,
                           private platform::SFNativeOnlineLoginCallback,
                           private platform::SFNativeOnlineExitCallback {
public:
    ~CPluginsMgrAndroid() override;

    bool InitPlugins() override;
    bool IsInitPlugins() const override { return m_initialised; }
    bool IsOpenPlugins() const override { return g_bOpenPlugins; }
    int GetPluginsMgrType() const override { return 3; }
    void Tick() override;

    void Login() override;
    void Logout() override;  // the restart follows the SDK's answer
    void ShowExitBox() override;

    // Not the same as the state kLoginConfirmed, which SetLoginState can set from outside without
    // confirming anything.
    bool IsLogind() const override { return m_confirmed; }
    bool IsPluginsLogin() const override { return true; }
    ELoginState GetLoginState() const override { return m_state; }
    void SetLoginState(ELoginState state) override { m_state = state; }
    std::string GetChannelId() const override { return "237"; }
    std::string GetUserId() const override { return m_account; }
    std::string GetSeed() const override { return m_gameToken; }
    void SubmitLoginGameRole(int kind) override;

private:
    void onResponse(const std::string& tag, const std::string& message) override;
    void onLoginSuccess(const platform::SFNativeOnlineUser& user, const std::string& custom) override;
    void onLoginFailed(const std::string& reason, const std::string& custom) override;
    void onLogout(const std::string& custom) override;
    void onSDKExit(bool confirmed) override;
    void onNoExiterProvide() override;

    // All SDK messages about the login pass through here, which cancels a running check and keeps
    // a pending restart.
    void HearFromSdk(ELoginState state);
    void StartCheck();
    void OnChecked(const CLoginCheck::SResult& result);
    void StartOver();

    bool m_initialised = false;
    // Set by a confirmed check and cleared only by StartOver, whatever m_state does in between.
    bool m_confirmed = false;
    ELoginState m_state = kLoginIdle;
    int m_attempts = 0;
    // Kept for the repeated checks, which send the same user again.
    platform::SFNativeOnlineUser m_user;
    std::string m_account;
    std::string m_gameToken;
    // Last, so that it is destroyed first: its callback uses the members above.
    CLoginCheck m_check{[this](const CLoginCheck::SResult& result) { OnChecked(result); }};
};

std::string URLEncode(const std::string& text);
