/*
 * Parses a JSON file once into a document and hands out values that point into it, each with its
 * path for messages. Indexing or listing a value gives further values, and the typed readers check
 * the kind before they convert. A failed check goes through Json::Fail to JsonFile::Fail, which
 * logs the first fault and clears m_good; later faults are silent. The root of a file that has
 * already failed has no value, so reads below it give their fallbacks.
 */
#include "engine/services/json.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>

#include <algorithm>
#include <cmath>

#include "engine/services/files.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

// The root counts as level 0: a value at level 64 is accepted, one at level 65 fails the file.
constexpr int kDeepest = 64;
// Keeps the later conversion to float in range.
constexpr double kLargestNumber = 1e9;

// The check for a negative count comes first, so this recursion itself ends one level below the
// limit, however deep the file is.
bool IsDeeperThan(const rapidjson::Value& value, int levels) {
    if (levels < 0) return true;
    if (value.IsArray()) {
        for (const auto& item : value.GetArray()) {
            if (IsDeeperThan(item, levels - 1)) return true;
        }
    } else if (value.IsObject()) {
        for (const auto& member : value.GetObject()) {
            if (IsDeeperThan(member.value, levels - 1)) return true;
        }
    }
    return false;
}

bool IsUsableNumber(const rapidjson::Value& value) {
    return value.IsNumber() && std::abs(value.GetDouble()) <= kLargestNumber;
}

// Uses the stored length, so a text with a zero character inside isn't cut. The view points into
// the document.
std::string_view TextOf(const rapidjson::Value& value) {
    return {value.GetString(), value.GetStringLength()};
}

}  // namespace

Json::Json(JsonFile& file, const rapidjson::Value* value, std::string path, std::string key)
    : m_file(&file), m_value(value), m_path(std::move(path)), m_key(std::move(key)) {
}

// A missing key gives a placeholder that still has the full path, so lookups can be chained. The
// loop doesn't stop at a match: in {"a": 1, "a": 2} the last "a" counts, and the result is 2.
Json Json::operator[](std::string_view key) const {
    const rapidjson::Value* found = nullptr;
    if (m_value && Is(m_value->IsObject(), "an object")) {
        for (const auto& member : m_value->GetObject()) {
            if (TextOf(member.name) == key) found = &member.value;
        }
    }
    return {*m_file, found, m_path + '/' + std::string(key), std::string(key)};
}

std::vector<Json> Json::Items() const {
    std::vector<Json> items;
    if (!m_value || !Is(m_value->IsArray(), "a list")) return items;
    for (const auto& item : m_value->GetArray()) {
        // The size before the insertion is the item's index, so the first item of "/list" has the
        // path "/list/0".
        items.push_back({*m_file, &item, m_path + '/' + std::to_string(items.size()), {}});
    }
    return items;
}

// A key that occurs twice is listed twice here, unlike in operator[].
std::vector<Json> Json::Members() const {
    std::vector<Json> members;
    if (!m_value || !Is(m_value->IsObject(), "an object")) return members;
    for (const auto& member : m_value->GetObject()) {
        const std::string key(TextOf(member.name));
        members.push_back({*m_file, &member.value, m_path + '/' + key, key});
    }
    return members;
}

bool Json::IsText() const {
    return m_value && m_value->IsString();
}

bool Json::Flag(bool fallback) const {
    return m_value && Is(m_value->IsBool(), "true or false") ? m_value->GetBool() : fallback;
}

// 3.0 and 3000000000 fail the file: the first is parsed as a floating-point number, the second
// doesn't fit an int.
int Json::Integer(int fallback) const {
    return m_value && Is(m_value->IsInt(), "a whole number") ? m_value->GetInt() : fallback;
}

// With the range 1 to 5, a 9 fails the file and gives 1. A missing value also gives 1, but without
// a fault, because Integer returns "least" for it.
int Json::IntegerIn(int least, int most) const {
    const int value = Integer(least);
    if (value >= least && value <= most) return value;
    Fail("must be " + std::to_string(least) + " to " + std::to_string(most));
    return least;
}

float Json::Number(float fallback) const {
    return m_value && Is(IsUsableNumber(*m_value), "a number") ? m_value->GetFloat() : fallback;
}

