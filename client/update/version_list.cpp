/*
 * Turns the server's text into entries with complete addresses, then cuts off everything up to the
 * installed version, which leaves the entries still to install in their order.
 */
#include "client/update/version_list.h"

#include <algorithm>

#include "common/data/columns.h"

std::optional<std::vector<SVersionUrl>> ReadVersionList(std::string_view text, const std::string& root) {
    // The length is given because the zero byte would otherwise end the set and leave only "<" in
    // it.
    if (text.find_first_of(std::string_view("<\0", 2)) != text.npos) return {};
    std::vector<SVersionUrl> list;
    for (const std::string& line : SplitList<std::string>(std::string(text), "\r\n")) {
        std::vector<std::string> fields = SplitList<std::string>(line, ",");
        if (fields.empty()) continue;
        // Missing fields become empty and surplus ones are dropped, so "7,a.zip" gets an empty
        // digest.
        fields.resize(3);
        const bool isRelative = !fields[1].empty() && fields[1].rfind("http", 0) != 0;
        list.push_back({fields[0], isRelative ? root + fields[1] : fields[1], fields[2]});
    }
    return list;
}

std::vector<SVersionUrl> EntriesToInstall(std::vector<SVersionUrl> list, const std::string& installed) {
    // Also when the same version appears earlier. Otherwise the versions in between would be installed again after
    // every restart.
    if (list.empty() || list.back().version == installed) return {};
    const auto found = std::find_if(list.begin(), list.end(),
                                    [&installed](const SVersionUrl& entry) { return entry.version == installed; });
    // The last entry isn't the installed one here, so at least one stays: of 1, 2, 3 with 2
    // installed, 3 is left.
    if (found != list.end()) list.erase(list.begin(), found + 1);
    return list;
}
