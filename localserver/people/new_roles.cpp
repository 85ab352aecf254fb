/*
 * Reads an ini file into a RolePlan and grows a user from it. Tables connect sections, keys and
 * columns with their readers and with the members of the plan, so a new key needs only a new row.
 * On the way back a complaint gathers its place: ReadSection puts the section and key in front,
 * Endow the file name. Only the form is checked here; ranges are left to Grow.
 */
#include "localserver/people/new_roles.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "common/data/language.h"
#include "common/model/item/bags.h"
#include "localserver/areas.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

using qo_lib::QoEntry;

constexpr std::pair<std::string_view, int RolePlan::*> kRoleNumbers[] = {
    {"level", &RolePlan::level},           {"vipPoints", &RolePlan::vipPoints},
    {"money", &RolePlan::money},           {"diamonds", &RolePlan::diamonds},
    {"stamina", &RolePlan::stamina},       {"skillPoints", &RolePlan::skillPoints},
    {"guideSteps", &RolePlan::guideSteps}, {"doubleExpMinutes", &RolePlan::doubleExpMinutes},
    {"stagesWon", &RolePlan::stagesWon},
};
constexpr std::pair<std::string_view, bool RolePlan::*> kRoleFlags[] = {
    {"tutorialFight", &RolePlan::tutorialFight},
    {"forcedGuide", &RolePlan::forcedGuide},
};
// In the order of the cells in a hero's line, which the message in ReadHeroLine also names. Change
// both together.
constexpr int HeroPlan::*kHeroColumns[] = {&HeroPlan::level, &HeroPlan::colorLevel, &HeroPlan::stars,
                                           &HeroPlan::skillLevel, &HeroPlan::pieces};

// None when the text holds anything but whole numbers, separators between them, and blanks.
std::vector<int> Numbers(const std::string& text, char separator = ',') {
    std::vector<int> numbers;
    const char* const end = text.data() + text.size();
    const auto skipBlanks = [end](const char* at) { return std::find_if(at, end, [](char c) { return c != ' '; }); };
    // Each round reads one number, and ++at steps over the separator behind it. "3, 5" gives 3 and
    // 5. "3," gives none, because a number must follow each separator, and so does an empty text.
    for (const char* at = text.data();; ++at) {
        // emplace_back appends a 0 and returns a reference to it, which from_chars fills.
        const std::from_chars_result read = std::from_chars(skipBlanks(at), end, numbers.emplace_back());
        // This also catches a number too large for an int.
        if (read.ec != std::errc()) return {};
        at = skipBlanks(read.ptr);
        if (at == end) return numbers;
        if (*at != separator) return {};
    }
}

Complaint ReadRoleLine(const QoEntry& line, RolePlan& plan) {
    for (const auto& [key, member] : kRoleFlags) {
        if (key != line.key) continue;
        if (line.value != "true" && line.value != "false") return "write true or false";
        // The entry itself converts to bool. The test above lets only the two words get this far.
        plan.*member = line;
        return {};
    }
    for (const auto& [key, member] : kRoleNumbers) {
        if (key != line.key) continue;
        const std::vector<int> numbers = Numbers(line.value);
        if (numbers.size() != 1) return "write a whole number";
        plan.*member = numbers.front();
        return {};
    }
    return "there is no such key";
}

Complaint ReadHeroLine(const QoEntry& line, RolePlan& plan) {
    const std::vector<int> id = Numbers(line.key);
    const std::vector<int> cells = Numbers(line.value);
    if (id.size() != 1 || cells.empty() || cells.size() > std::size(kHeroColumns)) {
        return "write npc id = level, colour, stars, skills, pieces";
    }
    HeroPlan& hero = plan.heroes.emplace_back(HeroPlan{id.front()});
    for (size_t column = 0; column < cells.size(); ++column) hero.*kHeroColumns[column] = cells[column];
    return {};
}

// 5 = 2 plans two pieces of item 5, and 5-8 = 2 plans two of each of the items 5, 6, 7 and 8. When
// ids overlap, the later line replaces the count.
Complaint ReadItemLine(const QoEntry& line, RolePlan& plan) {
    const std::vector<int> ids = Numbers(line.key, '-');
    const std::vector<int> count = Numbers(line.value);
    if (ids.empty() || ids.size() > 2 || ids.front() < 0 || ids.front() > ids.back() || count.size() != 1) {
        return "write item id = count, or first-last = count";
    }
    // One less than the number of ids, so a range of exactly kGridCount ids still passes. As both
    // ends are at least 0 and in order, the difference cannot overflow.
    const int further = ids.back() - ids.front();
    if (further >= CBag::kGridCount) return "no bag holds so many";
    for (int i = 0; i <= further; ++i) plan.items[ids.front() + i] = count.front();
    return {};
}

constexpr std::pair<std::string_view, Complaint (*)(const QoEntry&, RolePlan&)> kSections[] = {
    {"role", ReadRoleLine},
    {"heroes", ReadHeroLine},
    {"items", ReadItemLine},
};

Complaint ReadSection(const qo_lib::QoSection& section, RolePlan& plan) {
    for (const auto& [title, read] : kSections) {
        if (title != section.name) continue;
        for (const QoEntry* line = section.FirstEntry(); line; line = section.NextEntry()) {
            if (const Complaint complaint = read(*line, plan)) {
                return FormatText("[%s] %s: %s", section.name, line->key, *complaint);
            }
        }
        return {};
    }
    return FormatText("there is no section [%s]", section.name);
}

// Stops at the first mistake and leaves in the plan what was read before it. Sections that the
// file leaves out keep the defaults of RolePlan.
Complaint ReadPlan(const char* name, RolePlan& plan) {
    qo_lib::QoIni file;
    if (!file.LoadFile(name)) return "it cannot be read";
    for (const auto& section : file.Sections()) {
        if (Complaint complaint = ReadSection(*section, plan)) return complaint;
    }
    return {};
}

Complaint GrowFromFile(CGameUser& user, const char* name) {
    RolePlan plan;
    if (Complaint complaint = ReadPlan(name, plan)) return complaint;
    return Grow(user, plan);
}

}  // namespace

Complaint CheckNewRoleFile(const char* file) {
    RolePlan plan;
    return ReadPlan(file, plan);
}

Complaint Endow(CGameUser& user, int serverId) {
    const Area* area = FindArea(serverId);
    if (!area) return FormatText("there is no server %d", serverId);
    // The whole text then reads like "file: [items] 5-8: no bag holds so many".
    if (const Complaint complaint = GrowFromFile(user, area->newRoleFile)) {
        return FormatText("%s: %s", area->newRoleFile, *complaint);
    }
    return {};
}

}  // namespace localserver
