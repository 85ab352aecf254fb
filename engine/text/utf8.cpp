/*
 * Decodes UTF-8 one character at a time and sorts characters into classes for setting text.
 * Counting and cutting both go through TakeCharacter, so they agree on what one character is even
 * in broken input. The classes are looked up in the constant tables below, and no state is kept
 * between calls.
 */
#include "engine/text/utf8.h"

namespace engine {
namespace {

struct Range {
    char32_t first;
    char32_t last;

    constexpr bool Holds(char32_t character) const { return character >= first && character <= last; }
};

// The characters that may be written with one, two or three bytes after the first: only the shortest form is valid.
constexpr Range kByFollowers[] = {{0x80, 0x7FF}, {0x800, 0xFFFF}, {0x10000, 0x10FFFF}};
constexpr Range kSurrogates{0xD800, 0xDFFF};

constexpr Range kControls[] = {
    {0x00, 0x1F},     {0x7F, 0x9F}, {0x200B, 0x200F},  // joiners and marks of direction
    {0x2028, 0x202E},                                  // separators and changes of direction
    {0x2060, 0x206F},                                  // more of both
    {0xFE00, 0xFE0F},                                  // variation selectors
    {0xFEFF, 0xFEFF},                                  // byte order mark
};

constexpr std::u32string_view kClosing = U"!%),.:;?]}·’”…、。〉》」』】〕〗！％），．：；？］｝～";
constexpr std::u32string_view kOpening = U"([{‘“〈《「『【〔〖（［｛";

bool IsAmong(std::u32string_view characters, char32_t character) {
    return characters.find(character) != characters.npos;
}

}  // namespace

char32_t TakeCharacter(std::string_view& text) {
    const auto lead = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (lead < 0x80) return lead;

    // The first byte tells the length: 0xE2 is followed by two bytes, and the mask 0x3F >> 2 =
    // 0x0F keeps its own four bits.
    const size_t followers = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    // Each failure returns with just the first byte removed, so the next call starts right behind
    // it and no valid character there is lost.
    if (lead < 0xC0 || lead >= 0xF8 || text.size() < followers) return kBrokenCharacter;
    char32_t character = lead & (0x3F >> followers);
    for (const char byte : text.substr(0, followers)) {
        if ((byte & 0xC0) != 0x80) return kBrokenCharacter;
        character = character << 6 | (byte & 0x3F);
    }
    // Refuses longer forms than needed: 0xC0 0x80 decodes to 0, which is below 0x80.
    if (!kByFollowers[followers - 1].Holds(character) || kSurrogates.Holds(character)) return kBrokenCharacter;
    text.remove_prefix(followers);
    return character;
}

size_t CountCharacters(std::string_view text) {
    size_t count = 0;
    for (; !text.empty(); ++count) TakeCharacter(text);
    return count;
}

std::string_view FirstCharacters(std::string_view text, size_t count) {
    // The bytes taken from the front are the difference of the two sizes, so the cut never splits
    // a valid character.
    std::string_view rest = text;
    for (; count > 0 && !rest.empty(); --count) TakeCharacter(rest);
    return text.substr(0, text.size() - rest.size());
}

bool IsControl(char32_t character) {
    for (const Range& range : kControls) {
        if (range.Holds(character)) return true;
    }
    return false;
}

bool MayPart(char32_t before, char32_t behind) {
    return !IsAmong(kClosing, behind) && !IsAmong(kOpening, before);
}

}  // namespace engine
