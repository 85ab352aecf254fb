#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <type_traits>

// Adds the texts of a file with the columns STRID and LAN; a prefix and "_" go before its keys. A key's first text
// wins.
bool LanStringTableAdd(const char* path, const char* prefix = nullptr);
bool LoadLanguageFile(const std::string& path, const char* prefix = nullptr);  // the same, and logs a failure
void LanStringTableExit();

// The text of a key, valid until LanStringTableExit, or the key itself when it has none.
const char* LanStringFind(const char* key);
// The servers do not know their readers' languages, so what they write travels as a key that begins with "TOLD_", with
// up to two texts for its gaps: "TOLD_MAIL_RANK|7". This tells it in this end's language; any other text stays as it
// is.
std::string TellText(const std::string& text);
std::string AsWritten(const std::string& text);  // for a player's own words: TellText gives them back unchanged
void SetMissingTextListener(void (*listener)(const char* key));  // hears each key that has none; null ends that

// One argument of FormatText. It borrows a text.
struct SFormatArgument {
    enum EKind { kInteger, kReal, kText };

    template <class Integer, class = std::enable_if_t<std::is_integral_v<Integer> || std::is_enum_v<Integer>>>
    SFormatArgument(Integer value)
        : kind(kInteger), wide(sizeof(Integer) > sizeof(int32_t)), integer(static_cast<int64_t>(value)) {}
    SFormatArgument(double value) : kind(kReal), real(value) {}
    SFormatArgument(const char* value) : kind(kText), text(value ? value : "") {}
    SFormatArgument(const std::string& value) : kind(kText), text(value.c_str()) {}

    EKind kind;
    bool wide = false;
    int64_t integer = 0;
    double real = 0;
    const char* text = "";
};

std::string FormatArguments(const char* format, std::initializer_list<SFormatArgument> arguments);

// printf for formats that come from a file: FormatText(LanStringFind("MSG_LEVEL"), level).
// A placeholder that does not fit its argument, or has none, is printed as it stands; spare arguments are ignored.
template <class... Arguments>
std::string FormatText(const char* format, const Arguments&... arguments) {
    return FormatArguments(format, {SFormatArgument(arguments)...});
}
