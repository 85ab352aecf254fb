#pragma once

#include <rapidjson/fwd.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/base/geometry.h"

namespace engine {

class JsonFile;

// A value in a JSON file, or a placeholder for a missing one. It becomes invalid when its file is gone.
//
// Reading never stops: a missing value gives the fallback, and so does a value of the wrong kind, which also marks the
// file as failed. So a loader reads everything without checks and asks the file once at the end.
class Json {
public:
    explicit operator bool() const { return m_value != nullptr; }
    Json operator[](std::string_view key) const;
    std::vector<Json> Items() const;    // for a list
    std::vector<Json> Members() const;  // for an object, in the file's order
    const std::string& Key() const { return m_key; }
    bool IsText() const;

    bool Flag(bool fallback = false) const;
    int Integer(int fallback = 0) const;
    int IntegerIn(int least, int most) const;  // any other value gives "least" and fails the file
    float Number(float fallback = 0) const;
    std::string Text(const std::string& fallback = {}) const;
    Vec2 Point(Vec2 fallback = {}) const;       // [x, y], or one number for both
    Size Extent(Size fallback = {}) const;      // [width, height]
    std::optional<Rect> Area() const;           // [x, y, width, height]
    Color Rgba(Color fallback = kWhite) const;  // [r, g, b] or [r, g, b, a]

    // Logs the file's first fault with the path to this value.
    void Fail(const std::string& why) const;
    void Warn(const std::string& why) const;  // logs in the same way, but doesn't fail the file

private:
    friend class JsonFile;
    Json(JsonFile& file, const rapidjson::Value* value, std::string path, std::string key);

    bool Is(bool expected, const char* kind) const;
    std::vector<float> Numbers(size_t least, size_t most, const char* kind) const;

    JsonFile* m_file;
    const rapidjson::Value* m_value;
    std::string m_path;
    std::string m_key;
};

// A JSON file from the search paths. Comments and trailing commas are allowed. A missing or damaged file is logged. So
// is a file with so many levels that a recursive loader could run out of stack.
class JsonFile {
public:
    explicit JsonFile(std::string name);
    ~JsonFile();

    Json Root();
    bool IsGood() const { return m_good; }

private:
    friend class Json;
    void Fail(const std::string& why);

    const std::string m_name;
    const std::unique_ptr<rapidjson::Document> m_document;
    bool m_good = true;
};

}  // namespace engine
