#pragma once

#include <optional>
#include <string>
#include <string_view>

// What a tour knows of the game's texts.
namespace desktop {

// From now on, and anew, the keys for which the game finds no text are remembered; or no longer.
void NoteMissingKeys(bool on);

std::optional<std::string> TextOfKey(const std::string& key);     // the tour's own look-up, which is not remembered
bool FitsFormat(std::string_view text, std::string_view format);  // anything may stand for a placeholder

// What is wrong with a text that the player sees: it holds a language key or a placeholder. Else empty.
std::string FindWordingFault(const std::string& text);

}  // namespace desktop
