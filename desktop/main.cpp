/*
 * Turns the command line into one kind of run and an exit code: local servers alone, a window with
 * the game or the gallery, or pictures drawn without a window. The options are read before the log
 * is set up, and then either Serve or Play takes over. Play falls back to pictures when no window
 * opens, so a machine without a display still gets a result.
 */
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "desktop/game.h"
#include "desktop/options.h"
#include "desktop/servers.h"
#include "desktop/shared_servers.h"
#include "desktop/touring/tour_list.h"
#include "desktop/window.h"
#include "engine/host/headless.h"
#include "gallery/gallery.h"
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

bool DrawGallery(const desktop::Options& options, const std::string& folder) {
    engine::Headless host(options.assetFolder, options.writableFolder, options.pixels);
    return host.GetEngine().Launch(gallery::MakeApp()) && gallery::SavePictures(host, folder);
}

// An empty tour name is passed on as it is. The gallery has no tours and ignores the name.
bool DrawPictures(const desktop::Options& options, const std::string& tour) {
    const std::string folder =
        options.pictureFolder.empty() ? options.writableFolder + "/pictures" : options.pictureFolder;
    if (!IsGallery(options)) return desktop::PlayTours(options, tour, folder);
    const bool drawn = DrawGallery(options, folder);
    std::printf("The pictures%s are in %s\n", drawn ? "" : " so far", folder.c_str());
    return drawn;
}

bool Play(const desktop::Options& options) {
    if (!options.pictureFolder.empty() || !options.tour.empty()) return DrawPictures(options, options.tour);

    desktop::SharedServers servers;  // they outlast the window's game
    const auto window = desktop::Window::Open(options);
    if (!window) {
        std::printf("There is no display to open a window on.\n");
        return DrawPictures(options, "start");
    }
    // The gallery talks to no servers, so it runs before any are joined or started.
    if (IsGallery(options)) return window->Run(gallery::MakeApp());
    return servers.Join(options.assetFolder, options.dataFolder) &&
           window->Run(desktop::MakeGame(options, servers.UpdatePort()));
}

// Runs the servers until they are interrupted or, with --while-played, until nobody plays on them any more.
bool Serve(const desktop::Options& options) {
    // A blocked signal stays pending until sigtimedwait fetches it. Ctrl+C therefore leads to a
    // normal return, on which the destructor of the servers stops and saves them.
    sigset_t interruptions;
    sigemptyset(&interruptions);
    sigaddset(&interruptions, SIGINT);
    sigaddset(&interruptions, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &interruptions, nullptr);  // first, so that the servers' threads inherit it

    desktop::Servers servers;
    if (!servers.Start(options.assetFolder, options.dataFolder, true, options.whilePlayed)) return false;
    if (options.whilePlayed) dup2(STDOUT_FILENO, STDERR_FILENO);  // the game that has started them may end first
    constexpr timespec kPause{1, 0};
    // The result is the signal's number once one arrives, and -1 after a second without one. So
    // the question whether anybody still plays is asked about once a second.
    while (sigtimedwait(&interruptions, nullptr, &kPause) < 0) {
        if (options.whilePlayed && servers.AreDeserted()) break;
    }
    return true;
}

}  // namespace

int main(int count, char** arguments) {
    auto options = desktop::ReadOptions({arguments + 1, arguments + count});
    // 2 tells a misread command line from a run that failed, which gives 1.
    if (!options) return 2;
    // fputs is negative only when it fails, so the comparison gives 0 for a printed usage and 1
    // otherwise.
    if (options->starts == desktop::Options::kHelp) return std::fputs(desktop::kUsage, stdout) < 0;
    options->assetFolder = TOLVARNE_ASSETS;
    // Keeps output line by line even when it goes to a file or a pipe, where it would otherwise
    // wait for a full buffer.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    LogToTerminal();
    if (options->starts == desktop::Options::kServers) return Serve(*options) ? 0 : 1;
    return Play(*options) ? 0 : 1;
}
