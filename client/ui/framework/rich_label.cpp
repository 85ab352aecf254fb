/*
 * Lays out a marked-up text as rows of child labels. ReloadPage splits the text into lines and
 * segments, ReadSegment finds the style of each segment, and Append breaks it with FittingStart
 * and creates the labels. These get only their x at first; once every line has its height,
 * ReloadPage stacks them from the bottom up and sets the node's size. The setters end in this full
 * rebuild, but those that go through Change skip it when the value is the same.
 */
#include "client/ui/framework/rich_label.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <vector>

#include "common/data/columns.h"
#include "engine/text/label.h"
#include "engine/text/utf8.h"

using namespace engine;

namespace {

constexpr float kLargestSize = 200;

struct Segment {
    std::string text;
    TextStyle style;
};

struct Line {
    std::vector<Ref<Label>> pieces;
    float width = 0;
    float height = 0;
};

// Nothing for the kinds of segment that are not text.
std::optional<Segment> ReadSegment(const std::string& source, TextStyle style) {
    const std::vector<std::string> fields = SplitList<std::string>(source);
    const int kind = fields.size() < 2 ? 0 : std::atoi(fields[0].c_str());
    if (kind == 2 || kind == 3) return std::nullopt;
    // Text without valid markup is shown as it stands: "a;b" has two fields, but its kind reads as
    // 0, so it stays whole. "1;255;0;0;Hi" has five fields, and a sixth before the text is the
    // size.
    if (kind != 1 || (fields.size() != 5 && fields.size() != 6)) return Segment{source, style};

    const auto byte = [&](int field) { return static_cast<uint8_t>(std::atoi(fields[field].c_str())); };
    style.color = {byte(1), byte(2), byte(3)};
    const float size = fields.size() == 6 ? std::strtof(fields[4].c_str(), nullptr) : 0;
    // A missing or unreadable size is 0 here and keeps the label's own size.
    if (size >= 1 && size <= kLargestSize) style.size = size;
    return Segment{fields.back(), style};
}

// The longest beginning of the text that fits. A word is only cut when it is too long for a line of its own, and no
// line begins with a full stop.
std::string_view FittingStart(std::string_view text, const TextStyle& style, float room, bool lineIsEmpty) {
    // Both are byte offsets. "fitting" is the end of the last character that fitted, "seemly" the
    // last offset up to there at which a line may end.
    size_t fitting = 0;
    size_t seemly = 0;
    char32_t before = 0;
    for (std::string_view rest = text; !rest.empty(); fitting = text.size() - rest.size()) {
        const char32_t character = TakeCharacter(rest);
        if (MayPart(before, character)) seemly = fitting;
        before = character;
        const std::string_view start = text.substr(0, text.size() - rest.size());
        // The first character of an empty line is accepted even when it is too wide. Otherwise
        // Append would never get to the end of the text.
        if (MeasureText(start, style).width > room && (fitting > 0 || !lineIsEmpty)) break;
    }
    if (fitting == text.size()) return text;

    const auto isLatin = [&](size_t at) { return text[at] > ' ' && text[at] <= '~'; };  // char is unsigned on phones
    // On a line that already has pieces the cut may be 0, which sends the whole rest to the next
    // line. An empty line has to take something, so it is cut wherever the room ends.
    const size_t cut = seemly > 0 || !lineIsEmpty ? seemly : fitting;
    // Goes back to the start of a Latin word: a cut at 6 in "see you" moves to 4, and the line
    // gets "see ". If that leads to 0 on an empty line, the word itself is cut.
    size_t wordStart = cut;
    while (wordStart > 0 && isLatin(cut) && isLatin(wordStart - 1)) --wordStart;
    return text.substr(0, wordStart > 0 || !lineIsEmpty ? wordStart : cut);
}

// Continues the last line, so there must be one already. A further line is only begun while some
// text remains.
void Append(std::vector<Line>& lines, const Segment& segment, float wrapWidth) {
    for (std::string_view rest = segment.text;; lines.emplace_back()) {
        Line& line = lines.back();
        const std::string_view start =
            wrapWidth > 0 ? FittingStart(rest, segment.style, wrapWidth - line.width, line.pieces.empty()) : rest;
        if (!start.empty()) {
            Label& piece = *line.pieces.emplace_back(create<Label>(std::string(start), segment.style));
            piece.Place(At(line.width, 0).Anchor(kBottomLeft));
            line.width += piece.Width();
            line.height = std::max(line.height, piece.Height());
        }
        // Spaces at a break are dropped, so that the next line doesn't begin with them.
        rest.remove_prefix(std::min(rest.find_first_not_of(' ', start.size()), rest.size()));
        if (rest.empty()) return;
    }
}

}  // namespace

void CGameRichLabel::setText(std::string text, Color color, std::string font, float fontSize, float wrapWidth,
                             float lineGap) {
    // Lays the text out once for all these settings. Whether it is centred stays as it was.
    m_text = std::move(text);
    m_style = TextStyle(fontSize, color);
    m_style.font = std::move(font);
    m_wrapWidth = wrapWidth;
    m_lineGap = lineGap;
    ReloadPage();
}

void CGameRichLabel::setString(const std::string& text) {
    Change(m_text, text);
}

void CGameRichLabel::setWidth(float wrapWidth) {
    Change(m_wrapWidth, wrapWidth);
}

void CGameRichLabel::setFontSize(float fontSize) {
    Change(m_style.size, fontSize);
}

void CGameRichLabel::setColor(Color color) {
    Change(m_style.color, color);
}

void CGameRichLabel::setCentered(bool centered) {
    Change(m_centered, centered);
}

template <class T>
void CGameRichLabel::Change(T& setting, const T& value) {
    if (setting == value) return;
    setting = value;
    ReloadPage();
}

void CGameRichLabel::ReloadPage() {
    std::vector<Line> lines;
    for (const std::string& source : SplitList<std::string>(m_text, "#\n")) {
        // Added before its segments are read, so a line without any text still counts in GetLine
        // and adds its gap.
        lines.emplace_back();
        for (const std::string& part : SplitList<std::string>(source, "|")) {
            if (const std::optional<Segment> segment = ReadSegment(part, m_style)) Append(lines, *segment, m_wrapWidth);
        }
    }

    RemoveChildren();
    // With wrapping the label is as wide as the wrap width, however short its lines are; without
    // it, as wide as the longest line.
    Size size{std::max(m_wrapWidth, 0.0f), 0};
    if (m_wrapWidth <= 0) {
        for (const Line& line : lines) size.width = std::max(size.width, line.width);
    }
    // y grows upwards, so the last line comes first, at 0. Two lines of height 20 with a gap of 5
    // lie at 0 and 25, and the total height is 50, with a gap above the top line too.
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
        const float indent = m_centered ? (size.width - line->width) / 2 : 0;
        for (const Ref<Label>& piece : line->pieces) {
            Add(piece)->SetPosition({piece->Position().x + indent, size.height});
        }
        size.height += line->height + m_lineGap;
    }
    SetSize(size);
    m_lines = static_cast<int>(lines.size());
    m_lastLineWidth = lines.empty() ? 0 : lines.back().width;
}

std::string WithoutMarkup(std::string text) {
    // These are single bytes that never occur inside a longer UTF-8 character, so other letters
    // stay intact. "A#B|C" becomes "A B C".
    for (char& letter : text) {
        if (letter == '#' || letter == '|' || letter == ';' || letter == '\n') letter = ' ';
    }
    return text;
}
