#pragma once

#include <string>

#include "engine/tree/node.h"

namespace engine {
class Sprite;
}
class CGameRichLabel;

// A speaker's bust, with the speaker's words beside it.
class CHelpHero : public engine::Node {
public:
    CHelpHero();

    void SetHalfIcon(const std::string& frameName);         // an empty name keeps the previous one
    void SetWord(bool fromRight, const std::string& text);  // the speaker on the right looks to the left

private:
    engine::Sprite& m_frame;
    engine::Sprite& m_portrait;
    CGameRichLabel& m_word;
};
