#pragma once

#include <string>

// The app store's channel SDK, as the game uses it. It is currently implemented by channel_stand_in.h.
namespace platform {

struct SFNativeOnlineUser {
    std::string appId;
    std::string sdkId;
    std::string channelUserId;
    std::string token;  // must never be logged
};

class SFNativeOnlineInitCallback {
public:
    virtual ~SFNativeOnlineInitCallback() = default;
    virtual void onResponse(const std::string& tag, const std::string& message) = 0;  // the SDK is ready
};

class SFNativeOnlineLoginCallback {
public:
    virtual ~SFNativeOnlineLoginCallback() = default;
    // "custom" is the text that was passed to login or logout.
    virtual void onLoginSuccess(const SFNativeOnlineUser& user, const std::string& custom) = 0;
    virtual void onLoginFailed(const std::string& reason, const std::string& custom) = 0;
    virtual void onLogout(const std::string& custom) = 0;
};

class SFNativeOnlineExitCallback {
public:
    virtual ~SFNativeOnlineExitCallback() = default;
    virtual void onSDKExit(bool confirmed) = 0;
    virtual void onNoExiterProvide() = 0;  // the channel doesn't ask a question itself
};

// For the engine's thread. Answers arrive there too, in the order of the requests and in a later frame, so a callback
// may make the next request. Callbacks are borrowed until others, or null, replace them.
class SFGameNativeInterface {
public:
    static void setInitCallback(SFNativeOnlineInitCallback* callback);  // starts the SDK
    static void setLoginCallback(SFNativeOnlineLoginCallback* callback);
    static void setExitCallback(SFNativeOnlineExitCallback* callback);

    static void login(const std::string& custom);
    static void logout(const std::string& custom);
    static void exit();
    static void onDestroy();  // unanswered requests stay unanswered

    static void setData(const std::string& kind, const std::string& json);
    static void setRoleData(const std::string& roleId, const std::string& roleName, const std::string& level,
                            const std::string& zoneId, const std::string& zoneName);
};

}  // namespace platform
