#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <type_traits>

// Adds the texts of a file with the columns STRID and LAN. A prefix and "_" are put before its keys. For a repeated key
// the first text counts.
bool LanStringTableAdd(const char* path, const char* prefix = nullptr);
bool LoadLanguageFile(const std::string& path, const char* prefix = nullptr);  // the same, and logs a failure
void LanStringTableExit();

// The text of a key, valid until LanStringTableExit. Returns the key itself when it has no text.
const char* LanStringFind(const char* key);
// The servers don't know their players' languages. So they send texts as a key that begins with "TOLD_", with up to two
// values for its gaps: "TOLD_MAIL_RANK|7". This function translates them on this device; any other text stays as it is.
std::string TellText(const std::string& text);
std::string AsWritten(const std::string& text);  // for a player's own words: TellText returns them unchanged
void SetMissingTextListener(void (*listener)(const char* key));  // called for each key without a text; null ends that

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

// printf for formats that come from a file: FormatText(LanStringFind("MSG_LEVEL"), level). A placeholder that doesn't
// match its argument, or has none, is printed unchanged. Additional arguments are ignored.
template <class... Arguments>
std::string FormatText(const char* format, const Arguments&... arguments) {
    return FormatArguments(format, {SFormatArgument(arguments)...});
}
