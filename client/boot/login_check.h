#pragma once

#include <functional>
#include <string>

#include "client/core/deadline.h"
#include "common/protocol/list_server.h"
#include "platform/sdk/channel_sdk.h"
#include "qo_lib/net_client.h"

// One question to the list server: has this user really logged in at the channel?
class CLoginCheck : private qo_lib::Qo_NetClientNotify {
public:
    enum class EOutcome { kConfirmed, kRefused, kNoAnswer };  // the last also for one that cannot be used
    struct SResult {
        EOutcome outcome = EOutcome::kNoAnswer;
        std::string account;
        std::string token;  // of the game login
    };

    explicit CLoginCheck(std::function<void(const SResult&)> onResult) : m_onResult(std::move(onResult)) {}
    ~CLoginCheck() override { Cancel(); }

    // Replaces a check that is still running. Exactly one result follows, possibly during this call.
    void Start(const platform::SFNativeOnlineUser& user);
    void Tick();  // gives up a server that is silent
    void Cancel();
    bool IsTooSoon() const { return m_pause.IsAhead(); }  // for another attempt

private:
    void OnConnect(qo_lib::Qo_NetClient* connection, int error) override;
    void OnDisconnect(qo_lib::Qo_NetClient* connection, int reason) override;
    void OnReceive(qo_lib::Qo_NetClient* connection, qo_lib::QoPacket& packet) override;

    void ReadAnswer(int32_t seed, const Result<uint8_t, SChannelLogin>& login);
    void Fail(const char* why);
    void Finish(const SResult& result);

    const std::function<void(const SResult&)> m_onResult;
    platform::SFNativeOnlineUser m_user;
    qo_lib::Qo_NetClient* m_connection = nullptr;
    int32_t m_seed = 0;  // the answer repeats it
    CDeadline m_pause;
    CDeadline m_answerDue;
};
