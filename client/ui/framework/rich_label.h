#pragma once

#include <string>

#include "engine/text/text_style.h"
#include "engine/tree/node.h"

// A text with simple markup. Anchored at its bottom left. It wraps at spaces, or otherwise between any two letters.
//
// "#" or a line break ends a line, and "|" ends a segment. A segment "1;R;G;B;text" has its own colour, and
// "1;R;G;B;SIZE;text" has its own size as well.
class CGameRichLabel : public engine::Node {
public:
    // A wrap width of 0 wraps nothing.
    void setText(std::string text, engine::Color color, std::string font, float fontSize, float wrapWidth,
                 float lineGap);
    void setString(const std::string& text);
    void setWidth(float wrapWidth);
    void setFontSize(float fontSize);
    void setColor(engine::Color color);
    void setCentered(bool centered);  // each line, within the label's width

    const std::string& getString() const { return m_text; }
    float GetWidth() const { return m_lines < 2 && !m_centered ? m_lastLineWidth : Width(); }
    float GetHeight() const { return Height(); }
    int GetLine() const { return m_lines; }

private:
    template <class T>
    void Change(T& setting, const T& value);
    void ReloadPage();

    std::string m_text;
    engine::TextStyle m_style{22};
    float m_wrapWidth = 600;
    float m_lineGap = 0;
    float m_lastLineWidth = 0;
    int m_lines = 0;
    bool m_centered = false;
};

// For a name or anything else that a player has written, inside such a text.
std::string WithoutMarkup(std::string text);
