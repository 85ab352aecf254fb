#include <chrono>
#include <cstdio>
#include <string>
#include <thread>

#include "qo_lib/base.h"
#include "qo_lib/expr.h"
#include "qo_lib/lua.h"
#include "qo_lib/net.h"
#include "qo_lib/net_server.h"
#include "qo_lib/packet.h"

// The program on the desk. Until there is a game to start, it shows the foundation at work: each step
// really does what it prints, and the first that fails ends the program with an error.

using namespace qo_lib;

namespace {

constexpr const char* kConfig = "assets/client_engine.ini";
constexpr int kTickMs = 25;
constexpr int kMaxTicks = 200;

// Answers each text with the number of its characters.
class CountingServer : public Qo_NetServerNotify {
public:
    void OnConnect(Qo_NetServer*, Qo_NetClient*) override {}
    void OnDisconnect(Qo_NetServer*, Qo_NetClient*, int) override {}
    void OnReceive(Qo_NetServer*, Qo_NetClient* connection, QoPacket& command) override {
        std::string text;
        command << text;
        QoPacket answer(sizeof(int));
        answer.WriteInt(static_cast<int>(text.size()));
        connection->SendPacket(answer);
    }
};

class AskingClient : public Qo_NetClientNotify {
public:
    explicit AskingClient(std::string text) : m_text(std::move(text)) {}
    void OnConnect(Qo_NetClient* connection, int code) override {
        if (code != kConnectReady) return;
        QoPacket question(64);
        question << m_text;
        connection->SendPacket(question);
    }
    void OnDisconnect(Qo_NetClient*, int) override {}
    void OnReceive(Qo_NetClient* connection, QoPacket& command) override {
        command << answer;
        connection->Close(0);
    }

    int answer = 0;

private:
    std::string m_text;
};

bool ShowConnection() {
    auto* device = static_cast<Qo_NetDevice*>(QoBase::Instance().GetEnginePtr("net"));
    if (!device) return false;

    CountingServer counting;
    Qo_NetServer* server = device->CreateServer();
    int port = 0;
    if (!server->Init("127.0.0.1", 0, &counting) || !server->GetLocalAddr(nullptr, &port)) return false;

    AskingClient asking("five heroes");
    Qo_NetClient* connection = device->CreateClient();
    if (!connection->Init("localhost", 0, &asking) || !connection->Connect("127.0.0.1", port)) return false;
    for (int i = 0; i < kMaxTicks && asking.answer == 0; ++i) {
        QoBase::Instance().Tick();
        std::this_thread::sleep_for(std::chrono::milliseconds(kTickMs));
    }
    server->Close(0);
    std::printf("  a server on port %d counted %d characters in \"five heroes\"\n", port, asking.answer);
    return asking.answer == 11;
}

bool ShowFormula() {
    QoExprManager formulas;
    QoExpr* formula = formulas.Analyse("(120+30)*2-50");
    const ExprValue* value = formula ? formulas.Execute(formula) : nullptr;
    if (value) std::printf("  the formula %s gives %d\n", formula->GetText(), value->GetInteger());
    return value != nullptr;
}

bool ShowScript() {
    QoLuaScript* script = Script().CreateLuaScript();
    int level = 0;
    const bool works = script && script->RunString("function NextLevel(level) return level + 1 end") &&
                       !script->Call("NextLevel", "i:i", 41, &level);
    if (works) std::printf("  a script raised level 41 to %d\n", level);
    Script().DestroyLuaScript(script);
    return works;
}

}  // namespace

int main() {
    if (!qoBaseInit(kConfig)) return 1;
    std::printf("There is no game to play yet. The foundation library runs:\n");
    const bool works = ShowConnection() && ShowFormula() && ShowScript();
    qoBaseExit();
    if (!works) std::fprintf(stderr, "A part of the foundation library does not work here.\n");
    return works ? 0 : 1;
}
