#pragma once

#include <functional>
#include <string>

#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

// Gold, diamonds or stamina along the screen's top: a plus button, a number and the currency's picture.
class CValueBar : public engine::Node {
public:
    enum EReach { kPlusOnly, kWholeBar, kBarAndBeyond };  // where a tap counts; the bar takes every touch on it

    CValueBar(float width, const char* icon);

    void ShowAmount(int amount, bool pulse);
    void ShowShare(int amount, int most);  // as "45/60"; an amount above the most stands out
    void OnTap(EReach reach, std::function<void()> action);

    engine::Node& Face() const { return *m_face; }  // all of it but the plus

private:
    void SetTexts(std::string amount, std::string most);
    void Release();
    bool Reaches(EReach reach, engine::Vec2 point) const;

    engine::Sprite* m_plus = nullptr;
    engine::Node* m_face = nullptr;
    engine::Node* m_pulser = nullptr;  // holds m_number, whose own scale makes it fit
    engine::Node* m_number = nullptr;
    engine::Label* m_amount = nullptr;
    engine::Label* m_most = nullptr;
};
