#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

namespace qo_lib {

// Formats into one shared buffer of 2048 bytes. Use or copy the text before the next call.
const char* CA(const char* format, ...) __attribute__((format(printf, 1, 2)));
char* qoBuffer2048();

// The library's random numbers. They are good for the game, but not for secrets. For one thread only.
void qoRandomSeed(long seed);
uint32_t qoRandomBits();
int qoRandom();                      // 0 or more
int qoRandom(int upper, int lower);  // from lower to upper - 1; mind the order
bool GetProb(double probability);    // true with this probability, 0 to 1

bool IsZero(float value);

// Texts.
int GetCharCountInStr(const char* text, char character);
bool GetUTF8Size(const char* bytes, int length, int& count);  // adds to count; false for broken text
void qo_strncpy(char* destination, int destinationLength, const char* source, int sourceLength);
void SplitString(const std::string& text, std::vector<std::string>& pieces, const char* separators, bool skipEmpty);
void SplitString(const std::string& text, std::vector<int>& pieces, const char* separators, bool skipEmpty);
void SplitString(const std::string& text, std::vector<float>& pieces, const char* separators, bool skipEmpty);

int GetZero(char* text);                    // cuts leading blanks and the line end, in place
std::string GetAllZero(std::string& text);  // cuts blanks at both ends, in place

// Reads lines from bytes in memory, which must outlive the reader.
class COnlyForQoRead {
public:
    COnlyForQoRead(const char* bytes, size_t size) : m_bytes(bytes), m_size(size) {}

    // Fills "length" bytes with the next line and zeros. A line that fills them all has no terminator.
    bool GetLine(char* destination, size_t length);

private:
    const char* m_bytes;
    size_t m_size;
    size_t m_position = 0;
};

}  // namespace qo_lib
