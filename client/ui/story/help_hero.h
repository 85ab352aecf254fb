#pragma once

#include <string>

#include "engine/tree/node.h"

namespace engine {
class Sprite;
}
class CGameRichLabel;

// A speaker down to his shoulders, and what he says beside him.
class CHelpHero : public engine::Node {
public:
    CHelpHero();

    void SetHalfIcon(const std::string& frameName);         // an empty name keeps the one before
    void SetWord(bool fromRight, const std::string& text);  // the one at the right looks to the left

private:
    engine::Sprite& m_frame;
    engine::Sprite& m_portrait;
    CGameRichLabel& m_word;
};
