/*
 * Runs the local servers as a console program on their usual ports, calling Tick in a loop until
 * SIGINT or SIGTERM sets a flag.
 */
#include <chrono>
#include <csignal>
#include <cstdio>
#include <string_view>
#include <thread>

#include "localserver/local_servers.h"

namespace {

// The handler does nothing but set this flag, of a type that a signal handler may write.
volatile std::sig_atomic_t g_interrupted = 0;

void Interrupt(int) {
    g_interrupted = 1;
}

}  // namespace

int main(int count, char** arguments) {
    localserver::Settings settings;
    settings.assetFolder = TOLVARNE_ASSETS;
    settings.dataFolder = TOLVARNE_ASSETS "/../servers";
    settings.ports = localserver::kUsualPorts;
    settings.printLog = true;
    if (count == 3 && std::string_view(arguments[1]) == "--data") {
        settings.dataFolder = arguments[2];
    } else if (count != 1) {
        std::fputs("usage: tolvarne_servers [--data DIR]\n", stderr);
        return 2;
    }

    // Installed before Start, so a signal during the start is kept and the loop ends at once.
    std::signal(SIGINT, Interrupt);
    std::signal(SIGTERM, Interrupt);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    localserver::LocalServers servers;
    if (!servers.Start(settings)) return 1;

    const localserver::Ports ports = servers.GetPorts();
    std::printf("On %s: list %d, login %d, game %d and %d, chat %d, update %d. Ctrl+C ends them.\n", localserver::kHost,
                ports.list, ports.login, ports.firstGame, ports.secondGame, ports.chat, ports.update);
    // The short sleep keeps the loop from taking a whole processor core.
    while (!g_interrupted) {
        servers.Tick();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return 0;
}
