// The end of a tour's step: its checks and its picture.

#include <algorithm>
#include <filesystem>

#include "client/ui/framework/shown_texts.h"
#include "desktop/touring/charges.h"
#include "desktop/touring/rig.h"
#include "desktop/touring/text_cover.h"
#include "desktop/touring/text_fit.h"
#include "desktop/touring/tour.h"
#include "desktop/touring/wording.h"

namespace desktop {
namespace {

namespace fs = std::filesystem;

constexpr auto kSettling = 600ms;

std::vector<SShownText> AllTexts() {
    return engine::RunningScene() ? ShownTexts(*engine::RunningScene()) : std::vector<SShownText>();
}

// With the tags that lead to it, by which it is found in its layout.
std::string Describe(const SShownText& shown) {
    std::string tags;
    for (const engine::Node* node = shown.node; node; node = node->Parent()) {
        // Each tag is put in front of the earlier ones, so the outermost comes first, as one
        // descends the layout.
        if (node->Tag() != engine::kNoTag) tags.insert(0, " " + std::to_string(node->Tag()));
    }
    return "the text \"" + shown.text + (tags.empty() ? "\" " : "\" (tags" + tags + ") ");
}

// Pictures of an earlier run would mix with the new ones. Other files aren't ours.
void RemovePictures(const std::string& folder) {
    std::error_code error;
    for (const fs::directory_entry& file : fs::directory_iterator(folder, error)) {
        const std::string name = file.path().filename();
        const size_t digits = name.find_first_not_of("0123456789");
        // "07-shop.png" starts with two digits and a dash and is removed, while "7-shop.png" and
        // "07.png" stay. A name made of digits alone gives npos, which must be ruled out before it
        // is used as an index.
        const bool isNumbered = digits >= 2 && digits != name.npos && name[digits] == '-';
        if (name == "failed.png" || (isNumbered && file.path().extension() == ".png")) fs::remove(file, error);
    }
}

}  // namespace

// Lets Check pass over any fault that contains these words. An excuse must be given before the
// picture it is meant for, and it lasts until a Glimpse has passed its checks. Empty words would
// excuse every fault, since they are found in any string.
void Tour::Excuse(std::string words) {
    m_excuses.push_back(std::move(words));
}

// Adds the faults that need no still screen.
void Tour::Check(std::vector<std::string> faults) {
    for (std::string& complaint : m_rig->TakeComplaints()) faults.push_back(std::move(complaint));
    for (std::string& fault : m_charges->FindFaults()) faults.push_back(std::move(fault));
    for (const SShownText& shown : AllTexts()) {
        const std::string fault = FindWordingFault(shown.text);
        if (!fault.empty()) faults.push_back(Describe(shown) + fault);
    }
    std::string told;
    for (const std::string& fault : faults) {
        const auto excuses = [&fault](const std::string& words) { return fault.find(words) != fault.npos; };
        // A fault that the report already contains is left out, so a message logged in every frame
        // is told once.
        if (std::any_of(m_excuses.begin(), m_excuses.end(), excuses) || told.find(fault) != told.npos) continue;
        told += (told.empty() ? "" : ";\n  ") + fault;
    }
    if (!told.empty()) Fail(told);
}

// Takes one frame: whatever moves in it, like a marquee, is only passing by.
std::vector<std::string> Tour::FindFitFaults(const engine::Image& picture) {
    struct Suspect {
        // The references keep the nodes alive over the coming frame, even if the game removes them
        // in it. Each box is the place before that frame.
        std::vector<std::pair<engine::Ref<const engine::Node>, engine::Rect>> resting;
        std::string fault;
    };
    std::vector<Suspect> suspects;
    const auto suspect = [&suspects](const SShownText& shown, const std::string& fault) -> Suspect& {
        return suspects.emplace_back(Suspect{{{shown.node, BoxOfLetters(*shown.node)}}, Describe(shown) + fault});
    };
    for (const SShownText& shown : AllTexts()) {
        const std::string fault = FindFitFault(*shown.node);
        if (!fault.empty()) suspect(shown, fault);
    }
    // This has to come before the frame below, because the picture is compared with new ones of
    // the same scene.
    for (const SCoveredText& covered : FindCoveredTexts(m_rig->Phone(), picture)) {
        Suspect& added = suspect(covered.text, "lies under something");
        for (const auto& cover : covered.covers) added.resting.emplace_back(cover, BoxOfLetters(*cover));
    }
    m_rig->Frame();
    std::vector<std::string> faults;
    for (const Suspect& one : suspects) {
        const auto rests = [](const auto& node) { return BoxOfLetters(*node.first) == node.second; };
        // A fault counts only if the text and everything that may cover it have stayed in place.
        // One moving cover is enough to drop it.
        if (std::all_of(one.resting.begin(), one.resting.end(), rests)) faults.push_back(one.fault);
    }
    return faults;
}

engine::Image Tour::Save(const std::string& name) {
    const Clock::time_point begin = Clock::now();
    engine::Image picture = m_rig->Phone().Picture();
    const std::string path = m_pictureFolder + "/" + name + ".png";
    if (!engine::SavePng(picture, path)) Fail(path + " cannot be written");
    const auto& pixels = picture.pixels;
    // Looks for two neighbouring pixels that differ. If there are none, the picture has a single
    // colour or no pixels at all.
    if (std::adjacent_find(pixels.begin(), pixels.end(), std::not_equal_to<>()) == pixels.end()) {
        Fail("the picture " + name + " is blank");
    }
    if (m_losesSurface) {
        m_rig->Phone().LoseSurface();
        // Drawing again after the loss must give exactly the same pixels, so everything on the
        // screen has to be restorable.
        if (m_rig->Phone().Picture().pixels != pixels) Fail("the picture " + name + " differs on a new surface");
    }
    // Moves the start forward by the time spent here, so RealTime leaves it out: after a picture
    // that took 2 s, the tour counts as 2 s shorter.
    m_start += Clock::now() - begin;
    return picture;
}

// Waits for outstanding answers and then for movements to settle. Glimpse alone takes the screen
// as it is at the moment.
void Tour::Picture(const std::string& name) {
    Expect("the servers answer", [this] { return !AwaitsAnswer(); });
    Wait(kSettling);
    Glimpse(name);
}

void Tour::Glimpse(const std::string& name) {
    // Set before anything can fail, so that Report names the picture in question. The third one,
    // called "shop", becomes "03-shop", a form that RemovePictures recognizes.
    m_lastPicture = FormatText("%02d-%s", ++m_pictureCount, name);
    Check(FindFitFaults(Save(m_lastPicture)));
    m_excuses.clear();
}

std::chrono::duration<double> Tour::RealTime() const {
    return Clock::now() - m_start;
}

std::string Tour::Report(const std::string& why) {
    std::string report = (m_lastPicture.empty() ? "before its first picture" : "at or after " + m_lastPicture);
    report += ":\n  " + why;
    // Complaints that no Check has taken yet are added, as they may explain the failure.
    for (const std::string& complaint : m_rig->TakeComplaints()) report += ";\n  " + complaint;
    report += "\nThe screen reads:";
    for (const SShownText& shown : AllTexts()) report += " [" + shown.text + "]";
    try {
        Save("failed");
    } catch (const TourFailure&) {  // the first failure is the one to report
    }
    return report;
}

// Returns an empty string when the story went through, otherwise the report. Only a TourFailure is
// turned into a report; other exceptions pass on to the caller.
std::string Tour::Play(const std::function<void(Tour&)>& story) {
    std::error_code error;
    fs::create_directories(m_pictureFolder, error);
    RemovePictures(m_pictureFolder);
    try {
        m_rig->StartServers();
        story(*this);
        m_rig->QuitGame();
        // Quitting can log complaints too, and no later picture would bring them up.
        Check({});
        return {};
    } catch (const TourFailure& failure) {
        return Report(failure.what());
    }
}

}  // namespace desktop
