#pragma once

#include <cstddef>
#include <string_view>

// Reading UTF-8 that may be broken. Each byte that belongs to no sound character counts as one broken character.
namespace engine {

constexpr char32_t kBrokenCharacter = 0xFFFD;

char32_t TakeCharacter(std::string_view& text);  // off the front of a text that is not empty
size_t CountCharacters(std::string_view text);
std::string_view FirstCharacters(std::string_view text, size_t count);  // all of a text that has fewer

// Control codes, and the marks that only steer how a text is set: they have no shape and no width.
bool IsControl(char32_t character);

// Whether a line may end between the two: not before closing, nor behind opening punctuation.
bool MayPart(char32_t before, char32_t behind);

}  // namespace engine
