#pragma once

#include <string>
#include <vector>

// The words that names and chat lines must not contain. They are compared byte by byte, and spaces between the letters
// don't hide them.
class CChecker {
public:
    void AddBanned(std::string word);
    void AddBannedByCsv(const char* path, const char* column);

    bool CheckBanned(const std::string& text) const;  // true when the text is acceptable
    bool CheckName(const std::string& name) const;    // the same, also checked in lower case

private:
    std::vector<std::string> m_words;
};
