/*
 * Keeps the tours by name and plays one or all of them, printing how each ends. RegisterTour
 * objects fill the map while the program is loaded, and PlayTours reads it later. Because the map
 * is sorted, tours are listed and played in order of their names.
 */
#include "desktop/touring/tour_list.h"

#include <cstdio>
#include <map>

#include "desktop/touring/rig.h"
#include "desktop/touring/tour.h"

namespace desktop {
namespace {

using Story = void (*)(Tour&);

// Made on first use, since tours register while the program is loaded.
std::map<std::string, Story>& Stories() {
    static std::map<std::string, Story> stories;
    return stories;
}

// The try spans the whole body, so a failure thrown while the Tour is being built is printed here
// too, whereas a failure within the story comes back from Play as text.
bool PlayTour(const Options& options, const std::string& name, const std::string& folder) try {
    Tour tour(options, folder);
    const std::string failure = tour.Play(Stories().at(name));
    if (failure.empty()) {
        std::printf("The tour %s took %.1f s without its pictures.\n", name.c_str(), tour.RealTime().count());
    } else {
        std::printf("The tour %s fails %s\n", name.c_str(), failure.c_str());
    }
    std::printf("Its pictures are in %s\n", folder.c_str());
    return failure.empty();
} catch (const TourFailure& failure) {
    std::printf("The tour %s cannot begin: %s.\n", name.c_str(), failure.what());
    return false;
}

}  // namespace

RegisterTour::RegisterTour(const char* name, Story story) {
    // If two tours share a name, the first to register stays.
    Stories().emplace(name, story);
}

bool PlayTours(const Options& options, const std::string& name, const std::string& pictureFolder) {
    if (Stories().count(name)) return PlayTour(options, name, pictureFolder + "/" + name);
    if (!name.empty()) {
        std::printf("There is no tour \"%s\". The tours are:\n", name.c_str());
        for (const auto& story : Stories()) std::printf("  %s\n", story.first.c_str());
        return false;
    }
    std::string failed;
    for (const auto& story : Stories()) {
        // A failed tour doesn't stop the ones after it.
        if (!PlayTour(options, story.first, pictureFolder + "/" + story.first)) failed += " " + story.first;
    }
    if (!failed.empty()) std::printf("These tours have failed:%s\n", failed.c_str());
    return failed.empty();
}

}  // namespace desktop
