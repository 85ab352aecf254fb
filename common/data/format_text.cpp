/*
 * Formats text in the manner of printf, but from arguments that carry their own kind.
 * FormatArguments copies plain characters and lets ReadPlaceholder parse whatever follows a "%".
 * If the argument's kind suits the letter, Print builds a fresh format for snprintf that matches
 * the value's real type; otherwise the placeholder is copied as it stands.
 */
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstring>
#include <string_view>

#include "common/data/language.h"

namespace {

constexpr int kMaxField = 255;  // the largest width or precision

bool IsAmong(char character, std::string_view set) {
    return set.find(character) != set.npos;
}

// What a letter prints, and the flags that printf defines for it.
struct SConversion {
    std::string_view letters;
    SFormatArgument::EKind kind;
    std::string_view flags;
};

// Print drops flags not listed for a letter, such as the plus in "%+u". The flag ' is absent
// because Grouped handles it.
constexpr SConversion kConversions[] = {
    {"di", SFormatArgument::kInteger, "-+ 0"},   {"u", SFormatArgument::kInteger, "-0"},
    {"oxX", SFormatArgument::kInteger, "-#0"},   {"c", SFormatArgument::kInteger, "-"},
    {"fFeEgG", SFormatArgument::kReal, "-+ #0"}, {"s", SFormatArgument::kText, "-"},
};

// flags points into the format text, which must outlive this struct. A precision of -1 means none
// was given, and snprintf reads a negative one in the same way.
struct SPlaceholder {
    std::string_view flags;
    int width = 0;
    int precision = -1;
    char letter = 0;
    const SConversion* conversion = nullptr;  // null when the "%" doesn't begin a placeholder
    const char* end = nullptr;
};

// Moves the caller's pointer past the digits and gives 0 if there are none. Capping at every digit
// keeps the product small: "9999" goes 9, 99, 255, 255.
int ReadNumber(const char*& at) {
    int number = 0;
    for (; *at >= '0' && *at <= '9'; ++at) number = std::min(kMaxField, number * 10 + (*at - '0'));
    return number;
}

SPlaceholder ReadPlaceholder(const char* percent) {
    SPlaceholder placeholder;
    const char* at = percent + 1;
    placeholder.flags = {at, std::strspn(at, "-+ #0'")};
    at += placeholder.flags.size();
    placeholder.width = ReadNumber(at);
    // A point without digits means precision 0, as in printf.
    if (*at == '.') placeholder.precision = ReadNumber(++at);
    at += std::strspn(at, "hlLjz");  // the argument knows its own size
    placeholder.letter = *at;
    for (const SConversion& conversion : kConversions) {
        if (IsAmong(*at, conversion.letters)) placeholder.conversion = &conversion;
    }
    // Without a known letter only the "%" is consumed, and the text after it is scanned as usual.
    // That also covers a "%" at the very end, where the letter is the terminating null.
    placeholder.end = placeholder.conversion ? at + 1 : percent + 1;
    return placeholder;
}

// Puts a comma before every three digits, as the flag ' asks for.
std::string Grouped(std::string number) {
    // Starts at the last digit to pass over trailing spaces. "1234567" becomes "1234,567" and then
    // "1,234,567"; in "-123" the sign stops the loop.
    size_t end = number.find_last_of("0123456789");
    while (end != number.npos && end >= 3 && std::isdigit(static_cast<unsigned char>(number[end - 3]))) {
        number.insert(end - 2, ",");
        end -= 3;
    }
    return number;
}

template <class Value>
std::string Print(const SPlaceholder& placeholder, const char* size, char letter, Value value) {
    std::string format = "%";
    for (const char flag : placeholder.conversion->flags) {
        if (IsAmong(flag, placeholder.flags)) format += flag;
    }
    // Width and precision travel as arguments through "*.*", so their digits needn't be written
    // into the format.
    format.append("*.*").append(size) += letter;
    const auto print = [&](char* text, size_t room) {
        return std::snprintf(text, room, format.c_str(), placeholder.width, placeholder.precision, value);
    };
    // The first call only measures and the second writes, with one more byte for the terminating
    // null. A negative result from snprintf counts as length 0.
    std::string text(static_cast<size_t>(std::max(0, print(nullptr, 0))), '\0');
    print(text.data(), text.size() + 1);
    return text;
}

std::string Print(const SPlaceholder& placeholder, const SFormatArgument& argument) {
    const char letter = placeholder.letter;
    if (argument.kind == SFormatArgument::kText) return Print(placeholder, "", letter, argument.text);
    if (argument.kind == SFormatArgument::kReal) return Print(placeholder, "", letter, argument.real);
    // Printed as a text of one character, so the letter changes to s while the flags remain those
    // of c.
    if (letter == 'c') return Print(placeholder, "", 's', std::string(1, static_cast<char>(argument.integer)).c_str());
    if (IsAmong(letter, "di")) {
        const std::string number = Print(placeholder, "ll", letter, static_cast<long long>(argument.integer));
        return IsAmong('\'', placeholder.flags) ? Grouped(number) : number;
    }
    const auto bits = static_cast<unsigned long long>(argument.integer);
    // A negative number that isn't wide must lose its upper 32 bits: -1 prints as 4294967295 and
    // not as the 64-bit maximum.
    return Print(placeholder, "ll", letter, argument.wide ? bits : bits & UINT32_MAX);
}

}  // namespace

// A null format gives an empty text, and arguments left over at the end are ignored.
std::string FormatArguments(const char* format, std::initializer_list<SFormatArgument> arguments) {
    std::string text;
    const SFormatArgument* next = arguments.begin();
    for (const char* at = format; at && *at;) {
        if (*at != '%' || at[1] == '%') {
            text += *at;
            at += *at == '%' ? 2 : 1;
            continue;
        }
        // A placeholder that doesn't match still uses up its argument, so that the later ones get theirs.
        const SPlaceholder placeholder = ReadPlaceholder(at);
        // An unknown letter takes no argument. Once the arguments run out, the remaining
        // placeholders appear unchanged in the result.
        const SFormatArgument* argument = placeholder.conversion && next != arguments.end() ? next++ : nullptr;
        const bool fits = argument && argument->kind == placeholder.conversion->kind;
        text += fits ? Print(placeholder, *argument) : std::string(at, placeholder.end);
        at = placeholder.end;
    }
    return text;
}
