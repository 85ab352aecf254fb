#pragma once

#include "engine/pictures/nine_slice.h"
#include "engine/text/label.h"

// The plates at the top of a battle: an icon, and beside it a number.
class CCounter : public engine::NineSlice {
public:
    CCounter(std::string_view icon, float width, std::string text);

    void Show(std::string text);

private:
    engine::Label& m_text;
};

// The time that is left. In the last ten seconds it blinks.
class CFightClock : public CCounter {
public:
    CFightClock();

    void ShowTime(int milliseconds);
    void StopBlinking();

private:
    engine::NineSlice& m_light;
    bool m_blinks = false;
};

void runTimeOutAction(engine::Node& screen);  // says for some five seconds that the time is up
