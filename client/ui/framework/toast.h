#pragma once

#include <string>

#include "client/ui/framework/ui_constants.h"
#include "engine/pictures/sheets.h"
#include "engine/tree/layer.h"

// A short text in a frame that removes itself after its display time. While it shows, it takes every touch.
class CGameTipAutoDisappear : public engine::ColorLayer {
public:
    CGameTipAutoDisappear() { SetVisible(false); }

    void setString(const std::string& text, float fontSize);
    void setDisplayTime(float seconds) { m_displayTime = seconds; }
    void show();  // nothing without a text

    const std::string& getString() const { return m_text; }

private:
    const engine::SheetHold m_sheet{kCommonSheet};
    std::string m_text;
    float m_displayTime = 2;
};

// The toast as all of the game shows it. Nothing for no parent.
void ShowToast(engine::Node* parent, const std::string& text);
