/*
 * Reads and writes files, splits text, converts numbers and keeps the one flag that tells whether
 * the run has failed. Faults go through Fail, which prints and sets the flag while the program
 * carries on, so callers ask HasFailed before steps that need sound input. ReadLines joins the
 * pieces: it reads a file, splits it and cuts each line into words.
 */
#include "tools/draw_assets/source.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <sstream>

namespace art {
namespace {

// Atomic because drawing threads report faults too. Nothing sets it back.
std::atomic<bool> g_failed = false;

// The last element is the word being built, and a blank starts another only when it has content,
// so no word is empty. Quotes vanish but braces stay: a="b c" {x + 1} # note gives "a=b c" and "{x
// + 1}". A colour such as #fff is no comment, as the "#" must be a word of its own.
std::vector<std::string> Words(std::string_view text) {
    std::vector<std::string> words(1);
    bool quoted = false;
    bool inFormula = false;
    for (char c : text) {
        if (c == '{' || c == '}') inFormula = c == '{';
        if (c == '"') {
            quoted = !quoted;
        } else if (quoted || inFormula || !std::isspace(static_cast<unsigned char>(c))) {
            words.back() += c;
        } else if (!words.back().empty()) {
            words.emplace_back();
        }
    }
    if (words.back().empty()) words.pop_back();
    words.erase(std::find(words.begin(), words.end(), "#"), words.end());
    return words;
}

}  // namespace

bool Fail(const std::string& where, const std::string& what) {
    std::fprintf(stderr, "%s: %s\n", where.c_str(), what.c_str());
    g_failed = true;
    return false;
}

bool HasFailed() {
    return g_failed;
}

std::optional<std::string> ReadFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    std::ostringstream bytes;
    // Copying an empty file marks only this string stream as failed, so the answer is an empty
    // text and not nullopt.
    bytes << file.rdbuf();
    std::string content = bytes.str();
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
    if (content.compare(0, kByteOrderMark.size(), kByteOrderMark) == 0) content.erase(0, kByteOrderMark.size());
    return content;
}

bool WriteFile(const fs::path& path, std::string_view bytes) {
    std::error_code ignored;
    // An error here needs no report of its own, since opening the file then fails. Flushing below
    // brings out write errors before the result is tested.
    fs::create_directories(path.parent_path(), ignored);
    std::ofstream file(path, std::ios::binary);
    return (file << bytes).flush() || Fail(path, "cannot be written");
}

std::vector<fs::path> FilesBelow(const fs::path& folder) {
    std::vector<fs::path> files;
    std::error_code ignored;
    // With the error code, a missing folder counts as an empty one.
    for (const auto& entry : fs::recursive_directory_iterator(folder, ignored)) {
        if (entry.is_regular_file()) files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

std::vector<Line> ReadLines(const fs::path& path) {
    const std::optional<std::string> content = ReadFile(path);
    if (!content) Fail(path, "cannot be read");
    std::vector<Line> lines;
    int number = 0;
    for (const std::string& text : Split(content.value_or(""), '\n')) {
        // Counts dropped lines too, so that the number matches the file.
        Line line{path.string() + ":" + std::to_string(++number), Words(text)};
        if (!line.words.empty()) lines.push_back(std::move(line));
    }
    return lines;
}

// Gives at least one piece, even for an empty text, and keeps empty ones: "a||b" makes three.
std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces(1);
    for (char c : text) {
        if (c == separator) {
            pieces.emplace_back();
        } else {
            pieces.back() += c;
        }
    }
    return pieces;
}

std::optional<double> ToNumber(std::string_view text) {
    double number = 0;
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, number);
    // The whole text must be a number: "5px" stops before the end, and "inf" can be read but is
    // not finite.
    if (result.ec != std::errc() || result.ptr != end || !std::isfinite(number)) return std::nullopt;
    return number;
}

std::string ToText(double number) {
    char text[32];
    // Keeps five decimals: a third becomes 0.33333.
    std::snprintf(text, sizeof text, "%.12g", std::round(number * 1e5) / 1e5 + 0.0);  // adding 0 turns -0 into 0
    return text;
}

}  // namespace art