std::string Json::Text(const std::string& fallback) const {
    return m_value && Is(m_value->IsString(), "a text") ? std::string(TextOf(*m_value)) : fallback;
}

Vec2 Json::Point(Vec2 fallback) const {
    // Must come before Numbers, which would fail the file for a value that isn't a list.
    if (m_value && m_value->IsNumber()) return {Number(), Number()};
    const std::vector<float> n = Numbers(2, 2, "[x, y]");
    return n.empty() ? fallback : Vec2{n[0], n[1]};
}

Size Json::Extent(Size fallback) const {
    const std::vector<float> n = Numbers(2, 2, "[width, height]");
    return !n.empty() && Is(n[0] >= 0 && n[1] >= 0, "a size of 0 or more") ? Size{n[0], n[1]} : fallback;
}

std::optional<Rect> Json::Area() const {
    const std::vector<float> n = Numbers(4, 4, "[x, y, width, height]");
    if (n.empty()) return {};
    return Rect{n[0], n[1], n[2], n[3]};
}

Color Json::Rgba(Color fallback) const {
    std::vector<float> n = Numbers(3, 4, "[r, g, b] or [r, g, b, a]");
    const auto isByte = [](float value) { return value >= 0 && value <= 255; };
    // The range is checked before the cast below, since casting a float outside the range of
    // uint8_t is undefined.
    if (n.empty() || !Is(std::all_of(n.begin(), n.end(), isByte), "a colour of 0 to 255")) return fallback;
    // Adds an opaque alpha to [r, g, b] and changes nothing when there are four numbers.
    n.resize(4, 255);
    const auto byte = [&n](size_t i) { return static_cast<uint8_t>(n[i]); };
    return {byte(0), byte(1), byte(2), byte(3)};
}

void Json::Fail(const std::string& why) const {
    m_file->Fail((m_path.empty() ? "/" : m_path) + ": " + why);
}

void Json::Warn(const std::string& why) const {
    qo_lib::qoLog().Warning("%s: %s: %s", m_file->m_name.c_str(), m_path.c_str(), why.c_str());
}

bool Json::Is(bool expected, const char* kind) const {
    if (!expected) Fail(std::string("must be ") + kind);
    return expected;
}

// All or nothing: one unusable item makes the result empty. Callers ask for at least two numbers,
// so for them an empty result means there is no value.
std::vector<float> Json::Numbers(size_t least, size_t most, const char* kind) const {
    std::vector<float> numbers;
    if (!m_value) return numbers;
    const bool fits = m_value->IsArray() && m_value->Size() >= least && m_value->Size() <= most &&
                      std::all_of(m_value->Begin(), m_value->End(), IsUsableNumber);
    if (!Is(fits, kind)) return numbers;
    for (const auto& item : m_value->GetArray()) numbers.push_back(item.GetFloat());
    return numbers;
}

JsonFile::JsonFile(std::string name) : m_name(std::move(name)), m_document(std::make_unique<rapidjson::Document>()) {
    // Iterative parsing needs no recursion, so a deeply nested file can't use up the stack before
    // IsDeeperThan has rejected it.
    constexpr unsigned kFlags =
        rapidjson::kParseIterativeFlag | rapidjson::kParseCommentsFlag | rapidjson::kParseTrailingCommasFlag;
    const std::optional<std::string> text = ReadFile(m_name);
    if (!text) {
        Fail("there is no such file");
    } else if (m_document->Parse<kFlags>(text->c_str()).HasParseError()) {
        const auto line = std::count(text->begin(), text->begin() + m_document->GetErrorOffset(), '\n') + 1;
        Fail("line " + std::to_string(line) + ": " + rapidjson::GetParseError_En(m_document->GetParseError()));
    } else if (IsDeeperThan(*m_document, kDeepest)) {
        Fail("it is nested too deeply");
    }
}

// Defined here because the header only declares rapidjson::Document, and deleting it needs the
// complete type.
JsonFile::~JsonFile() = default;

Json JsonFile::Root() {
    return {*this, m_good ? m_document.get() : nullptr, {}, {}};
}

void JsonFile::Fail(const std::string& why) {
    if (m_good) qo_lib::qoLog().Error("%s: %s", m_name.c_str(), why.c_str());
    m_good = false;
}

}  // namespace engine
