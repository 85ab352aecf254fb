#pragma once

#include "tools/draw_assets/source.h"

namespace art {

// The gradients and filters that the formulas of one picture have requested.
class Definitions {
public:
    // "url(#id)" of such an element; "rest" is its text from the attributes to before the closing tag.
    std::string Add(const std::string& tag, const std::string& rest);
    const std::string& Svg() const { return m_svg; }

private:
    Values m_urls;
    std::string m_svg;
};

// The meaning of the names in a formula: a value, or otherwise a colour of the palette.
struct Scope {
    Values values;
    const Values* palette = nullptr;
    Definitions* definitions = nullptr;  // null in tables, which draw nothing themselves
};

// The text with each {formula} replaced by its result. A faulty one fails the run, in the name of "where".
std::string Fill(std::string_view text, const Scope& scope, const std::string& where);

bool IsTrue(std::string_view value);  // all but "", "0" and "none"

}  // namespace art
