#pragma once

#include <memory>
#include <optional>
#include <string>

#include "client/core/deadline.h"
#include "client/core/stage.h"
#include "common/protocol/login_server.h"

class CGameStartScene;
class CGetGateList;

// An own account with its password, or the account and serial that a quick login was given.
struct SCredentials {
    std::string account;
    std::string secret;
};

// The stage of the server list and the login. An accepted login leads on to the role stage.
//
// Every attempt ends with the loading mask lifted and, unless it was accepted, with a box that says why.
class CGameStageStart : public CGameStage {
    QO_CLASS(CGameStageStart)

public:
    CGameStageStart();
    ~CGameStageStart() override;

    static CGameStageStart* Current();  // null while the client is in another stage, or does not run

    bool Init(const qo_lib::QoIni& config) override;
    void Tick(uint32_t elapsedMs) override;
    void EnterStage() override;
    void LeaveStage() override;
    const char* GetName() const override { return kStartStage; }

    // Each returns false and does nothing when that way of logging in isn't available.
    bool DoConnectFast(const std::string& host, int port, int16_t serverId);  // by the SDK, or with savedLogin
    bool DoConnect(const std::string& host, int port, int16_t serverId, const std::string& account,
                   const std::string& password);
    bool DoRegister(const std::string& host, int port, const std::string& account, const std::string& password,
                    SRegistration::Purpose purpose);

    bool IsLoggingIn() const { return m_attempt.has_value(); }
    // An ELoginResult; none while the attempt runs, or when no answer came.
    std::optional<uint8_t> GetLastResult() const { return m_lastResult; }

    // The scene is informed when the list has arrived, and also when it takes too long. The request continues then.
    void RequestAreas(std::optional<uint16_t> areaGroup = {});
    bool HasNewAreas() const;  // since the last request
    static std::string GetServerName(int16_t serverId);

    // Filled from the settings, by an accepted registration and by a quick login. A password stays in it only until
    // the stage is left.
    SCredentials savedLogin;

private:
    struct SAttempt {
        int16_t serverId = 0;
        SCredentials login;
        SRegistration::Purpose purpose = SRegistration::kCreate;
    };

    CGameStartScene& Scene() const;  // only while the stage is current
    void TickAreas();
    bool BeginAttempt(const std::string& host, int port, SAttempt attempt);
    void EndAttempt();
    void AbortAttempt();
    void Fail(const std::string& why);
    void TellTimeout();
    qo_lib::QoPacket& WriteRequest() const;
    void Accept(const SLoginAnswer& answer);
    void Refuse(const SLoginAnswer& answer);

    void RC_LoginRet(const SLoginAnswer& answer);
    void RC_RegisterRet(uint8_t result);
    void Event_Connected();
    void Event_ConnectFailed();
    void Event_Disconnected();
    void Event_CloseReason();

    std::optional<SAttempt> m_attempt;
    std::optional<uint8_t> m_lastResult;
    CDeadline m_answerDue;
    std::unique_ptr<CGetGateList> m_gateList;
    CDeadline m_areasDue;
    uint32_t m_seenToken = 0;
    bool m_areasAsked = false;
};

const char* LoginResultKey(uint8_t result);  // of the language text that explains a refusal; null for most numbers
