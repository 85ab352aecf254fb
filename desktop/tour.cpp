/*
 * Plays the table of tour steps against a headless game and saves a picture of each. PlayTour
 * makes a scratch data folder, Travel starts servers and the game in it, and TakeSteps performs
 * each step, waits for its arrival and takes the picture. The first failure ends the tour. On the
 * way the time to the hub is measured, with the time spent on pictures taken out.
 */
#include "desktop/tour.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "client/ui/framework/shown_texts.h"
#include "desktop/game.h"
#include "desktop/tour_steps.h"

namespace desktop {
namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr uint32_t kSettleMs = 600;

// Set before main runs, so the measured time includes reading the options and starting the
// servers.
const Clock::time_point kProcessStart = Clock::now();

struct ScratchFolder {
    ScratchFolder() {
        // mkdtemp replaces the X's within the string itself. After a failure the path is empty,
        // which SetDataFolder refuses, so no tour plays in a folder that does not exist.
        std::error_code error;
        path = std::filesystem::temp_directory_path(error) / "tolvarne-tour-XXXXXX";
        if (!mkdtemp(path.data())) path.clear();
    }
    ~ScratchFolder() {
        std::error_code error;
        std::filesystem::remove_all(path, error);
    }

    std::string path;  // empty when none could be made
};

bool SavePicture(const engine::Image& picture, const std::string& path) {
    const auto& pixels = picture.pixels;
    // Looks for two neighbours that differ. 7 7 8 has such a pair, while 7 7 7 has none and counts
    // as blank, as does a picture without pixels.
    if (std::adjacent_find(pixels.begin(), pixels.end(), std::not_equal_to<>()) == pixels.end()) {
        std::printf("The picture for %s is blank.\n", path.c_str());
        return false;
    }
    if (engine::SavePng(picture, path)) return true;
    std::printf("%s cannot be written.\n", path.c_str());
    return false;
}

void ReportStuck(const std::string& step) {
    std::printf("The tour does not arrive at step %s. The screen reads:\n", step.c_str());
    for (const SShownText& shown : ShownTexts(*engine::RunningScene())) std::printf("  %s\n", shown.text.c_str());
}

bool TakeSteps(engine::Headless& host, Trip trip, bool channelLogin, const std::string& folder, Seconds& toHub) {
    Clock::duration forPictures{};
    int number = 0;
    for (const TourStep& step : TourSteps()) {
        // Skipped steps are counted too, so a picture keeps its number in either kind of login:
        // with the channel, 04-login.png is followed by 07-servers.png.
        ++number;
        if (channelLogin && (step.traits & TourStep::kOwnAccount)) continue;
        const std::string name = (number < 10 ? "0" : "") + std::to_string(number) + "-" + step.name;
        if (!step.act(trip) || !trip.tourist.Await([&] { return step.hasArrived(trip); })) {
            ReportStuck(name);
            SavePicture(host.Picture(), folder + "/stuck.png");
            return false;
        }

        const Clock::time_point arrival = Clock::now();
        // Taken at the arrival, before this step's own settling and saving. If the hub is reached
        // 9 s after the start and earlier pictures took 3.5 s, the result is 5.5 s.
        if (step.traits & TourStep::kEndsStart) toHub = arrival - kProcessStart - forPictures;
        // Lets the screen come to rest before the picture. A fleeting screen could be gone by
        // then, so it is taken at once.
        if (!(step.traits & TourStep::kFleeting)) trip.tourist.Pass(kSettleMs);
        if (!SavePicture(host.Picture(), folder + "/" + name + ".png")) return false;
        forPictures += Clock::now() - arrival;
    }
    return true;
}

bool Travel(const Options& options, const std::string& pictureFolder, Seconds& toHub) {
    // Declared first and so destroyed last: the game is gone before its servers stop.
    Servers servers;
    if (!servers.Start(options.assetFolder, options.dataFolder, false, {})) return false;
    engine::Headless host(options.assetFolder, options.writableFolder, options.pixels);
    Tourist tourist(host);
    return host.GetEngine().Launch(MakeGame(options, servers.UpdatePort())) &&
           TakeSteps(host, {tourist, servers}, options.channelLogin, pictureFolder, toHub);
}

}  // namespace

bool PlayTour(Options options, const std::string& pictureFolder) {
    // Outlives Travel, whose servers still save into the folder when they end. Only then is it
    // removed.
    const ScratchFolder data;
    if (!SetDataFolder(data.path, options)) {
        std::printf("The tour cannot make a temporary folder.\n");
        return false;
    }
    std::error_code error;
    // An error is not looked at here, for it shows when the first picture cannot be written.
    std::filesystem::create_directories(pictureFolder, error);

    Seconds toHub{};
    if (!Travel(options, pictureFolder, toHub)) return false;
    std::printf("From the start to the hub: %.2f s, without the logo's wait and the pictures.\n", toHub.count());
    return true;
}

}  // namespace desktop
