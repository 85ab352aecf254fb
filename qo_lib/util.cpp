#include "qo_lib/util.h"

#include <algorithm>
#include <climits>
#include <cstdarg>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>

namespace qo_lib {
namespace {

constexpr size_t kSharedBufferSize = 2048;
constexpr double kProbabilityScale = 1000000;
constexpr double kSmallestProbability = 0.000001;

// The sequence of lrand48 with its own state, because the local servers have a copy of this library and their own
// thread.
uint64_t g_randomState = 0;

uint32_t Draw31Bits() {
    g_randomState = g_randomState * 0x5deece66d + 11;
    return g_randomState >> 17 & 0x7fffffff;
}

template <class T, class Convert>
void Split(const std::string& text, std::vector<T>& pieces, const char* separators, bool skipEmpty, Convert convert) {
    size_t start = 0;
    while (true) {
        const size_t end = std::min(text.find_first_of(separators, start), text.size());
        if (end > start || !skipEmpty) pieces.push_back(convert(text.substr(start, end - start)));
        if (end == text.size()) return;
        start = end + 1;
    }
}

bool IsBlank(char character) {
    return character == ' ' || character == '\t';
}

}  // namespace

char* qoBuffer2048() {
    static char buffer[kSharedBufferSize];
    return buffer;
}

const char* CA(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(qoBuffer2048(), kSharedBufferSize, format, arguments);
    va_end(arguments);
    return qoBuffer2048();
}

void qoRandomSeed(long seed) {
    g_randomState = uint64_t{static_cast<uint32_t>(seed)} << 16 | 0x330e;
}

uint32_t qoRandomBits() {
    const uint32_t first = Draw31Bits();
    const uint32_t second = Draw31Bits();
    return first << 16 | second;
}

int qoRandom() {
    const uint32_t bits = qoRandomBits();
    const uint32_t magnitude = bits > INT_MAX ? 0u - bits : bits;
    return magnitude > INT_MAX ? 0 : static_cast<int>(magnitude);
}

int qoRandom(int upper, int lower) {
    if (upper == lower) return lower;
    return static_cast<int>(lower + qoRandom() % (static_cast<int64_t>(upper) - lower));
}

bool GetProb(double probability) {
    if (!(probability >= kSmallestProbability)) return false;
    return probability * kProbabilityScale > qoRandomBits() % static_cast<uint32_t>(kProbabilityScale);
}

bool IsZero(float value) {
    return value > -0.000001 && value < 0.000001;
}

int GetCharCountInStr(const char* text, char character) {
    return static_cast<int>(std::count(text, text + std::strlen(text), character));
}

bool GetUTF8Size(const char* bytes, int length, int& count) {
    for (int i = 0; i < length; ++i, ++count) {
        const unsigned char lead = static_cast<unsigned char>(bytes[i]);
        if (lead < 0x80) continue;
        if (lead < 0xC0 || lead > 0xFD) return false;
        // The number of leading ones in the first byte, minus one, is the number of bytes that follow.
        for (int bit = 0x40; lead & bit; bit >>= 1) ++i;
    }
    return true;
}

void qo_strncpy(char* destination, int destinationLength, const char* source, int sourceLength) {
    const int range = std::min(destinationLength, sourceLength);
    bool ended = false;
    for (int i = 0; i < range; ++i) {
        ended = ended || source[i] == '\0';
        destination[i] = ended ? '\0' : source[i];
    }
}

int GetZero(char* text) {
    char* start = text;
    while (IsBlank(*start)) ++start;
    const size_t length = std::strlen(start);
    std::memmove(text, start, length + 1);
    text[std::strcspn(text, "\r\n")] = '\0';
    return static_cast<int>(length);
}

std::string GetAllZero(std::string& text) {
    const size_t start = text.find_first_not_of(" \t");
    if (start == std::string::npos) {
        text.clear();
    } else {
        text.erase(text.find_last_not_of(" \t") + 1);
        text.erase(0, start);
    }
    return text;
}

void SplitString(const std::string& text, std::vector<std::string>& pieces, const char* separators, bool skipEmpty) {
    Split(text, pieces, separators, skipEmpty, [](std::string piece) { return piece; });
}

void SplitString(const std::string& text, std::vector<int>& pieces, const char* separators, bool skipEmpty) {
    Split(text, pieces, separators, skipEmpty, [](const std::string& piece) { return std::atoi(piece.c_str()); });
}

void SplitString(const std::string& text, std::vector<float>& pieces, const char* separators, bool skipEmpty) {
    Split(text, pieces, separators, skipEmpty,
          [](const std::string& piece) { return static_cast<float>(std::strtod(piece.c_str(), nullptr)); });
}

bool COnlyForQoRead::GetLine(char* destination, size_t length) {
    if (!m_bytes || m_position >= m_size) return false;
    if (length == 0) return true;

    const char* start = m_bytes + m_position;
    const size_t rest = m_size - m_position;
    const char* newline = static_cast<const char*>(std::memchr(start, '\n', rest));
    size_t lineLength = newline ? static_cast<size_t>(newline - start) : rest;
    m_position += newline ? lineLength + 1 : rest;
    if (newline && lineLength > 0 && start[lineLength - 1] == '\r') --lineLength;

    std::memset(destination, 0, length);
    std::memcpy(destination, start, std::min(lineLength, length));
    return true;
}

}  // namespace qo_lib
