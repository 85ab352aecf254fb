#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/core/deadline.h"
#include "engine/text/label.h"
#include "engine/tree/scene.h"
#include "qo_lib/ini.h"

class CGetGateList;

// The screen between the logo and the client, which also appears after every restart. One after the other, it checks
// the app's version, fetches the notice, lets the channel SDK log in, asks for the servers and starts the client.
//
// There is no client yet: it runs the foundation library itself while it is on the screen, and its texts are those
// of [tip] in client_user.ini.
class HelloWorld : public engine::Layer {
public:
    static constexpr int kTag = 1010;  // in its scene

    static engine::Ref<engine::Scene> createScene();

    HelloWorld();
    ~HelloWorld() override;

    bool init() override;
    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;

private:
    bool ReadFiles();
    const std::string& Tip(const char* key) const { return m_config["tip"][key].value; }
    std::string AddressOf(const std::string& page) const;
    void Tell(const char* tipKey, std::function<void()> onOk);

    void getServerList();
    void CheckNewVersion(int triesLeft);
    void TakeVersionAnswer(const std::string& text);
    void DoDownload(const qo_lib::QoIni& answer) const;
    void getNotice(const std::string& file);

    void TickChannelLogin();
    void TickPatience();
    void StartClient();

    qo_lib::QoIni m_config;
    engine::Node* m_loadingSign = nullptr;
    engine::Label* m_version = nullptr;
    uint32_t m_formerList = 0;                 // the token of the servers that an earlier client knew
    std::unique_ptr<CGetGateList> m_gateList;  // only while the library runs
    bool m_hasLibrary = false;
    bool m_ticking = false;  // from the notice on, except while a failed login is shown
    CDeadline m_patience;    // with the list server
};

void LoadLastingSheets();  // those that every scene uses: the common ones and those of the chosen font

// The Back key of the screens that have no client. The owner holds the texts, and calls CheckExitGame every frame.
void AskToLeaveOnBack(engine::Node& owner, const qo_lib::QoIni& userConfig);
