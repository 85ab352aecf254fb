#include <algorithm>
#include <cstring>
#include <set>

#include "qo_lib/csv.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/file.h"
#include "qo_lib/log.h"

// A file is cut into fields in place. A field never becomes longer than its source, so there is room for its
// terminator, and only texts with markers are copied.

namespace qo_lib {
namespace {

constexpr ptrdiff_t kMaxLineLength = 4095;

constexpr std::string_view kMarkerStart = "$L:";
constexpr char kMarkerEnd = '$';
constexpr int kMaxMarkers = 1000;
constexpr size_t kMaxFieldLength = 65536;

struct Text {
    char* begin;
    char* end;
};

char* Find(char* begin, char* end, char character) {
    void* found = std::memchr(begin, character, static_cast<size_t>(end - begin));
    return found ? static_cast<char*>(found) : end;
}

// A tail that may have been cut within a character counts as sound.
bool IsUtf8(std::string_view text) {
    for (size_t at = 0; at < text.size(); ++at) {
        const auto lead = static_cast<unsigned char>(text[at]);
        if (lead < 0x80) continue;
        if (lead < 0xC2 || lead > 0xF4) return false;
        for (int followers = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3; followers > 0; --followers) {
            if (++at < text.size() && (text[at] & 0xC0) != 0x80) return false;
        }
    }
    return true;
}

// Joins the next lines until their quotes are closed. False at the end of the text, where a record with open quotes is
// lost.
bool NextRecord(Text& rest, Text& record) {
    record = {rest.begin, rest.begin};
    ptrdiff_t quotes = 0;
    while (rest.begin != rest.end) {
        char* const line = rest.begin;
        char* const newline = Find(line, rest.end, '\n');
        const bool isLast = newline == rest.end;
        rest.begin = isLast ? newline : newline + 1;

        char* lineEnd = newline;
        if (!isLast && lineEnd != line && lineEnd[-1] == '\r') --lineEnd;
        lineEnd = std::min(lineEnd, line + kMaxLineLength);
        quotes += std::count(line, lineEnd, '"');
        if (record.end != line) std::memmove(record.end, line, static_cast<size_t>(lineEnd - line));
        record.end += lineEnd - line;
        if (quotes % 2 == 0) {
            record.end = std::remove(record.begin, record.end, '\r');
            return true;
        }
        if (!isLast) *record.end++ = '\n';
    }
    return false;
}

// Turns each pair of quotes into a single one and returns the new end.
char* Unquote(char* begin, char* end) {
    char* out = Find(begin, end, '"');
    for (char* in = out; in != end; ++in) {
        *out++ = *in;
        if (*in == '"' && in + 1 != end && in[1] == '"') ++in;
    }
    return out;
}

// Cuts a record at its commas. A field in quotes may contain commas.
bool SplitRecord(const Text& record, std::vector<QoCsvValue>& fields) {
    const bool isPlain = Find(record.begin, record.end, '"') == record.end;
    char* begin = record.begin;
    while (true) {
        char* end = Find(begin, record.end, ',');
        ptrdiff_t quotes = isPlain ? 0 : std::count(begin, end, '"');
        while (quotes % 2 != 0 && end != record.end) {
            char* const more = end + 1;
            end = Find(more, record.end, ',');
            quotes += std::count(more, end, '"');
        }

        char* const comma = end;
        if (quotes > 0) {
            if (quotes % 2 != 0 || *begin != '"' || end[-1] != '"') return false;
            end = Unquote(++begin, end - 1);
        }
        *end = '\0';
        fields.emplace_back(begin);
        if (comma == record.end) return true;
        begin = comma + 1;
    }
}

// Puts texts in place of markers, also of those inside the texts. False when this would never end. A key that the
// look-up gives back has no text.
bool ReplaceMarkers(std::string& field, QoCsv::Lookup lookup, const std::string& keyPrefix, std::string& unknownKey) {
    size_t from = 0;
    for (int i = 0; i < kMaxMarkers; ++i) {
        const size_t begin = field.find(kMarkerStart, from);
        if (begin == std::string::npos) return true;
        const size_t keyBegin = begin + kMarkerStart.size();
        const size_t end = field.find(kMarkerEnd, keyBegin);
        if (end == std::string::npos) return true;

        const std::string key = keyPrefix + field.substr(keyBegin, end - keyBegin);
        const std::string_view text = lookup(key.c_str());
        if (text.data() == key.c_str()) unknownKey = key.substr(keyPrefix.size());
        const size_t length = end + 1 - begin;
        if (field.compare(begin, length, text) == 0) {
            from = end + 1;
            continue;
        }
        if (field.size() - length + text.size() > kMaxFieldLength) return false;
        field.replace(begin, length, text);
    }
    return false;
}

}  // namespace

bool QoCsv::LoadFile(const char* path, Lookup lookup, const char* language) {
    m_path = path;
    m_keyPrefix = language ? std::string(language) + "_" : "";
    m_recordCount = 0;
    ForgetCell();  // the lines may move

    const bool isText = path[0] == '+';
    std::string source;
    if (isText) {
        source = path + 1;
        SkipByteOrderMark(source);
    } else {
        ReadWholeFile(qoFile(), path, source, "rt");
    }
    if (source.empty()) {
        qoLog().Error(isText ? "Open string (%s) error!" : "Open File (%s) error!", path);
        return false;
    }

    return AddRecords(m_texts.emplace_back(std::move(source)), lookup);
}

bool QoCsv::AddRecords(std::string& text, Lookup lookup) {
    Text rest{text.data(), text.data() + text.size()};
    Text record{};
    size_t fieldCount = 0;
    int endless = 0;
    bool isUtf8 = true;
    std::set<std::string> unknownKeys;  // each is told once
    while (NextRecord(rest, record)) {
        ++m_recordCount;
        const std::string_view whole(record.begin, static_cast<size_t>(record.end - record.begin));
        if (isUtf8 && !(isUtf8 = IsUtf8(whole))) LogMistake(PlaceOf(Size()), "save the table in UTF-8");
        const bool hasMarkers = lookup && whole.find(kMarkerStart) != std::string_view::npos;

        QoCsvLine line(*this);
        line.m_fields.reserve(fieldCount);
        if (!SplitRecord(record, line.m_fields)) {
            LogMistake(PlaceOf(Size()), "CsvFile Format error in line %d!%s", m_recordCount,
                       HasSemicolons() ? " Commas must separate the cells, not semicolons" : "");
            return false;
        }
        fieldCount = line.m_fields.size();
        for (size_t i = 0; hasMarkers && i < fieldCount; ++i) {
            std::string field = line.m_fields[i].Str();
            std::string unknownKey;
            if (ReplaceMarkers(field, lookup, m_keyPrefix, unknownKey)) {
                line.m_fields[i] = QoCsvValue(Keep(std::move(field)));
            } else if (endless++ == 0) {
                qoLog().Error("Csv (%s) line %d: texts that name each other stay unreplaced", m_path.c_str(),
                              m_recordCount);
            }
            if (unknownKey.empty() || !unknownKeys.insert(unknownKey).second) continue;
            LogMistake(PlaceOf(Size(), static_cast<int>(i)), "there is no text %s", unknownKey.c_str());
        }
        m_lines.push_back(std::move(line));
    }
    if (record.begin != record.end) {
        LogMistake(PlaceOf(Size()), "its quotes never close; the file may be cut");
    }
    return true;
}

}  // namespace qo_lib
