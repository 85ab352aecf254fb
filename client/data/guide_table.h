#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/geometry.h"

namespace qo_lib {
class QoExpr;
}

// A row of newguide.csv: a step of the guide that leads a new player.
struct SGuideData {
    int id = 0;
    int cityScroll = 0;
    int holdBackMs = 0;      // before the step takes touches
    uint16_t touchFace = 0;  // where it runs: 1 the city, 2 a battle, otherwise a function's window
    uint16_t nextId = 0;
    uint16_t jumpId = 0;  // the step that follows when this one can't open
    int16_t maskRotation = 0;
    bool flipTalk = false;
    bool startsByItself = false;
    bool catchesTouches = false;
    bool endCancel = false;
    bool maskShader = false;
    bool showsSkip = false;
    bool cannotSkip = false;
    uint8_t autoFinishLevel = 0;
    uint8_t circleType = 0;
    uint8_t touchFaceType = 0;
    uint8_t maskOpacity = 0;
    uint8_t effectJump = 0;
    uint8_t circleAnchor = 0;
    uint8_t circleDelay = 0;  // seconds
    float maskScale = 0;

    engine::Vec2 bubblePos;
    engine::Vec2 talkPos;
    engine::Vec2 circlePos;  // this and skipPos are on the screen: the anchor has been applied
    engine::Vec2 maskImagePos;
    engine::Vec2 touchSize;
    engine::Vec2 circleSize;
    engine::Vec2 skipPos;

    std::string talkText;
    std::string maskImage;
    std::vector<qo_lib::QoExpr*> modalConditions;
    std::vector<qo_lib::QoExpr*> openConditions;
};

const SGuideData* ResFindGuide(uint32_t id);
const std::vector<const SGuideData*>& ResGetAllGuideData();
