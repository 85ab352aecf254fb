#pragma once

#include <string>

#include "client/ui/framework/rich_label.h"
#include "engine/widgets/button.h"

// What the tip box and the confirmation have in common: a frame with a text, and buttons along its foot. Anchored in
// its middle. A long text is set a little smaller, then the frame grows, and what the screen has no room for scrolls.
class CMessageFrame : public engine::Node {
public:
    enum EButton { kMainButton, kOtherButton };

    CMessageFrame(const char* frame, bool darkPanel);

    void SetText(const std::string& text, float fontSize);
    const std::string& GetText() const { return m_label->getString(); }

    engine::Node& Foot() const { return m_foot; }  // for the buttons: its origin is the middle of the lower edge
    engine::Button& PutButton(float x, EButton kind = kMainButton);

private:
    void ShowScrolling(engine::Size room);
    void onResized() override;

    engine::Node& m_panel;
    engine::Node& m_frame;
    engine::Node& m_page;  // holds the label, or the view in which it scrolls
    engine::Node& m_foot;
    const engine::Ref<CGameRichLabel> m_label;
};

void SetCaption(engine::Button& button, const std::string& caption, const engine::TextStyle& style);
