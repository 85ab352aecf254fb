#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The update server's list of resource versions, the oldest first. A line is "version[,address[,digest]]".

struct SVersionUrl {
    std::string version;
    std::string url;     // empty when the version only has to be recorded
    std::string sha256;  // of the package, in hexadecimal digits; empty when the list gives none
};

// An address that doesn't begin with "http" is relative to the root. Empty for a text that clearly isn't a list, such
// as the login page of a public network.
std::optional<std::vector<SVersionUrl>> ReadVersionList(std::string_view text, const std::string& root);

// The entries behind the installed version; all of them when the list does not know it.
std::vector<SVersionUrl> EntriesToInstall(std::vector<SVersionUrl> list, const std::string& installed);
