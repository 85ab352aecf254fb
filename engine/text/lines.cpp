#include "engine/text/lines.h"

#include <algorithm>

#include "engine/text/utf8.h"

namespace engine {
namespace {

constexpr char32_t kFirstEastAsian = 0x2E80;
constexpr float kSlack = 0.01f;  // for rounding errors in a sum of advances

// A place where a line could end.
struct Break {
    size_t end = 0;  // 0 when there is none
    float width = 0;
};

// The latest places where a line could end, from the best kind to the last resort.
struct Breaks {
    Break betweenWords;
    Break insideWord;
    Break anywhere;

    void Note(const Break& place, char32_t before, char32_t behind) {
        anywhere = place;
        if (!MayPart(before, behind)) return;
        insideWord = place;
        if (before == ' ' || before >= kFirstEastAsian || behind >= kFirstEastAsian) betweenWords = place;
    }
    const Break& Best() const { return betweenWords.end ? betweenWords : insideWord.end ? insideWord : anywhere; }
};

}  // namespace

std::optional<Line> LineBreaker::Next() {
    if (!m_rest) return {};
    const std::string_view text = *m_rest;
    const auto lineTo = [&](const Break& place) {
        return Line{text.substr(0, place.end), place.width > 0 ? std::max(place.width - m_font.Spacing(), 0.f) : 0};
    };

    const bool wraps = m_style.area.width > 0;
    Breaks breaks;
    Break inked;  // behind the last character that isn't a space
    float width = 0;
    char32_t previous = 0;
    std::string_view unread = text;
    while (!unread.empty() && unread.front() != '\n') {
        const char32_t character = TakeCharacter(unread);
        if (IsControl(character)) continue;
        width += m_font.Advance(character, m_style);
        if (wraps && character != ' ') {
            breaks.Note(inked, previous, character);
            if (inked.end > 0 && width - m_font.Spacing() > m_style.area.width + kSlack) {
                m_rest = text.substr(text.find_first_not_of(' ', breaks.Best().end));
                return lineTo(breaks.Best());
            }
            inked = {text.size() - unread.size(), width};
        }
        previous = character;
    }

    m_rest.reset();
    if (!unread.empty()) m_rest = unread.substr(1);
    // Spaces at the end count when more text may follow, but they never push a line out of its area.
    return lineTo(wraps ? inked : Break{text.size() - unread.size(), width});
}

Size ExtentOfLines(std::string_view text, const Font& font, const TextStyle& style) {
    Size extent;
    for (LineBreaker lines(text, font, style); const std::optional<Line> line = lines.Next();) {
        extent.width = std::max(extent.width, std::ceil(line->width - kSlack));
        extent.height += font.LineHeight(style);
    }
    return extent;
}

}  // namespace engine
