#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace localserver {

// All chance here comes from the system's secure source.
void FillRandom(void* bytes, size_t length);
std::string RandomHex(size_t byteCount);

template <class Number>
Number RandomValue() {
    Number value = 0;
    FillRandom(&value, sizeof(value));
    return value;
}

std::string Sha256Hex(std::string_view bytes);
std::string Sign(const std::string& key, std::string_view text);  // a value that can't be computed without the key
bool IsSameSecret(std::string_view a, std::string_view b);        // takes as long wherever they differ

// The form in which a secret is stored, "rounds$salt$hash", and the check whether a secret matches it.
std::string Stretch(std::string_view secret, int rounds);
bool MatchesStretched(std::string_view secret, const std::string& stored);

}  // namespace localserver
