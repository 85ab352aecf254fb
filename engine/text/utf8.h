#pragma once

#include <cstddef>
#include <string_view>

// Reads UTF-8 that may be broken. Each byte that isn't part of a valid character counts as one broken character.
namespace engine {

constexpr char32_t kBrokenCharacter = 0xFFFD;

char32_t TakeCharacter(std::string_view& text);  // removed from the front of a text that isn't empty
size_t CountCharacters(std::string_view text);
std::string_view FirstCharacters(std::string_view text, size_t count);  // the whole text when it has fewer

// Control codes, and marks that only affect how a text is set. They have no shape and no width.
bool IsControl(char32_t character);

// Whether a line may end between the two characters: not before closing and not after opening punctuation.
bool MayPart(char32_t before, char32_t behind);

}  // namespace engine
