#pragma once

#include <string>

#include "engine/text/text_style.h"
#include "engine/tree/node.h"

namespace engine {

// Letters from a picture of equal cells, which follow each other by their character codes.
struct GlyphStrip {
    std::string picture;
    Size cell;
    char first = '0';
};

// A UTF-8 text of one or more lines; anchored in its middle. Its size is right at once after every change.
// The style's font is an outline font, or a bitmap font (".fnt") that is drawn at its own size.
class Label : public Node {
public:
    explicit Label(std::string text = {}, TextStyle style = {});
    Label(std::string text, const GlyphStrip& strip);

    const std::string& GetText() const;
    void SetText(std::string text);
    const TextStyle& Style() const;
    void SetStyle(TextStyle style);

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;
};

}  // namespace engine
