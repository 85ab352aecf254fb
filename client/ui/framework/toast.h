#pragma once

#include <string>

#include "client/ui/framework/base_layer.h"

class CGameRichLabel;

// A short text in a frame that removes itself after its display time. While it shows, it takes every touch.
class CGameTipAutoDisappear : public CGameBaseLayer {
public:
    CGameTipAutoDisappear();

    void setString(const std::string& text, float fontSize);
    void setDisplayTime(float seconds) { m_displayTime = seconds; }
    void setDisplayWidth(float width);  // 0 wraps only what the screen has no room for
    void setTextColor(engine::Color color);
    void show();  // nothing without a text

    const std::string& getString() const;

private:
    void addListener() override;
    void Wrap();

    engine::Node& m_frame;
    CGameRichLabel& m_text;
    float m_displayTime = 2;
    float m_displayWidth = 0;
};

// The toast as all of the game shows it: on the parent, or on the HUD. Nothing where there is none.
void ShowToast(engine::Node* parent, const std::string& text);
void ShowToast(const std::string& text);
