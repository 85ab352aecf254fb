#pragma once

#include <optional>
#include <string>
#include <string_view>

// What a tour knows of the game's texts.
namespace desktop {

// Starts to record the keys for which the game finds no text, with an empty list; or stops it.
void NoteMissingKeys(bool on);

std::optional<std::string> TextOfKey(const std::string& key);     // the tour's own look-up, which is not remembered
bool FitsFormat(std::string_view text, std::string_view format);  // a placeholder matches anything

// What is wrong with a text on the screen: it contains a language key or a placeholder. Otherwise empty.
std::string FindWordingFault(const std::string& text);

}  // namespace desktop
