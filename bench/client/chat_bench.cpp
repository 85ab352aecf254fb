#include <benchmark/benchmark.h>

#include "bench/client/phone.h"
#include "client/core/chat/chat_client.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/framework/windows.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "common/world/world.h"

namespace {

void Hear(int lines) {
    SChatMsgInfo line{"Mira", 7, 60, 0, "Who comes along to the tower tonight? Bring cake!", 0, 0, 101, "Owls"};
    qo_lib::QoPacket packet(1024);
    for (int i = 0; i < lines; ++i) {
        line.text[0] = static_cast<char>('A' + i % 26);
        SChatBatch batch{kChatWorld, static_cast<uint32_t>(i), {line}};
        WritePacket(packet, int16_t{chat2c::kMessages}, batch).BeginRead();
        App()->Chat()->OnReceive(nullptr, packet);
    }
}

// Goal: under 25 ms, including the frame that shows it. A burst of lines arrives in the same frame. An open window
// draws its rows only once for all of them, as this one does.
void OpenAFullChatInABurst(benchmark::State& state) {
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    for (auto _ : state) {
        Hear(200);
        CGameBaseLayer* window = phone.scene->Add(CWindowRegistration::Find(kFuncChat)->make());
        phone.host.Frames();
        if (!window || ShownTexts(*window).size() < 20) return state.SkipWithError("the window does not open");
        window->CloseUI();
    }
}
BENCHMARK(OpenAFullChatInABurst)->Unit(benchmark::kMillisecond);

}  // namespace
