#include <csignal>
#include <cstdio>

#include "engine/host/headless.h"
#include "engine/services/files.h"
#include "gallery/gallery.h"
#include "platform/desktop/game.h"
#include "platform/desktop/options.h"
#include "platform/desktop/servers.h"
#include "platform/desktop/tour.h"
#include "platform/desktop/window.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

namespace {

void LogToTerminal() {
    qo_lib::QoIni config;
    config.SetEntry("log", "print", "true");
    qo_lib::qoLog().Init(config);
}

bool IsGallery(const desktop::Options& options) {
    return options.starts == desktop::Options::kGallery;
}

bool DrawPictures(const desktop::Options& options, std::unique_ptr<engine::App> app) {
    engine::Headless host(options.assetFolder, options.writableFolder, options.pixels);
    const std::string folder =
        options.pictureFolder.empty() ? engine::WritableFolder() + "pictures" : options.pictureFolder;
    const auto draw = IsGallery(options) ? gallery::SavePictures : desktop::PlayTour;
    if (!host.GetEngine().Launch(std::move(app)) || !draw(host, folder)) return false;
    std::printf("The pictures are in %s\n", folder.c_str());
    return true;
}

bool Play(const desktop::Options& options, std::unique_ptr<engine::App> app) {
    if (options.pictureFolder.empty()) {
        if (const auto window = desktop::Window::Open(options)) return window->Run(std::move(app));
        std::printf("There is no display to open a window on.\n");
    }
    return DrawPictures(options, std::move(app));
}

bool PlayGame(const desktop::Options& options) {
    desktop::Servers servers;
    servers.Start(options.assetFolder, options.dataFolder, false);
    return servers.UpdatePort() != 0 && Play(options, desktop::MakeGame(options, servers.UpdatePort()));
}

bool ServeUntilInterrupted(const desktop::Options& options) {
    sigset_t interruptions;
    sigemptyset(&interruptions);
    sigaddset(&interruptions, SIGINT);
    sigaddset(&interruptions, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &interruptions, nullptr);  // first, so that the servers' threads inherit it

    desktop::Servers servers;
    int signal = 0;
    return servers.Start(options.assetFolder, options.dataFolder, true) && sigwait(&interruptions, &signal) == 0;
}

}  // namespace

int main(int count, char** arguments) {
    auto options = desktop::ReadOptions({arguments + 1, arguments + count});
    if (!options) return 2;
    options->assetFolder = TOLVARNE_ASSETS;
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    LogToTerminal();
    if (options->starts == desktop::Options::kServers) return ServeUntilInterrupted(*options) ? 0 : 1;
    return (IsGallery(*options) ? Play(*options, gallery::MakeApp()) : PlayGame(*options)) ? 0 : 1;
}
