#pragma once

#include <string>
#include <vector>

// The words that no name or chat line may hold. They are matched byte for byte, also across spaces.
class CChecker {
public:
    void AddBanned(std::string word);
    void AddBannedByCsv(const char* path, const char* column);

    bool CheckBanned(const std::string& text) const;  // true when the text is acceptable
    bool CheckName(const std::string& name) const;    // the same, also in small letters

private:
    std::vector<std::string> m_words;
};
