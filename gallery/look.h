#pragma once

#include <string>

#include "engine/text/text_style.h"
#include "engine/widgets/button.h"

// What all pages have in common.
namespace gallery {

constexpr engine::Color kCream{255, 240, 210}, kGold{255, 208, 100}, kMuted{170, 184, 220}, kInk{30, 20, 40};

engine::TextStyle Outlined(float size, engine::Color color = kCream);

// A sunken box with a heading. Its children use its own space.
engine::Node& PutCard(engine::Node& page, const engine::Rect& area, const std::string& heading);
void PutCaption(engine::Node& parent, engine::Vec2 position, const std::string& text);
// It can be found by its title.
engine::Button& PutButton(engine::Node& parent, engine::Vec2 position, const std::string& title,
                          const char* frame = "g_button.png", engine::Size size = {130, 48});

// Counts from 1 and starts over after the last of its kind: Numbered("g_icon_", 12, 12) is "g_icon_1.png".
std::string Numbered(const char* stem, int index, int count);

}  // namespace gallery
