#pragma once

#include <string>

#include "engine/text/label.h"
#include "engine/widgets/widget.h"

namespace engine {

// A text as a widget: it can stand in a layout, be touched and be cloned.
//
// After every change it has the size of its text, or of its style's area. A size that is set by hand stays until the
// next change, and the style aligns the text within it.
class Text : public Widget {
public:
    explicit Text(std::string text = {}, TextStyle style = {});
    Text(std::string text, const GlyphStrip& strip);
    explicit Text(const Ref<Label>& label);

    const std::string& GetText() const { return m_label->GetText(); }
    void SetText(std::string text);
    // The text it was made with, whatever was set later. A clone has its original's. In a layout this is a language
    // key.
    const std::string& FirstText() const { return m_firstText; }
    const TextStyle& Style() const { return m_label->Style(); }
    void SetStyle(TextStyle style);
    Color GetColor() const override { return m_label->GetColor(); }
    void SetColor(Color color) override { m_label->SetColor(color); }

    const Label& GetLabel() const { return *m_label; }

protected:
    // Hooks. An override calls its base first.
    void initRenderer() override;
    virtual void adaptRenderers();  // takes the label's size: once when it is made, then during every change
    void onResized() override;
    Ref<Widget> cloneSelf() const override;

private:
    void PlaceLabel();

    Label* m_label;
    std::string m_firstText;
};

}  // namespace engine
