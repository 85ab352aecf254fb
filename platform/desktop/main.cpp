#include <csignal>
#include <cstdio>

#include "engine/host/headless.h"
#include "engine/services/files.h"
#include "gallery/gallery.h"
#include "platform/desktop/options.h"
#include "platform/desktop/servers.h"
#include "platform/desktop/window.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

namespace {

void LogToTerminal() {
    qo_lib::QoIni config;
    config.SetEntry("log", "print", "true");
    qo_lib::qoLog().Init(config);
}

bool DrawPictures(const desktop::Options& options) {
    engine::Headless host(options.assetFolder, options.writableFolder, options.pixels);
    const std::string folder =
        options.pictureFolder.empty() ? engine::WritableFolder() + "pictures" : options.pictureFolder;
    if (!host.GetEngine().Launch(gallery::MakeApp()) || !gallery::SavePictures(host, folder)) return false;
    std::printf("The pictures of the gallery are in %s\n", folder.c_str());
    return true;
}

bool Play(const desktop::Options& options) {
    if (!options.pictureFolder.empty()) return DrawPictures(options);
    if (const auto window = desktop::Window::Open(options)) return window->Run(gallery::MakeApp());
    std::printf("There is no display to open a window on.\n");
    return DrawPictures(options);
}

bool ServeUntilInterrupted(const desktop::Options& options) {
    sigset_t interruptions;
    sigemptyset(&interruptions);
    sigaddset(&interruptions, SIGINT);
    sigaddset(&interruptions, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &interruptions, nullptr);  // first, so that the servers' threads inherit it
    std::setvbuf(stdout, nullptr, _IOLBF, 0);

    desktop::Servers servers;
    int signal = 0;
    return servers.Start(options.assetFolder, options.dataFolder, true) && sigwait(&interruptions, &signal) == 0;
}

}  // namespace

int main(int count, char** arguments) {
    auto options = desktop::ReadOptions({arguments + 1, arguments + count});
    if (!options) return 2;
    options->assetFolder = TOLVARNE_ASSETS;
    LogToTerminal();
    if (options->starts == desktop::Options::kServers) return ServeUntilInterrupted(*options) ? 0 : 1;

    desktop::Servers servers;
    if (options->starts == desktop::Options::kBoth &&
        !servers.Start(options->assetFolder, options->dataFolder, false)) {
        std::printf("Going on without local servers of its own.\n");
    }
    return Play(*options) ? 0 : 1;
}
