#pragma once

#include <string>
#include <vector>

namespace localserver {

struct ZipEntry {
    std::string name;  // used unchanged, however wrong it is; a folder's name ends in "/"
    std::string content = {};
    bool deflated = true;
    bool isLink = false;  // to its content
};

// The bytes of a zip file, for a resource package: servers.OfferPackage("1.0.1", MakeZip({{"notes.txt", "Hello"}})).
std::string MakeZip(const std::vector<ZipEntry>& entries);

}  // namespace localserver
