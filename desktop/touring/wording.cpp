#include "desktop/touring/wording.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "common/data/language.h"

namespace desktop {
namespace {

constexpr size_t kNowhere = std::string_view::npos;

std::set<std::string> g_missingKeys;
bool g_looksUpItself = false;

bool IsLetter(unsigned char character) {
    return std::isalpha(character);
}

bool IsOfKey(unsigned char character) {
    return std::isalnum(character) || character == '_';
}

// A layout's "0" or "/" is looked up too, and is no key.
void NoteMissingKey(const char* key) {
    const std::string_view text = key;
    if (!g_looksUpItself && std::any_of(text.begin(), text.end(), IsLetter)) g_missingKeys.emplace(text);
}

// The first one, such as "%02d". Otherwise empty.
std::string_view FindPlaceholder(std::string_view text) {
    for (size_t at = text.find('%'); at != kNowhere; at = text.find('%', at + 1)) {
        const size_t last = text.find_first_not_of("'0123456789.l", at + 1);
        if (last != kNowhere && std::string_view("dusf").find(text[last]) != kNowhere) {
            return text.substr(at, last + 1 - at);
        }
    }
    return {};
}

// The first "$formula$" that wasn't replaced. Otherwise empty. A price in dollars doesn't count.
std::string_view FindFormula(std::string_view text) {
    const size_t open = text.find('$');
    const size_t close = open == kNowhere ? kNowhere : text.find('$', open + 1);
    return close != kNowhere && IsLetter(text[open + 1]) ? text.substr(open, close + 1 - open) : std::string_view();
}

// A plain word may be a key and still be meant as a word: it counts only when its look-up failed, and it stands alone.
std::string FindKey(const std::string& text) {
    if (std::all_of(text.begin(), text.end(), IsOfKey) && g_missingKeys.count(text)) return text;
    for (auto end = text.begin(); end != text.end();) {
        const auto begin = std::find_if(end, text.end(), IsOfKey);
        end = std::find_if_not(begin, text.end(), IsOfKey);
        const std::string word(begin, end);
        if (word.find('_') == kNowhere) continue;
        if (g_missingKeys.count(word) || word.rfind("table_", 0) == 0) return word;
        if (TextOfKey(word) || TextOfKey("table_" + word)) return word;  // nobody has replaced it with its text
    }
    return {};
}

}  // namespace

void NoteMissingKeys(bool on) {
    g_missingKeys.clear();
    SetMissingTextListener(on ? NoteMissingKey : nullptr);
}

std::optional<std::string> TextOfKey(const std::string& key) {
    g_looksUpItself = true;
    const char* text = LanStringFind(key.c_str());
    g_looksUpItself = false;
    if (text == key.c_str()) return {};
    return text;
}

bool FitsFormat(std::string_view text, std::string_view format) {
    const std::string_view placeholder = FindPlaceholder(format);
    if (placeholder.empty()) return text == format;
    const size_t head = placeholder.data() - format.data();
    if (text.substr(0, head) != format.substr(0, head)) return false;
    for (size_t rest = head; rest <= text.size(); ++rest) {
        if (FitsFormat(text.substr(rest), format.substr(head + placeholder.size()))) return true;
    }
    return false;
}

std::string FindWordingFault(const std::string& text) {
    if (const std::string key = FindKey(text); !key.empty()) return "shows the language key " + key;
    for (const std::string_view unfilled : {FindPlaceholder(text), FindFormula(text)}) {
        if (!unfilled.empty()) return "shows the placeholder " + std::string(unfilled);
    }
    return {};
}

}  // namespace desktop
