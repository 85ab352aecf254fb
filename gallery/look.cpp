/*
 * Builds the parts that the pages share, so that cards, captions and buttons look alike
 * everywhere. Each is put into the given parent.
 */
#include "gallery/look.h"

#include "engine/pictures/nine_slice.h"

namespace gallery {

using namespace engine;

TextStyle Outlined(float size, Color color) {
    return TextStyle(size, color).Outlined(kInk, 1.5f);
}

Node& PutCard(Node& page, const Rect& area, const std::string& heading) {
    Node& card = page.Put<NineSlice>(At(area.x, area.y).Anchor(kBottomLeft), "g_inset.png", area.GetSize());
    // Heights count from the bottom: in a card 168 high the heading is at 148.
    card.Put<Label>(At(14, area.height - 20).Anchor(kLeft), heading, Outlined(18, kGold));
    return card;
}

void PutCaption(Node& parent, Vec2 position, const std::string& text) {
    parent.Put<Label>(At(position), text, TextStyle(14, kMuted));
}

Button& PutButton(Node& parent, Vec2 position, const std::string& title, const char* frame, Size size) {
    Button& button = parent.Put<Button>(At(position), frame).Slice(size).SetTitle(title, Outlined(20, kWhite));
    button.SetName(title);
    return button;
}

std::string Numbered(const char* stem, int index, int count) {
    // The count must not be 0, and the index must not be negative: -1 would give the number 0.
    return stem + std::to_string(index % count + 1) + ".png";
}

}  // namespace gallery
