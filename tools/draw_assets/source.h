#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace art {

namespace fs = std::filesystem;

// Numbers, colours and names are all kept as the text that an SVG attribute would hold.
using Values = std::map<std::string, std::string, std::less<>>;

// Prints "where: what" and marks the run as failed; always false. Any thread may call it.
bool Fail(const std::string& where, const std::string& what);
bool HasFailed();

std::optional<std::string> ReadFile(const fs::path& path);     // without the mark that some editors put before a text
bool WriteFile(const fs::path& path, std::string_view bytes);  // makes its folders
std::vector<fs::path> FilesBelow(const fs::path& folder);      // sorted

// A line of a table or of the palette. Spaces part its words, except inside "quotes" and {formulas}.
struct Line {
    std::string where;  // "file:number"
    std::vector<std::string> words;
};
// Without empty lines and comments, which begin with a separate "#".
std::vector<Line> ReadLines(const fs::path& path);

std::vector<std::string> Split(std::string_view text, char separator);
std::optional<double> ToNumber(std::string_view text);
std::string ToText(double number);

}  // namespace art
